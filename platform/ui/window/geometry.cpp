/*
 * Works out where windows and their client areas are, and answers the system's calls for sizes,
 * positions and points. A window's place counts from its parent's client area or, at the top
 * level, from the screen, and includes the frame. frameMargins gives what the frame takes, and
 * screenRect and clientOnScreen climb by turns to the top-level window to find a place on the
 * screen. In right-to-left windows the client x runs from the right edge, so the ways between
 * client and widget or screen mirror it.
 */
#include <QCursor>
#include <QGuiApplication>
#include <QScreen>
#include <algorithm>

#include "ui/window/application.h"
#include "ui/window/control.h"
#include "ui/window/frame.h"
#include "ui/window/input.h"
#include "ui/window/window.h"

namespace platform {

QMargins frameMargins(DWORD style, DWORD extendedStyle) {
    // WS_CAPTION is two bits, and only both together make a title bar: 3 on the left, right and
    // bottom, 25 on top. A child falls through to its edges, which add up: WS_EX_CLIENTEDGE with
    // WS_BORDER takes 2 + 1 = 3 on each side.
    if (!(style & WS_CHILD) && (style & WS_CAPTION) == WS_CAPTION)
        return {frameWidth, frameWidth + captionHeight, frameWidth, frameWidth};
    int width = 0;
    if (extendedStyle & WS_EX_CLIENTEDGE)
        width += edgeWidth;
    if (extendedStyle & WS_EX_STATICEDGE)
        width += 1;
    if (style & WS_BORDER)
        width += 1;
    return {width, width, width, width};
}

// Of a widget in its parent's, or of a top-level window's without its frame.
static QRect widgetPlace(const Window& window) {
    if (!window.isChild()) {
        const QMargins frame = frameMargins(window.style, window.extendedStyle);
        return {window.place.topLeft() + QPoint(frame.left(), frame.top()), window.clientSize()};
    }
    const Window& parent = *window.parent;
    QRect place = window.place;
    // In a client area 200 wide a child at x 10 with width 50 lands at 200 - 10 - 50 = 140.
    if (parent.isRightToLeft())
        place.moveLeft(parent.clientSize().width() - place.x() - place.width());
    // A child's widget covers its edges too, while a top-level widget is the client area alone; so
    // only a parent that is itself a child shifts its children by its edges.
    if (parent.isChild()) {
        const QMargins edges = frameMargins(parent.style, parent.extendedStyle);
        place.translate(edges.left(), edges.top());
    }
    return place;
}

void Window::setPlace(const QRect& newPlace) {
    // widgetPlace and clientSize read the new place, so it's stored before the widget moves and
    // before any message.
    const QRect old = std::exchange(place, control->fitPlace(newPlace));
    control->useArea(widgetPlace(*this));
    const HWND window = handle;
    if (old.size() != place.size()) {
        // The children keep their place, but it counts from the right edge: when the client area
        // grows from 200 to 300, the widget of a child at x 10 with width 50 moves from 140 to
        // 240.
        if (isRightToLeft())
            for (Window* child : children)
                child->control->useArea(widgetPlace(*child));
        const QSize size = clientSize();
        send(WM_SIZE, SIZE_RESTORED,
             MAKELPARAM(static_cast<WORD>(size.width()), static_cast<WORD>(size.height())));
    }
    // The procedure may destroy the window during WM_SIZE; then its handle differs and WM_MOVE
    // isn't sent.
    if (handle == window && old.topLeft() != place.topLeft())
        send(WM_MOVE, 0, MAKELPARAM(static_cast<WORD>(place.x()), static_cast<WORD>(place.y())));
}

QRect Window::screenRect() const {
    if (!isChild())
        return place;
    const QRect area = parent->clientOnScreen();
    const int x = parent->isRightToLeft() ? area.width() - place.x() - place.width() : place.x();
    return QRect(area.topLeft() + QPoint(x, place.y()), place.size());
}

QRect Window::clientOnScreen() const {
    return screenRect() - frameMargins(style, extendedStyle);
}

QSize Window::clientSize() const {
    const QMargins margins = frameMargins(style, extendedStyle);
    // A frame can be larger than the window: 4 wide less 6 gives -2, which becomes 0.
    return place.size().shrunkBy(margins).expandedTo(QSize(0, 0));
}

QPoint Window::toScreen(QPoint point) const {
    const QRect area = clientOnScreen();
    // With a client area from 100 to 300, x 30 becomes 200 - 30 = 170 and so 270 on the screen;
    // fromScreen takes 270 back to 30.
    if (isRightToLeft())
        point.setX(area.width() - point.x());
    return area.topLeft() + point;
}

// The way there and back is the same.
QPoint Window::fromScreen(QPoint point) const {
    const QRect area = clientOnScreen();
    point -= area.topLeft();
    if (isRightToLeft())
        point.setX(area.width() - point.x());
    return point;
}

namespace {

RECT toRect(const QRect& rect) {
    // A RECT ends one past its last pixel, whereas QRect::right() is the last pixel itself; hence
    // the sums.
    return {rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()};
}

QRect screenArea() {
    const QScreen* screen = hasWindows() ? QGuiApplication::primaryScreen() : nullptr;
    return screen ? screen->geometry() : QRect(0, 0, 1024, 768);
}

const HWND desktop = reinterpret_cast<HWND>(0x10000);

void reorder(Window& window, HWND insertAfter) {
    if (!window.isChild()) {
        if (insertAfter == HWND_TOP || insertAfter == HWND_TOPMOST)
            window.control->widget().raise();
        return;
    }
    // Siblings are in order from front to back, which windowWithin relies on; the list and the
    // toolkit's stacking must change together.
    auto& siblings = window.parent->children;
    QWidget& widget = window.control->widget();
    const auto here = std::find(siblings.begin(), siblings.end(), &window);
    if (insertAfter == HWND_TOP || insertAfter == HWND_TOPMOST) {
        std::rotate(siblings.begin(), here, here + 1);
        widget.raise();
        return;
    }
    const auto above = std::find_if(siblings.begin(), siblings.end(), [&](const Window* other) {
        return other->handle == insertAfter;
    });
    if (insertAfter == HWND_BOTTOM) {
        std::rotate(here, here + 1, siblings.end());
        widget.lower();
    } else if (above != siblings.end() && above != here && above + 1 != here) {
        // The neighbour is read before the rotation, which moves what the iterator points at. With
        // A B C D, C after A gives A C B D, and A after C gives B C A D.
        widget.stackUnder(&(*above)->control->widget());
        if (above < here)
            std::rotate(above + 1, here, here + 1);
        else
            std::rotate(here, here + 1, above + 1);
    }
}

BOOL toPoint(HWND handle, POINT* point, QPoint (Window::*map)(QPoint) const) {
    const Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    const QPoint mapped = (window->*map)({point->x, point->y});
    *point = {mapped.x(), mapped.y()};
    return TRUE;
}

}  // namespace
}  // namespace platform

using namespace platform;

HWND GetDesktopWindow() {
    return desktop;
}

BOOL GetWindowRect(HWND handle, RECT* rectangle) {
    if (handle == desktop) {
        *rectangle = toRect(screenArea());
        return TRUE;
    }
    const Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    *rectangle = toRect(window->screenRect());
    return TRUE;
}

BOOL GetClientRect(HWND handle, RECT* rectangle) {
    if (handle == desktop)
        return GetWindowRect(handle, rectangle);
    const Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    *rectangle = toRect({QPoint(), window->clientSize()});
    return TRUE;
}

BOOL ScreenToClient(HWND handle, POINT* point) {
    return toPoint(handle, point, &Window::fromScreen);
}

// Two points are a rectangle: where the direction changes its left and right sides change places.
int MapWindowPoints(HWND fromHandle, HWND toHandle, POINT* points, UINT count) {
    const auto isScreen = [](HWND handle) { return !handle || handle == desktop; };
    const Window* from = isScreen(fromHandle) ? nullptr : Window::find(fromHandle);
    const Window* to = isScreen(toHandle) ? nullptr : Window::find(toHandle);
    if ((!from && !isScreen(fromHandle)) || (!to && !isScreen(toHandle)))
        return 0;
    const auto origin = [](const Window* window) {
        return window ? window->toScreen({}) : QPoint();
    };
    for (UINT i = 0; i < count; ++i) {
        QPoint point(points[i].x, points[i].y);
        if (from)
            point = from->toScreen(point);
        if (to)
            point = to->fromScreen(point);
        points[i] = {point.x(), point.y()};
    }
    // In a mirrored client area 200 wide that starts at 0 on the screen, a left of 10 and a right
    // of 60 become 190 and 140; the swap puts the smaller one on the left again.
    if (count == 2 && (from && from->isRightToLeft()) != (to && to->isRightToLeft()))
        std::swap(points[0].x, points[1].x);
    const QPoint moved = origin(from) - origin(to);
    return static_cast<int>(MAKELONG(static_cast<WORD>(moved.x()), static_cast<WORD>(moved.y())));
}

BOOL GetCursorPos(POINT* point) {
    if (!hasWindows())
        return FALSE;
    const QPoint position = QCursor::pos();
    *point = {position.x(), position.y()};
    return TRUE;
}

HWND WindowFromPoint(POINT point) {
    const Window* window = hasWindows() ? windowAt({point.x, point.y}) : nullptr;
    return window ? window->handle : nullptr;
}

BOOL SetWindowPos(HWND handle, HWND insertAfter, int x, int y, int width, int height, UINT flags) {
    Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    if (!(flags & SWP_NOZORDER))
        reorder(*window, insertAfter);
    QRect place = window->place;
    if (!(flags & SWP_NOMOVE))
        place.moveTo(x, y);
    if (!(flags & SWP_NOSIZE))
        place.setSize(QSize(std::max(width, 0), std::max(height, 0)));
    if (place != window->place)
        window->setPlace(place);
    // setPlace sends messages, and a procedure may have destroyed the window by now.
    if (flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW) && IsWindow(handle))
        ShowWindow(handle, flags & SWP_SHOWWINDOW ? SW_SHOWNA : SW_HIDE);
    return TRUE;
}

BOOL AdjustWindowRectEx(RECT* rectangle, DWORD style, BOOL, DWORD extendedStyle) {
    // The reverse of clientSize: a client area of 0, 0, 100, 50 with a caption becomes -3, -25,
    // 103, 53.
    const QMargins margins = frameMargins(style, extendedStyle);
    rectangle->left -= margins.left();
    rectangle->top -= margins.top();
    rectangle->right += margins.right();
    rectangle->bottom += margins.bottom();
    return TRUE;
}

BOOL AdjustWindowRect(RECT* rectangle, DWORD style, BOOL menu) {
    return AdjustWindowRectEx(rectangle, style, menu, 0);
}

int GetSystemMetrics(int index) {
    switch (index) {
        case SM_CXSCREEN:
            return screenArea().width();
        case SM_CYSCREEN:
            return screenArea().height();
        case SM_CXVSCROLL:
        case SM_CYHSCROLL:
            return 17;
        case SM_CYCAPTION:
            return captionHeight;
        case SM_CXBORDER:
        case SM_CYBORDER:
            return 1;
        case SM_CXEDGE:
        case SM_CYEDGE:
            return edgeWidth;
        case SM_CXICON:
        case SM_CYICON:
            return 32;
        case SM_CXSMICON:
        case SM_CYSMICON:
            return 16;
        default:
            return 0;
    }
}
