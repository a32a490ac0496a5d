// The tables through which scripts reach the driver around them.
#pragma once

#include <memory>

#include "foundation/printer/driver_info.h"
#include "foundation/storage/module_entry.h"

struct lua_State;

// What "Tamo.PrinterDriver" asks; lives as long as the script state.
struct PrinterDriverAccess {
    PrinterHandle* printer;
    CriticalSection* lock;
    std::shared_ptr<DriverInfo> information;
};
void registerPrinterDriverTable(lua_State* state, PrinterDriverAccess& driver);

// The storage's owner must outlive the state.
void registerLocalStorageTable(lua_State* state, const std::shared_ptr<LocalStorage>& storage);
void registerExtensionInfoTable(lua_State* state, ExtensionInfo& extensions);
void registerModuleArchiveTable(lua_State* state, ModuleEntry& package);
