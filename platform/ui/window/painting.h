// Drawing that the driver does on a control.
#pragma once

#include <QPainter>

#include "ui/gdi/surface.h"
#include "ui/window/window.h"

namespace platform {

// An empty picture of the window's client area, in its font and direction.
std::unique_ptr<Surface> makeSurface(const Window& window);

// Asks the parent for the colours of a control: WM_CTLCOLORSTATIC and its family.
struct ControlColours {
    QBrush background;  // none when the parent doesn't mind
    QColor text;
};
ControlColours askColours(const Window& window, UINT message);

// Has the parent draw the control: WM_DRAWITEM.
void drawByParent(const Window& window, QPainter& painter, UINT kind, UINT state);

}  // namespace platform
