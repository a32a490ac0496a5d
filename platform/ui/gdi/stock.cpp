/*
 * Makes the objects that the system owns: a pen, a brush, a bitmap, the dialog fonts and the
 * brushes of the system's colours. Each is made when first asked for, marked as stock, put into
 * the common handle table and remembered, so later calls answer the same handle. Fonts are
 * remembered by height and colour brushes by RGB value, so a change of screen or palette leads to
 * another handle while the older entries stay.
 */
#include "ui/gdi/stock.h"

#include <QGuiApplication>
#include <QPalette>
#include <algorithm>
#include <map>
#include <mutex>

#include "ui/gdi/colours.h"
#include "ui/gdi/context.h"

namespace platform {
namespace {

template <class Handle>
Handle addStock(std::shared_ptr<DrawingObject> object) {
    // Marked before it is added, because other threads can find the object as soon as it is in the
    // table.
    object->isStock = true;
    return static_cast<Handle>(addDrawingObject(std::move(object)));
}

LOGFONTW dialogFontDescription() {
    LOGFONTW description{};
    // fontHeight counts in twentieths of a point, so this is 8 points.
    description.lfHeight = fontHeight(8 * 20);
    description.lfWeight = FW_NORMAL;
    description.lfCharSet = DEFAULT_CHARSET;
    constexpr std::u16string_view name = u"Tahoma";
    // Copies no terminator; the zeroed structure already holds one behind the name.
    std::copy(name.begin(), name.end(), description.lfFaceName);
    return description;
}

QColor systemColour(int index) {
    // The palette belongs to the Qt application, which has to run first. If it can't, the colour
    // is invalid, as for an unknown index, and GetSysColorBrush answers null.
    if (!startDrawing())
        return {};
    const QPalette palette = QGuiApplication::palette();
    switch (index) {
        case COLOR_WINDOW:
            return palette.color(QPalette::Base);
        case COLOR_WINDOWFRAME:
            return palette.color(QPalette::Shadow);
        case COLOR_MENUTEXT:
        case COLOR_BTNTEXT:
            return palette.color(QPalette::ButtonText);
        case COLOR_WINDOWTEXT:
            return palette.color(QPalette::Text);
        case COLOR_HIGHLIGHT:
            return palette.color(QPalette::Highlight);
        case COLOR_HIGHLIGHTTEXT:
            return palette.color(QPalette::HighlightedText);
        case COLOR_SCROLLBAR:
        case COLOR_BTNFACE:
            return palette.color(QPalette::Window);
        case COLOR_BTNSHADOW:
            return palette.color(QPalette::Dark);
        case COLOR_GRAYTEXT:
            return palette.color(QPalette::Disabled, QPalette::Text);
        case COLOR_BTNHIGHLIGHT:
            return palette.color(QPalette::Light);
        case COLOR_INFOTEXT:
            return palette.color(QPalette::ToolTipText);
        case COLOR_INFOBK:
            return palette.color(QPalette::ToolTipBase);
    }
    return {};
}

}  // namespace

HPEN stockPen() {
    static const auto handle = addStock<HPEN>(std::make_shared<Pen>(PS_SOLID, 1, RGB(0, 0, 0)));
    return handle;
}

HBRUSH stockBrush() {
    static const auto handle = addStock<HBRUSH>(std::make_shared<Brush>(QBrush(Qt::white)));
    return handle;
}

HBITMAP stockBitmap() {
    static const auto handle = [] {
        // Monochrome by its flag alone; the pixel itself has 32 bits like those of other bitmaps.
        QImage pixel(1, 1, QImage::Format_RGB32);
        pixel.fill(Qt::black);
        return addStock<HBITMAP>(std::make_shared<Bitmap>(pixel, true));
    }();
    return handle;
}

HFONT dialogFont() {
    static std::mutex mutex;
    static std::map<LONG, HFONT> fonts;
    const std::lock_guard lock(mutex);
    const LOGFONTW description = dialogFontDescription();
    // A height not met before puts a null handle into the map, which tells that its font is still
    // to be made. The lock is held until then, so two threads can't both make it.
    HFONT& font = fonts[description.lfHeight];
    if (!font)
        font = addStock<HFONT>(std::make_shared<Font>(description));
    return font;
}

}  // namespace platform

HBRUSH GetSysColorBrush(int index) {
    const QColor colour = platform::systemColour(index);
    if (!colour.isValid())
        return nullptr;
    // The colours can change; who holds a brush goes on with the one it has.
    static std::mutex mutex;
    static std::map<QRgb, HBRUSH> brushes;
    std::lock_guard lock(mutex);
    // Indices with equal colours share a brush: COLOR_SCROLLBAR and COLOR_BTNFACE both use the
    // palette's Window colour and get the same handle.
    HBRUSH& brush = brushes[colour.rgb()];
    if (!brush)
        brush = platform::addStock<HBRUSH>(std::make_shared<platform::Brush>(QBrush(colour)));
    return brush;
}
