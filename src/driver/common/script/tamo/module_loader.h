#pragma once

#include <map>
#include <memory>

#include "foundation/printer/driver_info.h"
#include "foundation/system/module_entry.h"
#include "script/lua/lua_env.h"

// "Tamo.require" and the tables of the driver around a script: "Tamo.PrinterDriver",
// "Tamo.LocalStorage", "Tamo.ExtensionInfo" and "Tamo.ModuleArchive".
class ModuleLoader : public LuaModule {
public:
    ModuleLoader(LuaEnv& environment, HMODULE module, PrinterHandle* printer,
                 CriticalSection* lock);

    void attach(lua_State* state) override;
    bool open(lua_State* state, const std::string& name) override;
    void detach() override;
    // Relative to the folder of the script that runs.
    virtual void setRoot(const std::u16string& path);
    virtual void addSearchPath(const std::u16string& path);

    // "stdcall" and no convention are the same here; any other loads the library and doesn't call
    // it.
    bool require(const std::string& name, const char* convention);

private:
    enum class LibraryResult { NotLoaded, Opened, Failed };
    LibraryResult requireLibrary(const std::string& name, const char* convention);
    HMODULE loadLibrary(const std::u16string& name, const std::u16string& section,
                        const std::u16string& key);
    bool requireScript(const std::string& name);
    bool openPrinterDriver(lua_State* state);

    LuaEnv& environment_;
    HMODULE module_;
    PrinterHandle* printer_;
    CriticalSection* lock_;
    ExtensionInfo extensions_;
    ModuleEntry package_;
    std::vector<std::string> loadedModules_;
    std::map<std::u16string, HMODULE> libraries_;
    std::shared_ptr<DriverInfo> driverInfo_;
    WideStrings searchPaths_;
    std::u16string root_;
};

std::shared_ptr<ModuleLoader> createModuleLoader(LuaEnv& environment, HMODULE module,
                                                 PrinterHandle* printer, CriticalSection* lock);
