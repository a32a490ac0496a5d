// What lumbexug exports and is given. Both modules keep to these types.
#pragma once

#include <prsht.h>

#include "entry/sheets/lite_delegate_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/printer/printer_handle.h"
#include "foundation/system/critical_section.h"

// Tells that the user applied or cancelled; `context` is the one given along.
using GuiCallback = void (*)(LiteDelegateIF* context, BOOL applied);
struct GuiObjects_S;

// Makes a sheet's pages, which belong to the session. Null after a failure, when there is no
// session either, whatever `session` holds.
MODULE_EXPORT HPROPSHEETPAGE* CreateProperty(MetaDataIF* settings, BOOL deviceSheet,
                                             PrinterHandle* printer, CriticalSection* lock,
                                             GuiCallback callback, LiteDelegateIF* context,
                                             DWORD* pageCount, DWORD* startPage,
                                             GuiObjects_S** session);
MODULE_EXPORT void DestroyProperty(GuiObjects_S* session);
// Asks the device what is installed, and has the session show it.
MODULE_EXPORT void AutoConfig(MetaDataIF* settings, GuiObjects_S* session, GuiCallback callback,
                              LiteDelegateIF* context);
