#pragma once

#include <string>

#include "window/bitmap_files.h"
#include "window/gdi_objects.h"

// The tests' pictures are of these; pink is what one sees through.
inline constexpr COLORREF red = RGB(200, 0, 0);
inline constexpr COLORREF green = RGB(0, 200, 0);
inline constexpr COLORREF blue = RGB(0, 0, 200);
inline constexpr COLORREF pink = RGB(255, 0, 255);

// A bitmap to draw on, which starts white.
class Canvas {
public:
    Canvas(int width, int height)
        : like_(nullptr),
          bitmap_(CreateCompatibleBitmap(like_, width, height)),
          context_(like_, bitmap_.get()) {
        const RECT area{0, 0, width, height};
        const UniqueGdiObject<HBRUSH> white(CreateSolidBrush(RGB(255, 255, 255)));
        FillRect(context_, &area, white.get());
    }
    HDC context() const { return context_; }
    COLORREF at(int x, int y) const { return GetPixel(context_, x, y); }

private:
    WindowContext like_;
    UniqueBitmap bitmap_;
    BitmapContext context_;
};

// One colour, with another in the first pixel where the picture is to be seen through there.
inline std::string makePicture(int width, int height, COLORREF colour, COLORREF corner) {
    Bytes rows(static_cast<std::size_t>(getDibStride(width, 24)) * height);
    const auto set = [&](int x, int y, COLORREF value) {
        BYTE* const pixel =
            &rows[static_cast<std::size_t>(height - 1 - y) * getDibStride(width, 24) + 3 * x];
        pixel[0] = GetBValue(value);
        pixel[1] = GetGValue(value);
        pixel[2] = GetRValue(value);
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            set(x, y, colour);
    set(0, 0, corner);
    const Bytes file = buildBmpFile(rows, width, height, 24);
    return {file.begin(), file.end()};
}
