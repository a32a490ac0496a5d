/*
 * Moves each side of a rectangle outwards; negative amounts shrink it.
 */
#include <winuser.h>

BOOL InflateRect(RECT* rectangle, int x, int y) {
    *rectangle = {rectangle->left - x, rectangle->top - y, rectangle->right + x,
                  rectangle->bottom + y};
    return TRUE;
}
