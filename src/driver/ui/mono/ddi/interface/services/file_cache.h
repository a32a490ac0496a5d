#pragma once

#include <memory>

#include "foundation/printer/printer_handle.h"
#include "foundation/system/basic_types.h"
#include "foundation/system/critical_section.h"

// Keeps answers that are expensive to compute, each under its key, for all users of a printer.
// False stands for every failure, a key without a value among them; nothing throws.
class CacheStorageIF {
public:
    virtual ~CacheStorageIF() = default;
    virtual bool write(const std::u16string& key, const Bytes& value) = 0;
    virtual bool read(const std::u16string& key, Bytes& value) = 0;
    virtual bool remove(const std::u16string& key) = 0;
    virtual bool removeAll() = 0;
};

enum class CacheKind {
    // A file for each value, in the printer's folder.
    Folder = 0,
    // One value in the printer's data, written when the object ends.
    PrinterData = 1,
    // Starts in the printer's data. Moves to the folder when something is removed or the printer's
    // data can't be written.
    Moving = 2,
};

struct CacheOwner {
    // Both must outlive the storage.
    PrinterHandle* printer = nullptr;
    CriticalSection* lock = nullptr;
    std::u16string driverName;
    std::u16string printerFolderName;
    // Opened with full access where `printer` may not write; may be empty.
    std::u16string printerName;
};

// Null when the storage can't be made.
std::unique_ptr<CacheStorageIF> createCacheStorage(CacheKind kind, const CacheOwner& owner,
                                                   const std::u16string& cacheName);
