#include "pencil.h"

#include <algorithm>

namespace {

// Is in use for as long as it lives.
class Selected {
public:
    Selected(HDC context, HGDIOBJ object)
        : context_(context), object_(object), previous_(SelectObject(context, object)) {}
    ~Selected() {
        SelectObject(context_, previous_);
        DeleteObject(object_);
    }
    Selected(const Selected&) = delete;
    Selected& operator=(const Selected&) = delete;

private:
    HDC context_;
    HGDIOBJ object_;
    HGDIOBJ previous_;
};

HFONT createFont(int letterHeight) {
    LOGFONTW font{};
    font.lfHeight = -letterHeight;
    font.lfWeight = 700;
    std::u16string(u"Tahoma").copy(font.lfFaceName, LF_FACESIZE - 1);
    return CreateFontIndirectW(&font);
}

}  // namespace

void Pencil::fill(const RECT& area, COLORREF colour, COLORREF edge) const {
    const Selected brush(context_, CreateSolidBrush(colour));
    const Selected pen(context_, CreatePen(PS_SOLID, 1, edge));
    Rectangle(context_, area.left, area.top, area.right, area.bottom);
}

void Pencil::disc(POINT middle, int radius, COLORREF colour, COLORREF edge) const {
    const Selected brush(context_, CreateSolidBrush(colour));
    const Selected pen(context_, CreatePen(PS_SOLID, 1, edge));
    Ellipse(context_, middle.x - radius, middle.y - radius, middle.x + radius, middle.y + radius);
}

void Pencil::line(POINT from, POINT to, COLORREF colour, int width) const {
    const Selected pen(context_, CreatePen(PS_SOLID, width, colour));
    MoveToEx(context_, from.x, from.y, nullptr);
    LineTo(context_, to.x, to.y);
}

void Pencil::dashedLine(POINT from, POINT to, COLORREF colour) const {
    constexpr LONG dash = 3;
    while (from.x < to.x || from.y < to.y) {
        const POINT end{std::min(from.x + dash, to.x), std::min(from.y + dash, to.y)};
        line(from, end, colour);
        from = {std::min(end.x + dash, to.x), std::min(end.y + dash, to.y)};
    }
}

void Pencil::dashedFrame(const RECT& area, COLORREF colour) const {
    const LONG right = area.right - 1;
    const LONG bottom = area.bottom - 1;
    dashedLine({area.left, area.top}, {right, area.top}, colour);
    dashedLine({area.left, bottom}, {right, bottom}, colour);
    dashedLine({area.left, area.top}, {area.left, bottom}, colour);
    dashedLine({right, area.top}, {right, bottom}, colour);
}

void Pencil::write(const std::u16string& text, const RECT& area, COLORREF colour) const {
    const int length = static_cast<int>(text.size());
    const int width = area.right - area.left;
    int letterHeight = (area.bottom - area.top) * 9 / 10;
    SIZE size{};
    const auto measure = [&] {
        const Selected font(context_, createFont(letterHeight));
        GetTextExtentPoint32W(context_, text.c_str(), length, &size);
    };
    measure();
    if (size.cx > width) {
        letterHeight = letterHeight * width / size.cx;
        measure();
    }
    constexpr int leastLegible = 5;
    if (letterHeight < leastLegible)
        return;
    const Selected font(context_, createFont(letterHeight));
    SetBkMode(context_, TRANSPARENT);
    SetTextColor(context_, colour);
    TextOutW(context_, (area.left + area.right - size.cx) / 2,
             (area.top + area.bottom - size.cy) / 2, text.c_str(), length);
}
