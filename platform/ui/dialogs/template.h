// Dialog templates: what a dialog looks like, in units of its font.
#pragma once

#include <winuser.h>

#include <string>
#include <vector>

namespace platform {

struct DialogTemplate {
    struct Item {
        std::u16string className;
        std::u16string title;
        DWORD style;
        DWORD extendedStyle;
        SHORT x, y, width, height;
        DWORD id;
    };

    // Takes both forms, the older one and the extended one.
    explicit DialogTemplate(LPCDLGTEMPLATEW source);

    DWORD style;
    DWORD extendedStyle;
    SHORT x, y, width, height;
    std::u16string title;
    // 0 when the template names no font.
    int pointSize = 0;
    std::u16string face;
    std::vector<Item> items;
};

}  // namespace platform
