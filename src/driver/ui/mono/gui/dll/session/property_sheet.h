#pragma once

#include <map>

#include "foundation/system/basic_types.h"
#include "window/screen.h"

// A sheet as it is described. Sizes of 0 leave those of the dialog template.
class Screen::PropertySheet : public BuiltObject {
public:
    WideStrings pageNames;
    // The page is left out when the named description has nothing to set.
    std::map<std::u16string, std::u16string> pageHiddenBy;
    // In dialog units.
    LONG pageWidth = 0;
    LONG pageHeight = 0;
    bool showHelp = true;
};
