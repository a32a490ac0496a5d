#pragma once

#include <libloaderapi.h>

#include <memory>
#include <string>

// Owns one loaded library.
class DllFile {
public:
    // Null when the library can't be loaded, which `deferLoading` leaves to load().
    static std::unique_ptr<DllFile> create(const WCHAR* path, bool deferLoading);
    ~DllFile();
    DllFile(const DllFile&) = delete;
    DllFile& operator=(const DllFile&) = delete;

    bool load();
    HMODULE module() const { return module_; }

    // The export as the caller's function type; null when there is none.
    template <class Function>
    Function function(const char* name) const {
        return module_ ? reinterpret_cast<Function>(GetProcAddress(module_, name)) : nullptr;
    }
    // Sets a function pointer to the export, and answers whether there is one.
    template <class Function>
    bool find(Function& pointer, const char* name) const {
        pointer = function<Function>(name);
        return pointer != nullptr;
    }

private:
    explicit DllFile(std::u16string path) : path_(std::move(path)) {}

    std::u16string path_;
    HMODULE module_ = nullptr;
};
