#pragma once

#include <map>
#include <memory>

#include "foundation/printer/printer_handle.h"
#include "foundation/storage/local_storage.h"
#include "foundation/system/critical_section.h"
#include "script/lua/lua_module.h"

class MetaDataIF;

// One Lua state with the modules that its scripts can require. Script errors are collected as text
// for the caller to show; none is thrown. Used by one thread at a time.
class LuaEnv {
public:
    struct ChunkSource {
        std::u16string folder;
        std::u16string fileName;
    };

    // Scripts are read from the storage's package, or from plain files without a storage.
    explicit LuaEnv(std::shared_ptr<LocalStorage> storage);
    ~LuaEnv();
    LuaEnv(const LuaEnv&) = delete;
    LuaEnv& operator=(const LuaEnv&) = delete;

    // Attaches the modules that a user-interface script expects. `module` and `settings` may be
    // null, and what needs them is left out.
    static void setup(LuaEnv& environment, HMODULE module, PrinterHandle* printer,
                      CriticalSection* lock, MetaDataIF* settings, const std::u16string& root);

    bool open();
    void close();
    lua_State* state() const { return state_; }
    const std::shared_ptr<LocalStorage>& storage() const { return storage_; }

    // Does nothing before open().
    void addModule(std::shared_ptr<LuaModule> module);
    // What a script's "require" calls: the attached module of that name registers its tables.
    bool openModule(const std::string& name);
    bool hasScript(const std::u16string& folder, const std::u16string& fileName) const;
    bool requireModule(const std::u16string& folder, const std::u16string& fileName);
    bool runString(const std::string& script) { return execute(script, false); }
    // `chunk` is the script itself or the name of its file.
    bool execute(const std::string& chunk, bool isFile);

    // All errors, oldest first; takes them away.
    std::u16string errorText();
    // Shows them to the user, behind a text of the caller's.
    void showErrors(HWND owner, const std::u16string& heading = {});
    void addError(std::u16string text);
    void dropErrors(std::size_t count);
    // The script file that runs now, or the one `depth` files above that required it.
    ChunkSource chunkSource(std::size_t depth = 0) const;

private:
    class Run;
    bool load(const std::string& chunk, bool isFile);
    bool runFile(const std::u16string& path, const ChunkSource& source);
    void recordError();

    lua_State* state_ = nullptr;
    std::vector<std::u16string> errors_;
    int depth_ = 0;
    std::vector<std::shared_ptr<LuaModule>> modules_;
    std::map<std::string, std::shared_ptr<LuaModule>, std::less<>> modulesByName_;
    std::shared_ptr<LocalStorage> storage_;
    std::vector<ChunkSource> chunkSources_;
};
