/*
 * Loads shared libraries through the host's dynamic linker and presents them as Windows modules
 * with a handle, exports by name and DllMain calls. Three of the four factory functions pass a
 * dlopen handle to setLibrary, which also fetches the link map used to match addresses to modules;
 * the fourth has just a table of exports. The factories don't call DllMain: attach does, and
 * detach and endThread do nothing unless the module is attached.
 */
#include "modules/module.h"

#include <debugapi.h>
#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>

#include <mutex>
#include <new>
#include <string_view>

#include "system/address_space.h"
#include "text/utf.h"

namespace platform {
namespace {

// Both bounds lie below 0x8000'0000, so a handle kept in 32 bits reads the same signed or
// unsigned.
constexpr std::uintptr_t lowestImage = 0x1000'0000;
constexpr std::uintptr_t highestImage = 0x7000'0000;

const link_map* libraryAt(const void* address) {
    Dl_info information;
    link_map* map = nullptr;
    return dladdr1(address, &information, reinterpret_cast<void**>(&map), RTLD_DL_LINKMAP)
               ? map
               : nullptr;
}

// The machine's libraries below a module stay when it goes: some keep something for each thread,
// which would be lost with them, and all take long to load.
void keepSystemLibraries(const link_map* module) {
    for (const link_map* library = module->l_next; library; library = library->l_next) {
        if (std::string_view(library->l_name).ends_with(".dll"))
            continue;
        // RTLD_NOLOAD finds the copy already in memory and RTLD_NODELETE marks it to stay; the
        // mark outlasts dlclose, which just gives back the extra reference.
        if (void* kept = dlopen(library->l_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE))
            dlclose(kept);
    }
}

}  // namespace

ModuleImage::ModuleImage() {
    // Each search goes on where the last one ended, so that the handle of a freed module doesn't
    // soon name another.
    static std::mutex lock;
    static std::uintptr_t next = lowestImage;
    const std::lock_guard guard(lock);
    address_ =
        mapWithin(lowestImage, highestImage, static_cast<std::size_t>(sysconf(_SC_PAGESIZE)), next);
    if (!address_)
        throw std::bad_alloc();
}

ModuleImage::~ModuleImage() {
    munmap(address_, static_cast<std::size_t>(sysconf(_SC_PAGESIZE)));
}

std::unique_ptr<Module> Module::openFile(const std::u16string& path, const std::string& hostPath) {
    std::unique_ptr<Module> module(new Module(path));
    void* library = dlopen(hostPath.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library) {
        OutputDebugStringW((toWide(dlerror()) + u"\n").c_str());
        return nullptr;
    }
    module->setLibrary(library);
    keepSystemLibraries(module->map_);
    module->entryPoint_ = reinterpret_cast<EntryPoint>(module->find("DllMain"));
    return module;
}

std::unique_ptr<Module> Module::openSystem(const std::u16string& path) {
    std::unique_ptr<Module> module(new Module(path));
    // The library that holds this very code is opened once more; RTLD_NOLOAD maps nothing new but
    // counts a reference, which the destructor gives back.
    module->setLibrary(
        dlopen(libraryAt(reinterpret_cast<void*>(&libraryAt))->l_name, RTLD_NOW | RTLD_NOLOAD));
    return module;
}

std::unique_ptr<Module> Module::fromExports(const std::u16string& path,
                                            const ModuleExports& exports) {
    std::unique_ptr<Module> module(new Module(path));
    module->exports_ = exports;
    return module;
}

std::unique_ptr<Module> Module::program() {
    std::unique_ptr<Module> module(new Module({}));
    module->setLibrary(dlopen(nullptr, RTLD_NOW));
    return module;
}

void Module::setLibrary(void* library) {
    library_ = library;
    link_map* map = nullptr;
    dlinfo(library, RTLD_DI_LINKMAP, &map);
    map_ = map;
}

Module::~Module() {
    // Runs before image_ is destroyed, so the handle's page is still mapped while the library is
    // unloaded.
    if (library_)
        dlclose(library_);
}

bool Module::contains(const void* address) const {
    return map_ && libraryAt(address) == map_;
}

FARPROC Module::find(const char* name) const {
    if (!library_) {
        auto found = exports_.find(name);
        return found == exports_.end() ? nullptr : found->second;
    }
    // dlsym also searches the libraries below this one, so a symbol found there is turned down by
    // contains.
    void* address = dlsym(library_, name);
    return address && contains(address) ? reinterpret_cast<FARPROC>(address) : nullptr;
}

bool Module::attach() {
    // Set before the call, since detach would otherwise skip the DLL_PROCESS_DETACH that follows a
    // refused attach.
    isAttached_ = true;
    if (!entryPoint_ || entryPoint_(handle(), DLL_PROCESS_ATTACH, nullptr))
        return true;
    detach(false);
    return false;
}

void Module::detach(bool processEnds) {
    if (!isAttached_)
        return;
    isAttached_ = false;
    // The third argument tells whether the process ends.
    if (entryPoint_)
        entryPoint_(handle(), DLL_PROCESS_DETACH, processEnds ? image_.handle() : nullptr);
}

void Module::endThread() const {
    if (isAttached_ && entryPoint_)
        entryPoint_(handle(), DLL_THREAD_DETACH, nullptr);
}

}  // namespace platform
