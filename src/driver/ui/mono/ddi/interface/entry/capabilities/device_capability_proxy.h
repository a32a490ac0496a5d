#pragma once

#include <optional>

#include "entry/capabilities/capability_table.h"
#include "entry/capabilities/device_capability_answer.h"
#include "entry/driver_call.h"

// Answers what applications ask about a printer's capabilities, one question a call.
class DeviceCapabilityProxy {
public:
    // The DEVMODE is for numbers that are asked for with an output: all other answers are for the
    // printer's default settings. All arguments must outlive the object.
    DeviceCapabilityProxy(const DriverCall& call, const WCHAR* deviceName, const DEVMODEW* devmode)
        : call_(call), deviceName_(deviceName), devmode_(devmode) {}

    // False for an index that has no answer. Without `output`, `result` is the number of elements
    // that it would need.
    bool query(WORD index, void* output, DWORD& result);

private:
    std::optional<CapabilityAnswer> findAnswer(const Capability& capability, bool withOutput);
    void keepToCount(const Capability& capability, bool withOutput, CapabilityAnswer& answer);

    const DriverCall& call_;
    const WCHAR* deviceName_;
    const DEVMODEW* devmode_;
};
