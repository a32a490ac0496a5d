#include "model/length_units.h"

#include <cmath>

// The factors stand in the order in which stored values were always computed: another order may
// round to another number.

LONG inchToMmRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 254.0 / 100.0));
}

LONG mmToInchRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 100.0 / 254.0));
}

LONG mmToPointRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 72.0 * 10.0 / 254.0));
}

LONG inchToPointRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 72.0 * 10.0 / 100.0));
}

LONG pointToMmRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 25.4 * 10.0 / 720.0));
}

LONG pointToInchRound(LONG length) {
    return static_cast<LONG>(std::lround(length * 100.0 / 720.0));
}
