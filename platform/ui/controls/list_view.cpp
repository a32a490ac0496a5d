// Lists with columns or with large pictures: two views of the same rows, of which one is shown.
#include <commctrl.h>

#include <QHeaderView>
#include <QListView>
#include <QPainter>
#include <QTreeView>
#include <algorithm>

#include "ui/controls/inner_view.h"
#include "ui/controls/list_model.h"
#include "ui/controls/text.h"
#include "ui/controls/tip.h"
#include "ui/gdi/colours.h"
#include "ui/gdi/image_list.h"
#include "ui/gdi/surface.h"
#include "ui/window/control.h"

namespace platform {
namespace {

constexpr UINT stateBits = LVIS_FOCUSED | LVIS_SELECTED;

// Copies what fits and ends it with a zero; the result doesn't count the zero. "Report" with a
// capacity of 4 gives "Rep" and 3. Without a buffer or room nothing is written.
int copyLimited(const QString& text, LPWSTR buffer, int capacity) {
    if (!buffer || capacity <= 0)
        return 0;
    const auto length = std::min<qsizetype>(text.size(), capacity - 1);
    *std::copy_n(reinterpret_cast<const WCHAR*>(text.utf16()), length, buffer) = 0;
    return static_cast<int>(length);
}

// Both views look at one model and share one selection model, so rows, selection and focus outlast
// a change of style. Events that reach a view come to takeFromView first, and passToWidget hands
// them back to the view that is shown. All messages run through answer, which calls work and
// afterwards tells the parent what changed.
class ListView : public QWidget, public Control, private ViewOwner {
public:
    ListView(Window& owner, QWidget* parent);
    ~ListView() override;

    QWidget& widget() override { return *this; }
    // Another widget after the style changes between report and icons, so it must not be kept.
    QWidget& surface() override { return *view().viewport(); }
    void styleChanged(DWORD changed) override;
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void passToWidget(QEvent& event) override;
    void resizeEvent(QResizeEvent*) override;

private:
    using Report = InnerViewOf<QTreeView>;
    using Icons = InnerViewOf<QListView>;

    // The types are numbers, not bits: LVS_LIST is 3 and contains LVS_REPORT, which is 1. Every
    // type but the report is shown by the icons.
    bool isReport() const { return (record.style & LVS_TYPEMASK) == LVS_REPORT; }
    QAbstractItemView& view() const {
        return isReport() ? static_cast<QAbstractItemView&>(*report_) : *icons_;
    }
    InnerView& innerView() const {
        return isReport() ? static_cast<InnerView&>(*report_) : *icons_;
    }
    bool takeFromView(QEvent& event) override;
    LRESULT work(UINT message, WPARAM wParam, LPARAM lParam);
    void showRightView();

    bool hasRow(int row) const { return row >= 0 && row < model_.rowCount(); }
    int insertRow(const LVITEMW& item);
    BOOL setItem(const LVITEMW& item);
    BOOL getItem(LVITEMW& item) const;
    BOOL deleteRow(int row);
    int insertColumn(int index, const LVCOLUMNW& column);
    int findNext(int start, UINT relation) const;
    void setState(int row, const LVITEMW& item);
    // The small pictures belong to the report; every other kind goes to the icons.
    HIMAGELIST& imagesOf(WPARAM kind) {
        return kind == LVSIL_SMALL ? reportItems_.images : iconItems_.images;
    }
    LRESULT setImages(WPARAM kind, HIMAGELIST images);
    LRESULT setIconSpacing(LPARAM spacing);
    HWND tipWindow();

    UINT stateOf(int row) const;
    void tellChanges();
    void tellClick(UINT code, QPoint place);
    void showInfoTip(const QHelpEvent& event);
    void askForColours();

    QStandardItemModel model_;
    ItemDelegate reportItems_;
    ItemDelegate iconItems_;
    Report* report_;
    Icons* icons_;
    // What the parent knows of each row.
    std::vector<UINT> states_;
    DWORD extendedListStyle_ = 0;
    HWND tipWindow_ = nullptr;
    // Raised by the selection model's signals, lowered by tellChanges.
    bool isChanged_ = false;
    // How many calls of answer are running. They nest when the parent sends a message from within
    // a notification.
    int working_ = 0;
    // The second release of a double click is no click.
    bool isPressed_ = false;
};

ListView::ListView(Window& owner, QWidget* parent)
    : QWidget(parent),
      Control(owner),
      report_(new Report(*this, this)),
      icons_(new Icons(*this, this)) {
    report_->setRootIsDecorated(false);
    report_->setUniformRowHeights(true);
    report_->setAllColumnsShowFocus(true);
    report_->setItemDelegate(&reportItems_);
    // Otherwise the last column would fill the view instead of keeping the width that the program
    // gave it.
    report_->header()->setStretchLastSection(false);
    report_->header()->setSectionsMovable(false);
    // Lets a program hide a column by giving it no width.
    report_->header()->setMinimumSectionSize(0);
    icons_->setViewMode(QListView::IconMode);
    icons_->setMovement(QListView::Static);
    icons_->setResizeMode(QListView::Adjust);
    icons_->setWordWrap(true);
    icons_->setItemDelegate(&iconItems_);
    icons_->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
    for (QAbstractItemView* each :
         {static_cast<QAbstractItemView*>(report_), static_cast<QAbstractItemView*>(icons_)}) {
        each->setModel(&model_);
        each->setEditTriggers(QAbstractItemView::NoEditTriggers);
        each->setSelectionBehavior(QAbstractItemView::SelectRows);
        each->setSelectionMode(record.style & LVS_SINGLESEL ? QAbstractItemView::SingleSelection
                                                            : QAbstractItemView::ExtendedSelection);
        if (!(record.style & WS_BORDER) && !(record.extendedStyle & WS_EX_CLIENTEDGE))
            each->setFrameShape(QFrame::NoFrame);
    }
    // setModel gave each view a selection model of its own. With the report's used for both,
    // stateOf and the signals need only one. The icons' old one is deleted here because
    // setSelectionModel leaves it alive.
    QItemSelectionModel* unused = icons_->selectionModel();
    icons_->setSelectionModel(report_->selectionModel());
    delete unused;
    // Some changes come without a message, such as those of a screen reader.
    const auto tell = [this] {
        // During a message this only leaves a mark, and answer tells when the work is done.
        // Otherwise nobody would come by later, so it tells at once.
        isChanged_ = true;
        if (!working_)
            tellChanges();
    };
    connect(report_->selectionModel(), &QItemSelectionModel::selectionChanged, this, tell);
    connect(report_->selectionModel(), &QItemSelectionModel::currentChanged, this, tell);
    showRightView();
}

// Left to ~QWidget, the views would be deleted only after the members, when the model and the
// delegates are gone.
ListView::~ListView() {
    // They go before the model that they look at.
    delete report_;
    delete icons_;
}

void ListView::showRightView() {
    report_->setHeaderHidden(record.style & LVS_NOCOLUMNHEADER);
    report_->header()->setSectionsClickable(!(record.style & LVS_NOSORTHEADER));
    icons_->setFlow(record.style & LVS_ALIGNLEFT ? QListView::TopToBottom : QListView::LeftToRight);
    icons_->setWrapping(true);
    // Asked before the views change places, because a widget that is hidden loses the focus.
    const bool hadFocus = report_->hasFocus() || icons_->hasFocus();
    report_->setVisible(isReport());
    icons_->setVisible(!isReport());
    setFocusProxy(&view());
    if (hadFocus)
        view().setFocus();
}

void ListView::styleChanged(DWORD changed) {
    if (changed & (LVS_TYPEMASK | LVS_NOCOLUMNHEADER | LVS_NOSORTHEADER | LVS_ALIGNLEFT))
        showRightView();
}

void ListView::resizeEvent(QResizeEvent*) {
    report_->setGeometry(rect());
    icons_->setGeometry(rect());
}

bool ListView::takeFromView(QEvent& event) {
    // Tips don't become messages: they are answered here, and the view never sees them.
    if (event.type() == QEvent::ToolTip) {
        showInfoTip(static_cast<QHelpEvent&>(event));
        return true;
    }
    return takeEvent(event);
}

void ListView::passToWidget(QEvent& event) {
    // The colours must be settled before the view draws, since its delegate calls the hook for the
    // items.
    if (event.type() == QEvent::Paint)
        askForColours();
    innerView().pass(event);
}

LRESULT ListView::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    ++working_;
    const LRESULT result = work(message, wParam, lParam);
    --working_;
    // Only the outermost call tells, so a message that moves both selection and focus leads to one
    // round. It comes before the click below: a parent that hears of a click already knows the new
    // selection.
    if (!working_)
        tellChanges();
    const QPoint place(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
    // A double click comes as down, up, double click, up. The first up finds isPressed_ set and
    // gives NM_CLICK, the third message gives NM_DBLCLK, and the last up finds it cleared and
    // gives nothing.
    if (message == WM_LBUTTONDBLCLK)
        tellClick(NM_DBLCLK, place);
    else if (message == WM_LBUTTONUP && std::exchange(isPressed_, false))
        tellClick(NM_CLICK, place);
    return result;
}

LRESULT ListView::work(UINT message, WPARAM wParam, LPARAM lParam) {
    // Both readings are made for every message, but used only in the cases where wParam is a row
    // and lParam an item.
    const int row = static_cast<int>(wParam);
    auto* item = reinterpret_cast<LVITEMW*>(lParam);
    switch (message) {
        case LVM_INSERTCOLUMNW:
            return insertColumn(row, *reinterpret_cast<const LVCOLUMNW*>(lParam));
        case LVM_INSERTITEMW:
            return insertRow(*item);
        case LVM_SETITEMW:
            return setItem(*item);
        case LVM_GETITEMW:
            return getItem(*item);
        case LVM_SETITEMTEXTW: {
            // This message carries its row in wParam and needs no mask, so both are filled in on a
            // copy and the caller's item stays untouched.
            LVITEMW text = *item;
            text.mask = LVIF_TEXT;
            text.iItem = row;
            return setItem(text);
        }
        case LVM_GETITEMTEXTW:
            // A cell that doesn't exist reads as an empty text, so the buffer gets only its zero.
            return copyLimited(model_.index(row, item->iSubItem).data().toString(), item->pszText,
                               item->cchTextMax);
        case LVM_SETITEMSTATE:
            // Row -1 means all: with four rows the loop runs from 0 to 3, for row 2 only over 2.
            for (int each = row < 0 ? 0 : row; each < (row < 0 ? model_.rowCount() : row + 1);
                 ++each)
                setState(each, *item);
            return TRUE;
        case LVM_DELETEITEM:
            return deleteRow(row);
        case LVM_DELETEALLITEMS:
            // states_ has to be emptied together with the rows. tellChanges then finds no row to
            // compare, so the parent hears nothing of the lost selection.
            report_->selectionModel()->clear();
            states_.clear();
            model_.removeRows(0, model_.rowCount());
            return TRUE;
        case LVM_GETITEMCOUNT:
            return model_.rowCount();
        case LVM_GETNEXTITEM:
            return findNext(row, static_cast<UINT>(lParam));
        case LVM_ENSUREVISIBLE:
            if (hasRow(row))
                view().scrollTo(model_.index(row, 0));
            return hasRow(row);
        case LVM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(imagesOf(wParam));
        case LVM_SETIMAGELIST:
            return setImages(wParam, reinterpret_cast<HIMAGELIST>(lParam));
        case LVM_SETICONSPACING:
            return setIconSpacing(lParam);
        case LVM_GETEXTENDEDLISTVIEWSTYLE:
            return extendedListStyle_;
        case LVM_SETEXTENDEDLISTVIEWSTYLE: {
            // A mask of 0 means all bits. Otherwise only the masked ones change: old 0101, mask
            // 0011 and new 0010 give 0110. The answer is the old value.
            const auto mask = wParam ? static_cast<DWORD>(wParam) : ~DWORD{0};
            return std::exchange(extendedListStyle_, (extendedListStyle_ & ~mask) |
                                                         (static_cast<DWORD>(lParam) & mask));
        }
        case LVM_GETTOOLTIPS:
            return reinterpret_cast<LRESULT>(tipWindow());
        case WM_LBUTTONDOWN: {
            isPressed_ = true;
            const LRESULT result = Control::answer(message, wParam, lParam);
            // A click beside all items takes the selection away.
            const QPoint place(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
            // The message counts its place from the control, indexAt from the viewport, which in a
            // report starts below the header. The way over the screen evens that out.
            if (!view().indexAt(surface().mapFromGlobal(record.toScreen(place))).isValid())
                report_->selectionModel()->clearSelection();
            return result;
        }
        case WM_NCDESTROY:
            // Without LVS_SHAREIMAGELISTS the lists belong to the control and end with it.
            if (!(record.style & LVS_SHAREIMAGELISTS))
                for (const HIMAGELIST images : {reportItems_.images, iconItems_.images})
                    ImageList_Destroy(images);
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return Control::answer(message, wParam, lParam);
    }
}

int ListView::insertColumn(int index, const LVCOLUMNW& column) {
    // The first column is there as soon as there are rows.
    const bool isFirst = index <= 0 && !model_.horizontalHeaderItem(0);
    // A row inserted first has already made column 0, without a title. The first column inserted
    // at 0 then only names it; a new one would push the rows' texts to column 1. Other places are
    // clamped: 9 becomes 2 when there are two columns.
    const int place = isFirst ? 0 : std::clamp(index, 0, model_.columnCount());
    if (!isFirst || model_.columnCount() == 0)
        model_.insertColumn(place);
    // Set even when it is empty, because a header item at 0 is how the next call knows that the
    // first column was taken.
    auto* title = new QStandardItem(column.mask & LVCF_TEXT ? toQt(column.pszText) : QString());
    title->setTextAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    model_.setHorizontalHeaderItem(place, title);
    if (column.mask & LVCF_WIDTH)
        report_->setColumnWidth(place, column.cx);
    return place;
}

int ListView::insertRow(const LVITEMW& item) {
    if (item.iItem < 0 || item.iSubItem != 0)
        return -1;
    // A place past the end appends: 7 with three rows becomes 3.
    const int row = std::min(item.iItem, model_.rowCount());
    model_.insertRow(row, new QStandardItem);
    // states_ runs parallel to the rows. The new one starts at 0, so a state that setItem gives it
    // is told to the parent as a change.
    states_.insert(states_.begin() + row, 0);
    // The row may differ from the one asked for, so setItem gets a corrected copy.
    LVITEMW inserted = item;
    inserted.iItem = row;
    setItem(inserted);
    return row;
}

BOOL ListView::setItem(const LVITEMW& item) {
    // A sub-item needs a column that is already there. Past this check only the fields named in
    // the mask are written.
    if (!hasRow(item.iItem) || item.iSubItem < 0 || item.iSubItem >= model_.columnCount())
        return FALSE;
    const QModelIndex index = model_.index(item.iItem, item.iSubItem);
    if (item.mask & LVIF_TEXT)
        model_.setData(index, toQt(item.pszText));
    if (item.mask & LVIF_IMAGE)
        model_.setData(index, item.iImage, imageRole);
    if (item.mask & LVIF_PARAM)
        model_.setData(index, static_cast<qlonglong>(item.lParam), parameterRole);
    if (item.mask & LVIF_STATE)
        setState(item.iItem, item);
    return TRUE;
}

BOOL ListView::getItem(LVITEMW& item) const {
    const QModelIndex index = model_.index(item.iItem, item.iSubItem);
    if (!index.isValid())
        return FALSE;
    if (item.mask & LVIF_TEXT)
        copyLimited(index.data().toString(), item.pszText, item.cchTextMax);
    if (item.mask & LVIF_IMAGE)
        item.iImage = imageOf(index);
    // The parameter is the row's, so it is read from column 0 whichever sub-item was asked for.
    if (item.mask & LVIF_PARAM)
        item.lParam =
            static_cast<LPARAM>(index.siblingAtColumn(0).data(parameterRole).toLongLong());
    // Bits that the caller didn't ask for come back as 0.
    if (item.mask & LVIF_STATE)
        item.state = stateOf(item.iItem) & item.stateMask;
    return TRUE;
}

// The selection isn't handed on to the next row, only the focus.
BOOL ListView::deleteRow(int row) {
    if (!hasRow(row))
        return FALSE;
    QItemSelectionModel& selection = *report_->selectionModel();
    const bool hadFocus = selection.currentIndex().row() == row;
    // Were the row still current when it goes, the view would choose a neighbour by itself and
    // might select it, too.
    if (hadFocus)
        selection.clearCurrentIndex();
    selection.select(model_.index(row, 0),
                     QItemSelectionModel::Deselect | QItemSelectionModel::Rows);
    // Erased at the same place as the row, so the rows behind it keep what the parent knows of
    // them and moving up isn't taken for a change.
    states_.erase(states_.begin() + row);
    model_.removeRow(row);
    // The focus goes to the row that moved up, or to the new last one: deleting row 4 of five
    // gives min(4, 3) = 3. NoUpdate leaves the selection alone.
    if (hadFocus && model_.rowCount())
        selection.setCurrentIndex(model_.index(std::min(row, model_.rowCount() - 1), 0),
                                  QItemSelectionModel::NoUpdate);
    return TRUE;
}

int ListView::findNext(int start, UINT relation) const {
    // Without either flag nothing is wanted and the very next row matches. With both, a row needs
    // both states.
    const UINT wanted = (relation & LVNI_SELECTED ? LVIS_SELECTED : 0) |
                        (relation & LVNI_FOCUSED ? LVIS_FOCUSED : 0);
    // The search begins after start, so -1 looks from row 0 and a caller can pass the last result
    // to go on.
    for (int row = std::max(start, -1) + 1; row < model_.rowCount(); ++row)
        if ((stateOf(row) & wanted) == wanted)
            return row;
    return -1;
}

UINT ListView::stateOf(int row) const {
    // The shared selection model is the only source of the state; states_ holds merely what was
    // told.
    const QItemSelectionModel& selection = *report_->selectionModel();
    return (selection.isSelected(model_.index(row, 0)) ? LVIS_SELECTED : 0) |
           (selection.currentIndex().row() == row ? LVIS_FOCUSED : 0);
}

void ListView::setState(int row, const LVITEMW& item) {
    if (!hasRow(row))
        return;
    QItemSelectionModel& selection = *report_->selectionModel();
    const QModelIndex index = model_.index(row, 0);
    // stateMask says which bits count, state what they become. A selected bit outside the mask
    // changes nothing.
    if (item.stateMask & LVIS_SELECTED) {
        using Flag = QItemSelectionModel;
        const bool isSelected = item.state & LVIS_SELECTED;
        // The selection model doesn't know the view's selection mode, so with LVS_SINGLESEL the
        // other rows must be cleared here.
        selection.select(index, Flag::Rows | (!isSelected                    ? Flag::Deselect
                                              : record.style & LVS_SINGLESEL ? Flag::ClearAndSelect
                                                                             : Flag::Select));
    }
    if (item.stateMask & LVIS_FOCUSED) {
        // The focus moves without touching the selection. It is taken away only if this very row
        // has it.
        if (item.state & LVIS_FOCUSED)
            selection.setCurrentIndex(index, QItemSelectionModel::NoUpdate);
        else if (selection.currentIndex().row() == row)
            selection.clearCurrentIndex();
    }
}

LRESULT ListView::setImages(WPARAM kind, HIMAGELIST images) {
    // The list before goes back to the caller and isn't destroyed here.
    const HIMAGELIST before = std::exchange(imagesOf(kind), images);
    QAbstractItemView& changed =
        kind == LVSIL_SMALL ? static_cast<QAbstractItemView&>(*report_) : *icons_;
    if (images)
        changed.setIconSize(iconSizeOf(images));
    // The rows and cells depend on the size of the pictures, so they are laid out again.
    changed.doItemsLayout();
    return reinterpret_cast<LRESULT>(before);
}

LRESULT ListView::setIconSpacing(LPARAM spacing) {
    const QSize before = icons_->gridSize();
    // The low word is the width, the high word the height; -1 turns the grid off.
    icons_->setGridSize(spacing == -1 ? QSize()
                                      : QSize(LOWORD(static_cast<DWORD_PTR>(spacing)),
                                              HIWORD(static_cast<DWORD_PTR>(spacing))));
    // Without a grid both sides are -1, the words are 0xFFFF each and the answer is -1, which the
    // caller can pass back to have no grid again.
    return MAKELONG(static_cast<WORD>(before.width()), static_cast<WORD>(before.height()));
}

// Made when a program first asks for it, and the same window from then on. The tips of showInfoTip
// go through showTip instead.
HWND ListView::tipWindow() {
    if (!tipWindow_)
        tipWindow_ = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, WS_POPUP, 0, 0, 0, 0,
                                     record.handle, nullptr, nullptr, nullptr);
    return tipWindow_;
}

// One notification for each row whose state isn't what the parent knows: first what was left, then
// what was chosen.
void ListView::tellChanges() {
    // The mark is lowered before anything is told, so a change that the parent makes in its
    // handler raises it anew and is told by that inner call.
    if (!std::exchange(isChanged_, false))
        return;
    std::vector<NMLISTVIEW> changes;
    for (int row = 0; row < model_.rowCount(); ++row) {
        const UINT state = stateOf(row);
        // Updated before the first notification goes out. An inner call thus compares with the new
        // state and tells nothing twice.
        const UINT before = std::exchange(states_[static_cast<std::size_t>(row)], state);
        if (state == before)
            continue;
        NMLISTVIEW change{};
        change.iItem = row;
        change.uNewState = state;
        change.uOldState = before;
        change.uChanged = LVIF_STATE;
        change.lParam = static_cast<LPARAM>(model_.index(row, 0).data(parameterRole).toLongLong());
        changes.push_back(change);
    }
    // From row 5 to row 2 the loop finds 2 first, but the parent hears that 5 was left and then
    // that 2 was chosen. The order within each group stays.
    std::stable_partition(changes.begin(), changes.end(),
                          [](const NMLISTVIEW& change) { return !change.uNewState; });
    for (NMLISTVIEW& change : changes)
        record.notifyParent(change.hdr, LVN_ITEMCHANGED);
}

void ListView::tellClick(UINT code, QPoint place) {
    NMITEMACTIVATE click{};
    const QModelIndex index = view().indexAt(surface().mapFromGlobal(record.toScreen(place)));
    // Beside all items the index is invalid and the row -1, which tells the parent that no item
    // was hit.
    click.iItem = index.row();
    click.iSubItem = index.isValid() ? index.column() : 0;
    click.ptAction = {place.x(), place.y()};
    record.notifyParent(click.hdr, code);
}

// The program may write a tip for the item. Without one a label that is cut short is shown whole.
void ListView::showInfoTip(const QHelpEvent& event) {
    const QModelIndex index = view().indexAt(event.pos());
    if (!index.isValid() || !record.handle)
        return showTip(event.globalPos(), {}, this);
    const QString label = index.data().toString();
    // Only a report cuts labels at the column's edge, so the width that the cell wants is compared
    // with the width it has.
    const bool isCut =
        isReport() && view().sizeHintForIndex(index).width() > view().visualRect(index).width();
    // Filled with zeros, so it reads as an empty text if nobody writes to it.
    std::vector<WCHAR> text(1024);
    if (isCut && extendedListStyle_ & LVS_EX_LABELTIP)
        copyLimited(label, text.data(), static_cast<int>(text.size()));
    if (extendedListStyle_ & LVS_EX_INFOTIP) {
        NMLVGETINFOTIPW tip{};
        // The buffer may already hold the cut label. The program sees it and can keep it or write
        // its own tip over it.
        tip.pszText = text.data();
        tip.cchTextMax = static_cast<int>(text.size());
        tip.iItem = index.row();
        tip.lParam = static_cast<LPARAM>(index.siblingAtColumn(0).data(parameterRole).toLongLong());
        record.notifyParent(tip.hdr, LVN_GETINFOTIPW);
    }
    // Asked again, because the parent may have destroyed the window while it answered.
    if (record.handle)
        showTip(event.globalPos(), QString::fromUtf16(text.data()), view().viewport());
}

// Once for each painting the program is asked whether it wants a say in the items' colours.
void ListView::askForColours() {
    // The program gets a real device context to work with, but nothing of this one pixel is shown;
    // only the colours it sets count.
    const auto surface = std::make_shared<Surface>(QSize(1, 1));
    NMLVCUSTOMDRAW drawing{};
    drawing.nmcd.dwDrawStage = CDDS_PREPAINT;
    drawing.nmcd.hdc = surface->context();
    ItemDelegate& items = isReport() ? reportItems_ : iconItems_;
    // The hook of the last painting goes first, so a program that no longer wants a say isn't
    // asked for each item.
    items.customise = {};
    if (!(record.notifyParent(drawing.nmcd.hdr, NM_CUSTOMDRAW) & CDRF_NOTIFYITEMDRAW))
        return;
    // ItemDelegate::initStyleOption calls this for every item, also when the view measures one.
    // The captured surface keeps the context alive as long as the hook.
    items.customise = [this, surface](QStyleOptionViewItem& option, int row) {
        NMLVCUSTOMDRAW item{};
        item.nmcd.dwDrawStage = CDDS_ITEMPREPAINT;
        item.nmcd.hdc = surface->context();
        item.nmcd.dwItemSpec = static_cast<DWORD_PTR>(row);
        item.nmcd.uItemState = option.state & QStyle::State_Selected ? CDIS_SELECTED : 0;
        const auto role = item.nmcd.uItemState ? QPalette::HighlightedText : QPalette::Text;
        // The present colour goes in, so a program that changes nothing gets the same one back.
        // For a selected item that is the colour of highlighted text.
        item.clrText = colorRefOf(option.palette.color(role).rgb());
        item.clrTextBk = CLR_INVALID;
        record.notifyParent(item.nmcd.hdr, NM_CUSTOMDRAW);
        option.palette.setColor(role, colourOf(item.clrText));
        // CLR_INVALID went in above and still stands if the program set no background.
        if (item.clrTextBk != CLR_INVALID) {
            // Selected items are filled with the highlight, others with the brush, so both take
            // the colour.
            option.palette.setColor(QPalette::Highlight, colourOf(item.clrTextBk));
            option.backgroundBrush = colourOf(item.clrTextBk);
        }
    };
}

const WindowClass listViewClass(u"SysListView32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new ListView(window, parent));
});

}  // namespace
}  // namespace platform
