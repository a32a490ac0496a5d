// Functions of the system that a module calls through a slot, so that its calls, and no other
// module's, can be led elsewhere.
#pragma once

#include <windef.h>

struct ImportSlot {
    const char* module;
    const char* name;
    FARPROC function;
};

// In every module; ends with an empty slot.
extern "C" [[gnu::visibility("default")]] ImportSlot moduleImports[];

// What a module's slot for MessageBoxW holds at first.
PLATFORM_API int systemMessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type);
