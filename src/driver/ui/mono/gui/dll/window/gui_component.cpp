/*
 * Ties a control to one child window that is made late, moved, shown and finally destroyed with
 * it. Place, style, text and display state are kept in the object, so they can be set at any time
 * and take effect when realize makes the window. Messages arrive in two ways: the screen offers
 * its own through handleParentMessage, while those to the control's window reach windowProcedure
 * once it is subclassed. Subclassing happens only when a handler or an interception asks for it.
 */
#include "window/gui_component.h"

#include "foundation/capabilities/lang_db_if.h"
#include "script/di/bound_action.h"
#include "window/coordinator.h"
#include "window/dialog_base_units.h"
#include "window/gui_container.h"
#include "window/screen.h"
#include "window/window_object.h"
#include "window/wordings.h"

namespace {

// From screen coordinates to the parent's client area. Given exactly two points, MapWindowPoints
// treats them as a rectangle and keeps left and right in order when the parent is mirrored.
RECT getRectIn(HWND parent, HWND window) {
    RECT area{};
    GetWindowRect(window, &area);
    MapWindowPoints(nullptr, parent, reinterpret_cast<POINT*>(&area), 2);
    return area;
}

}  // namespace

// Style and background pass unchanged. Apply this once only, as a second call would scale the
// pixels again.
ComponentPlacement ComponentPlacement::toPixels() const {
    return {scaleByBaseUnitsX(x),
            scaleByBaseUnitsY(y),
            scaleByBaseUnitsX(width),
            scaleByBaseUnitsY(height),
            style,
            background};
}

// Makes no window. The placement is scaled here, and from then on placement_ is in pixels.
GuiComponent::GuiComponent(std::u16string name, const ComponentPlacement& placement, WORD controlId,
                           HWND parentWindow, std::weak_ptr<Coordinator> coordinator,
                           std::shared_ptr<ControlIdPool> idPool, MetaDataIF* settings,
                           bool rightToLeft, std::u16string wordingKey)
    : coordinator_(std::move(coordinator)),
      parentWindow_(parentWindow),
      placement_(placement.toPixels()),
      controlId_(controlId),
      name_(std::move(name)),
      idPool_(std::move(idPool)),
      settings_(settings),
      rightToLeft_(rightToLeft),
      wordingKey_(std::move(wordingKey)) {}

GuiComponent::~GuiComponent() {
    // Identifiers that the creator chose itself were never the pool's.
    if (idPool_ && controlId_ >= firstControlId && controlId_ <= lastControlId)
        idPool_->release(controlId_);
    // Must come before DestroyWindow, which sends further messages: they would otherwise reach
    // windowProcedure and an object that is half gone.
    unsubclass();
    if (window_)
        DestroyWindow(window_);
}

bool GuiComponent::handleParentMessage(HWND, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result) {
    // The low word names the control, the high word what happened to it. While the component is
    // disabled or hidden, the message counts as not handled.
    if (message == WM_COMMAND && LOWORD(wParam) == controlId_ && isEnabled()) {
        onCommand(HIWORD(wParam));
        result = 0;
        return true;
    }
    // Windows asks the parent for the colours of a static control: the brush fills its background,
    // SetBkColor sets what lies behind the letters. The brush is used after the return, so the
    // component keeps it instead of making one per message.
    if (message == WM_CTLCOLORSTATIC && window_ && reinterpret_cast<HWND>(lParam) == window_ &&
        placement_.background && !transparent_) {
        if (!backgroundBrush_)
            backgroundBrush_.reset(CreateSolidBrush(*placement_.background));
        SetBkColor(reinterpret_cast<HDC>(wParam), *placement_.background);
        result = reinterpret_cast<LRESULT>(backgroundBrush_.get());
        return true;
    }
    return false;
}

// All four edges count as inside: with left 10 and right 30, x = 30 is a hit and 31 isn't.
bool GuiComponent::hitTest(LONG x, LONG y) {
    if (!window_)
        return false;
    const RECT area = getRectIn(parentWindow_, window_);
    return x >= area.left && x <= area.right && y >= area.top && y <= area.bottom;
}

void GuiComponent::refreshText() {
    realize();
    const std::u16string& key = wordingKey_.empty() ? name_ : wordingKey_;
    // The wording is looked up only while there is no text, and is then kept. A text from setText
    // therefore wins, and setting an empty one makes the next refresh look again. The key itself
    // is the last resort.
    if (text_.empty())
        text_ = getWording(settings_, key, wordingVariant_ ? DWORD{rawWording} : 0);
    if (text_.empty())
        text_ = key;
    if (window_)
        SetWindowTextW(window_, text_.c_str());
}

void GuiComponent::invalidate(bool erase) {
    if (window_)
        invalidateScreenArea(parentWindow_, getRectIn(parentWindow_, window_), erase);
}

// The placement is changed even without a window, so that one made later starts at the new place.
void GuiComponent::moveBy(LONG dx, LONG dy) {
    placement_.x += dx;
    placement_.y += dy;
    if (window_)
        SetWindowPos(window_, nullptr, placement_.x, placement_.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
}

void GuiComponent::realize() {
    if (!window_) {
        window_ = createWindow();
        // A new control starts with the system font; this gives it the one its parent uses.
        if (window_)
            SendMessageW(window_, WM_SETFONT, SendMessageW(parentWindow_, WM_GETFONT, 0, 0), TRUE);
        // Handlers and interceptions may have been added before there was a window, when subclass
        // could do nothing. This makes up for it.
        if (!handlers_.empty() || !intercepted_.empty())
            subclass();
    }
    // Only the step from inactive to active touches the screen, so calling realize again on a
    // shown component doesn't make it flicker.
    if (window_ && !active_) {
        applyDisplayState();
        invalidate(true);
    }
    active_ = true;
}

// Leaves state_ alone, which is how the next realize knows whether to show the control enabled,
// disabled or not at all.
void GuiComponent::deactivate() {
    if (window_ && active_) {
        EnableWindow(window_, FALSE);
        ShowWindow(window_, SW_HIDE);
        invalidate(true);
    }
    active_ = false;
}

void GuiComponent::hide() {
    changeState(DisplayState::Hidden);
}

void GuiComponent::enable() {
    changeState(DisplayState::Enabled);
}

// A component that is hidden before it was realized, or while deactivated, does become disabled
// and will then be shown. The flag has no effect here.
void GuiComponent::disable(bool) {
    // What is hidden on the screen stays so.
    if (!window_ || !active_ || state_ != DisplayState::Hidden)
        changeState(DisplayState::Disabled);
}

// The new state is recorded in any case. Without a window on the screen it waits for realize,
// which applies it.
void GuiComponent::changeState(DisplayState state) {
    const bool changed = state_ != state;
    state_ = state;
    if (changed && window_ && active_) {
        applyDisplayState();
        invalidate(true);
    }
}

// A hidden window is disabled as well, since only Enabled lets it take input.
void GuiComponent::applyDisplayState() {
    ShowWindow(window_, state_ == DisplayState::Hidden ? SW_HIDE : SW_SHOWNORMAL);
    EnableWindow(window_, state_ == DisplayState::Enabled);
}

void GuiComponent::setText(const std::u16string& text) {
    text_ = text;
    if (window_)
        SetWindowTextW(window_, text_.c_str());
}

bool GuiComponent::setFocus() {
    if (!isEnabled())
        return false;
    SetFocus(window_);
    return true;
}

// Without `after` the container is asked for what follows this component. With one, a plain
// component does nothing, having no children to search.
void GuiComponent::focusNext(const std::shared_ptr<GuiComponent>& after) {
    const std::shared_ptr<GuiContainer> container = getParentContainer();
    if (!after && container)
        container->focusNext(shared_from_this());
}

void GuiComponent::setSize(LONG width, LONG height) {
    placement_.width = scaleByBaseUnitsX(width);
    placement_.height = scaleByBaseUnitsY(height);
    if (window_)
        SetWindowPos(window_, nullptr, 0, 0, placement_.width, placement_.height,
                     SWP_NOMOVE | SWP_NOZORDER);
}

// Taken from the kept placement, not measured from the window as in hitTest.
RECT GuiComponent::getBounds() {
    if (!active_ || isHidden() || placement_.width < 1 || placement_.height < 1)
        return {};
    return placement_.toRect();
}

void GuiComponent::setStyle(DWORD bits, bool replace) {
    placement_.style = replace ? bits : placement_.style | bits;
    if (!window_)
        return;
    // The live window has bits that placement_.style lacks, such as WS_CHILD from its creation, so
    // new bits are added to what it has now. With replace the given bits are all that remains, so
    // they must include those as well.
    const DWORD current = static_cast<DWORD>(GetWindowLongPtrW(window_, GWL_STYLE));
    SetWindowLongPtrW(window_, GWL_STYLE, replace ? bits : current | bits);
}

void GuiComponent::clearStyle(DWORD bits) {
    if (window_)
        SetWindowLongPtrW(window_, GWL_STYLE,
                          GetWindowLongPtrW(window_, GWL_STYLE) & ~LONG_PTR{bits});
}

std::shared_ptr<GuiComponent> GuiComponent::findComponent(const std::u16string& className,
                                                          const std::u16string& name) {
    const bool found =
        (name.empty() || name == name_) && (className.empty() || className == getClassName());
    return found ? shared_from_this() : nullptr;
}

// The name is compared with the component's own, but the class name with the coordinator's.
std::shared_ptr<Coordinator> GuiComponent::findCoordinator(const std::u16string& className,
                                                           const std::u16string& name) {
    const std::shared_ptr<Coordinator> coordinator = coordinator_.lock();
    const bool found = coordinator && (name.empty() || name == name_) &&
                       (className.empty() || className == coordinator->getClassName());
    return found ? coordinator : nullptr;
}

std::u16string GuiComponent::getNameOfWindow(HWND window) {
    return window && window == window_ ? name_ : u"";
}

void GuiComponent::addMessageHandler(MessagePredicate predicate,
                                     const std::shared_ptr<Updatable>& handler) {
    subclass();
    // Anything but an action is held weakly only. keptAction is never called; it just keeps the
    // action alive so that the weak pointer can still be locked.
    handlers_.push_back({predicate, handler, std::dynamic_pointer_cast<Action>(handler)});
}

// Handlers still run for an intercepted message. A second call for the same message replaces the
// answer.
void GuiComponent::interceptMessage(UINT message, LRESULT answer) {
    subclass();
    intercepted_[message] = answer;
}

void GuiComponent::setParentContainer(const std::shared_ptr<GuiContainer>& container) {
    parentContainer_ = container;
}

std::shared_ptr<GuiContainer> GuiComponent::getParentContainer() const {
    return parentContainer_.lock();
}

// For a child window the menu parameter carries the identifier, which comes back in WM_COMMAND and
// is matched in handleParentMessage. The window starts out visible; realize then applies the
// display state.
HWND GuiComponent::createChildWindow(const WCHAR* windowClass, const WCHAR* text, DWORD style,
                                     DWORD extendedStyle) {
    return CreateWindowExW(WS_EX_NOPARENTNOTIFY | extendedStyle, windowClass, text,
                           WS_CHILD | WS_VISIBLE | placement_.style | style, placement_.x,
                           placement_.y, placement_.width, placement_.height, parentWindow_,
                           reinterpret_cast<HMENU>(ULONG_PTR{controlId_}), nullptr, nullptr);
}

void GuiComponent::updateCoordinator() {
    if (const std::shared_ptr<Coordinator> coordinator = coordinator_.lock())
        coordinator->update();
}

void GuiComponent::subclass() {
    // Subclassing twice would store windowProcedure as its own predecessor, and each message would
    // call itself without end.
    if (!window_ || previousProcedure_)
        return;
    previousProcedure_ = GetWindowLongPtrW(window_, GWLP_WNDPROC);
    // The object must be in place before the procedure is, because windowProcedure answers 0 to
    // everything while it finds none.
    setWindowObject(window_, this);
    SetWindowLongPtrW(window_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(windowProcedure));
}

void GuiComponent::unsubclass() {
    if (window_ && previousProcedure_) {
        SetWindowLongPtrW(window_, GWLP_WNDPROC, previousProcedure_);
        setWindowObject(window_, nullptr);
    }
    previousProcedure_ = 0;
}

LRESULT CALLBACK GuiComponent::windowProcedure(HWND window, UINT message, WPARAM wParam,
                                               LPARAM lParam) {
    auto* component = getWindowObject<GuiComponent>(window);
    LRESULT result = 0;
    if (!component)
        return result;
    // Keeps the component alive if a handler ends the screen that holds it. Going through the weak
    // pointer gives null instead of an exception when no shared pointer owns it.
    const std::shared_ptr<GuiComponent> self = component->weak_from_this().lock();
    try {
        if (const auto known = component->intercepted_.find(message);
            known != component->intercepted_.end()) {
            result = known->second;
        } else if (component->previousProcedure_) {
            result = CallWindowProcW(reinterpret_cast<WNDPROC>(component->previousProcedure_),
                                     window, message, wParam, lParam);
        }
        // Comes after the control has dealt with the message, so handlers find its new state. They
        // can't change the answer.
        component->runHandlers(window, message, wParam, lParam);
    } catch (...) {
        // Nothing may pass the system's frames.
    }
    return result;
}

void GuiComponent::runHandlers(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // A handler may add others, and may end the window.
    for (std::size_t i = 0; i < handlers_.size() && window_ == window; ++i) {
        if (!handlers_[i].predicate(message, wParam, lParam))
            continue;
        if (const std::shared_ptr<Updatable> handler = handlers_[i].handler.lock())
            handler->update();
        // The system may have destroyed the window during the update while window_ still holds its
        // handle, so the loop condition alone wouldn't notice.
        if (!IsWindow(window))
            return;
    }
}
