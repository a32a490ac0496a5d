#include "window/sub_screens/sub_screen_base.h"

#include <commctrl.h>

#include "foundation/system/scope_guard.h"
#include "script/di/bound_action.h"
#include "window/application.h"
#include "window/command_invoker.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/controls/scroll_box_component.h"
#include "window/controls/text/static_component.h"
#include "window/dialog_base_units.h"
#include "window/optional_features.h"
#include "window/sub_screens/sub_screen_scroll_coordinator.h"
#include "window/window_object.h"
#include "window/wordings.h"

namespace {

// In layout units.
constexpr LONG titleHeight = 30;
constexpr LONG scrollBarWidth = 17;
constexpr LONG restoreRowHeight = 26;
// In pixels: a step of the scroll bar, and what is left free above a control that scrolls in.
constexpr LONG scrollStep = 25;
constexpr LONG bottomMargin = 10;

constexpr int tabBody = 10;

bool isFocusReceived(UINT message, WPARAM, LPARAM) {
    return message == WM_SETFOCUS;
}

// Directly in front of it, in the order of the windows.
void putBehind(HWND window, HWND front) {
    if (window && front)
        SetWindowPos(window, front, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}

HWND getWindowOf(const std::shared_ptr<GuiComponent>& component) {
    return component ? component->getWindow() : nullptr;
}

}  // namespace

SubScreenBase::SubScreenBase(const GuiEnvironment& environment, const ComponentPlacement& area,
                             const std::shared_ptr<Screen>& parent,
                             const std::shared_ptr<ControlIdPool>& idPool, DWORD flags,
                             bool buildByHand)
    : Screen(u"", environment, u"Screen::SubScreen", buildByHand), parent_(parent), flags_(flags) {
    setIdPool(idPool);
    // The frame's edges stand outside.
    designArea_ = {area.x + 1, area.y, area.width - 2, area.height, 0, {}};
    area_ = {scaleByBaseUnitsX(area.x) + 1,
             scaleByBaseUnitsY(area.y),
             scaleByBaseUnitsX(area.width) - 2,
             scaleByBaseUnitsY(area.height),
             0,
             {}};
}

SubScreenBase::~SubScreenBase() {
    destroyContext();
    destroyContainerWindow(content_);
    destroyContainerWindow(container_);
}

void SubScreenBase::realize() {
    if (const std::shared_ptr<Screen> parent = parent_.lock())
        pageWindow_ = parent->getWindow();
    if (flags_ & subScreenTitleBar) {
        const LONG height = scaleByBaseUnitsY(titleHeight);
        area_.y += height;
        area_.height -= height;
        designArea_.y += titleHeight;
        designArea_.height -= titleHeight;
    }
    if (flags_ & subScreenFrameEdge) {
        const ComponentPlacement edge{designArea_.x - 1,
                                      designArea_.y - 1,
                                      designArea_.width + 2,
                                      designArea_.height + 2,
                                      0,
                                      {}};
        frame_ = StaticComponent::create(u"", edge, pageWindow_, idPool(), settings(),
                                         StaticComponent::Kind::Frame, u"", false);
        if (frame_)
            frame_->refreshText();
    }
    container_ = createContainerWindow(pageWindow_, area_.toRect());
    content_ = createContainerWindow(container_.window, {0, 0, area_.width, area_.height});
    setWindow(content_.window);
    createScrollBar();
    updateThemedBrush();
}

void SubScreenBase::createScrollBar() {
    scrollCoordinator_ = std::make_shared<ScrollCoordinator>();
    const ComponentPlacement placement{designArea_.x + designArea_.width - scrollBarWidth,
                                       designArea_.y,
                                       scrollBarWidth,
                                       designArea_.height,
                                       SBS_VERT,
                                       {}};
    scrollBar_ = ScrollBoxComponent::create(u"", placement, {}, pageWindow_, scrollCoordinator_,
                                            idPool(), settings(), true);
    if (!scrollBar_)
        return;
    scrollCoordinator_->attachComponent(scrollBar_);
    scrollCoordinator_->attachScreen(std::static_pointer_cast<SubScreenBase>(shared_from_this()));
    scrollBar_->refreshText();
    scrollBar_->clearStyle(WS_TABSTOP);
    scrollBar_->setScrollTarget(container_.window);
}

SubScreenBase::Container SubScreenBase::createContainerWindow(HWND parent, const RECT& area) {
    const HWND window = CreateWindowExW(WS_EX_CONTROLPARENT | WS_EX_NOPARENTNOTIFY, WC_STATICW, u"",
                                        WS_CHILD | WS_VISIBLE | WS_GROUP | WS_TABSTOP, area.left,
                                        area.top, area.right - area.left, area.bottom - area.top,
                                        parent, nullptr, nullptr, nullptr);
    if (!window)
        return {};
    SendMessageW(window, WM_SETFONT, SendMessageW(parent, WM_GETFONT, 0, 0), TRUE);
    const LONG_PTR previous = GetWindowLongPtrW(window, GWLP_WNDPROC);
    setWindowObject(window, this);
    SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(windowProcedure));
    return {window, previous};
}

void SubScreenBase::destroyContainerWindow(Container& container) {
    if (!container.window)
        return;
    SetWindowLongPtrW(container.window, GWLP_WNDPROC, container.previousProcedure);
    setWindowObject(container.window, nullptr);
    DestroyWindow(container.window);
    container = {};
}

LRESULT CALLBACK SubScreenBase::windowProcedure(HWND window, UINT message, WPARAM wParam,
                                                LPARAM lParam) {
    auto* screen = getWindowObject<SubScreenBase>(window);
    if (!screen)
        return 0;
    const std::shared_ptr<Screen> self = screen->weak_from_this().lock();
    try {
        return screen->handleWindowMessage(window, message, wParam, lParam);
    } catch (...) {
        // Nothing may pass the system's frames.
        return 0;
    }
}

// What a control tells its parent climbs to the page, whose components pass it on to this screen.
LRESULT SubScreenBase::handleWindowMessage(HWND window, UINT message, WPARAM wParam,
                                           LPARAM lParam) {
    const bool isContent = window == content_.window;
    const Container& own = isContent ? content_ : container_;
    switch (message) {
        case WM_CHANGEUISTATE:
        case WM_UPDATEUISTATE:
        case WM_QUERYUISTATE:
        // The end of this window isn't the page's.
        case WM_DESTROY:
        case WM_NCDESTROY:
            return CallWindowProcW(reinterpret_cast<WNDPROC>(own.previousProcedure), window,
                                   message, wParam, lParam);
        case WM_PAINT: {
            PAINTSTRUCT paint{};
            const HDC context = BeginPaint(window, &paint);
            const ScopeGuard endPaint([&] { EndPaint(window, &paint); });
            const std::shared_ptr<GuiComponent> root = getRootComponent();
            if (isContent && root)
                root->paint(context);
            return 0;
        }
        case WM_ERASEBKGND:
            if (isContent)
                eraseBackground(reinterpret_cast<HDC>(wParam));
            return 1;
        case WM_MOUSEWHEEL: {
            LRESULT result = 0;
            const std::shared_ptr<ScrollBoxComponent> scrollBar = scrollBar_;
            if (scrollBar && scrollBar->isEnabled())
                scrollBar->handleParentMessage(scrollBar->getWindow(), message, wParam, lParam,
                                               result);
            return result;
        }
        case WM_THEMECHANGED:
            updateThemedBrush();
            return 0;
        default:
            return SendMessageW(isContent ? container_.window : pageWindow_, message, wParam,
                                lParam);
    }
}

void SubScreenBase::eraseBackground(HDC context) {
    SetBrushOrgEx(context, 0, -scrollOffset_, nullptr);
    const RECT visible{0, -scrollOffset_, area_.width, contentHeight_ - scrollOffset_};
    FillRect(context, &visible,
             themedBrush_ ? themedBrush_.get() : GetSysColorBrush(COLOR_BTNFACE));
}

bool SubScreenBase::handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                        LRESULT& result) {
    const std::shared_ptr<PushButtonComponent> button = restoreButton_;
    const std::shared_ptr<ScrollBoxComponent> scrollBar = scrollBar_;
    const bool byButton =
        button && button->handleParentMessage(window, message, wParam, lParam, result);
    const bool byScrollBar =
        scrollBar && scrollBar->handleParentMessage(window, message, wParam, lParam, result);
    return byButton || byScrollBar;
}

void SubScreenBase::showSubScreen(const std::u16string& name) {
    if (name == getName())
        return;
    const std::shared_ptr<Screen> parent = parent_.lock();
    const bool containsItself = parent && parent->isWithin(name);
    setName(containsItself ? u"" : name);
    rebuild();
    if (scrollBar_)
        scrollBar_->invalidate(true);
    // For the author of the package, as syntax errors are.
    if (containsItself)
        warn(u"The sub-screen \"" + name + u"\" contains itself.");
}

void SubScreenBase::rebuild() {
    const std::shared_ptr<Screen> self = shared_from_this();
    lockUpdate(true);
    const ScopeGuard unlock([this] { lockUpdate(false); });
    store(true);
    {
        setBusy(true);
        const ScopeGuard unbusy([this] { setBusy(false); });
        commitValues();
        priorValues_ = getPriorValues();
        destroyContext();
        actCreateScreenContext(content_.window);
        if (restoreButton_)
            restoreButton_->refreshText();
        startComponents();
    }
    if (const std::shared_ptr<Application> application = getApplication())
        application->update(true, false);
    if (isReadOnly())
        makeReadOnly();
    const RECT content{0, 0, area_.width, contentHeight_};
    InvalidateRect(content_.window, &content, TRUE);
    if (flags_ & subScreenTitleBar) {
        const RECT title{area_.x - 1, area_.y - scaleByBaseUnitsY(titleHeight),
                         area_.x + area_.width + 2, area_.y};
        InvalidateRect(pageWindow_, &title, FALSE);
    }
}

void SubScreenBase::startComponents() {
    const std::shared_ptr<GuiComponent> root = getRootComponent();
    const std::shared_ptr<Application> application = getApplication();
    if (!root || !application)
        return;
    root->refreshText();
    root->addMessageHandler(
        isFocusReceived,
        makeBoundAction(std::static_pointer_cast<SubScreenBase>(shared_from_this()),
                        &SubScreenBase::scrollFocusIntoView));
    application->initialize();
    layout();
}

std::map<std::u16string, std::u16string> SubScreenBase::getPriorValues() const {
    std::map<std::u16string, std::u16string> values = priorValues_;
    values.merge(Screen::getPriorValues());
    return values;
}

bool SubScreenBase::isWithin(const std::u16string& name) const {
    const std::shared_ptr<Screen> parent = parent_.lock();
    return Screen::isWithin(name) || (parent && parent->isWithin(name));
}

void SubScreenBase::actCreateScreenContext(HWND window) {
    Screen::actCreateScreenContext(window);
    restoreButton_.reset();
    restoreCommand_.reset();
    if (flags_ & subScreenRestoreDefaults)
        createRestoreButton();
}

void SubScreenBase::createRestoreButton() {
    restoreCommand_ =
        CommandInvoker::create(u"restoredefaults", getApplication(),
                               makeBoundAction(shared_from_this(), &Screen::restoreDefaults));
    // Beside the scroll bar, whether there is one now or not.
    const ComponentPlacement placement{designArea_.x + designArea_.width - scrollBarWidth - 148,
                                       designArea_.y + designArea_.height - restoreRowHeight,
                                       138,
                                       restoreRowHeight - 4,
                                       0,
                                       {}};
    restoreButton_ =
        PushButtonComponent::create(u"restoredefaults", placement, pageWindow_, restoreCommand_,
                                    idPool(), settings(), noControlId);
}

void SubScreenBase::layout() {
    const std::shared_ptr<GuiComponent> root = getRootComponent();
    if (!root || !scrollBar_)
        return;
    LONG width = area_.width;
    scrollBar_->scrollTo(0);
    scrollTo(0);
    const LONG bottom = root->getBounds().bottom;
    if (bottom > area_.height) {
        contentHeight_ = bottom + bottomMargin;
        // The button stands over the end of the content.
        if (restoreButton_)
            contentHeight_ += scaleByBaseUnitsY(restoreRowHeight);
        width -= scaleByBaseUnitsX(scrollBarWidth);
        scrollBar_->realize();
        scrollBar_->enable();
        scrollBar_->setRange(0, contentHeight_, scrollStep, 0);
    } else {
        contentHeight_ = area_.height;
        scrollBar_->hide();
        scrollBar_->deactivate();
    }
    SetWindowPos(container_.window, nullptr, area_.x, area_.y, width, area_.height, SWP_NOZORDER);
    SetWindowPos(content_.window, nullptr, 0, 0, width, contentHeight_,
                 SWP_NOZORDER | SWP_SHOWWINDOW);
    orderWindows();
    lastFocus_ = nullptr;
}

// From the front: the menu, the button, the content, and what frames it. Tab goes the same way.
void SubScreenBase::orderWindows() {
    putBehind(getWindowOf(restoreButton_), getWindowOf(menuComponent_));
    putBehind(container_.window, getWindowOf(restoreButton_));
    putBehind(getWindowOf(scrollBar_), container_.window);
    putBehind(getWindowOf(frame_), container_.window);
}

void SubScreenBase::scrollTo(LONG offset) {
    if (offset == scrollOffset_)
        return;
    scrollOffset_ = offset;
    if (!content_.window)
        return;
    SetWindowPos(content_.window, nullptr, 0, offset, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_SHOWWINDOW);
    const RECT visible{0, -offset, area_.width, contentHeight_ - offset};
    InvalidateRect(content_.window, &visible, FALSE);
}

void SubScreenBase::scrollFocusIntoView() {
    const HWND focus = GetFocus();
    if (!scrollBar_ || focus == lastFocus_ || !IsChild(content_.window, focus))
        return;
    lastFocus_ = focus;
    const auto getAreaIn = [focus](HWND parent) {
        RECT area{};
        GetWindowRect(focus, &area);
        MapWindowPoints(nullptr, parent, reinterpret_cast<POINT*>(&area), 2);
        return area;
    };
    const RECT seen = getAreaIn(container_.window);
    if (seen.top >= 0 && seen.bottom <= area_.height)
        return;
    scrollBar_->scrollTo(getAreaIn(content_.window).top - scrollStep);
    scrollTo(-scrollBar_->getPosition());
}

void SubScreenBase::show() {
    ShowWindow(content_.window, SW_SHOWNORMAL);
    ShowWindow(container_.window, SW_SHOWNORMAL);
}

void SubScreenBase::hide() {
    ShowWindow(content_.window, SW_HIDE);
    ShowWindow(container_.window, SW_HIDE);
}

void SubScreenBase::setThemeSource(const std::shared_ptr<GuiComponent>& component) {
    themeSource_ = component;
}

void SubScreenBase::setMenuComponent(const std::shared_ptr<GuiComponent>& component) {
    menuComponent_ = component;
}

bool SubScreenBase::openDialog(const std::u16string& name) {
    return openDialogOver(pageWindow_, name);
}

std::u16string SubScreenBase::getComponentNameOfWindow(HWND window) {
    const std::u16string name = Screen::getComponentNameOfWindow(window);
    return name.empty() && restoreButton_ ? restoreButton_->getNameOfWindow(window) : name;
}

void SubScreenBase::lockUpdate(bool lock) {
    if (const std::shared_ptr<Screen> parent = parent_.lock())
        parent->lockUpdate(lock);
}

bool SubScreenBase::ok() {
    const std::shared_ptr<Screen> parent = parent_.lock();
    return !parent || parent->ok();
}

void SubScreenBase::cancel() {
    if (const std::shared_ptr<Application> application = getApplication())
        application->setValues(getPriorValues(), true);
}

void SubScreenBase::close() {
    if (const std::shared_ptr<Screen> parent = parent_.lock())
        parent->close();
}

void SubScreenBase::paintTitleBar(HDC context) {
    if ((flags_ & subScreenTitleBar) && storage()) {
        titleBar_.loadColours(*storage());
        const LONG height = scaleByBaseUnitsY(titleHeight);
        titleBar_.paintGradient(
            context, {area_.x - 1, area_.y - height, area_.x + area_.width + 1, area_.y});
        const std::u16string text = getWordingOr(settings(), getName(), getName());
        const HANDLE font = reinterpret_cast<HANDLE>(SendMessageW(pageWindow_, WM_GETFONT, 0, 0));
        titleBar_.paintText(
            context, text, font,
            {area_.x + scaleByBaseUnitsX(10),
             area_.y - scaleByBaseUnitsX((textHeightForLines(text) + titleHeight) / 2)});
    }
}

void SubScreenBase::updateThemedBrush() {
    themedBrush_.reset();
    if (!hasThemedBackground())
        return;
    const HWND source = getWindowOf(themeSource_);
    themedBrush_ = createThemedBackgroundBrush(source ? source : pageWindow_, container_.window,
                                               u"Tab", tabBody, 0);
}
