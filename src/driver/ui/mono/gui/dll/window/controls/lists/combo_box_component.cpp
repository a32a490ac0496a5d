#include "window/controls/lists/combo_box_component.h"

#include <algorithm>

#include "script/di/bound_action.h"
#include "window/controls/control_creation.h"
#include "window/text_measure.h"

namespace {

// Room for the dropped list.
constexpr LONG droppedHeight = 512;
constexpr LONG textMargin = 7;
constexpr LONG scrollBarWidth = 17;
constexpr LONG iconMargin = 4;

bool isResized(UINT message, WPARAM, LPARAM) {
    return message == WM_SIZE;
}

}  // namespace

ComboBoxComponent::ComboBoxComponent(const std::u16string& name,
                                     const ComponentPlacement& placement, WORD controlId,
                                     HWND parentWindow,
                                     const std::shared_ptr<Coordinator>& coordinator,
                                     const std::shared_ptr<ControlIdPool>& idPool,
                                     MetaDataIF* settings,
                                     const std::shared_ptr<LocalStorage>& storage, bool rightToLeft)
    : GuiComponent(name, placement, controlId, parentWindow, coordinator, idPool, settings,
                   rightToLeft),
      wordings_(settings) {
    images_.setLocalStorage(storage);
}

template <class Component>
std::shared_ptr<Component> ComboBoxComponent::createComboBox(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, bool rightToLeft) {
    auto component = createControl<Component>(name, placement, parentWindow, coordinator, idPool,
                                              settings, storage, rightToLeft);
    // First of all handlers: the others ask for the new bounds.
    component->addMessageHandler(
        isResized, makeBoundAction(component, [](ComboBoxComponent& box) { box.updateHeight(); }));
    return component;
}

std::shared_ptr<ComboBoxComponent> ComboBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, bool rightToLeft) {
    return createComboBox<ComboBoxComponent>(name, placement, parentWindow, coordinator, idPool,
                                             settings, storage, rightToLeft);
}

std::shared_ptr<ComboBoxOverlayComponent> ComboBoxOverlayComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, bool rightToLeft) {
    return createComboBox<ComboBoxOverlayComponent>(name, placement, parentWindow, coordinator,
                                                    idPool, settings, storage, rightToLeft);
}

std::u16string ComboBoxOverlayComponent::getImageKey(const std::u16string& value) const {
    return value.starts_with(u"shared_") ? u"shared_pow_namelist" : u"";
}

HWND ComboBoxComponent::createWindow() {
    const HWND window = createChildWindow(WC_COMBOBOXEXW, u"",
                                          WS_BORDER | WS_GROUP | WS_TABSTOP | CBS_DROPDOWNLIST);
    SetWindowPos(window, nullptr, 0, 0, placement().width, droppedHeight,
                 SWP_NOMOVE | SWP_NOZORDER);
    inner_ = reinterpret_cast<HWND>(SendMessageW(window, CBEM_GETCOMBOCONTROL, 0, 0));
    images_.attachWindow(inner_);
    return window;
}

// The entries are the text.
void ComboBoxComponent::refreshText() {
    realize();
    updateHeight();
}

void ComboBoxComponent::updateHeight() {
    RECT area;
    if (!GetWindowRect(inner_, &area))
        return;
    ComponentPlacement place = placement();
    place.height = area.bottom - area.top;
    setPlacement(place);
}

void ComboBoxComponent::clearItems() {
    SendMessageW(getWindow(), CB_RESETCONTENT, 0, 0);
    keys_.clear();
    widestText_ = 0;
}

int ComboBoxComponent::getImageIndex(const std::u16string& value) {
    return images_.getImageIndex(getName(), value, !isEnabled(), isRightToLeft(),
                                 getImageKey(value));
}

void ComboBoxComponent::addItem(const std::u16string& value, const std::u16string& text) {
    const int image = getImageIndex(value);
    if (image != ItemImageHolder::noImage && !SendMessageW(getWindow(), CBEM_GETIMAGELIST, 0, 0))
        SendMessageW(getWindow(), CBEM_SETIMAGELIST, 0,
                     reinterpret_cast<LPARAM>(images_.getImageList()));
    widestText_ = std::max(widestText_, measureTextExtent(text, getWindow(), false).cx);

    std::u16string shown = text;
    COMBOBOXEXITEMW item{};
    item.mask = CBEIF_TEXT;
    if (image != ItemImageHolder::noImage)
        item.mask |= CBEIF_IMAGE | CBEIF_SELECTEDIMAGE;
    item.iItem = -1;
    item.pszText = shown.data();
    item.iImage = image;
    item.iSelectedImage = image;
    const LRESULT index =
        SendMessageW(getWindow(), CBEM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item));
    SendMessageW(getWindow(), CB_SETITEMDATA, index, keys_.idOf(value));
}

void ComboBoxComponent::addValue(const std::u16string& value) {
    addItem(value, wordings_.elementWording(getName(), value));
}

void ComboBoxComponent::selectValue(const std::u16string& value) {
    int selected = 0;
    if (!value.empty()) {
        const LONG key = keys_.idOf(value);
        const LRESULT current = SendMessageW(getWindow(), CB_GETCURSEL, 0, 0);
        if (SendMessageW(getWindow(), CB_GETITEMDATA, current, 0) == key)
            return;
        const int count = static_cast<int>(SendMessageW(getWindow(), CB_GETCOUNT, 0, 0));
        for (int index = 0; index < count; ++index) {
            if (SendMessageW(getWindow(), CB_GETITEMDATA, index, 0) == key) {
                selected = index;
                break;
            }
        }
    }
    SendMessageW(getWindow(), CB_SETCURSEL, selected, 0);
    updateHeight();
}

std::u16string ComboBoxComponent::selectedValue() const {
    const LRESULT index = SendMessageW(getWindow(), CB_GETCURSEL, 0, 0);
    return keys_.textOf(static_cast<LONG>(SendMessageW(getWindow(), CB_GETITEMDATA, index, 0)));
}

void ComboBoxComponent::selectNext() {
    if (!coordinator() || !isEnabled())
        return;
    const LRESULT count = SendMessageW(getWindow(), CB_GETCOUNT, 0, 0);
    const LRESULT next = SendMessageW(getWindow(), CB_GETCURSEL, 0, 0) + 1;
    SendMessageW(getWindow(), CB_SETCURSEL, next < count ? next : 0, 0);
    setFocus();
    updateCoordinator();
}

bool ComboBoxComponent::setFocus() {
    if (!inner_ || !isEnabled())
        return false;
    SetFocus(inner_);
    return true;
}

std::u16string ComboBoxComponent::getNameOfWindow(HWND window) {
    return window && window == inner_ ? getName() : GuiComponent::getNameOfWindow(window);
}

void ComboBoxComponent::onCommand(WORD notification) {
    switch (notification) {
        case CBN_SELCHANGE:
            updateCoordinator();
            break;
        case CBN_DROPDOWN:
            sizeDroppedList();
            break;
        case CBN_CLOSEUP:
            invalidate(true);
            break;
        default:
            break;
    }
}

// The list is as wide as its texts, even where the box is narrower.
void ComboBoxComponent::sizeDroppedList() {
    const auto itemHeight = static_cast<LONG>(SendMessageW(getWindow(), CB_GETITEMHEIGHT, 0, 0));
    const auto count = static_cast<LONG>(SendMessageW(getWindow(), CB_GETCOUNT, 0, 0));
    const ComponentPlacement& place = placement();
    const LONG height =
        count ? droppedHeight : place.height + GetSystemMetrics(SM_CYEDGE) + itemHeight;
    SetWindowPos(inner_, nullptr, 0, 0, place.width, height, SWP_NOMOVE | SWP_NOZORDER);

    RECT dropped{};
    SendMessageW(getWindow(), CB_GETDROPPEDCONTROLRECT, 0, reinterpret_cast<LPARAM>(&dropped));
    const LONG listHeight = dropped.bottom - dropped.top - place.height;
    LONG width = widestText_ + textMargin;
    if (itemHeight > 0 && listHeight / itemHeight < count)
        width += scrollBarWidth;
    if (const std::optional<SIZE> icon = images_.getIconSize())
        width += icon->cx + iconMargin;
    if (place.width < width)
        SendMessageW(getWindow(), CB_SETDROPPEDWIDTH, width, 0);
}
