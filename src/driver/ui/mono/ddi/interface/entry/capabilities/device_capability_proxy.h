#pragma once

#include <optional>

#include "entry/capabilities/device_capability_answer.h"
#include "entry/driver_call.h"

// Answers what applications ask about a printer's capabilities, one question a call.
class DeviceCapabilityProxy {
public:
    // Without a DEVMODE the printer's default settings count. All arguments must outlive the
    // object.
    DeviceCapabilityProxy(const DriverCall& call, const WCHAR* deviceName, const DEVMODEW* devmode)
        : call_(call), deviceName_(deviceName), devmode_(devmode) {}

    // False for an index that has no answer. Without `output`, `result` is the number of elements
    // that it would need.
    bool query(WORD index, void* output, DWORD& result);
    // The answers that are kept for the printer are worked out anew at the next question.
    bool refreshCache();

private:
    std::optional<CapabilityAnswer> findAnswer(WORD index, bool withOutput);
    void keepToCount(WORD index, bool withOutput, CapabilityAnswer& answer);

    const DriverCall& call_;
    const WCHAR* deviceName_;
    const DEVMODEW* devmode_;
};
