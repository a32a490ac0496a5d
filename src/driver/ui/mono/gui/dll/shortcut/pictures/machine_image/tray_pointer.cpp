/*
 * Works out the line from a role's picture to a tray's square. The side of the square is given or
 * follows from where the picture's centre lies; it then determines both the tip inside the square
 * and the edge of the picture where the line starts. Both rectangles must use the same
 * coordinates, which the result shares.
 */
#include "shortcut/pictures/machine_image/tray_pointer.h"

#include <cstdlib>

namespace {

LONG round(double value) {
    // The cast cuts off the fraction, so from zero upwards this rounds to the nearest: 2.4 gives 2
    // and 2.5 gives 3.
    return static_cast<LONG>(value + 0.5);
}

POINT centreOf(const RECT& area) {
    return {round(area.left + (area.right - area.left) * 0.5),
            round(area.top + (area.bottom - area.top) * 0.5)};
}

// Whether the point lies below the line, as the screen counts.
bool isBelow(POINT from, POINT to, POINT point) {
    const LONG dx = to.x - from.x;
    // A vertical line has no slope and nothing counts as below it. Points on the line don't
    // either.
    return dx != 0 &&
           point.y - from.y > (point.x - from.x) * (static_cast<double>(to.y - from.y) / dx);
}

// The square's diagonals cut the plane into four parts.
TraySide facingSide(POINT point, const RECT& square) {
    // Without a width both diagonals would be vertical and tell nothing.
    if (square.left == square.right)
        return TraySide::Up;
    // For a square from 0 to 40, the point (-20, 20) is below the falling diagonal but not below
    // the rising one, so it faces the left side.
    const bool belowFalling =
        isBelow({square.left, square.top}, {square.right, square.bottom}, point);
    const bool belowRising =
        isBelow({square.left, square.bottom}, {square.right, square.top}, point);
    if (belowFalling)
        return belowRising ? TraySide::Down : TraySide::Left;
    return belowRising ? TraySide::Right : TraySide::Up;
}

// A third of the square in from the side.
POINT tipOf(const RECT& square, TraySide side) {
    const POINT centre = centreOf(square);
    // A square from 100 to 160 has its left tip at 120 and its right tip at 140.
    const LONG insideX = round((square.right - square.left) / 3.0);
    const LONG insideY = round((square.bottom - square.top) / 3.0);
    switch (side) {
        case TraySide::Up:
            return {centre.x, square.top + insideY};
        case TraySide::Down:
            return {centre.x, square.bottom - insideY};
        case TraySide::Left:
            return {square.left + insideX, centre.y};
        default:
            return {square.right - insideX, centre.y};
    }
}

// Under the edge of the picture that faces the square.
POINT startOf(const RECT& picture, TraySide side) {
    constexpr double overlap = 3;
    const POINT centre = centreOf(picture);
    // The line begins three pixels inside the picture. One from 40 to 60 has its centre at 50 and
    // a half width of 7, so a line to the square's left side starts at 57.
    const LONG halfWidth = round((picture.right - picture.left) * 0.5 - overlap);
    const LONG halfHeight = round((picture.bottom - picture.top) * 0.5 - overlap);
    switch (side) {
        case TraySide::Up:
            return {centre.x, centre.y + halfHeight};
        case TraySide::Down:
            return {centre.x, centre.y - halfHeight};
        case TraySide::Left:
            return {centre.x + halfWidth, centre.y};
        default:
            return {centre.x - halfWidth, centre.y};
    }
}

}  // namespace

TrayPointer makeTrayPointer(const RECT& picture, const RECT& square, std::optional<TraySide> side) {
    const POINT centre = centreOf(picture);
    const TraySide end = side.value_or(facingSide(centre, square));
    POINT tip = tipOf(square, end);
    // Nearly straight lines are drawn straight.
    if (std::abs(tip.x - centre.x) <= 1)
        tip.x = centre.x;
    // The start shares one coordinate with the centre, so moving the tip by a pixel makes the line
    // exactly level: a tip at 30 goes to 31 if the centre is there.
    if (std::abs(tip.y - centre.y) <= 1)
        tip.y = centre.y;
    return {startOf(picture, end), tip};
}
