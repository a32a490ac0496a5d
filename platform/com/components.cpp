/*
 * Counts COM initializations for each thread and creates the XML document and function discovery
 * components. CoCreateInstance refuses until CoInitializeEx has succeeded on the same thread. Each
 * such success, S_FALSE included, raises the count that CoUninitialize lowers.
 */
#include <combaseapi.h>
#include <functiondiscoveryapi.h>
#include <winerror.h>

#include "com/function_discovery.h"
#include "xml/dom_document.h"

namespace {

// A thread keeps the model of its first call until every call was taken back.
thread_local DWORD threadModel;
thread_local int initializations;

}  // namespace

HRESULT CoInitializeEx(LPVOID reserved, DWORD model) {
    if (reserved)
        return E_INVALIDARG;
    // Only the apartment bit is compared, so other flags may differ between calls.
    if (initializations > 0 && (model & COINIT_APARTMENTTHREADED) != threadModel)
        return RPC_E_CHANGED_MODE;
    threadModel = model & COINIT_APARTMENTTHREADED;
    return initializations++ == 0 ? S_OK : S_FALSE;
}

void CoUninitialize() {
    // A surplus call is ignored; a count below zero would swallow later initializations.
    if (initializations > 0)
        --initializations;
}

HRESULT CoCreateInstance(const GUID& classId, IUnknown* outer, DWORD, const GUID& interfaceId,
                         LPVOID* object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    // The result is already null here, so a refusal leaves no stale pointer with the caller.
    if (initializations == 0)
        return CO_E_NOTINITIALIZED;
    if (!outer && classId == CLSID_DOMDocument60)
        return platform::createXmlDocument(interfaceId, object);
    if (outer || classId != CLSID_FunctionDiscovery)
        return REGDB_E_CLASSNOTREG;
    return interfaceId == IID_IFunctionDiscovery ? platform::createFunctionDiscovery(object)
                                                 : E_NOINTERFACE;
}
