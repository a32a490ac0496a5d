/*
 * Holds the entry points of the module. DllMain creates and deletes the one ModuleState, which
 * moduleState() hands out, so that function may be called only while the module is attached. The
 * COM exports give out the factory of the print ticket provider and tell from the counts in
 * ModuleUses whether the module can go.
 */
#include <combaseapi.h>
#include <windows.h>

#include <utility>

#include "entry/module_state.h"
#include "foundation/system/structured_exception.h"
#include "printschema/print_ticket_provider.h"
#include "printschema/provider_class.h"

namespace {

ModuleState* attachedState = nullptr;

// No C++ exception may leave DllMain; false makes the loader give up loading the module.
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
        // DLL_THREAD_ATTACH ends here too; the loader ignores the result for it.
        default:
            return FALSE;
    }
}

HRESULT WINAPI DllGetClassObject(const GUID& classId, const GUID& interfaceId, LPVOID* object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    if (classId != CLSID_MonoPrintTicketProvider)
        return CLASS_E_CLASSNOTAVAILABLE;
    auto* const factory = new (std::nothrow) PrintTicketProviderFactory;
    if (!factory)
        return E_OUTOFMEMORY;
    const HRESULT result = factory->QueryInterface(interfaceId, object);
    // Gives up the creator's reference; after a successful query the caller's own one keeps the
    // factory alive.
    factory->Release();
    return result;
}

HRESULT WINAPI DllCanUnloadNow() {
    return ModuleUses::objects == 0 && ModuleUses::locks == 0 ? S_OK : S_FALSE;
}
