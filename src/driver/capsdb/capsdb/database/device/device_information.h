#pragma once

#include "foundation/basic_types.h"

struct DeviceTrayRecord {
    std::u16string trayKeyword;
    std::u16string paperSize;
};

struct CopyControlSettings {
    bool enabled = false;
    std::u16string controlMode;
    std::u16string controlType;
};

// What a device answers about itself. The questions are false, and their answers empty, when it
// doesn't tell.
class DeviceInformation {
public:
    virtual ~DeviceInformation() = default;

    virtual std::u16string modelName() const = 0;
    virtual bool getTrays(std::vector<DeviceTrayRecord>& trays) = 0;
    virtual bool getCopyControlSettings(CopyControlSettings& settings) = 0;
    virtual bool getGenericFunctionTypes(WideStrings& types) = 0;
};
