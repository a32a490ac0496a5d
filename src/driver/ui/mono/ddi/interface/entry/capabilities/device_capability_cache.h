#pragma once

#include <memory>
#include <optional>

#include "entry/capabilities/device_capability_answer.h"
#include "services/file_cache.h"
#include "services/printer_environment.h"

// The answers that were worked out for a printer, for all its users.
class DeviceCapabilityCache {
public:
    // The name is for where the caller's handle may not write; may be null.
    DeviceCapabilityCache(const PrinterEnvironment& environment, const WCHAR* deviceName,
                          CacheKind kind = CacheKind::Moving);

    std::optional<CapabilityAnswer> query(WORD index);
    bool store(WORD index, const CapabilityAnswer& answer);
    // Stored by itself: what is missing may just be on its way from another process.
    void storeNoAnswer(WORD index);
    bool hasNoAnswer(WORD index);
    bool clear();

private:
    std::unique_ptr<CacheStorageIF> storage_;
};
