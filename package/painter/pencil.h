#pragma once

#include <windows.h>

#include <string>

// Draws shapes and words on one device context.
class Pencil {
public:
    explicit Pencil(HDC context) : context_(context) {}

    void fill(const RECT& area, COLORREF colour, COLORREF edge) const;
    void disc(POINT middle, int radius, COLORREF colour, COLORREF edge) const;
    void line(POINT from, POINT to, COLORREF colour, int width = 1) const;
    // Straight down or to the right.
    void dashedLine(POINT from, POINT to, COLORREF colour) const;
    void dashedFrame(const RECT& area, COLORREF colour) const;
    // In the middle of the area and as large as it allows.
    void write(const std::u16string& text, const RECT& area, COLORREF colour) const;

private:
    HDC context_;
};
