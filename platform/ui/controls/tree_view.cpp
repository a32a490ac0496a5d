// Trees of items, of which one is chosen.
#include <commctrl.h>

#include <QTreeView>
#include <unordered_map>

#include "ui/controls/list_model.h"
#include "ui/controls/text.h"
#include "ui/gdi/image_list.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// A tree view over a model of its own. Programs name items by handles, which are running numbers
// stored in the items, and items_ leads from a handle back to its item. Messages turn handles into
// model indexes, act on the view or the model, and turn results back into handles. However the
// current item changes, the view's signal ends in choose(), which tells the parent.
class TreeView : public ScrollingControlOf<QTreeView> {
public:
    TreeView(Window& owner, QWidget* parent);
    ~TreeView() override;

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    // Must differ from imageRole and parameterRole, which are set on the same items.
    static constexpr int handleRole = Qt::UserRole + 2;

    HTREEITEM handleOf(const QModelIndex& index) const {
        return index.isValid() ? reinterpret_cast<HTREEITEM>(index.data(handleRole).toULongLong())
                               : nullptr;
    }
    // Unknown handles, null and TVI_ROOT give null, which callers take for the root or for no
    // item.
    QStandardItem* find(HTREEITEM handle) const {
        const auto found = items_.find(handle);
        return found == items_.end() ? nullptr : found->second;
    }
    QModelIndex indexOf(LPARAM handle) const {
        const QStandardItem* item = find(reinterpret_cast<HTREEITEM>(handle));
        return item ? item->index() : QModelIndex();
    }

    HTREEITEM insert(const TVINSERTSTRUCTW& insertion);
    BOOL erase(HTREEITEM handle);
    void forget(const QStandardItem& item);
    BOOL expandItem(UINT action, const QModelIndex& index);
    BOOL select(UINT relation, const QModelIndex& index);
    LRESULT relative(UINT relation, const QModelIndex& index) const;
    void choose(const QModelIndex& index, const QModelIndex& before);
    TVITEMW describe(const QModelIndex& index) const;

    QStandardItemModel model_;
    ItemDelegate delegate_;
    // The model owns the items; these pointers must be removed before it deletes them.
    std::unordered_map<HTREEITEM, QStandardItem*> items_;
    // Counted up before use, so the first handle is 1, none is null, and the handle of a deleted
    // item is not given out again.
    ULONG_PTR lastHandle_ = 0;
    // What the next change of selection is put down to; it differs from TVC_UNKNOWN only while a
    // mouse or key message is handled.
    UINT cause_ = TVC_UNKNOWN;
};

TreeView::TreeView(Window& owner, QWidget* parent) : ScrollingControlOf(owner, parent) {
    setModel(&model_);
    setItemDelegate(&delegate_);
    setHeaderHidden(true);
    setEditTriggers(NoEditTriggers);
    setUniformRowHeights(true);
    setRootIsDecorated(record.style & TVS_LINESATROOT);
    setExpandsOnDoubleClick(true);
    if (!(record.style & WS_BORDER) && !(record.extendedStyle & WS_EX_CLIENTEDGE))
        setFrameShape(NoFrame);
    // setModel() gives the view a new selection model, so this connection has to come after it.
    connect(selectionModel(), &QItemSelectionModel::currentChanged, this,
            [this](const QModelIndex& index, const QModelIndex& before) { choose(index, before); });
}

// The view looks at the model until the end.
TreeView::~TreeView() {
    // The connection goes first, so that taking the model away sends no message from a control
    // that is being destroyed. The model is a member and dies before the QTreeView base, which
    // must have let go of it by then.
    selectionModel()->disconnect(this);
    setModel(nullptr);
}

LRESULT TreeView::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case TVM_INSERTITEMW:
            return reinterpret_cast<LRESULT>(
                insert(*reinterpret_cast<const TVINSERTSTRUCTW*>(lParam)));
        case TVM_DELETEITEM:
            return erase(reinterpret_cast<HTREEITEM>(lParam));
        case TVM_EXPAND:
            return expandItem(static_cast<UINT>(wParam), indexOf(lParam));
        case TVM_SELECTITEM:
            return select(static_cast<UINT>(wParam), indexOf(lParam));
        case TVM_GETNEXTITEM:
            return relative(static_cast<UINT>(wParam), indexOf(lParam));
        case TVM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(delegate_.images);
        case TVM_SETIMAGELIST: {
            const auto before =
                std::exchange(delegate_.images, reinterpret_cast<HIMAGELIST>(lParam));
            setIconSize(iconSizeOf(delegate_.images));
            return reinterpret_cast<LRESULT>(before);
        }
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_LBUTTONDOWN:
        case WM_KEYDOWN: {
            // The selection changes during the base class's handling, so choose() sees this cause.
            // The former value is put back, not TVC_UNKNOWN, because a parent's answer may bring
            // about a nested message.
            const UINT before =
                std::exchange(cause_, message == WM_KEYDOWN ? TVC_BYKEYBOARD : TVC_BYMOUSE);
            const LRESULT result = ScrollingControlOf::answer(message, wParam, lParam);
            cause_ = before;
            return result;
        }
        default:
            return ScrollingControlOf::answer(message, wParam, lParam);
    }
}

HTREEITEM TreeView::insert(const TVINSERTSTRUCTW& insertion) {
    QStandardItem* parent = find(insertion.hParent);
    // Without a known parent the item goes to the top level.
    if (!parent)
        parent = model_.invisibleRootItem();
    const auto handle = reinterpret_cast<HTREEITEM>(++lastHandle_);
    auto* item = new QStandardItem;
    item->setData(static_cast<qulonglong>(lastHandle_), handleRole);
    const TVITEMW& details = insertion.item;
    if (details.mask & TVIF_TEXT && details.pszText)
        item->setText(QString::fromUtf16(details.pszText));
    if (details.mask & TVIF_IMAGE)
        item->setData(details.iImage, imageRole);
    if (details.mask & TVIF_PARAM)
        item->setData(static_cast<qlonglong>(details.lParam), parameterRole);
    // Top-level items have a null parent(), and find() gives null for the root, so the comparison
    // works at that level too. After the sibling in row 1 the new row is 2. TVI_LAST, or an item
    // under another parent, puts the new one at the end.
    const QStandardItem* previous = find(insertion.hInsertAfter);
    const int row = insertion.hInsertAfter == TVI_FIRST ? 0
                    : previous && previous->parent() == find(insertion.hParent)
                        ? previous->row() + 1
                        : parent->rowCount();
    parent->insertRow(row, item);
    items_[handle] = item;
    return handle;
}

// Removes the handles of an item and its descendants. The items must still be in the model, since
// the handle is read through the index.
void TreeView::forget(const QStandardItem& item) {
    for (int row = 0; row < item.rowCount(); ++row)
        forget(*item.child(row));
    items_.erase(handleOf(item.index()));
}

// While the parent hears that the chosen item is left, all items are still there.
BOOL TreeView::erase(HTREEITEM handle) {
    // Null or TVI_ROOT deletes the whole tree. The selection is cleared first, so the parent is
    // told of the old item while its data can still be read.
    if (!handle || handle == TVI_ROOT) {
        selectionModel()->clear();
        items_.clear();
        model_.clear();
        return TRUE;
    }
    const QStandardItem* item = find(handle);
    if (!item)
        return FALSE;
    const QModelIndex index = item->index();
    // Climbs from the chosen item to the root, to learn whether it is the deleted item or lies
    // within it.
    for (QModelIndex chosen = currentIndex(); chosen.isValid(); chosen = chosen.parent())
        if (chosen == index) {
            // The choice moves to the next sibling, else to the previous one, else to the parent.
            // If row 1 of three goes, row 2 is chosen; if row 2 goes, row 1 is. A sole top-level
            // item leaves nothing chosen.
            const QModelIndex next = index.siblingAtRow(index.row() + 1);
            const QModelIndex previous = index.siblingAtRow(index.row() - 1);
            select(TVGN_CARET, next.isValid()       ? next
                               : previous.isValid() ? previous
                                                    : index.parent());
            break;
        }
    // The parent may have deleted the item while it heard of the new choice. The pointer would
    // then be dead, so the handle is looked up again.
    if (!find(handle))
        return TRUE;
    // removeRow() deletes the item with its children, so their handles have to be dropped before
    // it.
    forget(*item);
    model_.removeRow(index.row(), index.parent());
    return TRUE;
}

BOOL TreeView::expandItem(UINT action, const QModelIndex& index) {
    // An invalid index stands for the root, which may well have children, so it is excluded
    // separately.
    if (!model_.hasChildren(index) || !index.isValid())
        return FALSE;
    setExpanded(index, action == TVE_TOGGLE ? !isExpanded(index) : action == TVE_EXPAND);
    return TRUE;
}

// TVGN_FIRSTVISIBLE scrolls and leaves the choice alone; TVGN_CARET chooses. An invalid index, as
// from a null handle, clears the choice.
BOOL TreeView::select(UINT relation, const QModelIndex& index) {
    if (relation == TVGN_FIRSTVISIBLE) {
        if (index.isValid())
            scrollTo(index, PositionAtTop);
        return index.isValid();
    }
    if (relation != TVGN_CARET)
        return FALSE;
    if (index.isValid())
        setCurrentIndex(index);
    else
        selectionModel()->clear();
    return TRUE;
}

// A missing neighbour, parent or child gives an invalid index and so a null handle. TVGN_CARET,
// TVGN_ROOT and TVGN_FIRSTVISIBLE ignore the given item. TVGN_CHILD of TVI_ROOT finds the first
// top-level item, because an invalid index is the model's root.
LRESULT TreeView::relative(UINT relation, const QModelIndex& index) const {
    const auto find = [&]() -> QModelIndex {
        switch (relation) {
            case TVGN_CARET:
                return currentIndex();
            case TVGN_ROOT:
                return model_.index(0, 0);
            case TVGN_NEXT:
                return index.siblingAtRow(index.row() + 1);
            case TVGN_PREVIOUS:
                return index.siblingAtRow(index.row() - 1);
            case TVGN_PARENT:
                return index.parent();
            case TVGN_CHILD:
                return model_.index(0, 0, index);
            case TVGN_FIRSTVISIBLE:
                return indexAt({0, 0});
        }
        return {};
    };
    return reinterpret_cast<LRESULT>(handleOf(find()));
}

// Changes by code are told, too.
void TreeView::choose(const QModelIndex& index, const QModelIndex& before) {
    // With no item before or after, describe() leaves a null handle and a parameter of 0 on that
    // side.
    NMTREEVIEWW change{};
    change.action = cause_;
    change.itemOld = describe(before);
    change.itemNew = describe(index);
    record.notifyParent(change.hdr, TVN_SELCHANGEDW);
}

TVITEMW TreeView::describe(const QModelIndex& index) const {
    TVITEMW item{};
    // Only the handle and the program's own parameter are filled in, and the mask says so; a
    // parent that wants more has to ask for it by the handle.
    item.mask = TVIF_HANDLE | TVIF_PARAM;
    item.hItem = handleOf(index);
    item.lParam = static_cast<LPARAM>(index.data(parameterRole).toLongLong());
    return item;
}

const WindowClass treeViewClass(u"SysTreeView32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new TreeView(window, parent));
});

}  // namespace
}  // namespace platform
