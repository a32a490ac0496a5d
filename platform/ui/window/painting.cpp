/*
 * Carries drawing between window procedures and the toolkit's widgets. A paint event goes to the
 * procedure as WM_PAINT; BeginPaint hands out the context of an off-screen surface, and EndPaint
 * copies that picture onto the widget. Between the two calls the surface waits in a map under its
 * window's handle. The control's current paint event links the steps: it bounds the area to paint
 * and decides whether EndPaint puts anything on the window.
 */
#include "ui/window/painting.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QPaintEvent>
#include <QPointer>
#include <QThread>
#include <QWindow>
#include <map>

#include "ui/window/control.h"

namespace platform {
namespace {

// What BeginPaint gave out.
std::map<HWND, std::unique_ptr<Surface>> paintings;

}  // namespace

std::unique_ptr<Surface> makeSurface(const Window& window) {
    auto surface = std::make_unique<Surface>(window.clientSize(), window.isRightToLeft());
    if (window.font)
        surface->setFont(window.font);
    return surface;
}

// The parent sets its text colour on the context of a throwaway surface of one pixel, from which
// it is read back. Without a brush that colour is dropped, too.
ControlColours askColours(const Window& window, UINT message) {
    if (!window.handle || !window.parent)
        return {};
    const Surface surface({1, 1});
    const LRESULT brush = window.parent->send(message, reinterpret_cast<WPARAM>(surface.context()),
                                              reinterpret_cast<LPARAM>(window.handle));
    if (!brush)
        return {};
    return {brushOf(reinterpret_cast<HBRUSH>(brush)), surface.textColour()};
}

// The parent gets a surface of its own, and its finished picture is copied to the painter's
// origin. The message is answered before the send returns, so the item can live on the stack.
void drawByParent(const Window& window, QPainter& painter, UINT kind, UINT state) {
    if (!window.handle || !window.parent)
        return;
    const auto surface = makeSurface(window);
    const QSize size = window.clientSize();
    DRAWITEMSTRUCT item{};
    item.CtlType = kind;
    item.CtlID = static_cast<UINT>(window.id);
    item.itemAction = ODA_DRAWENTIRE;
    item.itemState = state;
    item.hwndItem = window.handle;
    item.hDC = surface->context();
    item.rcItem = {0, 0, size.width(), size.height()};
    window.parent->send(WM_DRAWITEM, window.id, reinterpret_cast<LPARAM>(&item));
    painter.drawImage(0, 0, surface->image());
}

bool Control::takePaint(QEvent& event) {
    // Nobody else has a say in it.
    if (record.procedure == controlProcedure && !paintsByMessage())
        return false;
    // BeginPaint and EndPaint look at this event while the procedure runs. The outer one is put
    // back afterwards, so that a nested paint doesn't end it.
    const QPaintEvent* outer = std::exchange(painting_, static_cast<QPaintEvent*>(&event));
    sendEvent(WM_PAINT, 0, 0, event);
    painting_ = outer;
    return true;
}

}  // namespace platform

using namespace platform;

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint) {
    Window* window = Window::find(handle);
    if (!window)
        return nullptr;
    const QSize size = window->clientSize();
    auto surface = makeSurface(*window);
    *paint = {};
    paint->hdc = surface->context();
    paint->rcPaint = {0, 0, size.width(), size.height()};
    if (const QPaintEvent* event = window->control->painting()) {
        const QRect area = event->rect();
        // The toolkit's right and bottom edges lie inside the area, the system's just outside: 20
        // pixels from 10 on end at 29 there and at 30 here.
        paint->rcPaint = {area.left(), area.top(), area.right() + 1, area.bottom() + 1};
    }
    // Moving the pointer leaves the surface where it is, so the context given out stays valid
    // until EndPaint takes the entry.
    paintings[handle] = std::move(surface);
    // A procedure that answers 0 hasn't erased the background, and the caller is told to do it.
    paint->fErase = !window->send(WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc));
    return paint->hdc;
}

BOOL EndPaint(HWND handle, const PAINTSTRUCT*) {
    // Taken out before any check, so the surface is freed even when its window died since
    // BeginPaint.
    const auto painted = paintings.extract(handle);
    Window* window = Window::find(handle);
    if (!window || painted.empty())
        return FALSE;
    // Outside of the toolkit's painting nothing can be put on a window.
    if (window->control->painting()) {
        QPainter painter(&window->control->surface());
        painter.drawImage(0, 0, painted.mapped()->image());
    }
    return TRUE;
}

// Only schedules the painting, of the whole surface when there is no rectangle.
BOOL InvalidateRect(HWND handle, const RECT* rectangle, BOOL) {
    const Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    QWidget& surface = window->control->surface();
    if (!rectangle) {
        surface.update();
        return TRUE;
    }
    QRect area(QPoint(rectangle->left, rectangle->top),
               QPoint(rectangle->right - 1, rectangle->bottom - 1));
    // Mirrors the area: in a window 100 wide, 20 pixels from 10 on move to 70.
    if (window->isRightToLeft())
        area.moveLeft(window->clientSize().width() - area.x() - area.width());
    surface.update(area);
    return TRUE;
}

namespace {

// A display shows new windows when it comes to it, and only then takes their contents. Whoever goes
// on to do long work without a message loop would show nothing until its end.
void waitForDisplay(QWidget& widget) {
    // Events handled below may delete the window, and the pointer then becomes null and ends the
    // wait. Hidden widgets aren't waited for.
    const QPointer<QWindow> window = widget.isVisible() ? widget.window()->windowHandle() : nullptr;
    for (QDeadlineTimer limit(500); window && !window->isExposed() && !limit.hasExpired();) {
        // Clicks and keys stay in the queue, so they can't start anything in the middle of the
        // caller's work.
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        QThread::msleep(1);
    }
}

}  // namespace

BOOL UpdateWindow(HWND handle) {
    return RedrawWindow(handle, nullptr, nullptr, RDW_UPDATENOW);
}

// Windows that are drawn at once are drawn whole; the toolkit doesn't tell what was invalid.
BOOL RedrawWindow(HWND handle, const RECT* rectangle, HRGN, UINT flags) {
    const Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    if (flags & RDW_INVALIDATE)
        InvalidateRect(handle, rectangle, FALSE);
    if (flags & RDW_UPDATENOW) {
        waitForDisplay(window->control->surface());
        // Messages came meanwhile.
        window = Window::find(handle);
        // Paints before it returns, unlike the update that InvalidateRect asks for.
        if (window)
            window->control->surface().repaint();
    }
    return TRUE;
}

// One window at a time can be locked. Another is refused while that one lives; null unlocks it and
// turns its updates on again.
BOOL LockWindowUpdate(HWND handle) {
    static HWND locked = nullptr;
    if (handle && locked && IsWindow(locked))
        return FALSE;
    const HWND changed = handle ? handle : std::exchange(locked, nullptr);
    if (Window* window = changed ? Window::find(changed) : nullptr)
        window->control->widget().setUpdatesEnabled(!handle);
    locked = handle;
    return TRUE;
}
