#pragma once

#include <windef.h>

// Leads a plug-in's message boxes to where lumbexug's own are led, over the window that they belong
// to. This module has no windows and can't place them itself.
class LentMessageBox {
public:
    // `module` is lumbexui, beside which lumbexug lies.
    LentMessageBox(HMODULE plugIn, HMODULE module);
    // lumbexug may be gone before the plug-in.
    ~LentMessageBox();
    LentMessageBox(const LentMessageBox&) = delete;
    LentMessageBox& operator=(const LentMessageBox&) = delete;

private:
    HMODULE plugIn_;
};
