#include "modules/loader.h"

#include <errhandlingapi.h>
#include <unistd.h>
#include <winerror.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "files/paths.h"
#include "modules/notices.h"
#include "text/fold_name.h"
#include "text/utf.h"

// Answers whether memory was lost; there only under the address sanitizer.
extern "C" __attribute__((weak)) int __lsan_do_recoverable_leak_check();

namespace platform {
namespace {

// Libraries of the system that the platform stands for itself.
constexpr std::u16string_view systemModules[] = {u"imagehlp.dll", u"msftedit.dll", u"psapi.dll",
                                                 u"user32.dll", u"winspool.drv"};

std::atomic<UnloadListener> unloadListener = nullptr;

bool isSystemModule(std::u16string_view path) {
    return std::any_of(std::begin(systemModules), std::end(systemModules), [&](auto name) {
        return sameName(path, std::u16string(systemFolder) + u'\\' + std::u16string(name));
    });
}

std::u16string_view folderPart(std::u16string_view path) {
    return path.substr(0, path.rfind(u'\\'));
}

std::u16string_view namePart(std::u16string_view path) {
    return path.substr(path.find_last_of(u"\\/:") + 1);
}

std::u16string withExtension(std::u16string_view name) {
    std::u16string file(name);
    if (namePart(file).find(u'.') == file.npos)
        file += u".dll";
    return file;
}

std::u16string realProgramPath() {
    std::error_code error;
    return pathFromHost(std::filesystem::read_symlink("/proc/self/exe", error).string());
}

// After the detach call the module has let go of everything, and its code is still there for the
// report to name.
void checkLeaks(const Module& module) {
    if (!std::getenv("PLATFORM_LEAK_CHECK") || !__lsan_do_recoverable_leak_check ||
        !__lsan_do_recoverable_leak_check())
        return;
    std::fprintf(stderr, "memory lost when %s was freed\n", toUtf8(module.path()).c_str());
    _exit(EXIT_FAILURE);
}

}  // namespace

Loader& Loader::instance() {
    static Loader& loader = *new Loader;
    return loader;
}

Loader::Loader() : program_(Module::program()) {}

HMODULE Loader::load(std::u16string_view name, const void* caller) {
    const std::u16string file = withExtension(name);
    std::lock_guard lock(lock_);
    std::vector<std::u16string> candidates;
    if (namePart(file).size() < file.size())
        candidates = {fullPath(file)};
    else
        candidates = {folderOf(caller) + u'\\' + file, std::u16string(systemFolder) + u'\\' + file};

    announceThreadEnd();
    for (const std::u16string& path : candidates) {
        if (Module* loaded = findPath(path)) {
            loaded->addUse();
            return loaded->handle();
        }
        bool exists = false;
        std::unique_ptr<Module> module = open(path, exists);
        if (module)
            return add(std::move(module));
        if (exists) {
            SetLastError(ERROR_BAD_EXE_FORMAT);
            return nullptr;
        }
    }
    SetLastError(ERROR_MOD_NOT_FOUND);
    return nullptr;
}

std::unique_ptr<Module> Loader::open(const std::u16string& path, bool& exists) {
    auto table = exports_.find(foldName(path));
    if (table != exports_.end())
        return Module::fromExports(path, table->second);
    HostPath host = findHostPath(path);
    exists = host.exists;
    if (exists)
        return Module::openFile(pathFromHost(host.path), host.path);
    return isSystemModule(path) ? Module::openSystem(path) : nullptr;
}

HMODULE Loader::add(std::unique_ptr<Module> module) {
    // One file under two paths is one module.
    for (auto& loaded : modules_)
        if (loaded->isSameLibrary(*module)) {
            loaded->addUse();
            return loaded->handle();
        }
    Module& added = *modules_.emplace_back(std::move(module));
    if (added.attach())
        return added.handle();
    take(added).reset();
    SetLastError(ERROR_DLL_INIT_FAILED);
    return nullptr;
}

std::unique_ptr<Module> Loader::take(const Module& module) {
    auto found = std::find_if(modules_.begin(), modules_.end(),
                              [&](auto& entry) { return entry.get() == &module; });
    std::unique_ptr<Module> taken = std::move(*found);
    modules_.erase(found);
    return taken;
}

bool Loader::free(HMODULE handle) {
    std::lock_guard lock(lock_);
    Module* module = find(handle);
    if (!module)
        return false;
    // The program stays, and at the end of the process static objects free modules that others may
    // still reach.
    if (module == program_.get() || !module->dropUse() || processEnds_)
        return true;
    module->detach(false);
    if (UnloadListener listener = unloadListener)
        listener([&](const void* address) { return module->contains(address); });
    checkLeaks(*module);
    take(*module).reset();
    return true;
}

Module* Loader::find(HMODULE handle) {
    if (!handle || handle == program_->handle())
        return program_.get();
    for (auto& module : modules_)
        if (module->handle() == handle)
            return module.get();
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
}

Module* Loader::findPath(std::u16string_view path) {
    for (auto& module : modules_)
        if (sameName(module->path(), path))
            return module.get();
    return nullptr;
}

HMODULE Loader::findLoaded(std::u16string_view name) {
    std::lock_guard lock(lock_);
    const std::u16string file = withExtension(name);
    bool isBare = namePart(file).size() == file.size();
    std::u16string path = isBare ? file : fullPath(file);
    for (auto& module : modules_)
        if (sameName(isBare ? namePart(module->path()) : module->path(), path))
            return module->handle();
    SetLastError(ERROR_MOD_NOT_FOUND);
    return nullptr;
}

FARPROC Loader::findExport(HMODULE handle, const char* name) {
    std::lock_guard lock(lock_);
    Module* module = find(handle);
    FARPROC function = module ? module->find(name) : nullptr;
    if (module && !function)
        SetLastError(ERROR_PROC_NOT_FOUND);
    return function;
}

std::u16string Loader::pathOf(HMODULE handle) {
    std::lock_guard lock(lock_);
    Module* module = find(handle);
    if (module != program_.get())
        return module ? module->path() : std::u16string();
    return programPath_.empty() ? realProgramPath() : programPath_;
}

std::u16string Loader::folderOf(const void* caller) {
    for (auto& module : modules_)
        if (module->contains(caller))
            return std::u16string(folderPart(module->path()));
    return std::u16string(folderPart(realProgramPath()));
}

std::vector<HMODULE> Loader::handles() {
    std::lock_guard lock(lock_);
    std::vector<HMODULE> result{program_->handle()};
    for (auto& module : modules_)
        result.push_back(module->handle());
    return result;
}

void Loader::setProgramPath(const std::u16string& path) {
    std::lock_guard lock(lock_);
    programPath_ = path;
}

void Loader::setExports(const std::u16string& path, const ModuleExports& exports) {
    std::lock_guard lock(lock_);
    bool isBare = namePart(path).size() == path.size();
    std::u16string key =
        foldName(isBare ? std::u16string(systemFolder) + u'\\' + path : fullPath(path));
    if (exports.empty())
        exports_.erase(key);
    else
        exports_[key] = exports;
}

void Loader::endThread() {
    std::lock_guard lock(lock_);
    // By index: an entry point may load a module.
    for (std::size_t i = 0; i < modules_.size(); ++i)
        modules_[i]->endThread();
}

void Loader::detachAll() {
    std::lock_guard lock(lock_);
    processEnds_ = true;
    for (std::size_t i = modules_.size(); i-- > 0;)
        modules_[i]->detach(true);
}

namespace {

struct ThreadEnd {
    ~ThreadEnd() {
        if (!isAnnounced)
            return;
        if (gettid() == getpid())
            Loader::instance().detachAll();
        else
            Loader::instance().endThread();
    }
    bool isAnnounced = false;
};
thread_local ThreadEnd threadEnd;

}  // namespace

void announceThreadEnd() {
    threadEnd.isAnnounced = true;
}

void setUnloadListener(UnloadListener listener) {
    unloadListener = listener;
}

void setProgramPath(const std::u16string& path) {
    Loader::instance().setProgramPath(path);
}

void setModuleExports(const std::u16string& path, const ModuleExports& exports) {
    Loader::instance().setExports(path, exports);
}

}  // namespace platform
