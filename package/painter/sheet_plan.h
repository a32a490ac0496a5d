// How a printed sheet lies before its reader. Some settings speak of the paper's edges and some of
// the page's; here all of them are told in the directions of the picture.
#pragma once

#include <map>
#include <optional>
#include <string>

using SheetSettings = std::map<std::u16string, std::u16string>;

// Millimetres.
struct Extent {
    double width;
    double height;
    bool isWide() const { return width > height; }
    Extent turned() const { return {height, width}; }
    bool operator==(const Extent&) const = default;
};

enum class Edge { Left, Top };

struct SheetPlan {
    explicit SheetPlan(const SheetSettings& settings);

    struct Cell {
        int column;
        int row;
    };
    // Where the page stands that is printed as the `index`th on this side.
    Cell cellOf(int index) const;

    // The document's page, upright.
    Extent page;
    // The paper that is printed on, and one of the document's size in the same position.
    Extent paper;
    Extent original;
    int pageCount;
    int columns;
    int rows;
    bool isBooklet;
    // At which the sheet is turned over, when its back is printed on, too.
    std::optional<Edge> turnedAt;
    // Of a page within its place.
    double scale;

private:
    // The reading order within the grid.
    bool startsAtRight_;
    bool goesDownFirst_;
};

std::u16string valueOf(const SheetSettings& settings, const char16_t* name);
// At least 1, else the other number.
int numberOf(const SheetSettings& settings, const char16_t* name, int otherwise);
