// What a host or a test steers of the display, and what it can ask about drawing.
#pragma once

#pragma GCC visibility push(default)
namespace platform {

// Dots per inch that programs are told; 96 at first, on every display: the toolkit itself enlarges
// what they show by the desktop's scale.
void setScreenResolution(int dotsPerInch);

// Whether the user is taken for one who asked for colours that differ strongly, whatever the
// desktop's own are; not at first. Windows that come up then are white on black.
void setHighContrast(bool isOn);

// Pens, brushes, fonts, bitmaps and device contexts that the process made and hasn't deleted.
int countDrawingObjects();

}  // namespace platform
#pragma GCC visibility pop
