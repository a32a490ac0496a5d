#include "ui/window/window.h"

#include <errhandlingapi.h>
#include <winerror.h>

#include <algorithm>
#include <iterator>
#include <mutex>
#include <unordered_map>

#include "ui/window/application.h"
#include "ui/window/control.h"
#include "ui/window/focus.h"
#include "ui/window/hooks.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

// What is left at the process's end stays: the toolkit may be gone before it.
template <class Type>
Type& keep() {
    return *new Type;
}

// Written by the thread that has the windows; others read it under the lock.
std::mutex lock;
auto& windows = keep<std::unordered_map<HWND, std::unique_ptr<Window>>>();
std::vector<Window*> top;
// Destroyed, but their widgets may still be at work.
auto& dead = keep<std::vector<std::unique_ptr<Window>>>();
// A handle comes again only after thousands of millions of others.
ULONG_PTR lastHandle = 0x10000;

HWND newHandle() {
    do {
        lastHandle = lastHandle >= 0xFFFFFFF0 ? 0x10002 : lastHandle + 2;
    } while (windows.contains(reinterpret_cast<HWND>(lastHandle)));
    return reinterpret_cast<HWND>(lastHandle);
}

}  // namespace

int ProcedureCall::depth_ = 0;

Window::Window(const WindowClass& classOfWindow, const CREATESTRUCTW& values)
    : windowClass(classOfWindow),
      procedure(controlProcedure),
      instance(values.hInstance),
      parent(values.hwndParent ? find(values.hwndParent) : nullptr),
      style(static_cast<DWORD>(values.style)),
      extendedStyle(values.dwExStyle),
      text(values.lpszName ? values.lpszName : u""),
      depth(ProcedureCall::depth()) {
    if (isChild())
        id = reinterpret_cast<UINT_PTR>(values.hMenu);
    else if (parent)
        parent = &parent->topLevel();
    for (Window* outer = parent; outer && outer->depth > depth; outer = outer->parent)
        outer->depth = depth;
}

Window::~Window() = default;

Window* Window::find(HWND handle) {
    if (hasWindows())
        if (auto found = windows.find(handle); found != windows.end())
            return found->second.get();
    SetLastError(ERROR_INVALID_WINDOW_HANDLE);
    return nullptr;
}

Window* Window::of(const QWidget* widget) {
    for (; widget; widget = widget->parentWidget())
        if (auto control = dynamic_cast<const Control*>(widget))
            return control->record.handle ? &control->record : nullptr;
    return nullptr;
}

const std::vector<Window*>& Window::topLevels() {
    return top;
}

LRESULT Window::send(UINT message, WPARAM wParam, LPARAM lParam) {
    if (!handle)
        return 0;
    const HWND target = handle;
    LRESULT result;
    {
        ProcedureCall call;
        result = procedure(target, message, wParam, lParam);
    }
    callProcedureHooks({result, lParam, wParam, message, target});
    return result;
}

void Window::notifyParent(WORD code) {
    if (handle && parent)
        parent->send(WM_COMMAND, MAKEWPARAM(static_cast<WORD>(id), code),
                     reinterpret_cast<LPARAM>(handle));
}

LRESULT Window::notifyParent(NMHDR& header, UINT code) {
    if (!handle || !parent)
        return 0;
    header = {handle, id, code};
    return parent->send(WM_NOTIFY, id, reinterpret_cast<LPARAM>(&header));
}

bool Window::takesInput() const {
    for (const Window* window = this; window; window = window->isChild() ? window->parent : nullptr)
        if (window->style & WS_DISABLED)
            return false;
    return true;
}

bool Window::isWithin(const Window& other) const {
    for (const Window* window = this; window->isChild() && window->parent;) {
        window = window->parent;
        if (window == &other)
            return true;
    }
    return false;
}

Window& Window::topLevel() {
    Window* window = this;
    while (window->isChild() && window->parent)
        window = window->parent;
    return *window;
}

Window* Window::childWithId(UINT_PTR wanted) const {
    auto found = std::find_if(children.begin(), children.end(), [&](const Window* child) {
        return LOWORD(child->id) == LOWORD(wanted);
    });
    return found == children.end() ? nullptr : *found;
}

// The window is in the registry and among its siblings before its control is made, so that what the
// widget reports at once finds it.
Window* addWindow(const WindowClass& windowClass, const CREATESTRUCTW& values) {
    auto owned = std::make_unique<Window>(windowClass, values);
    Window& window = *owned;
    window.handle = newHandle();
    {
        std::lock_guard guard(lock);
        windows.emplace(window.handle, std::move(owned));
    }
    if (window.isChild())
        window.parent->children.push_back(&window);
    else
        top.insert(top.begin(), &window);
    if (window.parent && window.parent->isRightToLeft() &&
        !(window.parent->extendedStyle & WS_EX_NOINHERITLAYOUT) && window.isChild())
        window.extendedStyle |= WS_EX_LAYOUTRTL;
    QWidget* outer = window.parent ? &window.parent->control->widget() : nullptr;
    // A label that holds other windows takes their clicks.
    if (outer && window.isChild())
        outer->setAttribute(Qt::WA_TransparentForMouseEvents, false);
    window.control = windowClass.make(window, outer);
    window.control->takeOverFocus();
    return &window;
}

// Everybody is told first, the outer windows before the inner ones; then all are dead.
void destroyWindow(Window& window) {
    const HWND handle = window.handle;
    const auto isAlive = [&] { return windows.contains(handle); };
    const auto owned = [&]() -> Window* {
        auto found = std::find_if(top.begin(), top.end(),
                                  [&](const Window* other) { return other->parent == &window; });
        return found == top.end() ? nullptr : *found;
    };
    while (Window* other = isAlive() ? owned() : nullptr)
        destroyWindow(*other);
    if (!isAlive())
        return;
    window.send(WM_DESTROY);
    while (isAlive() && !window.children.empty())
        destroyWindow(*window.children.front());
    if (!isAlive())
        return;
    window.send(WM_NCDESTROY);
    if (!isAlive())
        return;

    forgetFocus(window);
    auto& siblings = window.isChild() ? window.parent->children : top;
    std::erase(siblings, &window);
    {
        std::lock_guard guard(lock);
        dead.push_back(std::move(windows.extract(handle).mapped()));
    }
    window.handle = nullptr;
    window.procedure = controlProcedure;
    if (!window.control)
        return;
    QWidget& widget = window.control->widget();
    const bool wasActive = !window.isChild() && widget.isActiveWindow();
    widget.hide();
    if (wasActive && window.parent && window.parent->isVisible())
        window.parent->topLevel().control->widget().activateWindow();
}

void deleteDeadWindows() {
    const int depth = ProcedureCall::depth();
    const auto isFree = [&](const std::unique_ptr<Window>& window) {
        return depth == 0 || window->depth > depth;
    };
    if (dead.empty() || std::none_of(dead.begin(), dead.end(), isFree))
        return;
    // Inner windows were destroyed first, and their widgets are deleted first.
    auto kept = std::stable_partition(dead.begin(), dead.end(), isFree);
    std::vector<std::unique_ptr<Window>> freed(std::make_move_iterator(dead.begin()),
                                               std::make_move_iterator(kept));
    dead.erase(dead.begin(), kept);
    for (auto& window : freed)
        window.reset();
}

bool anyWindows() {
    return !windows.empty() || !dead.empty();
}

bool isLiving(HWND handle) {
    std::lock_guard guard(lock);
    return windows.contains(handle);
}

void resetProcedures(const std::function<bool(const void*)>& isGone) {
    std::lock_guard guard(lock);
    for (auto& [handle, window] : windows) {
        if (isGone(reinterpret_cast<const void*>(window->procedure)))
            window->procedure = controlProcedure;
        if (isGone(reinterpret_cast<const void*>(window->dialogProcedure)))
            window->dialogProcedure = nullptr;
    }
}

}  // namespace platform
