/*
 * Paints a small picture of a printed sheet from the print settings. drawSheet turns down pictures
 * under 12 pixels a side, then builds a Sheet, which takes a SheetPlan from the settings, scales
 * its millimetres to pixels and draws once. Painting goes from back to front: the turned leaf, the
 * paper, the pages, then the watermark, spine, folds, holes and staples over them. The parts share
 * area_, the paper's rectangle in the picture, and shortSide_, from which margins and marks take
 * their sizes.
 */
#include "sheet_drawing.h"

#include <wingdi.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "pencil.h"

namespace {

constexpr COLORREF paperWhite = RGB(253, 253, 253);
constexpr COLORREF backWhite = RGB(205, 213, 226);
constexpr COLORREF edgeGrey = RGB(120, 126, 136);
constexpr COLORREF inkGrey = RGB(150, 150, 150);
constexpr COLORREF inkBlack = RGB(70, 70, 70);
constexpr COLORREF metalGrey = RGB(60, 66, 76);
constexpr COLORREF holeGrey = RGB(200, 204, 212);
// Tells the document's own size where the paper has another.
constexpr COLORREF markBlue = RGB(61, 137, 246);
constexpr COLORREF watermarkRed = RGB(200, 90, 90);

int widthOf(const RECT& area) {
    return area.right - area.left;
}

int heightOf(const RECT& area) {
    return area.bottom - area.top;
}

// An area narrower than twice `by` comes out with its edges crossed; nothing here puts them back
// in order.
RECT shrink(const RECT& area, int by) {
    return {area.left + by, area.top + by, area.right - by, area.bottom - by};
}

// Areas that don't overlap give a rectangle whose left is not below its right or whose top is not
// below its bottom, which drawInk tests before it fills.
RECT intersect(const RECT& a, const RECT& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
            std::min(a.bottom, b.bottom)};
}

POINT middleOf(const RECT& area) {
    return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
}

// The sum of both edges less the size, halved, is the near edge: between 0 and 100 a width of 40
// starts at (100 - 40) / 2 = 30. Sizes come out as at least 2 pixels, so a tiny extent still
// shows.
RECT placeInMiddle(const RECT& area, double width, double height) {
    const int left = static_cast<int>(std::lround((area.left + area.right - width) / 2));
    const int top = static_cast<int>(std::lround((area.top + area.bottom - height) / 2));
    return {left, top, left + std::max(2, static_cast<int>(std::lround(width))),
            top + std::max(2, static_cast<int>(std::lround(height)))};
}

class Sheet {
public:
    Sheet(HDC context, SIZE picture, const SheetSettings& settings)
        : pencil_(context), settings_(settings), plan_(settings) {
        // As large as the picture lets it be, with room for what stands beyond its edges.
        const double room = 0.84;
        // The larger of paper and original decides on each axis, so both fit and are drawn at one
        // scale. A picture of 200 by 200 with 210 by 297 millimetres gives min(168 / 210, 168 /
        // 297) = 0.566 pixels per millimetre, a sheet of about 119 by 168.
        const double scale =
            std::min(picture.cx * room / std::max(plan_.paper.width, plan_.original.width),
                     picture.cy * room / std::max(plan_.paper.height, plan_.original.height));
        const RECT whole{0, 0, picture.cx, picture.cy};
        area_ = placeInMiddle(whole, plan_.paper.width * scale, plan_.paper.height * scale);
        original_ =
            placeInMiddle(whole, plan_.original.width * scale, plan_.original.height * scale);
        // Measured in pixels after rounding, since margins, staples and holes are taken as
        // fractions of it.
        shortSide_ = std::min(widthOf(area_), heightOf(area_));
    }

    void draw() const {
        drawTurnedLeaf();
        pencil_.fill(area_, paperWhite, edgeGrey);
        for (int i = 0; i < plan_.pageCount; ++i)
            drawPlace(i);
        drawWatermark();
        drawSpine();
        drawFolds();
        drawHoles();
        drawStaples();
        // Comes last so that neither paper nor pages cover it; with equal sizes it would only lie
        // on the paper's own edge. The extents come from whole numbers, so comparing the doubles
        // exactly is enough.
        if (plan_.original != plan_.paper)
            pencil_.dashedFrame(original_, markBlue);
    }

private:
    std::u16string value(const WCHAR* name) const { return valueOf(settings_, name); }

    // The leaf before this one, turned over at the edge that holds both.
    void drawTurnedLeaf() const {
        if (!plan_.turnedAt)
            return;
        const bool isTop = *plan_.turnedAt == Edge::Top;
        const int length = isTop ? widthOf(area_) : heightOf(area_);
        // How far the leaf reaches beyond the paper: a short side of 119 gives 10 pixels.
        const int depth = std::max(3, shortSide_ / 11);
        // By the distance from the edge, and that from its first corner.
        const auto at = [&](int away, int along) {
            return isTop ? POINT{area_.left + along, area_.top - away}
                         : POINT{area_.left - away, area_.top + along};
        };
        // Each line lies one pixel further out and starts and ends half a pixel further in, so the
        // leaf narrows away from the sheet. With a depth of 10 the lines fill 1 to 9 and the
        // outline follows at 10.
        for (int away = 1; away < depth; ++away)
            pencil_.line(at(away, away / 2), at(away, length - away / 2), backWhite);
        const int narrowed = depth / 2;
        pencil_.line(at(0, 0), at(depth, narrowed), edgeGrey);
        pencil_.line(at(depth, narrowed), at(depth, length - narrowed), edgeGrey);
        pencil_.line(at(depth, length - narrowed - 1), at(0, length - 1), edgeGrey);
    }

    void drawPlace(int index) const {
        const int margin = std::max(2, shortSide_ / (plan_.pageCount > 1 ? 12 : 9));
        // A margin runs before, between and after the places, so n columns need n + 1 of them: 119
        // pixels with a margin of 9 and 2 columns leave (119 - 9) / 2 - 9 = 46 for each.
        const int width = (widthOf(area_) - margin) / plan_.columns - margin;
        const int height = (heightOf(area_) - margin) / plan_.rows - margin;
        // Whole division can leave pixels over; centring the grid shares them between both sides.
        const RECT grid = placeInMiddle(area_, plan_.columns * (width + margin) - margin,
                                        plan_.rows * (height + margin) - margin);
        const SheetPlan::Cell cell = plan_.cellOf(index);
        const int left = grid.left + cell.column * (width + margin);
        const int top = grid.top + cell.row * (height + margin);
        const RECT place{left, top, left + width, top + height};
        // Many pages in a small picture can leave no room. Without this test placeInMiddle would
        // still make a page of 2 pixels.
        if (width < 1 || height < 1)
            return;
        // The smaller ratio keeps the page whole and in proportion. The plan's scale comes on top,
        // so a page at 1.5 reaches beyond its place, and drawPage cuts it there.
        const double fit =
            std::min(widthOf(place) / plan_.page.width, heightOf(place) / plan_.page.height) *
            plan_.scale;
        drawPage(placeInMiddle(place, plan_.page.width * fit, plan_.page.height * fit), place,
                 index);
    }

    // A picture and lines of text, or the page's number where there are several.
    void drawPage(const RECT& page, const RECT& place, int index) const {
        const bool isFramed = value(u"drawframeborder") == u"on";
        const bool isNumbered = plan_.pageCount > 1;
        // Cut to the place, so the frame of an enlarged page runs along the place's edge.
        if (isFramed)
            pencil_.fill(intersect(page, place), paperWhite, inkBlack);
        // Two pixels in, so that the ink doesn't cover the frame.
        const RECT content = isFramed ? shrink(page, 2) : page;
        const int height = heightOf(content);
        const RECT image{content.left, content.top, content.right,
                         content.top + std::max(2, height / 3)};
        const bool isGrey = value(u"colorbw") == u"blackandwhite";
        const COLORREF colours[] = {RGB(214, 76, 66), RGB(236, 176, 52), RGB(66, 118, 190)};
        const COLORREF greys[] = {RGB(90, 90, 90), RGB(170, 170, 170), RGB(120, 120, 120)};
        // Both edges of a band are reckoned from the whole width, so neighbours meet without a
        // gap: 46 pixels are split at 15 and 30 into bands of 15, 15 and 16.
        for (int i = 0; i < 3; ++i) {
            const COLORREF colour = isGrey ? greys[i] : colours[i];
            drawInk({image.left + widthOf(image) * i / 3, image.top,
                     image.left + widthOf(image) * (i + 1) / 3, image.bottom},
                    place, colour);
        }
        // The two places of a booklet carry 2 and 3; other sheets count from 1.
        if (isNumbered) {
            // A booklet is open where one sees the fold.
            const std::string number = std::to_string(index + (plan_.isBooklet ? 2 : 1));
            pencil_.write(
                {number.begin(), number.end()},
                intersect({content.left, image.bottom, content.right, content.bottom}, place),
                inkBlack);
        } else {
            const int step = std::max(2, height / 11);
            for (int y = image.bottom + step; y + 1 < content.bottom; y += step)
                drawInk({content.left, y, content.right, y + std::max(1, step / 3)}, place,
                        inkGrey);
        }
    }

    void drawWatermark() const {
        // A missing setting reads as empty text and counts as off, as it does for folds and marks.
        if (const std::u16string kind = value(u"watermark"); !kind.empty() && kind != u"off")
            pencil_.write(value(u"watermark_wording"), shrink(area_, 2), watermarkRed);
    }

    void drawInk(const RECT& area, const RECT& place, COLORREF colour) const {
        const RECT seen = intersect(area, place);
        if (seen.left < seen.right && seen.top < seen.bottom)
            pencil_.fill(seen, colour, colour);
    }

    // In the middle of an open booklet.
    void drawSpine() const {
        if (!plan_.isBooklet)
            return;
        const POINT middle = middleOf(area_);
        // Columns lie side by side and are parted by an upright line; a single column has its two
        // pages above each other.
        if (plan_.columns > 1)
            pencil_.line({middle.x, area_.top}, {middle.x, area_.bottom}, edgeGrey);
        else
            pencil_.line({area_.left, middle.y}, {area_.right, middle.y}, edgeGrey);
    }

    // The named side is folded to the middle and half of it back.
    void drawFolds() const {
        const std::u16string kind = value(u"fold");
        if (kind.empty() || kind == u"off")
            return;
        // The first line is the middle, the second halves the side that is folded: a width of 120
        // folded from the left has lines at 60 and 30, from the right at 60 and 90. The bottom
        // uses 0.75 as well, since y grows downwards.
        for (const double part : {0.5, kind.starts_with(u"left") ? 0.25 : 0.75}) {
            const LONG x = area_.left + std::lround(widthOf(area_) * part);
            const LONG y = area_.top + std::lround(heightOf(area_) * part);
            if (kind.starts_with(u"bottom"))
                pencil_.dashedLine({area_.left, y}, {area_.right, y}, edgeGrey);
            else
                pencil_.dashedLine({x, area_.top}, {x, area_.bottom}, edgeGrey);
        }
    }

    // Marks along an edge or the fold: "2atleft" has two, "topleft" one near its corner.
    std::vector<POINT> marksOf(const std::u16string& kind, int inset) const {
        std::vector<POINT> marks;
        if (kind.empty() || kind == u"off")
            return marks;
        // Only the beginning is compared because "topleftslant" stands at the same point;
        // drawStaples gives it its slant.
        if (kind.starts_with(u"topleft"))
            return {{area_.left + inset + shortSide_ / 16, area_.top + inset + 1}};
        if (kind == u"topright")
            return {{area_.right - inset - shortSide_ / 16, area_.top + inset + 1}};
        // A leading digit from 1 to 9 is the count; other names mean one mark.
        const int count = kind[0] >= u'1' && kind[0] <= u'9' ? kind[0] - u'0' : 1;
        for (int i = 0; i < count; ++i) {
            // Marks stand at the middles of equal parts: two on 160 pixels come to 160 * 1 / 4 =
            // 40 and 160 * 3 / 4 = 120, and a single one to the half.
            const int x = area_.left + widthOf(area_) * (2 * i + 1) / (2 * count);
            const int y = area_.top + heightOf(area_) * (2 * i + 1) / (2 * count);
            // The end of the name chooses the line: the top edge, the fold for "center", and the
            // left edge for the rest. The fold is upright when there are several columns.
            if (kind.ends_with(u"top"))
                marks.push_back({x, area_.top + inset});
            else if (!kind.ends_with(u"center"))
                marks.push_back({area_.left + inset, y});
            else if (plan_.columns > 1)
                marks.push_back({middleOf(area_).x, y});
            else
                marks.push_back({x, middleOf(area_).y});
        }
        return marks;
    }

    void drawStaples() const {
        const std::u16string kind = value(u"staple");
        const int half = std::max(3, shortSide_ / 18);
        const int thickness = std::max(3, shortSide_ / 40);
        // A staple is drawn along the line it sits on, so it stands upright at the left edge and
        // on a fold between columns, and lies flat otherwise.
        const bool isUpright =
            kind == u"2atleft" || (kind.ends_with(u"center") && plan_.columns > 1);
        for (const POINT& mark : marksOf(kind, std::max(3, shortSide_ / 30))) {
            if (kind == u"topleftslant") {
                // Runs from lower left to upper right, across the corner.
                pencil_.line({mark.x - half, mark.y + half}, {mark.x + half, mark.y - half},
                             metalGrey, thickness);
                continue;
            }
            const int width = isUpright ? thickness : 2 * half;
            const int height = isUpright ? 2 * half : thickness;
            // Its own pixel is the middle.
            pencil_.fill(placeInMiddle({mark.x, mark.y, mark.x + 1, mark.y + 1}, width, height),
                         metalGrey, metalGrey);
        }
    }

    void drawHoles() const {
        std::u16string kind = value(u"punch");
        // Two holes stand where the middle ones of four do.
        const bool isPair = kind.starts_with(u'2');
        if (isPair)
            kind[0] = u'4';
        // Four marks stand at 1/8, 3/8, 5/8 and 7/8 of the length. A pair takes 3/8 and 5/8 of
        // these, where marksOf would put two at 1/4 and 3/4.
        std::vector<POINT> marks = marksOf(kind, std::max(8, shortSide_ / 9));
        // Both indices exist, since a name that begins with 4 matches neither corner and yields
        // four marks.
        if (isPair)
            marks = {marks[1], marks[2]};
        const int radius = std::max(3, shortSide_ / 26);
        for (const POINT& mark : marks)
            pencil_.disc(mark, radius, holeGrey, edgeGrey);
    }

    Pencil pencil_;
    // Not a copy: the settings must live as long as the Sheet, as they do for the temporary one in
    // drawSheet.
    const SheetSettings& settings_;
    SheetPlan plan_;
    RECT area_;
    RECT original_;
    int shortSide_;
};

}  // namespace

bool drawSheet(HDC context, SIZE picture, const SheetSettings& settings) {
    constexpr LONG smallest = 12;
    // Nothing has been drawn yet when this returns false.
    if (picture.cx < smallest || picture.cy < smallest)
        return false;
    Sheet(context, picture, settings).draw();
    return true;
}
