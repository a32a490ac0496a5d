#include <windows.h>

#include "session/module_instance.h"

static HMODULE moduleInstance = nullptr;

HMODULE getModuleInstance() {
    return moduleInstance;
}

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, LPVOID) {
    if (reason == DLL_PROCESS_ATTACH)
        moduleInstance = instance;
    return TRUE;
}
