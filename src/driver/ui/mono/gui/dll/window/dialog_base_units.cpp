#include "window/dialog_base_units.h"

#include <windows.h>

#include <algorithm>
#include <atomic>

#include "foundation/text/strings.h"

namespace {

constexpr LONG referenceX = 6;
constexpr LONG referenceY = 13;

// Sheets on several threads share them.
std::atomic<LONG> currentX = referenceX;
std::atomic<LONG> currentY = referenceY;
std::atomic<bool> initialized = false;

}  // namespace

void initDialogBaseUnits(HWND window) {
    if (initialized.exchange(true) || !window)
        return;
    RECT units{0, 0, 100, 100};
    if (!MapDialogRect(window, &units))
        return;
    currentX = MulDiv(4, units.right, 100);
    currentY = MulDiv(8, units.bottom, 100);
}

LONG scaleByBaseUnitsX(LONG value) {
    return MulDiv(value, currentX, referenceX);
}

LONG scaleByBaseUnitsY(LONG value) {
    return MulDiv(value, currentY, referenceY);
}

LONG pixelsToDialogUnitsX(LONG pixels) {
    return MulDiv(pixels, 4, referenceX);
}

LONG pixelsToDialogUnitsY(LONG pixels) {
    return MulDiv(pixels, 8, referenceY);
}

LONG textHeightForLines(std::u16string_view text) {
    const std::size_t lines = splitString(text, u"\n", true).size();
    return referenceY * static_cast<LONG>(std::max<std::size_t>(lines, 1)) + 1;
}
