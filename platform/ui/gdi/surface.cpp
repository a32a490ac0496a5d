/*
 * Joins a picture to a device context so that window procedures can draw through a handle, and
 * turns font and brush handles into Qt's own values. A Surface enters its context into the handle
 * table when it is made and takes it out at its end; between the two, its methods read and change
 * that same context. GetDC gives out a context of the same kind over a single pixel, which
 * ReleaseDC removes.
 */
#include "ui/gdi/surface.h"

#include <winuser.h>

#include "ui/gdi/colours.h"
#include "ui/gdi/context.h"

namespace platform {
namespace {

QImage transparentImage(QSize size) {
    // At least one pixel each way, since a painter can't begin on a null image.
    QImage image(size.expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    return image;
}

std::shared_ptr<DeviceContext> makeWindowContext(QSize size, bool isMirrored) {
    auto context = std::make_shared<DeviceContext>(
        DeviceContext::Kind::window, std::make_shared<Bitmap>(transparentImage(size), false));
    if (isMirrored)
        context->layout = LAYOUT_RTL;
    return context;
}

}  // namespace

Surface::Surface(QSize size, bool isMirrored)
    : context_(makeWindowContext(size, isMirrored)),
      handle_(static_cast<HDC>(addDrawingObject(context_))) {}

Surface::~Surface() {
    takeDrawingObject(handle_);
}

const QImage& Surface::image() const {
    return context_->bitmap->image;
}

QColor Surface::textColour() const {
    return colourOf(context_->textColour);
}

void Surface::setFont(HFONT font) {
    context_->select(font);
}

QFont fontOf(HFONT font) {
    auto found = findDrawingObject<Font>(font);
    // Handles of other kinds of objects find nothing either and get the dialog font.
    return (found ? found : findDrawingObject<Font>(dialogFont()))->font;
}

QBrush brushOf(HBRUSH brush) {
    const auto found = findDrawingObject<Brush>(brush);
    return found ? found->brush : QBrush();
}

}  // namespace platform

// Programs measure with it and make bitmaps for it. They draw when they are asked to, on the
// context that comes with the request.
HDC GetDC(HWND window) {
    if (!platform::startDrawing())
        return nullptr;
    if (window && !IsWindow(window)) {
        SetLastError(ERROR_INVALID_HANDLE);
        return nullptr;
    }
    return static_cast<HDC>(platform::addDrawingObject(platform::makeWindowContext({1, 1}, false)));
}

int ReleaseDC(HWND, HDC context) {
    const auto found = platform::findContext(context);
    // Contexts of another kind are refused and stay in the table.
    if (!found || found->kind != platform::DeviceContext::Kind::window)
        return 0;
    platform::takeDrawingObject(context);
    return 1;
}
