#pragma once

#include <compstui.h>

// One property sheet's user interface; its end ends the pages.
class GuiIF {
public:
    virtual ~GuiIF() = default;
    // Adds the pages to the common property sheet. A sheet of printer properties has `deviceSheet`
    // 1, one of printing preferences 0.
    virtual bool show(BOOL deviceSheet, HANDLE sheet, PFNCOMPROPSHEET sheetFunction) = 0;
};
