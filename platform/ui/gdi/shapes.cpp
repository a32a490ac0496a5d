// Lines, rectangles and fillings.
#include <windows.h>

#include <QApplication>
#include <QStyle>
#include <QStyleOptionButton>
#include <cmath>
#include <span>

#include "ui/gdi/colours.h"
#include "ui/gdi/context.h"

using platform::Canvas;
using platform::DeviceContext;
using platform::findContext;

namespace {

// QRect counts right() and bottom() as its last pixels, so the size is passed instead of the
// edges: left 10 and right 20 give a right() of 19.
QRect toQRect(const RECT& area) {
    return {area.left, area.top, area.right - area.left, area.bottom - area.top};
}

// A line leaves out its last pixel.
void drawLine(DeviceContext& context, POINT end) {
    // The position moves on even when nothing is drawn, and stays in the program's coordinates;
    // place is applied only for drawing.
    const POINT start = std::exchange(context.position, end);
    const int steps = std::max(std::abs(end.x - start.x), std::abs(end.y - start.y));
    if (!steps)
        return;
    // Goes back from the end by one step of the longer direction. From (0, 0) to (10, 4) there are
    // 10 steps, so x ends at 10 - 1 = 9 and y at 4 - 0 = 4.
    const auto shorten = [steps](int from, int to) {
        return to - static_cast<int>(std::lround(static_cast<double>(to - from) / steps));
    };
    Canvas canvas(context);
    canvas->setPen(context.pen->pen);
    canvas->drawLine(context.place(start.x, start.y),
                     context.place(shorten(start.x, end.x), shorten(start.y, end.y)));
}

// Right and bottom edge belong to no shape.
bool drawShape(HDC handle, const RECT& area, void (*draw)(QPainter&, const QRect&)) {
    const auto context = findContext(handle);
    if (!context)
        return false;
    // Corners given in the wrong order are swapped. A shape without any area counts as drawn.
    QRect place = context->place(toQRect(area).normalized());
    if (place.isEmpty())
        return true;
    // The pen decides the size below: a place 10 wide is passed as 9 with a pen of one pixel,
    // which then covers 10, and as 10 without a pen.
    const QPen& pen = context->pen->pen;
    Canvas canvas(*context);
    canvas->setPen(pen);
    canvas->setBrush(context->brush->brush);
    // The painter counts the pen's own pixel on top of the size.
    draw(canvas.painter(), pen.style() == Qt::NoPen ? place : place.adjusted(0, 0, -1, -1));
    return true;
}

// Inverts every other pixel, so that the frame is seen on any ground and vanishes when drawn anew.
void invertDots(QImage& image, const QRect& area) {
    // Clipping keeps the writes inside the image. The edge tests below still use the whole area,
    // so a frame that reaches beyond the picture gets no false edge at its border.
    const QRect seen = area & image.rect();
    for (int y = seen.top(); y <= seen.bottom(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        const bool isEdgeRow = y == area.top() || y == area.bottom();
        for (int x = seen.left(); x <= seen.right(); ++x) {
            const bool isEdge = isEdgeRow || x == area.left() || x == area.right();
            // The pattern hangs on the pixel's place in the image, so the same frame meets the
            // same dots again. The colour bytes are flipped, 0x123456 to 0xEDCBA9 and back, while
            // alpha is set to full.
            if (isEdge && (x + y) % 2 == 0)
                pixels[x] = (~pixels[x] & 0xFFFFFF) | 0xFF000000;
        }
    }
}

}  // namespace

BOOL MoveToEx(HDC handle, int x, int y, POINT* previous) {
    const auto context = findContext(handle);
    if (!context)
        return FALSE;
    if (previous)
        *previous = context->position;
    context->position = {x, y};
    return TRUE;
}

BOOL LineTo(HDC handle, int x, int y) {
    const auto context = findContext(handle);
    if (!context)
        return FALSE;
    drawLine(*context, {x, y});
    return TRUE;
}

BOOL PolylineTo(HDC handle, const POINT* points, DWORD count) {
    const auto context = findContext(handle);
    if (!context || !points)
        return FALSE;
    // Each line starts where the last one ended, through the context's position, and its first
    // pixel fills the one left out before. With no points the call succeeds and the position
    // stays.
    for (const POINT& point : std::span(points, count))
        drawLine(*context, point);
    return TRUE;
}

BOOL Rectangle(HDC context, int left, int top, int right, int bottom) {
    // The lambda captures nothing, so it converts to the plain function pointer that drawShape
    // takes.
    return drawShape(context, {left, top, right, bottom},
                     [](QPainter& painter, const QRect& area) { painter.drawRect(area); });
}

BOOL Ellipse(HDC context, int left, int top, int right, int bottom) {
    return drawShape(context, {left, top, right, bottom},
                     [](QPainter& painter, const QRect& area) { painter.drawEllipse(area); });
}

int FillRect(HDC handle, const RECT* area, HBRUSH handleOfBrush) {
    const auto context = findContext(handle);
    const auto brush = platform::findDrawingObject<platform::Brush>(handleOfBrush);
    if (!context || !area || !brush)
        return 0;
    // Uses the given brush, not the context's own, and no pen. Unlike in drawShape, the corners
    // aren't put in order.
    Canvas(*context)->fillRect(context->place(toQRect(*area)), brush->brush);
    return 1;
}

int FrameRect(HDC handle, const RECT* area, HBRUSH handleOfBrush) {
    const auto context = findContext(handle);
    const auto brush = platform::findDrawingObject<platform::Brush>(handleOfBrush);
    if (!context || !area || !brush)
        return 0;
    const QRect place = context->place(toQRect(*area));
    Canvas canvas(*context);
    // Four strips, one pixel thick, lie inside the area: for a place of 10 by 5 at the origin the
    // right one is at x = 9 and the bottom one at y = 4. The context's pen has no part in it.
    for (const QRect& side : {QRect(place.left(), place.top(), place.width(), 1),
                              QRect(place.left(), place.bottom(), place.width(), 1),
                              QRect(place.left(), place.top(), 1, place.height()),
                              QRect(place.right(), place.top(), 1, place.height())})
        canvas->fillRect(side, brush->brush);
    return 1;
}

BOOL DrawFocusRect(HDC handle, const RECT* area) {
    const auto context = findContext(handle);
    if (!context || !area)
        return FALSE;
    // The pixels are changed without a painter, so the rows of a DIB section are carried over
    // here: load first, or older pixels would be inverted, and store after, or the rows would miss
    // the frame.
    context->bitmap->load();
    invertDots(context->bitmap->image, context->place(toQRect(*area)));
    context->bitmap->store();
    return TRUE;
}

BOOL DrawFrameControl(HDC handle, RECT* area, UINT kind, UINT state) {
    const auto context = findContext(handle);
    // Push buttons are the one kind drawn; for others the call fails and leaves the rectangle as
    // it was.
    if (!context || !area || kind != DFC_BUTTON || !(state & DFCS_BUTTONPUSH))
        return FALSE;
    QStyleOptionButton button;
    button.rect = context->place(toQRect(*area));
    button.state = state & DFCS_INACTIVE ? QStyle::State_None : QStyle::State_Enabled;
    button.state |=
        state & (DFCS_PUSHED | DFCS_CHECKED) ? QStyle::State_Sunken : QStyle::State_Raised;
    Canvas canvas(*context);
    QApplication::style()->drawPrimitive(QStyle::PE_PanelButtonCommand, &button, &canvas.painter());
    // The caller's rectangle shrinks to the room inside the edge, in its own coordinates: {0, 0,
    // 75, 23} becomes {2, 2, 73, 21}.
    if (state & DFCS_ADJUSTRECT) {
        constexpr int edge = 2;
        *area = {area->left + edge, area->top + edge, area->right - edge, area->bottom - edge};
    }
    return TRUE;
}

BOOL GradientFill(HDC handle, TRIVERTEX* vertices, ULONG vertexCount, LPVOID mesh, ULONG meshCount,
                  ULONG mode) {
    const auto context = findContext(handle);
    // The modes above GRADIENT_FILL_RECT_V are refused, as triangles have a mesh of another type.
    if (!context || !vertices || !mesh || mode > GRADIENT_FILL_RECT_V)
        return FALSE;
    const std::span rectangles(static_cast<const GRADIENT_RECT*>(mesh), meshCount);
    // All indices are checked before the first rectangle is painted, so a bad one leaves the
    // picture untouched.
    if (std::any_of(rectangles.begin(), rectangles.end(), [&](const GRADIENT_RECT& rectangle) {
            return rectangle.UpperLeft >= vertexCount || rectangle.LowerRight >= vertexCount;
        }))
        return FALSE;
    Canvas canvas(*context);
    for (const GRADIENT_RECT& rectangle : rectangles) {
        const TRIVERTEX& from = vertices[rectangle.UpperLeft];
        const TRIVERTEX& to = vertices[rectangle.LowerRight];
        const auto colour = [](const TRIVERTEX& vertex) {
            // Vertex colours have 16 bits a channel, of which the upper byte is kept: 0xFF00
            // becomes 255.
            return QColor(vertex.Red >> 8, vertex.Green >> 8, vertex.Blue >> 8);
        };
        const QRect place = context->place(QRect(from.x, from.y, to.x - from.x, to.y - from.y));
        const bool isVertical = mode == GRADIENT_FILL_RECT_V;
        const QPointF start = place.topLeft();
        QLinearGradient gradient(
            start, start + (isVertical ? QPointF(0, place.height()) : QPointF(place.width(), 0)));
        // The gradient runs from left to right in the picture. In a mirrored context the first
        // vertex lies on the right there, so the two colours change places; top and bottom aren't
        // affected.
        gradient.setColorAt(0, colour(isVertical || !context->isMirrored() ? from : to));
        gradient.setColorAt(1, colour(isVertical || !context->isMirrored() ? to : from));
        canvas->fillRect(place, gradient);
    }
    return TRUE;
}
