#include <combaseapi.h>
#include <windows.h>

#include <utility>

#include "entry/module_state.h"
#include "foundation/system/structured_exception.h"

namespace {

ModuleState* attachedState = nullptr;

bool attach(HMODULE module) try {
    installSeTranslator();
    attachedState = new ModuleState(module);
    return true;
} catch (...) {
    return false;
}

}  // namespace

ModuleState& moduleState() {
    return *attachedState;
}

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE module, DWORD reason, LPVOID processEnds) {
    switch (reason) {
        case DLL_PROCESS_ATTACH:
            return attach(module);
        case DLL_THREAD_DETACH:
            if (attachedState)
                attachedState->threadSlot().deleteValue();
            return TRUE;
        case DLL_PROCESS_DETACH:
            // At the end of the process other threads may still be inside the module.
            if (processEnds && attachedState)
                attachedState->threadSlot().deleteValue();
            else
                delete std::exchange(attachedState, nullptr);
            return TRUE;
        default:
            return FALSE;
    }
}

// The module has no COM class yet, so that nothing holds it either.
HRESULT WINAPI DllGetClassObject(const GUID&, const GUID&, LPVOID* object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    return CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT WINAPI DllCanUnloadNow() {
    return S_OK;
}
