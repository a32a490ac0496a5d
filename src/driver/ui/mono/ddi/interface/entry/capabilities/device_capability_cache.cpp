/*
 * Keeps the answers for a printer in a cache storage: the count under one key and the elements of
 * a list under a second. Reading checks the two against each other, as they are written one after
 * the other. That an index has no answer is stored in place of the count, in a form that can't be
 * taken for one. When no storage can be opened, lookups find nothing and writes report failure or
 * do nothing.
 */
#include "entry/capabilities/device_capability_cache.h"

#include <cstring>

#include "entry/model_state.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"

namespace {

// In place of the count.
const Bytes noAnswer = {0};

// The result may be null, which the users of the storage test for.
std::unique_ptr<CacheStorageIF> openStorage(const PrinterEnvironment& environment,
                                            const WCHAR* deviceName, CacheKind kind) {
    CacheOwner owner;
    owner.printer = environment.printer;
    owner.lock = environment.lock;
    owner.driverName = environment.printer->getDriverName();
    owner.printerFolderName = getPrinterDirectoryName(environment.printer, environment.lock);
    owner.printerName = deviceName ? deviceName : u"";
    // Stored under this spelling by every release.
    return createCacheStorage(kind, owner, u"DrvDeviceCapabilites");
}

}  // namespace

// The prefix is a hash over model state and language, so that users who differ in either get
// entries of their own.
DeviceCapabilityCache::DeviceCapabilityCache(const DriverCall& call, const WCHAR* deviceName)
    : audience_(toWideNumber(std::hash<std::u16string>()(readModelState(call) + formatLcid())) +
                u'_'),
      storage_(openStorage(call.environment(), deviceName, CacheKind::Moving)) {}

std::u16string DeviceCapabilityCache::countKey(const Capability& capability) const {
    return audience_ + toWideNumber(capability.index) + u".dat";
}

std::u16string DeviceCapabilityCache::listKey(const Capability& capability) const {
    return audience_ + toWideNumber(capability.index) + u"_lists.dat";
}

std::optional<CapabilityAnswer> DeviceCapabilityCache::query(const Capability& capability) {
    Bytes count;
    CapabilityAnswer answer;
    // A count takes 4 bytes. The single byte of `noAnswer` therefore fails here, and hasNoAnswer
    // has to be asked to tell it from a missing entry.
    if (!storage_ || !storage_->read(countKey(capability), count) ||
        count.size() != sizeof answer.result)
        return std::nullopt;
    std::memcpy(&answer.result, count.data(), sizeof answer.result);
    // A count without its list, or with that of another process, would mislead the caller about the
    // buffer that the list needs.
    const ULONGLONG listSize = ULONGLONG{answer.result} * capability.elementSize;
    if (listSize != 0 &&
        (!storage_->read(listKey(capability), answer.list) || answer.list.size() != listSize))
        return std::nullopt;
    return answer;
}

// The list follows the count. If writing it fails, the result is false, and query turns the count
// down when the list is absent or of another length.
bool DeviceCapabilityCache::store(const Capability& capability, const CapabilityAnswer& answer) {
    Bytes count(sizeof answer.result);
    std::memcpy(count.data(), &answer.result, sizeof answer.result);
    return storage_ && storage_->write(countKey(capability), count) &&
           (answer.list.empty() || storage_->write(listKey(capability), answer.list));
}

// Shares its key with the count, so it takes the place of an earlier answer.
void DeviceCapabilityCache::storeNoAnswer(const Capability& capability) {
    if (storage_)
        storage_->write(countKey(capability), noAnswer);
}

bool DeviceCapabilityCache::hasNoAnswer(const Capability& capability) {
    Bytes stored;
    return storage_ && storage_->read(countKey(capability), stored) && stored == noAnswer;
}

bool clearDeviceCapabilities(const PrinterEnvironment& environment, const WCHAR* deviceName,
                             CacheKind kind) {
    // No audience prefix is involved, as the entries of all models and languages are to go.
    const auto storage = openStorage(environment, deviceName, kind);
    return storage && storage->removeAll();
}
