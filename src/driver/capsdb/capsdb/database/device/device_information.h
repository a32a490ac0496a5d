#pragma once

#include <memory>

#include "database/device/device_provider.h"

class BasicDeviceQuery;
class DeviceCommunication;
class DeviceConfigProvider;
class PMDevProvider;

enum class AttachResult : DWORD {
    Attached = 0,
    TryLater = 5,
    NoDevice = 6,
};

// What a device answers about itself, over the best of the ways in which it can be asked. A
// question is false when it doesn't answer; the output then means nothing.
class DeviceInformation {
public:
    DeviceInformation();
    virtual ~DeviceInformation();
    DeviceInformation(const DeviceInformation&) = delete;
    DeviceInformation& operator=(const DeviceInformation&) = delete;

    // The communication, which may be null, must outlive this object.
    AttachResult attach(DeviceCommunication* communication, const std::u16string& printerName,
                        DWORD driverType);

    // 0 when the device is of that model, 1 when it is of another, else as AttachResult. `models`
    // are those that it may be.
    DWORD checkModel(const std::u16string& expected, const WideStrings& models);
    // As the last check found it; empty when it is none of them.
    virtual std::u16string modelName() const { return modelName_; }

    // Codes for PickOneItem::applyDeviceOptions, and their kind.
    bool getDeviceOptionIds(std::u16string& kind, std::vector<DWORD>& ids);
    bool getManagementOptionIds(std::u16string& kind, std::vector<DWORD>& ids);
    // "color" or "monochrome", and "a3" or "a4".
    bool getColorAndMaxPaper(std::u16string& color, std::u16string& maxPaper);
    // A printer without PostScript leaves the text alone.
    bool getPostScriptKind(std::u16string& kind);

    // As DeviceProvider has them.
    bool getMemory(std::u16string& size);
    virtual bool getTrays(DeviceTrayRecords& trays);
    bool getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types);
    virtual bool getCopyControlSettings(CopyControlSettings& settings);
    virtual bool getGenericFunctionTypes(WideStrings& types);
    bool getFlaggedNames(WideStrings& names);
    bool isFunctionEnabled();
    bool getDeviceTexts(DeviceTrayRecord& texts);

private:
    DeviceProvider* provider() const;
    std::u16string findDescribedModel(const WideStrings& models) const;

    DeviceCommunication* communication_ = nullptr;
    std::unique_ptr<DeviceConfigProvider> config_;
    // One object may be both.
    std::shared_ptr<PMDevProvider> management_;
    std::shared_ptr<BasicDeviceQuery> query_;
    std::u16string modelName_;
};
