#include <windows.h>

#include "session/module_instance.h"

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, LPVOID) {
    if (reason == DLL_PROCESS_ATTACH)
        setModuleInstance(instance);
    return TRUE;
}
