#include "window/controls/lists/tree_view_component.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "window/controls/control_creation.h"
#include "window/optional_features.h"

TreeViewComponent::Entry splitTreePath(const std::u16string& path) {
    const std::size_t slash = path.rfind(u'/');
    if (slash == std::u16string::npos)
        return {u"", path};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

std::u16string joinTreePath(const TreeViewComponent::Entry& entry) {
    return entry.first.empty() ? entry.second : entry.first + u"/" + entry.second;
}

std::shared_ptr<TreeViewComponent> TreeViewComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, bool rightToLeft, const std::shared_ptr<LocalStorage>& storage) {
    return createControl<TreeViewComponent>(name, placement, parentWindow, coordinator, idPool,
                                            settings, rightToLeft, storage);
}

TreeViewComponent::TreeViewComponent(const std::u16string& name,
                                     const ComponentPlacement& placement, WORD controlId,
                                     HWND parentWindow,
                                     const std::shared_ptr<Coordinator>& coordinator,
                                     const std::shared_ptr<ControlIdPool>& idPool,
                                     MetaDataIF* settings, bool rightToLeft,
                                     const std::shared_ptr<LocalStorage>& storage)
    : GuiComponent(name, placement, controlId, parentWindow, coordinator, idPool, settings,
                   rightToLeft),
      wordings_(settings),
      hasImages_(storage != nullptr) {
    images_.setLocalStorage(storage);
}

HWND TreeViewComponent::createWindow() {
    const HWND window = createChildWindow(
        WC_TREEVIEWW, u"",
        WS_BORDER | WS_GROUP | WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_DISABLEDRAGDROP);
    applyWindowTheme(window, u"explorer", nullptr);
    images_.attachWindow(window);
    return window;
}

bool TreeViewComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                            LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    const bool isSelection =
        message == WM_NOTIFY && LOWORD(wParam) == getControlId() && isEnabled() &&
        reinterpret_cast<const NMHDR*>(lParam)->code == TVN_SELCHANGEDW && coordinator();
    if (isSelection)
        updateCoordinator();
    return isSelection;
}

void TreeViewComponent::clearItems() {
    SendMessageW(getWindow(), TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
    items_.clear();
    lastTopItem_ = nullptr;
}

void TreeViewComponent::addItem(const std::u16string& parentPath, const std::u16string& name,
                                const std::u16string& text) {
    std::u16string shown = text;
    TVINSERTSTRUCTW insertion{};
    insertion.hInsertAfter = TVI_LAST;
    insertion.item.mask = TVIF_TEXT;
    insertion.item.pszText = shown.data();
    if (hasImages_) {
        const int image = getImageIndex(parentPath, name);
        if (image != ItemImageHolder::noImage &&
            !SendMessageW(getWindow(), TVM_GETIMAGELIST, TVSIL_NORMAL, 0))
            SendMessageW(getWindow(), TVM_SETIMAGELIST, TVSIL_NORMAL,
                         reinterpret_cast<LPARAM>(images_.getImageList()));
        insertion.item.mask |= TVIF_IMAGE | TVIF_SELECTEDIMAGE;
        insertion.item.iImage = image;
        insertion.item.iSelectedImage = image;
    }
    const auto parent = parentPath.empty() ? items_.end() : items_.find(splitTreePath(parentPath));
    insertion.hParent = parent == items_.end() ? TVI_ROOT : parent->second;

    const auto item = reinterpret_cast<HTREEITEM>(
        SendMessageW(getWindow(), TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insertion)));
    if (parentPath.empty()) {
        lastTopItem_ = item;
    } else {
        SendMessageW(getWindow(), TVM_EXPAND, TVE_EXPAND,
                     reinterpret_cast<LPARAM>(insertion.hParent));
        SendMessageW(getWindow(), TVM_SELECTITEM, TVGN_FIRSTVISIBLE,
                     reinterpret_cast<LPARAM>(lastTopItem_));
    }
    items_.emplace(Entry(parentPath, name), item);
}

void TreeViewComponent::addItemByValue(const std::u16string& parentPath,
                                       const std::u16string& name) {
    const std::u16string key = replaceChar(joinTreePath({parentPath, name}), u'/', u'_');
    addItem(parentPath, name, wordings_.elementWording(getName(), key));
}

int TreeViewComponent::getImageIndex(std::u16string parentPath, std::u16string name) {
    while (!name.empty()) {
        const std::u16string key = replaceChar(joinTreePath({parentPath, name}), u'/', u'_');
        const int image = images_.getImageIndex(getName(), key, false, isRightToLeft());
        if (image != ItemImageHolder::noImage)
            return image;
        std::tie(parentPath, name) = splitTreePath(parentPath);
    }
    return ItemImageHolder::noImage;
}

void TreeViewComponent::selectItem(const std::u16string& parentPath, const std::u16string& name) {
    if (const auto item = items_.find({parentPath, name}); item != items_.end())
        SendMessageW(getWindow(), TVM_SELECTITEM, TVGN_CARET,
                     reinterpret_cast<LPARAM>(item->second));
}

TreeViewComponent::Entry TreeViewComponent::getSelectedItem() const {
    const auto selected =
        reinterpret_cast<HTREEITEM>(SendMessageW(getWindow(), TVM_GETNEXTITEM, TVGN_CARET, 0));
    const auto item = std::ranges::find_if(
        items_, [&](const auto& entry) { return entry.second && entry.second == selected; });
    return item == items_.end() ? Entry() : item->first;
}
