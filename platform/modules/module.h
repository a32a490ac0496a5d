// One loaded module.
#pragma once

#include <libloaderapi.h>
#include <link.h>
#include <platform/control.h>

#include <memory>
#include <string>

namespace platform {

// A page below 4 GiB whose address is the module's handle: scripts keep handles in 32 bits.
class ModuleImage {
public:
    ModuleImage();
    ~ModuleImage();
    ModuleImage(const ModuleImage&) = delete;
    ModuleImage& operator=(const ModuleImage&) = delete;

    HMODULE handle() const { return static_cast<HMODULE>(address_); }

private:
    void* address_;
};

class Module {
public:
    // Null when the host can't load the file.
    static std::unique_ptr<Module> openFile(const std::u16string& path,
                                            const std::string& hostPath);
    // One of the system's libraries that the platform itself stands for.
    static std::unique_ptr<Module> openSystem(const std::u16string& path);
    static std::unique_ptr<Module> fromExports(const std::u16string& path,
                                               const ModuleExports& exports);
    // The program that loads the others.
    static std::unique_ptr<Module> program();
    ~Module();
    Module(const Module&) = delete;
    Module& operator=(const Module&) = delete;

    HMODULE handle() const { return image_.handle(); }
    const std::u16string& path() const { return path_; }
    bool isSameLibrary(const Module& other) const { return map_ && map_ == other.map_; }
    bool contains(const void* address) const;
    // Only what the module itself exports, nothing of the libraries below it.
    FARPROC find(const char* name) const;

    void addUse() { ++uses_; }
    // Whether that was the last one.
    bool dropUse() { return --uses_ == 0; }

    // Calls DllMain, once for each change: a module that isn't attached hears nothing.
    bool attach();
    void detach(bool processEnds);
    void endThread() const;

private:
    using EntryPoint = BOOL(WINAPI*)(HINSTANCE, DWORD, LPVOID);

    explicit Module(std::u16string path) : path_(std::move(path)) {}
    void setLibrary(void* library);

    ModuleImage image_;
    std::u16string path_;
    void* library_ = nullptr;
    const link_map* map_ = nullptr;
    ModuleExports exports_;
    EntryPoint entryPoint_ = nullptr;
    bool isAttached_ = false;
    unsigned uses_ = 1;
};

}  // namespace platform
