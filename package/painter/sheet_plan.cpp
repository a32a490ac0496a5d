/*
 * Works out from a map of settings how a printed sheet lies and where its pages stand. The
 * SheetPlan constructor reads the sizes, turns them for landscape, finds a grid for the page count
 * and turns the sheet where the grid is not square. cellOf then places a page in that grid. The
 * settings pass through valueOf and numberOf, so a missing entry falls back to empty text or a
 * default.
 */
#include "sheet_plan.h"

#include <cstdlib>
#include <utility>

namespace {

constexpr Extent usualPaper = {210, 297};

// Both sides must be above zero; otherwise the whole fallback is taken, not a mix of the two.
Extent sizeOf(const SheetSettings& settings, const std::u16string& item, Extent otherwise) {
    const int width = numberOf(settings, (item + u"_x").c_str(), 0);
    const int height = numberOf(settings, (item + u"_y").c_str(), 0);
    return width && height ? Extent(width, height) : otherwise;
}

// The two zooms multiply: 200 and 50 percent give 2.0 * 0.5 = 1.0.
double scaleOf(const SheetSettings& settings) {
    double scale = numberOf(settings, u"applicationzoomvalue", 100) / 100.0;
    if (valueOf(settings, u"reduceenlarge") == u"zoom")
        scale *= numberOf(settings, u"zoomvalue", 100) / 100.0;
    return scale;
}

std::optional<Edge> turningEdge(const std::u16string& duplex, bool isWide) {
    if (duplex.empty() || duplex == u"off")
        return std::nullopt;
    // The long edge of a wide sheet is its top, that of an upright one its left.
    if (duplex.starts_with(u"longedge"))
        return isWide ? Edge::Top : Edge::Left;
    if (duplex.starts_with(u"shortedge"))
        return isWide ? Edge::Left : Edge::Top;
    return duplex == u"opentotop" ? Edge::Top : Edge::Left;
}

}  // namespace

std::u16string valueOf(const SheetSettings& settings, const char16_t* name) {
    const auto setting = settings.find(name);
    return setting == settings.end() ? std::u16string() : setting->second;
}

int numberOf(const SheetSettings& settings, const char16_t* name, int otherwise) {
    const std::u16string text = valueOf(settings, name);
    const int number = std::atoi(std::string(text.begin(), text.end()).c_str());
    return number > 0 ? number : otherwise;
}

// Members are set in the order the struct declares them, so page is ready when it serves as the
// fallback for paper.
SheetPlan::SheetPlan(const SheetSettings& settings)
    : page(sizeOf(settings, u"documentsize", usualPaper)),
      paper(sizeOf(settings, u"printsize", page)),
      isBooklet(valueOf(settings, u"booklet") == u"booklet"),
      scale(scaleOf(settings)) {
    if (valueOf(settings, u"orientation") == u"landscape") {
        page = page.turned();
        paper = paper.turned();
    }
    // Copied after the turn for landscape and before the one for the grid, which has to turn both.
    original = page;
    pageCount = isBooklet ? 2 : numberOf(settings, u"layout", 1);
    int more = 1;
    // Finds the smallest square that holds the pages: 6 give more = 3 and fewer = (6 + 2) / 3 = 2,
    // while 4 give 2 and 2 and need no turn.
    while (more * more < pageCount)
        ++more;
    const int fewer = (pageCount + more - 1) / more;
    // Two or six pages only fit when the sheet lies across.
    if (more != fewer) {
        paper = paper.turned();
        original = original.turned();
    }
    columns = paper.isWide() ? more : fewer;
    rows = paper.isWide() ? fewer : more;
    turnedAt = turningEdge(valueOf(settings, u"duplex"), paper.isWide());

    // The names tell where reading goes, so "leftthendown" starts at the right.
    const std::u16string order = valueOf(settings, u"pageorder");
    startsAtRight_ =
        order == u"righttoleft" || order == u"leftthendown" || order == u"downthenleft";
    goesDownFirst_ = order.starts_with(u"downthen");
}

SheetPlan::Cell SheetPlan::cellOf(int index) const {
    // With 3 columns and 2 rows, index 4 is column 1, row 1. Going down first it is column 2, row
    // 0, and starting at the right turns that into column 0.
    Cell cell{index % columns, index / columns};
    if (goesDownFirst_)
        cell = {index / rows, index % rows};
    if (startsAtRight_)
        cell.column = columns - 1 - cell.column;
    return cell;
}
