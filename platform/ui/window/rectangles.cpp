#include <winuser.h>

BOOL SetRect(RECT* rectangle, int left, int top, int right, int bottom) {
    *rectangle = {left, top, right, bottom};
    return TRUE;
}

BOOL InflateRect(RECT* rectangle, int x, int y) {
    return SetRect(rectangle, rectangle->left - x, rectangle->top - y, rectangle->right + x,
                   rectangle->bottom + y);
}
