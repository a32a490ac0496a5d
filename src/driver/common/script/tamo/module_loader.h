#pragma once

#include <map>
#include <optional>

#include "script/lua/lua_env.h"
#include "script/tamo/driver_tables.h"

// "Tamo.require", and what it finds: the modules attached to the environment, libraries and scripts
// of the package, and the tables of the driver: "Tamo.PrinterDriver", "Tamo.LocalStorage",
// "Tamo.ExtensionInfo" and "Tamo.ModuleArchive".
class ModuleLoader : public LuaModule {
public:
    // The environment will own the loader. `printer` and `lock` may be null.
    ModuleLoader(LuaEnv& environment, HMODULE module, PrinterHandle* printer,
                 CriticalSection* lock);

    void attach(lua_State* state) override;
    bool open(lua_State* state, const std::string& name) override;
    void detach() override;
    // Where scripts are looked for; relative to the folder of the script that runs.
    void setRoot(const std::u16string& path);
    // Folders that begin with a dot are relative to the script that runs, others to the root.
    void addSearchPath(const std::u16string& path);

    // `convention` may be null.
    bool require(const std::string& name, const char* convention);

private:
    // Nothing when there is no such library.
    std::optional<bool> requireLibrary(const std::string& name, const char* convention);
    HMODULE loadLibrary(const std::u16string& folder, const std::u16string& fileName);
    bool requireScript(const std::string& name);
    ModuleEntry makePackage() const;

    LuaEnv& environment_;
    HMODULE module_;
    PrinterDriverAccess driver_;
    ExtensionInfo extensions_;
    ModuleEntry package_;
    std::vector<std::string> loadedModules_;
    // By the name that scripts gave.
    std::map<std::u16string, HMODULE> libraries_;
    WideStrings searchPaths_;
    std::u16string root_;
};

std::shared_ptr<ModuleLoader> createModuleLoader(LuaEnv& environment, HMODULE module,
                                                 PrinterHandle* printer, CriticalSection* lock);
