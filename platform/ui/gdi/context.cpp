/*
 * Device contexts are kept behind the system's handles: the functions at the end look a handle up
 * with findContext, then read or swap one of the context's fields. A context shares ownership of
 * its bitmap, pen, brush and font and counts itself in their uses, which is why DeleteObject
 * refuses an object that is still selected. Drawing goes through Canvas, which loads the bitmap,
 * paints on its image and stores it again when destroyed.
 */
#include "ui/gdi/context.h"

#include <platform/display.h>
#include <winbase.h>

#include <QCoreApplication>

#include <atomic>

#include "system/last_error.h"
#include "ui/gdi/pixels.h"
#include "ui/gdi/stock.h"
#include "ui/window/application.h"

namespace platform {
namespace {

std::atomic<int> screenResolution = 96;

// Each pixel of a monochrome bitmap takes the nearer of its two colours.
void makeMonochrome(QImage& image) {
    changePixels(
        image, [](QRgb pixel) { return qGray(pixel) < 128 ? qRgb(0, 0, 0) : qRgb(255, 255, 255); });
}

}  // namespace

void setScreenResolution(int dotsPerInch) {
    screenResolution = dotsPerInch;
}

// A twip is 1/1440 inch, so 200 twips at 96 dots per inch give 13.3, rounded to 13 and returned as
// -13. The minus sign tells the font functions that the height is that of the characters, not of
// the whole cell.
LONG fontHeight(int twips) {
    return -MulDiv(twips, screenResolution, 72 * 20);
}

int scaledToScreen(int pixels) {
    // 16 pixels at a resolution of 144 become 24.
    return MulDiv(pixels, screenResolution, 96);
}

bool startDrawing() {
    return QCoreApplication::instance() || startWindows();
}

// The surface must not be null, as its uses are counted below. Whatever the surface is, the
// bitmap's handle starts as the stock one, so that the first select of another bitmap answers a
// handle that can be selected back.
DeviceContext::DeviceContext(Kind kindOfContext, std::shared_ptr<Bitmap> surface)
    : kind(kindOfContext),
      bitmap(std::move(surface)),
      bitmapHandle_(stockBitmap()),
      penHandle_(stockPen()),
      brushHandle_(stockBrush()),
      fontHandle_(dialogFont()) {
    pen = findDrawingObject<Pen>(penHandle_);
    brush = findDrawingObject<Brush>(brushHandle_);
    font = findDrawingObject<Font>(fontHandle_);
    for (DrawingObject* object :
         {static_cast<DrawingObject*>(bitmap.get()), static_cast<DrawingObject*>(pen.get()),
          static_cast<DrawingObject*>(brush.get()), static_cast<DrawingObject*>(font.get())})
        ++object->uses;
}

DeviceContext::~DeviceContext() {
    for (DrawingObject* object :
         {static_cast<DrawingObject*>(bitmap.get()), static_cast<DrawingObject*>(pen.get()),
          static_cast<DrawingObject*>(brush.get()), static_cast<DrawingObject*>(font.get())})
        --object->uses;
}

template <class Object>
HANDLE DeviceContext::exchange(std::shared_ptr<Object>& place, HANDLE& placeHandle,
                               const std::shared_ptr<Object>& object, HANDLE handle) {
    // Counted down before the assignment below, which may destroy the old object. Selecting the
    // same object again leaves its count as it was.
    --place->uses;
    ++object->uses;
    place = object;
    return std::exchange(placeHandle, handle);
}

HANDLE DeviceContext::select(HANDLE handle) {
    const auto object = findDrawingObject(handle);
    if (auto newPen = std::dynamic_pointer_cast<Pen>(object))
        return exchange(pen, penHandle_, newPen, handle);
    if (auto newBrush = std::dynamic_pointer_cast<Brush>(object))
        return exchange(brush, brushHandle_, newBrush, handle);
    if (auto newFont = std::dynamic_pointer_cast<Font>(object))
        return exchange(font, fontHandle_, newFont, handle);
    auto newBitmap = std::dynamic_pointer_cast<Bitmap>(object);
    if (!newBitmap || kind != Kind::memory)
        return nullptr;
    // Must come before the check of uses, which would refuse the bitmap for being held by this
    // very context.
    if (newBitmap == bitmap)
        return handle;
    // The one that every new context holds is no single bitmap, but one for each.
    if (newBitmap->isStock)
        newBitmap = std::make_shared<Bitmap>(newBitmap->image, true);
    else if (newBitmap->uses)
        return nullptr;
    return exchange(bitmap, bitmapHandle_, newBitmap, handle);
}

HANDLE DeviceContext::selected(UINT object) const {
    switch (object) {
        case OBJ_PEN:
            return penHandle_;
        case OBJ_BRUSH:
            return brushHandle_;
        case OBJ_FONT:
            return fontHandle_;
        case OBJ_BITMAP:
            return bitmapHandle_;
    }
    return nullptr;
}

QPoint DeviceContext::place(int x, int y) const {
    return {isMirrored() ? bitmap->image.width() - 1 - x : x, y};
}

QRect DeviceContext::place(const QRect& area) const {
    if (!isMirrored())
        return area;
    // With a bitmap 100 wide, an area at 10 that is 20 wide moves to 70: its columns 10 to 29
    // become 89 to 70.
    return {bitmap->image.width() - area.x() - area.width(), area.y(), area.width(), area.height()};
}

Canvas::Canvas(DeviceContext& context) : bitmap_(*context.bitmap) {
    bitmap_.load();
    painter_.begin(&bitmap_.image);
    painter_.setBrushOrigin(context.brushOrigin.x, context.brushOrigin.y);
}

Canvas::~Canvas() {
    // The painter has to let go of the image before its pixels are changed, and the store comes
    // last so that it gets the black and white ones.
    painter_.end();
    if (bitmap_.isMonochrome)
        makeMonochrome(bitmap_.image);
    bitmap_.store();
}

}  // namespace platform

using platform::DeviceContext;
using platform::findContext;
using platform::findDrawingObject;

HDC CreateCompatibleDC(HDC context) {
    if (!platform::startDrawing())
        return nullptr;
    // The given context is only checked: nothing is taken over from it, and null is allowed.
    if (context && !findContext(context)) {
        SetLastError(ERROR_INVALID_HANDLE);
        return nullptr;
    }
    QImage pixel(1, 1, QImage::Format_RGB32);
    pixel.fill(Qt::black);
    return static_cast<HDC>(platform::addDrawingObject(std::make_shared<DeviceContext>(
        DeviceContext::Kind::memory, std::make_shared<platform::Bitmap>(pixel, true))));
}

BOOL DeleteDC(HDC context) {
    const auto found = findContext(context);
    if (!found || found->kind != DeviceContext::Kind::memory)
        return platform::failWith(ERROR_INVALID_HANDLE);
    platform::takeDrawingObject(context);
    return TRUE;
}

int GetDeviceCaps(HDC context, int index) {
    const auto found = findContext(context);
    if (!found)
        return 0;
    switch (index) {
        case LOGPIXELSX:
        case LOGPIXELSY:
            return platform::screenResolution;
        case BITSPIXEL:
            return 32;
        case PLANES:
            return 1;
    }
    return 0;
}

DWORD SetLayout(HDC context, DWORD layout) {
    const auto found = findContext(context);
    return found ? std::exchange(found->layout, layout) : GDI_ERROR;
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object) {
    const auto found = findContext(context);
    return found ? found->select(object) : nullptr;
}

HGDIOBJ GetCurrentObject(HDC context, UINT kind) {
    const auto found = findContext(context);
    return found ? found->selected(kind) : nullptr;
}

BOOL DeleteObject(HGDIOBJ object) {
    const auto found = findDrawingObject(object);
    if (!found || std::dynamic_pointer_cast<DeviceContext>(found))
        return FALSE;
    // Asked before the uses, so that a stock object reports success even while contexts hold it;
    // it stays where it is.
    if (found->isStock)
        return TRUE;
    if (found->uses)
        return FALSE;
    platform::takeDrawingObject(object);
    return TRUE;
}

int SetBkMode(HDC context, int mode) {
    const auto found = findContext(context);
    return found ? std::exchange(found->backgroundMode, mode) : 0;
}

// In a copy from this context to a monochrome one, the colour picks the pixels that turn white; in
// a copy the other way it replaces the white.
COLORREF SetBkColor(HDC context, COLORREF colour) {
    const auto found = findContext(context);
    return found ? std::exchange(found->backgroundColour, colour) : CLR_INVALID;
}

COLORREF SetTextColor(HDC context, COLORREF colour) {
    const auto found = findContext(context);
    return found ? std::exchange(found->textColour, colour) : CLR_INVALID;
}

int SetStretchBltMode(HDC context, int mode) {
    const auto found = findContext(context);
    return found ? std::exchange(found->stretchMode, mode) : 0;
}

BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous) {
    const auto found = findContext(context);
    if (!found)
        return FALSE;
    // Takes effect with the next Canvas, which hands it to its painter.
    const POINT before = std::exchange(found->brushOrigin, POINT{x, y});
    if (previous)
        *previous = before;
    return TRUE;
}
