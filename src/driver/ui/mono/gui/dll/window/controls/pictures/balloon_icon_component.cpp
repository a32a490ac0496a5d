#include "window/controls/pictures/balloon_icon_component.h"

#include <commctrl.h>

#include "script/di/bound_action.h"
#include "window/controls/control_creation.h"
#include "window/controls/pictures/hand_cursor.h"

namespace {

bool isMouseMessage(UINT message, WPARAM, LPARAM) {
    return message == WM_SETCURSOR || (message >= WM_MOUSEMOVE && message <= WM_RBUTTONDBLCLK);
}

bool isResized(UINT message, WPARAM, LPARAM) {
    return message == WM_SIZE;
}

}  // namespace

std::shared_ptr<BalloonIconComponent> BalloonIconComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, bool isExplicit) {
    auto component = createControl<BalloonIconComponent>(name, placement, parentWindow, coordinator,
                                                         idPool, settings);
    component->setPicture(storage, u"balloon", true, false);
    component->setMargin(1);
    component->isExplicit_ = isExplicit;
    // Until there is something to tell.
    component->hide();
    component->addMessageHandler(
        isMouseMessage,
        makeBoundAction(component, [](BalloonIconComponent&) { showHandCursor(); }));
    component->interceptMessage(WM_SETCURSOR);
    // Enter presses it, as it does other buttons. Its style stays: it is drawn here.
    component->interceptMessage(WM_GETDLGCODE, DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON);
    component->interceptMessage(BM_SETSTYLE);
    return component;
}

HWND BalloonIconComponent::createWindow() {
    return createChildWindow(WC_BUTTONW, u"", WS_GROUP | WS_TABSTOP | BS_NOTIFY | BS_OWNERDRAW);
}

bool BalloonIconComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                               LPARAM lParam, LRESULT& result) {
    // A dotted line would be lost on so small a picture.
    if (message == WM_DRAWITEM) {
        const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
        if (item.CtlID == getControlId() && item.itemState & ODS_FOCUS)
            FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_HIGHLIGHT));
    }
    return ImageBoxComponent::handleParentMessage(parent, message, wParam, lParam, result);
}

void BalloonIconComponent::onCommand(WORD notification) {
    if (notification == BN_CLICKED)
        updateCoordinator();
}

void BalloonIconComponent::enable() {
    if (!isExplicit_)
        hide();
}

void BalloonIconComponent::disable(bool flag) {
    if (flag)
        hide();
    else if (!isExplicit_)
        ImageBoxComponent::enable();
}

void BalloonIconComponent::showIcon() {
    if (isExplicit_)
        ImageBoxComponent::enable();
}

void BalloonIconComponent::hideIcon() {
    if (isExplicit_)
        hide();
}

void BalloonIconComponent::attachTo(const std::shared_ptr<GuiComponent>& component) {
    anchor_ = component;
    if (component)
        component->addMessageHandler(
            isResized,
            makeBoundAction(std::static_pointer_cast<BalloonIconComponent>(shared_from_this()),
                            [](BalloonIconComponent& icon) { icon.followAnchor(); }));
}

void BalloonIconComponent::followAnchor() {
    const RECT anchor = anchor_->getBounds();
    const LONG top = (anchor.top + anchor.bottom - placement().height) / 2;
    if (top != placement().y)
        moveBy(0, top - placement().y);
}
