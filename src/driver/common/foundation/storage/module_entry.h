#pragma once

#include "foundation/printer/printer_handle.h"
#include "foundation/storage/local_storage.h"
#include "foundation/system/critical_section.h"

// Takes modules, help and other files out of the plug-in package when they are needed on disk.
class ModuleEntry {
public:
    ModuleEntry(CriticalSection* lock, HMODULE module, PrinterHandle* printer,
                std::u16string packagePath, std::u16string packageKey);

    void prepare();
    // The path of the extracted file, which is written again only for a changed package; empty
    // when it can't be provided.
    std::u16string extract(const std::u16string& subFolder, const std::u16string& fileName,
                           const std::u16string& targetName);

private:
    CriticalSection* lock_;
    HMODULE module_;
    PrinterHandle* printer_;
    std::u16string packagePath_;
    std::u16string packageKey_;
    std::u16string dataFolder_;
    std::u16string moduleFolder_;
    std::shared_ptr<LocalStorage> storage_;
};

// Whether an entry of the package is a module. Any character may stand before the extension, not
// only a dot; shipped names rely on it.
bool isModuleName(std::u16string_view name);
// The folder of a package's modules, versioned by the package's time.
std::u16string findModuleInPackage(HMODULE module, const std::u16string& packageKey);
