// Shows the sheets of a driver. A module of its own, so that commands without windows start without
// what windows need.
#pragma once

#include <compstui.h>

#include <string>

struct SheetRequest {
    std::u16string title;
    // The driver's export, and what it gets.
    PFNPROPSHEETUI makePages;
    LPARAM parameter;
    // With a folder, each page's picture is saved there and the sheet is cancelled.
    std::string pictureFolder;
};

// Whether the settings were taken over. Throws when there is no sheet.
MODULE_EXPORT bool showSheet(const SheetRequest& request);
