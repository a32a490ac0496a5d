#pragma once

#include <libloaderapi.h>

#include <string>

// A loaded module of the driver. Its exports are asked for by the function that their header
// declares:
//
//     Module module(path);
//     if (auto* event = module.find<decltype(DrvDriverEvent)>("DrvDriverEvent"))
//         event(...);
class Module {
public:
    // Throws when the module can't be loaded.
    explicit Module(const std::u16string& path);
    ~Module();
    Module(const Module&) = delete;
    Module& operator=(const Module&) = delete;

    // Null when there is no such export.
    template <class Function>
    Function* find(const char* name) const {
        return reinterpret_cast<Function*>(GetProcAddress(handle_, name));
    }
    // Throws when there is no such export.
    template <class Function>
    Function* get(const char* name) const {
        Function* function = find<Function>(name);
        if (!function)
            throwMissing(name);
        return function;
    }

private:
    [[noreturn]] void throwMissing(const char* name) const;

    std::u16string path_;
    HMODULE handle_;
};
