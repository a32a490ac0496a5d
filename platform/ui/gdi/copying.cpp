// Copies between device contexts.
#include <windows.h>

#include <cmath>

#include "system/last_error.h"
#include "ui/gdi/colours.h"
#include "ui/gdi/context.h"
#include "ui/gdi/pixels.h"

using platform::Canvas;
using platform::changePixels;
using platform::DeviceContext;
using platform::DibFormat;
using platform::findContext;

namespace {

// A monochrome bitmap shows its black in the target's text colour and its white in the background
// colour; into a monochrome one only what has the source's background colour comes as white.
void convertColours(QImage& image, const DeviceContext& source, const DeviceContext& target) {
    if (source.bitmap->isMonochrome == target.bitmap->isMonochrome)
        return;
    const QRgb black = qRgb(0, 0, 0);
    const QRgb white = qRgb(255, 255, 255);
    if (source.bitmap->isMonochrome) {
        const QRgb text = platform::colourOf(target.textColour).rgb();
        const QRgb background = platform::colourOf(target.backgroundColour).rgb();
        if (text == black && background == white)
            return;
        changePixels(image, [&](QRgb pixel) {
            return qAlpha(pixel) ? (pixel == black ? text : background) : pixel;
        });
        return;
    }
    const QRgb background = platform::colourOf(source.backgroundColour).rgb();
    // Only an exact match counts: with a white background even (255, 255, 254) turns black. Pixels
    // without alpha lie outside the source and stay transparent.
    changePixels(image, [&](QRgb pixel) {
        return qAlpha(pixel) ? (pixel == background ? white : black) : pixel;
    });
}

// The part of the source as the target shows it; transparent where the source has nothing.
QImage readPart(DeviceContext& source, const DeviceContext& target, const QRect& area) {
    const QRect place = source.place(area);
    source.bitmap->load();
    QImage part(place.size(), QImage::Format_ARGB32_Premultiplied);
    part.fill(Qt::transparent);
    // Drawing at the negative corner puts the area's first pixel at (0, 0); an area that starts at
    // -3 leaves three transparent columns on the left. The painter is a temporary, finished before
    // the next line changes the pixels.
    QPainter(&part).drawImage(-place.topLeft(), source.bitmap->image);
    convertColours(part, source, target);
    // If both contexts turn bitmaps round, the two turns cancel out; only a difference needs a
    // flip.
    return source.mirrorsBitmaps() == target.mirrorsBitmaps() ? part : part.mirrored(true, false);
}

void drawPart(DeviceContext& target, const QRect& area, const QImage& part) {
    const auto way =
        target.stretchMode == HALFTONE ? Qt::SmoothTransformation : Qt::FastTransformation;
    const QRect place = target.place(area);
    // The part is drawn over what is there, so its transparent pixels leave the target alone. The
    // Canvas lives to the end of this statement, so the bitmap is stored before the function
    // returns.
    Canvas(target)->drawImage(
        place.topLeft(),
        part.size() == place.size() ? part : part.scaled(place.size(), Qt::IgnoreAspectRatio, way));
}

struct Copy {
    std::shared_ptr<DeviceContext> target;
    std::shared_ptr<DeviceContext> source;
    QRect to;
    QRect from;

    // Mirroring by a negative size isn't offered.
    bool isPossible() const {
        // Sizes of zero pass here and are left to isEmpty, so that such a copy succeeds without
        // drawing.
        return target && source && to.width() >= 0 && to.height() >= 0 && from.width() >= 0 &&
               from.height() >= 0;
    }
    bool isEmpty() const { return to.isEmpty() || from.isEmpty(); }
};

// Where the parallelogram's pixel comes from, by its middle: how far along both sides it lies.
QPointF placeWithin(const QPoint& pixel, const QPointF& origin, const QPointF& across,
                    const QPointF& down) {
    // Solves middle = origin + u * across + v * down for u and v; the determinant must not be
    // zero. With origin (0, 0), across (4, 0) and down (0, 2), pixel (1, 0) has its middle at
    // (1.5, 0.5), which gives u = 3 / 8 = 0.375 and v = 2 / 8 = 0.25.
    const double determinant = across.x() * down.y() - across.y() * down.x();
    const QPointF offset = QPointF(pixel) + QPointF(0.5, 0.5) - origin;
    return {(offset.x() * down.y() - offset.y() * down.x()) / determinant,
            (across.x() * offset.y() - across.y() * offset.x()) / determinant};
}

}  // namespace

BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX,
                int sourceY, int sourceWidth, int sourceHeight, DWORD operation) {
    const Copy copy{findContext(target), findContext(source), QRect(x, y, width, height),
                    QRect(sourceX, sourceY, sourceWidth, sourceHeight)};
    if (!copy.isPossible() || operation != SRCCOPY)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    // The part is read in full before the target is opened, so both may be the same bitmap and the
    // areas may overlap.
    if (!copy.isEmpty())
        drawPart(*copy.target, copy.to, readPart(*copy.source, *copy.target, copy.from));
    return TRUE;
}

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation) {
    return StretchBlt(target, x, y, width, height, source, sourceX, sourceY, width, height,
                      operation);
}

BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX,
                    int sourceY, int sourceWidth, int sourceHeight, UINT transparent) {
    const Copy copy{findContext(target), findContext(source), QRect(x, y, width, height),
                    QRect(sourceX, sourceY, sourceWidth, sourceHeight)};
    if (!copy.isPossible())
        return platform::failWith(ERROR_INVALID_PARAMETER);
    if (copy.isEmpty())
        return TRUE;
    QImage part = readPart(*copy.source, *copy.target, copy.from);
    // Matched after readPart has converted the colours and before drawPart scales, since smooth
    // scaling would blend the key into its neighbours and leave a rim.
    const QRgb key = platform::colourOf(transparent).rgb();
    changePixels(part, [key](QRgb pixel) { return pixel == key ? 0 : pixel; });
    drawPart(*copy.target, copy.to, part);
    return TRUE;
}

// Goes over the target's pixels and looks up the source pixel for each, which leaves no holes when
// the picture is enlarged or turned.
BOOL PlgBlt(HDC targetHandle, const POINT* corners, HDC sourceHandle, int sourceX, int sourceY,
            int sourceWidth, int sourceHeight, HBITMAP mask, int, int) {
    const auto target = findContext(targetHandle);
    const auto source = findContext(sourceHandle);
    if (!target || !source || !corners || mask || sourceWidth <= 0 || sourceHeight <= 0)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    // Changed below for mirrored corners: with x going from 9 to -1, across is -10 and pixels 9 to
    // 0 are meant, so the edge has to lie at 10.
    QPointF origin(corners[0].x, corners[0].y);
    const QPointF across = QPointF(corners[1].x, corners[1].y) - origin;
    const QPointF down = QPointF(corners[2].x, corners[2].y) - origin;
    // Corners on one line span no area, and placeWithin would divide by zero.
    if (across.x() * down.y() == across.y() * down.x())
        return TRUE;
    // Corners that aren't turned, only mirrored, name the first pixel and not its edge.
    if (across.y() == 0 && down.x() == 0)
        origin += QPointF(across.x() < 0 ? 1 : 0, down.y() < 0 ? 1 : 0);

    const QImage part =
        readPart(*source, *target, QRect(sourceX, sourceY, sourceWidth, sourceHeight));
    // Clipped to the bitmap, so that far corners don't ask for a huge image.
    const QRect bounds = QPolygonF({origin, origin + across, origin + down, origin + across + down})
                             .boundingRect()
                             .toAlignedRect() &
                         target->bitmap->image.rect();
    if (bounds.isEmpty())
        return TRUE;
    QImage turned(bounds.size(), QImage::Format_ARGB32_Premultiplied);
    turned.fill(Qt::transparent);
    for (int y = 0; y < turned.height(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(turned.scanLine(y));
        for (int x = 0; x < turned.width(); ++x) {
            const QPointF from = placeWithin(bounds.topLeft() + QPoint(x, y), origin, across, down);
            // Rounded down and not just cast: a cast would turn -0.2 into 0 and draw a rim outside
            // the parallelogram, while -1 is turned away by valid.
            const int column = static_cast<int>(std::floor(from.x() * part.width()));
            const int row = static_cast<int>(std::floor(from.y() * part.height()));
            if (part.valid(column, row))
                pixels[x] = reinterpret_cast<const QRgb*>(part.constScanLine(row))[column];
        }
    }
    drawPart(*target, bounds, turned);
    return TRUE;
}

COLORREF GetPixel(HDC handle, int x, int y) {
    const auto context = findContext(handle);
    if (!context)
        return CLR_INVALID;
    context->bitmap->load();
    // An x outside the bitmap stays outside when mirrored, so one check of the result is enough.
    const QPoint place = context->place(x, y);
    return context->bitmap->image.valid(place)
               ? platform::colorRefOf(context->bitmap->image.pixel(place))
               : CLR_INVALID;
}
