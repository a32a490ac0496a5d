#include <windows.h>

#include "database/interface/module_handle.h"
#include "foundation/system/structured_exception.h"

namespace {

HMODULE attachedModule = nullptr;

}  // namespace

HMODULE databaseModule() {
    return attachedModule;
}

// Thread notifications answer FALSE, which the system ignores.
MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE module, DWORD reason, LPVOID) {
    if (reason == DLL_PROCESS_ATTACH) {
        installSeTranslator();
        attachedModule = module;
    }
    // The XML library belongs to the whole process: it is not cleaned up at detach.
    return reason == DLL_PROCESS_ATTACH || reason == DLL_PROCESS_DETACH;
}
