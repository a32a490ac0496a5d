#include "services/file_cache.h"

#include <fileapi.h>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/storage_names.h"
#include "services/cache_blob.h"
#include "services/printer_storage.h"

namespace {

const std::u16string dataScope = u"common_scope";

// Lets `write` store something in the printer's data: through the caller's printer or, where that
// may not write, through one that is opened for it.
template <class Write>
bool writePrinterData(const CacheOwner& owner, Write write) {
    PrinterDataStore data(owner.printer, owner.lock);
    if (write(data))
        return true;
    const auto printer = owner.printerName.empty()
                             ? nullptr
                             : PrinterHandle::create(owner.printerName.c_str(), 1, 0);
    if (!printer)
        return false;
    PrinterDataStore writableData(printer.get(), owner.lock);
    return write(writableData);
}

class FolderCacheStorage : public CacheStorageIF {
public:
    FolderCacheStorage(const CacheOwner& owner, const std::u16string& cacheName) {
        // Without both names, printers would share the folder.
        if (!owner.driverName.empty() && !owner.printerFolderName.empty())
            folder_ = makePrinterDataFolderPath(owner.driverName, owner.printerFolderName, true) +
                      u"FileCache@" + cacheName;
    }

    bool write(const std::u16string& key, const Bytes& value) override {
        if (!isUsable(key))
            return false;
        ensureStorageFolder(folder_, FILE_ATTRIBUTE_HIDDEN, false);
        return writeFileLocked(pathOf(key), value);
    }
    bool read(const std::u16string& key, Bytes& value) override {
        value.clear();
        return isUsable(key) && readFileLocked(pathOf(key), value);
    }
    bool remove(const std::u16string& key) override {
        return isUsable(key) && deleteFileLocked(pathOf(key));
    }
    bool removeAll() override { return !folder_.empty() && removeDirectoryTreeLocked(folder_); }

private:
    bool isUsable(const std::u16string& key) const {
        return !folder_.empty() && isSafeRelativePath(key);
    }
    std::u16string pathOf(const std::u16string& key) const { return folder_ + u"\\" + key; }

    std::u16string folder_;
};

class PrinterDataCacheStorage : public CacheStorageIF {
public:
    PrinterDataCacheStorage(const CacheOwner& owner, const std::u16string& cacheName)
        : owner_(owner), cacheName_(cacheName) {
        Bytes blob;
        if (PrinterDataStore(owner_.printer, owner_.lock).getBinary(cacheName_, blob, dataScope))
            entries_ = unpackCacheEntries(blob);
    }
    ~PrinterDataCacheStorage() override {
        try {
            save();
        } catch (const std::exception&) {
        }
    }

    // False when the printer's data can't be written.
    bool save() {
        if (!changed_)
            return true;
        const Bytes blob = packCacheEntries(entries_);
        changed_ = !writePrinterData(owner_, [&](PrinterDataStore& data) {
            return data.setBytes(cacheName_, blob, dataScope);
        });
        return !changed_;
    }
    // Leaves nothing to save.
    CacheEntries takeEntries() {
        changed_ = false;
        return std::move(entries_);
    }

    bool write(const std::u16string& key, const Bytes& value) override {
        entries_[key] = value;
        changed_ = true;
        return true;
    }
    bool read(const std::u16string& key, Bytes& value) override {
        const auto entry = entries_.find(key);
        if (entry == entries_.end())
            return false;
        value = entry->second;
        return true;
    }
    bool remove(const std::u16string& key) override {
        changed_ |= entries_.erase(key) != 0;
        return true;
    }
    bool removeAll() override {
        entries_.clear();
        changed_ = true;
        return true;
    }

private:
    CacheOwner owner_;
    std::u16string cacheName_;
    CacheEntries entries_;
    bool changed_ = false;
};

// Where a cache is: told by an entry in its folder and, for whoever can't read that, by a mark in
// the printer's data.
enum class CachePlace : BYTE {
    PrinterData = 0,
    MarkedFolder = 1,
    // The printer's data couldn't be written, and still hold the old entries.
    UnmarkedFolder = 2,
};

class FileCacheStorage : public CacheStorageIF {
public:
    FileCacheStorage(const CacheOwner& owner, const std::u16string& cacheName)
        : owner_(owner), cacheName_(cacheName), folder_(owner, cacheName) {
        select();
    }
    ~FileCacheStorage() override {
        try {
            if (printerData_ && !printerData_->save())
                moveToFolder();
            if (modified_ && place() == CachePlace::UnmarkedFolder && markPrinterData()) {
                PrinterDataCacheStorage(owner_, cacheName_).removeAll();
                setPlace(CachePlace::MarkedFolder);
            }
        } catch (const std::exception&) {
        }
    }

    bool write(const std::u16string& key, const Bytes& value) override {
        return current().write(key, value);
    }
    bool read(const std::u16string& key, Bytes& value) override {
        return current().read(key, value);
    }
    bool remove(const std::u16string& key) override {
        const bool removed = current().remove(key);
        leavePrinterData();
        return removed;
    }
    bool removeAll() override {
        // The folder goes with all its entries; this one must stay true.
        const bool isUnmarked = place() == CachePlace::UnmarkedFolder;
        const bool removed = current().removeAll();
        if (isUnmarked)
            setPlace(CachePlace::UnmarkedFolder);
        leavePrinterData();
        return removed;
    }

private:
    CacheStorageIF& current() {
        return printerData_ ? static_cast<CacheStorageIF&>(*printerData_) : folder_;
    }
    std::u16string markName() const { return cacheName_ + placeKey; }

    CachePlace place() {
        Bytes entry;
        if (folder_.read(placeKey, entry) && !entry.empty())
            return CachePlace{entry.front()};
        DWORD mark = 0;
        PrinterDataStore(owner_.printer, owner_.lock).getDword(markName(), mark, dataScope);
        if (mark == 0)
            return CachePlace::PrinterData;
        setPlace(CachePlace::MarkedFolder);
        return CachePlace::MarkedFolder;
    }
    void setPlace(CachePlace place) { folder_.write(placeKey, {static_cast<BYTE>(place)}); }
    bool markPrinterData() {
        return writePrinterData(owner_, [&](PrinterDataStore& data) {
            return data.setDword(markName(), 1, dataScope);
        });
    }

    void select() {
        if (place() != CachePlace::PrinterData)
            printerData_.reset();
        else if (!printerData_)
            printerData_ = std::make_unique<PrinterDataCacheStorage>(owner_, cacheName_);
    }
    void moveToFolder() {
        for (const auto& [key, value] : printerData_->takeEntries())
            folder_.write(key, value);
        setPlace(CachePlace::UnmarkedFolder);
    }
    // The entries are dropped, not moved: something made them old.
    void leavePrinterData() {
        modified_ = true;
        if (!printerData_)
            return;
        const bool marked = markPrinterData();
        if (marked)
            printerData_->removeAll();
        setPlace(marked ? CachePlace::MarkedFolder : CachePlace::UnmarkedFolder);
        select();
    }

    static inline const std::u16string placeKey = u"_file_cache";

    CacheOwner owner_;
    std::u16string cacheName_;
    FolderCacheStorage folder_;
    // As long as the cache is there.
    std::unique_ptr<PrinterDataCacheStorage> printerData_;
    bool modified_ = false;
};

}  // namespace

std::unique_ptr<CacheStorageIF> createCacheStorage(CacheKind kind, const CacheOwner& owner,
                                                   const std::u16string& cacheName) try {
    switch (kind) {
        case CacheKind::Folder:
            return std::make_unique<FolderCacheStorage>(owner, cacheName);
        case CacheKind::PrinterData:
            return std::make_unique<PrinterDataCacheStorage>(owner, cacheName);
        case CacheKind::Moving:
            return std::make_unique<FileCacheStorage>(owner, cacheName);
    }
    return nullptr;
} catch (const std::exception&) {
    return nullptr;
}
