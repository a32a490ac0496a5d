#pragma once

#include <memory>
#include <optional>

#include "entry/capabilities/capability_table.h"
#include "entry/capabilities/device_capability_answer.h"
#include "entry/driver_call.h"
#include "services/file_cache.h"

// The answers that were worked out for a printer. Users share them as far as they have the same
// model and language. Those that a program stores late, once the printer has changed, reach nobody.
class DeviceCapabilityCache {
public:
    // The name is for where the caller's handle may not write; may be null.
    DeviceCapabilityCache(const DriverCall& call, const WCHAR* deviceName);

    std::optional<CapabilityAnswer> query(const Capability& capability);
    bool store(const Capability& capability, const CapabilityAnswer& answer);
    // Stored by itself: what is missing may just be on its way from another process.
    void storeNoAnswer(const Capability& capability);
    bool hasNoAnswer(const Capability& capability);

private:
    std::u16string countKey(const Capability& capability) const;
    std::u16string listKey(const Capability& capability) const;

    // Begins the names of the answers to one kind of users.
    std::u16string audience_;
    std::unique_ptr<CacheStorageIF> storage_;
};

// For all users.
bool clearDeviceCapabilities(const PrinterEnvironment& environment, const WCHAR* deviceName,
                             CacheKind kind = CacheKind::Moving);
