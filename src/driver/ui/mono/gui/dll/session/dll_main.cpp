#include <windows.h>

#include "entry/sheets/gui_exports.h"
#include "session/auto_config.h"
#include "session/gui_session.h"
#include "window/module_instance.h"

MODULE_EXPORT BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, LPVOID) {
    if (reason == DLL_PROCESS_ATTACH)
        setModuleInstance(instance);
    return reason <= DLL_THREAD_DETACH;
}

HPROPSHEETPAGE* CreateProperty(MetaDataIF* settings, BOOL deviceSheet, PrinterHandle* printer,
                               CriticalSection* lock, GuiCallback callback, LiteDelegateIF* context,
                               DWORD* pageCount, DWORD* startPage, GuiObjects_S** session) try {
    *session = new GuiObjects_S(settings, deviceSheet != FALSE, printer, lock,
                                [callback, context](bool applied) {
                                    if (callback)
                                        callback(context, applied);
                                });
    *pageCount = (*session)->pageCount();
    *startPage = (*session)->startPage();
    return (*session)->pageHandles();
} catch (...) {
    *pageCount = 0;
    *session = nullptr;
    return nullptr;
}

void DestroyProperty(GuiObjects_S* session) {
    delete session;
}

void AutoConfig(MetaDataIF* settings, GuiObjects_S* session, GuiCallback callback,
                LiteDelegateIF* context) try {
    if (session && session != INVALID_HANDLE_VALUE)
        runAutoConfig(settings, *session, [callback, context] {
            if (callback)
                callback(context, TRUE);
        });
} catch (...) {
    // The sheet comes up without the device's answers.
}
