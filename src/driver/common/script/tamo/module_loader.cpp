#include "script/tamo/module_loader.h"

#include <libloaderapi.h>

#include <algorithm>

#include "foundation/storage/ini_configuration.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/packaged_path.h"

namespace {

int require(lua_State* state) {
    LuaArguments arguments(state);
    const char* name = arguments.fetch(0).getString(0);
    bool isLoaded = false;
    try {
        isLoaded = name && luaUpValue<ModuleLoader>(state)->require(name, arguments.getString(1));
    } catch (const std::exception&) {
    }
    return LuaValueList(state).addBoolean(isLoaded).push();
}

int setRoot(lua_State* state) {
    LuaArguments arguments(state);
    if (const char* path = arguments.fetch(1).getString(0))
        luaUpValue<ModuleLoader>(state)->setRoot(utf8ToWide(path));
    return 0;
}

// The folder of a script, or one seen from there.
std::u16string folderFrom(const std::u16string& base, const std::u16string& folder) {
    const std::u16string result = resolveRelativePath(unifyPathSeparators(base, u'\\'), folder);
    return result == u"\\" ? std::u16string() : result;
}

using EntryPoint = int(WINAPI*)(lua_State*);
struct EntryCall {
    EntryPoint function;
    bool isDone;
};

// Script errors of the library end here and not in the script that requires it.
int callEntryPoint(lua_State* state) {
    auto& call = *static_cast<EntryCall*>(lua_touserdata(state, 1));
    lua_settop(state, 0);
    call.isDone = call.function(state) != 0;
    return 0;
}

}  // namespace

std::shared_ptr<ModuleLoader> createModuleLoader(LuaEnv& environment, HMODULE module,
                                                 PrinterHandle* printer, CriticalSection* lock) {
    return std::make_shared<ModuleLoader>(environment, module, printer, lock);
}

ModuleLoader::ModuleLoader(LuaEnv& environment, HMODULE module, PrinterHandle* printer,
                           CriticalSection* lock)
    : LuaModule(
          {"Tamo.PrinterDriver", "Tamo.LocalStorage", "Tamo.ExtensionInfo", "Tamo.ModuleArchive"}),
      environment_(environment),
      module_(module),
      driver_{printer, lock, nullptr},
      extensions_(module, printer),
      package_(makePackage()),
      searchPaths_{u"script\\lua\\lib\\", u"script\\lua\\", u"", u".\\"} {}

ModuleEntry ModuleLoader::makePackage() const {
    return {driver_.lock, module_, driver_.printer,
            getPackageFileName(module_, PackageKind::PluginRepository), u"dlz"};
}

void ModuleLoader::attach(lua_State* state) {
    LuaTableBuilder(state)
        .table("Tamo", this)
        .function("require", ::require)
        .function("set_root", ::setRoot)
        .end();
}

bool ModuleLoader::open(lua_State* state, const std::string& name) {
    if (name == "Tamo.PrinterDriver") {
        if (!module_ || !driver_.printer || !driver_.lock)
            return false;
        if (!driver_.information)
            driver_.information = DriverInfo::create(driver_.lock, module_, driver_.printer);
        registerPrinterDriverTable(state, driver_);
    } else if (name == "Tamo.LocalStorage") {
        registerLocalStorageTable(state, environment_.storage());
    } else if (name == "Tamo.ExtensionInfo") {
        registerExtensionInfoTable(state, extensions_);
    } else if (name == "Tamo.ModuleArchive") {
        registerModuleArchiveTable(state, package_);
    } else {
        return false;
    }
    return true;
}

void ModuleLoader::detach() {
    for (const auto& [name, library] : libraries_)
        FreeLibrary(library);
    libraries_.clear();
    loadedModules_.clear();
}

void ModuleLoader::setRoot(const std::u16string& path) {
    root_ = folderFrom(environment_.chunkSource().folder,
                       appendPathSeparator(unifyPathSeparators(path, u'\\'), u'\\'));
}

void ModuleLoader::addSearchPath(const std::u16string& path) {
    if (std::ranges::find(searchPaths_, path) == searchPaths_.end())
        searchPaths_.push_back(path);
}

bool ModuleLoader::require(const std::string& name, const char* convention) {
    if (std::ranges::find(loadedModules_, name) != loadedModules_.end())
        return true;
    bool isLoaded = environment_.openModule(name);
    if (!isLoaded) {
        std::optional<bool> fromLibrary;
        if (name.find(".dll") != name.npos)
            fromLibrary = requireLibrary(name, convention);
        isLoaded = fromLibrary ? *fromLibrary : requireScript(name);
        if (!isLoaded && !fromLibrary)
            environment_.addError(u"Module cannot be loaded : " + utf8ToWide(name));
    }
    if (isLoaded)
        loadedModules_.push_back(name);
    return isLoaded;
}

// ext/foo.dll::open.tables, where the entry point may be left out.
std::optional<bool> ModuleLoader::requireLibrary(const std::string& name, const char* convention) {
    const WideStrings parts = splitString(utf8ToWide(name), u"::");
    std::u16string entryPoint = parts.size() > 1 ? parts[1] : std::u16string();
    auto library = libraries_.find(parts[0]);
    if (library == libraries_.end()) {
        const PackagedPath path(unifyPathSeparators(parts[0], u'\\'));
        const HMODULE loaded = loadLibrary(path.folder, path.fileName);
        if (!loaded)
            return std::nullopt;
        library = libraries_.emplace(parts[0], loaded).first;
        if (entryPoint.empty())
            entryPoint = u"lua_open_" + path.fileName.substr(
                                            0, std::max<std::size_t>(path.fileName.size(), 4) - 4);
    }

    const auto function = reinterpret_cast<EntryPoint>(
        GetProcAddress(library->second, wideToUtf8(replaceChar(entryPoint, u'.', u'_')).c_str()));
    if (!function)
        return false;
    // What another convention asks for is unknown, so its entry point isn't called.
    if (convention && std::string_view(convention) != "stdcall")
        return true;
    EntryCall call{function, false};
    const int top = lua_gettop(environment_.state());
    const bool isCalled = lua_cpcall(environment_.state(), callEntryPoint, &call) == 0;
    lua_settop(environment_.state(), top);
    return isCalled && call.isDone;
}

// The ini file tells which file of the plug-in package it is.
HMODULE ModuleLoader::loadLibrary(const std::u16string& folder, const std::u16string& fileName) {
    const std::u16string packaged = readIniString(module_, folder.c_str(), fileName.c_str());
    if (packaged.empty())
        return nullptr;
    const std::u16string path = makePackage().extract({}, packaged, {});
    return path.empty() ? nullptr : LoadLibraryW(path.c_str());
}

bool ModuleLoader::requireScript(const std::string& name) {
    const PackagedPath path(replaceChar(utf8ToWide(name), u'.', u'\\') + u".lua");
    const std::u16string base = environment_.chunkSource().folder;
    for (const std::u16string& searchPath : searchPaths_) {
        const std::u16string start =
            searchPath.starts_with(u'.') ? folderFrom(base, searchPath) : root_ + searchPath;
        const std::u16string folder = start + path.folder;
        // What is wrong in a script that is there must be told.
        if (environment_.hasScript(folder, path.fileName) &&
            environment_.requireModule(folder, path.fileName))
            return true;
    }
    return false;
}
