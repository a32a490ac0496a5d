#include "sheet_drawing.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <vector>

namespace {

constexpr COLORREF paperWhite = RGB(253, 253, 253);
constexpr COLORREF backWhite = RGB(225, 230, 238);
constexpr COLORREF edgeGrey = RGB(120, 126, 136);
constexpr COLORREF inkGrey = RGB(150, 150, 150);
constexpr COLORREF metalGrey = RGB(60, 66, 76);

class Brush {
public:
    Brush(HDC context, COLORREF fill, COLORREF edge)
        : context_(context),
          brush_(CreateSolidBrush(fill)),
          pen_(CreatePen(PS_SOLID, 1, edge)),
          previousBrush_(SelectObject(context, brush_)),
          previousPen_(SelectObject(context, pen_)) {}
    ~Brush() {
        SelectObject(context_, previousBrush_);
        SelectObject(context_, previousPen_);
        DeleteObject(brush_);
        DeleteObject(pen_);
    }
    Brush(const Brush&) = delete;
    Brush& operator=(const Brush&) = delete;

private:
    HDC context_;
    HBRUSH brush_;
    HPEN pen_;
    HGDIOBJ previousBrush_;
    HGDIOBJ previousPen_;
};

class Sheet {
public:
    Sheet(HDC context, SIZE picture, const SheetSettings& settings)
        : context_(context), settings_(settings), area_(placeSheet(picture)) {}

    void draw() const {
        const int turned = std::max(2, width() / 16);
        if (const std::u16string duplex = value(u"duplex"); !duplex.empty() && duplex != u"off") {
            // The back shows beside the edge at which the sheet is turned.
            const bool shortEdge = duplex.starts_with(u"shortedge") || duplex == u"opentotop";
            fill({area_.left + (shortEdge ? 0 : turned), area_.top + (shortEdge ? turned : 0),
                  area_.right + (shortEdge ? 0 : turned), area_.bottom + (shortEdge ? turned : 0)},
                 backWhite, edgeGrey);
        }
        fill(area_, paperWhite, edgeGrey);
        drawPages();
        drawStaples();
        drawHoles();
    }

private:
    std::u16string value(const WCHAR* name) const {
        const auto setting = settings_.find(name);
        return setting == settings_.end() ? std::u16string() : setting->second;
    }
    int number(const WCHAR* name, int otherwise) const {
        const std::u16string text = value(name);
        const int number = std::atoi(std::string(text.begin(), text.end()).c_str());
        return number > 0 ? number : otherwise;
    }
    int width() const { return area_.right - area_.left; }
    int height() const { return area_.bottom - area_.top; }

    // As large as the picture lets it be, with room for the back and the edge.
    RECT placeSheet(SIZE picture) const {
        int paperWidth = number(u"documentsize_x", 210);
        int paperHeight = number(u"documentsize_y", 297);
        if (value(u"orientation") == u"landscape")
            std::swap(paperWidth, paperHeight);
        const double room = 0.84;
        const double scale =
            std::min(picture.cx * room / paperWidth, picture.cy * room / paperHeight);
        const int width = static_cast<int>(paperWidth * scale);
        const int height = static_cast<int>(paperHeight * scale);
        const int left = (picture.cx - width) / 2;
        const int top = (picture.cy - height) / 2;
        return {left, top, left + width, top + height};
    }

    void fill(const RECT& area, COLORREF colour, COLORREF edge) const {
        const Brush brush(context_, colour, edge);
        Rectangle(context_, area.left, area.top, area.right, area.bottom);
    }

    // As many small pages as the layout puts on a sheet, each with lines of text and a picture.
    void drawPages() const {
        const int count = number(u"layout", 1);
        int columns = 1;
        while (columns * columns < count)
            ++columns;
        int rows = (count + columns - 1) / columns;
        if ((width() > height()) != (columns >= rows))
            std::swap(columns, rows);
        const int gap = std::max(1, width() / 12);
        const int pageWidth = (width() - gap) / columns - gap;
        const int pageHeight = (height() - gap) / rows - gap;
        if (pageWidth < 2 || pageHeight < 2)
            return;
        for (int page = 0; page < count; ++page) {
            const int left = area_.left + gap + page % columns * (pageWidth + gap);
            const int top = area_.top + gap + page / columns * (pageHeight + gap);
            drawPage({left, top, left + pageWidth, top + pageHeight}, count > 1);
        }
    }

    void drawPage(const RECT& page, bool framed) const {
        if (framed)
            fill(page, paperWhite, inkGrey);
        const bool isGrey = value(u"colorbw") == u"blackandwhite";
        const int height = page.bottom - page.top;
        const int step = std::max(2, height / 10);
        const int margin = framed ? step : 0;
        const RECT image{page.left + margin, page.top + margin, page.right - margin,
                         page.top + margin + height / 3};
        if (image.right - image.left < 3)
            return;
        const int third = (image.right - image.left) / 3;
        const COLORREF colours[] = {RGB(214, 76, 66), RGB(236, 176, 52), RGB(66, 118, 190)};
        const COLORREF greys[] = {RGB(90, 90, 90), RGB(170, 170, 170), RGB(120, 120, 120)};
        for (int i = 0; i < 3; ++i) {
            const COLORREF colour = isGrey ? greys[i] : colours[i];
            const int left = image.left + i * third;
            fill({left, image.top, i == 2 ? image.right : left + third, image.bottom}, colour,
                 colour);
        }
        for (int y = image.bottom + step; y + 1 < page.bottom - margin; y += step)
            fill({image.left, y, image.right, y + std::max(1, step / 3)}, inkGrey, inkGrey);
    }

    // Marks along an edge: "2atleft" has two, "topleft" one near its corner.
    std::vector<POINT> marksOf(const std::u16string& kind) const {
        std::vector<POINT> marks;
        if (kind.empty() || kind == u"off")
            return marks;
        const int inset = std::max(2, width() / 20);
        if (kind.starts_with(u"topleft"))
            return {{area_.left + inset, area_.top + inset}};
        if (kind == u"topright")
            return {{area_.right - inset, area_.top + inset}};
        const int count = kind[0] >= u'1' && kind[0] <= u'9' ? kind[0] - u'0' : 1;
        for (int i = 0; i < count; ++i) {
            const int x = area_.left + width() * (2 * i + 1) / (2 * count);
            const int y = area_.top + height() * (2 * i + 1) / (2 * count);
            if (kind.ends_with(u"top"))
                marks.push_back({x, area_.top + inset});
            else if (kind.ends_with(u"center"))
                marks.push_back({area_.left + width() / 2, y});
            else
                marks.push_back({area_.left + inset, y});
        }
        return marks;
    }

    void drawStaples() const {
        const std::u16string kind = value(u"staple");
        const int length = std::max(3, width() / 10);
        const int thickness = std::max(2, width() / 40);
        for (const POINT& mark : marksOf(kind)) {
            const bool isFlat = !kind.ends_with(u"left") && !kind.ends_with(u"center");
            const int w = isFlat ? length : thickness;
            const int h = isFlat ? thickness : length;
            fill({mark.x - w / 2, mark.y - h / 2, mark.x - w / 2 + w, mark.y - h / 2 + h},
                 metalGrey, metalGrey);
        }
    }

    void drawHoles() const {
        const int radius = std::max(2, width() / 28);
        const Brush brush(context_, RGB(200, 204, 212), edgeGrey);
        for (const POINT& mark : marksOf(value(u"punch")))
            Ellipse(context_, mark.x - radius, mark.y - radius, mark.x + radius, mark.y + radius);
    }

    HDC context_;
    const SheetSettings& settings_;
    RECT area_;
};

}  // namespace

bool drawSheet(HDC context, SIZE picture, const SheetSettings& settings) {
    constexpr LONG smallest = 12;
    if (picture.cx < smallest || picture.cy < smallest)
        return false;
    Sheet(context, picture, settings).draw();
    return true;
}
