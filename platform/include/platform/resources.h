// Resources of a module, such as the templates of its dialogs.
#pragma once

#include <windef.h>

struct ModuleResource {
    // RT_DIALOG and its like.
    WORD type;
    // In capital letters.
    const WCHAR* name;
    LANGID language;
    const void* data;
    DWORD size;
};

// In every module that has some; ends with an empty one.
extern "C" [[gnu::visibility("default")]] const ModuleResource moduleResources[];
