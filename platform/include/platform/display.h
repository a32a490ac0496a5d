// What a host or a test steers of the display, and what it can ask about drawing.
#pragma once

#pragma GCC visibility push(default)
namespace platform {

// Dots per inch that programs are told; 96 at first.
void setScreenResolution(int dotsPerInch);

// Whether the user asked for colours that differ strongly; not at first.
void setHighContrast(bool isOn);

// Pens, brushes, fonts, bitmaps and device contexts that the process made and hasn't deleted.
int countDrawingObjects();

}  // namespace platform
#pragma GCC visibility pop
