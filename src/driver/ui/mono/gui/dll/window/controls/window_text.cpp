#include "window/controls/window_text.h"

#include <winuser.h>

std::u16string getWindowText(HWND window) {
    std::u16string text(GetWindowTextLengthW(window), u'\0');
    if (!text.empty())
        text.resize(GetWindowTextW(window, text.data(), static_cast<int>(text.size()) + 1));
    return text;
}
