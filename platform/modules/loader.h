// The modules of the process, in the order in which they were loaded.
#pragma once

#include <map>
#include <mutex>
#include <string_view>
#include <vector>

#include "modules/module.h"

namespace platform {

class Loader {
public:
    static Loader& instance();

    // The caller is an address in the module that asks. Null with the last error set.
    HMODULE load(std::u16string_view name, const void* caller);
    bool free(HMODULE module);
    HMODULE findLoaded(std::u16string_view name);
    // These set the last error for a handle of no module. Null names the program.
    FARPROC findExport(HMODULE module, const char* name);
    std::u16string pathOf(HMODULE module);
    // The program first.
    std::vector<HMODULE> handles();

    void setProgramPath(const std::u16string& path);
    void setExports(const std::u16string& path, const ModuleExports& exports);

    void endThread();
    void detachAll();

private:
    Loader();
    // Null names the program.
    Module* find(HMODULE module);
    Module* findPath(std::u16string_view path);
    std::u16string folderOf(const void* caller);
    std::unique_ptr<Module> open(const std::u16string& path, bool& exists);
    HMODULE add(std::unique_ptr<Module> module);
    std::unique_ptr<Module> take(const Module& module);

    // Held while DllMain runs, as on the system; the entry points load and free modules of their
    // own.
    std::recursive_mutex lock_;
    std::unique_ptr<Module> program_;
    std::u16string programPath_;
    std::vector<std::unique_ptr<Module>> modules_;
    // By folded path.
    std::map<std::u16string, ModuleExports> exports_;
    bool processEnds_ = false;
};

}  // namespace platform
