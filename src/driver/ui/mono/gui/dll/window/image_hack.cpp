#include "window/image_hack.h"

#include <dbghelp.h>
#include <memoryapi.h>
#include <processthreadsapi.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

#include "foundation/system/dll_file.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

struct HookSet {
    using Functions = std::map<std::u16string, ImportSlot*>;
    // By module name in capital letters.
    std::map<std::u16string, Functions> imports;
    unsigned users = 1;
};

// Sheets lend a lock of their own, but installing takes none, and two sheets can open at once.
std::mutex setsMutex;

std::map<std::u16string, HookSet>& hookSets() {
    static std::map<std::u16string, HookSet> sets;
    return sets;
}

HookSet readImports(HMODULE module) {
    auto* slot = static_cast<ImportSlot*>(
        ImageHack::DirectoryEntryToData(module, IMAGE_DIRECTORY_ENTRY_IMPORT));
    if (!slot)
        throw std::runtime_error("Failed : ImageDirectoryEntryToData()");
    HookSet set;
    for (; slot->name; ++slot)
        set.imports[toUpperString(multiByteToWide(slot->module, getUiCodePage()))].emplace(
            multiByteToWide(slot->name, getUiCodePage()), slot);
    return set;
}

bool isNameOf(const ModuleResource& resource, std::u16string_view name) {
    const std::u16string_view stored = resource.name;
    return std::equal(stored.begin(), stored.end(), name.begin(), name.end(),
                      [](WCHAR capital, WCHAR unit) {
                          return capital == (unit >= u'a' && unit <= u'z' ? unit - 32 : unit);
                      });
}

}  // namespace

bool writeProtectedMemory(void* address, const void* source, std::size_t size) {
    DWORD before = 0;
    if (!VirtualProtect(address, size, PAGE_READWRITE, &before))
        return false;
    const bool isWritten = WriteProcessMemory(GetCurrentProcess(), address, source, size, nullptr);
    VirtualProtect(address, size, before, &before);
    return isWritten;
}

void* ImageHack::DirectoryEntryToData(HMODULE module, USHORT directory) {
    const auto library = DllFile::create(u"imagehlp.dll", false);
    if (!library)
        throw std::runtime_error("Failed : imagehlp.dll is not found");
    const auto find =
        library->function<decltype(&ImageDirectoryEntryToData)>("ImageDirectoryEntryToData");
    if (!find)
        throw std::runtime_error("Failed : ImageDirectoryEntryToData is not loaded");
    ULONG size = 0;
    return find(module, TRUE, directory, &size);
}

ImageHack::Resource ImageHack::findResource(WORD type, std::u16string_view name, LANGID language) {
    if (!resources_)
        resources_ = DirectoryEntryToData(module_, IMAGE_DIRECTORY_ENTRY_RESOURCE);
    if (!resources_)
        throw std::runtime_error("ImageHack::DirectoryEntryToData() is Failed.");
    for (auto* resource = static_cast<const ModuleResource*>(resources_); resource->data;
         ++resource)
        if (resource->type == type && isNameOf(*resource, name) &&
            (language == anyLanguage || resource->language == language))
            return {const_cast<void*>(resource->data), resource->size};
    return {};
}

bool ImageHack::registerHookSet(const std::u16string& setName, HMODULE module,
                                CriticalSection* lock) try {
    const CriticalSectionGuard guard(lock);
    const std::lock_guard setsGuard(setsMutex);
    if (const auto known = hookSets().find(setName); known != hookSets().end())
        ++known->second.users;
    else
        hookSets().emplace(setName, readImports(module));
    return true;
} catch (const std::exception&) {
    return false;
}

void ImageHack::removeHookSet(const std::u16string& setName, CriticalSection* lock) {
    const CriticalSectionGuard guard(lock);
    const std::lock_guard setsGuard(setsMutex);
    const auto known = hookSets().find(setName);
    if (known != hookSets().end() && --known->second.users == 0)
        hookSets().erase(known);
}

bool installImportHook(const std::u16string& setName, const std::u16string& module,
                       const std::u16string& function, FARPROC replacement) {
    const std::lock_guard setsGuard(setsMutex);
    const auto set = hookSets().find(setName);
    if (set == hookSets().end())
        return false;
    const auto functions = set->second.imports.find(toUpperString(module));
    if (functions == set->second.imports.end())
        return false;
    const auto slot = functions->second.find(function);
    return slot != functions->second.end() &&
           writeProtectedMemory(&slot->second->function, &replacement, sizeof replacement);
}
