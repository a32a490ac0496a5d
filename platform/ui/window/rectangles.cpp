#include <winuser.h>

BOOL SetRect(RECT* rectangle, int left, int top, int right, int bottom) {
    *rectangle = {left, top, right, bottom};
    return TRUE;
}

BOOL OffsetRect(RECT* rectangle, int x, int y) {
    return SetRect(rectangle, rectangle->left + x, rectangle->top + y, rectangle->right + x,
                   rectangle->bottom + y);
}

BOOL InflateRect(RECT* rectangle, int x, int y) {
    return SetRect(rectangle, rectangle->left - x, rectangle->top - y, rectangle->right + x,
                   rectangle->bottom + y);
}

BOOL PtInRect(const RECT* rectangle, POINT point) {
    return point.x >= rectangle->left && point.x < rectangle->right && point.y >= rectangle->top &&
           point.y < rectangle->bottom;
}
