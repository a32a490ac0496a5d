// Reaches into a loaded module: leads its calls elsewhere and finds its resources.
#pragma once

#include <windef.h>

#include <string>

#include "foundation/system/critical_section.h"

// Also into memory that is only read otherwise.
bool writeProtectedMemory(void* address, const void* source, std::size_t size);

class ImageHack {
public:
    struct Resource {
        void* data = nullptr;
        DWORD size = 0;
    };
    // The resource's first language.
    static constexpr LANGID anyLanguage = 0xFFFF;

    explicit ImageHack(HMODULE module) : module_(module) {}

    // Without regard to the case of the name's ASCII letters; without data when there is none.
    // Throws when the module has no resources at all.
    Resource findResource(WORD type, std::u16string_view name, LANGID language = anyLanguage);

    // Null when the module has none. Throws when the system's library can't be asked.
    static void* DirectoryEntryToData(HMODULE module, USHORT directory);

    // A hook set knows the imports of one module under a name; it counts its users. False when it
    // can't be made.
    static bool registerHookSet(const std::u16string& setName, HMODULE module,
                                CriticalSection* lock);
    // What was redirected stays so for as long as the module is loaded: other sheets rely on it.
    static void removeHookSet(const std::u16string& setName, CriticalSection* lock);

private:
    HMODULE module_;
    const void* resources_ = nullptr;
};

// Leads the module's calls of one function to another. False when the set doesn't know it.
bool installImportHook(const std::u16string& setName, const std::u16string& module,
                       const std::u16string& function, FARPROC replacement);
