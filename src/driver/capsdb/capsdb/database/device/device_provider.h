#pragma once

#include "database/device/device_records.h"
#include "database/store/custom_media_types.h"

// What a device tells about its settings. A question is false when the device doesn't answer it;
// the output then means nothing.
class DeviceProvider {
public:
    virtual ~DeviceProvider() = default;
    virtual bool getOptionIds(std::vector<DWORD>& ids) = 0;
    virtual bool getMemory(std::u16string& size) = 0;
    virtual bool getTrays(DeviceTrayRecords& trays) = 0;
    virtual bool getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) = 0;
    virtual bool getCopyControlSettings(CopyControlSettings& settings) = 0;
    virtual bool getGenericFunctionTypes(WideStrings& types) = 0;
    virtual bool getFlaggedNames(WideStrings& names) = 0;
    virtual bool isFunctionEnabled() = 0;
    // Four facts of the device, in the record's texts.
    virtual bool getDeviceTexts(DeviceTrayRecord& texts) = 0;
};
