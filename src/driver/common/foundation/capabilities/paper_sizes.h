// Papers by their names: what a name tells, and how lengths travel between the modules.
#pragma once

#include <windef.h>

#include <string_view>

struct PaperExtent {
    LONG width = 0;
    LONG length = 0;
};

enum class PaperUnit : INT { Millimetre = 0, Inch = 1, Point = 2, Pixel = 3 };

// "custompapersize" followed by something, and with the plain word.
bool isCustomPaperSizeName(std::u16string_view name);
bool isAnyCustomPaperSizeName(std::u16string_view name);
// A paper from the roll, cut to the length of the page.
bool isSynchrocutFeature(std::u16string_view name);

// Brings a paper down to the largest one that the device prints. With `largeType` "2", legal papers
// shrink with the others. False, with the buffer untouched, when the name doesn't fit into it.
bool mapPaperSizeName(const WCHAR* paper, const WCHAR* largest, const WCHAR* largeType,
                      DWORD length, WCHAR* buffer);
