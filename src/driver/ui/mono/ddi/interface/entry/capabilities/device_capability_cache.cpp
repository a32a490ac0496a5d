#include "entry/capabilities/device_capability_cache.h"

#include <cstring>

#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"

namespace {

// In place of the count.
const Bytes noAnswer = {0};

std::u16string countKey(WORD index) {
    return toWideNumber(index) + u".dat";
}

std::u16string listKey(WORD index) {
    return toWideNumber(index) + u"_lists.dat";
}

std::u16string languageKey(WORD index) {
    return toWideNumber(index) + u"_language.dat";
}

bool holdsWordings(WORD index) {
    return index == DC_BINNAMES || index == DC_PAPERNAMES || index == DC_MEDIAREADY ||
           index == DC_MEDIATYPENAMES;
}

Bytes usersLanguage() {
    const std::u16string language = formatLcid();
    return {language.begin(), language.end()};
}

}  // namespace

DeviceCapabilityCache::DeviceCapabilityCache(const PrinterEnvironment& environment,
                                             const WCHAR* deviceName, CacheKind kind) {
    CacheOwner owner;
    owner.printer = environment.printer;
    owner.lock = environment.lock;
    owner.driverName = environment.printer->getDriverName();
    owner.printerFolderName = getPrinterDirectoryName(environment.printer, environment.lock);
    owner.printerName = deviceName ? deviceName : u"";
    // Stored under this spelling by every release.
    storage_ = createCacheStorage(kind, owner, u"DrvDeviceCapabilites");
}

std::optional<CapabilityAnswer> DeviceCapabilityCache::query(WORD index) {
    Bytes count;
    CapabilityAnswer answer;
    if (!storage_ || !storage_->read(countKey(index), count) ||
        count.size() != sizeof answer.result)
        return std::nullopt;
    std::memcpy(&answer.result, count.data(), sizeof answer.result);
    // A count without its list, or with that of another process, would mislead the caller about the
    // buffer that the list needs.
    const ULONGLONG listSize = ULONGLONG{answer.result} * capabilityElementSize(index);
    if (listSize != 0 &&
        (!storage_->read(listKey(index), answer.list) || answer.list.size() != listSize))
        return std::nullopt;
    // Another user may have asked in another language.
    Bytes language;
    if (holdsWordings(index) &&
        (!storage_->read(languageKey(index), language) || language != usersLanguage()))
        return std::nullopt;
    return answer;
}

bool DeviceCapabilityCache::store(WORD index, const CapabilityAnswer& answer) {
    Bytes count(sizeof answer.result);
    std::memcpy(count.data(), &answer.result, sizeof answer.result);
    return storage_ && storage_->write(countKey(index), count) &&
           (answer.list.empty() || storage_->write(listKey(index), answer.list)) &&
           (!holdsWordings(index) || storage_->write(languageKey(index), usersLanguage()));
}

void DeviceCapabilityCache::storeNoAnswer(WORD index) {
    if (storage_)
        storage_->write(countKey(index), noAnswer);
}

bool DeviceCapabilityCache::hasNoAnswer(WORD index) {
    Bytes stored;
    return storage_ && storage_->read(countKey(index), stored) && stored == noAnswer;
}

bool DeviceCapabilityCache::clear() {
    return storage_ && storage_->removeAll();
}
