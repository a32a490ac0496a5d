// Whole-number lengths in 0.1 mm, 0.01 inch and points of 1/720 inch, rounded half away from zero.
#pragma once

#include <windef.h>

LONG inchToMmRound(LONG length);
LONG mmToInchRound(LONG length);
LONG mmToPointRound(LONG length);
LONG inchToPointRound(LONG length);
LONG pointToMmRound(LONG length);
LONG pointToInchRound(LONG length);
