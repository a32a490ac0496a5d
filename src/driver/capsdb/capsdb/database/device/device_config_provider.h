#pragma once

#include <memory>
#include <optional>

#include "database/device/device_communication.h"
#include "database/device/device_provider.h"

// Asks over the bidirectional port.
class DeviceConfigProvider : public DeviceProvider {
public:
    // Null when the printer has no such port.
    static std::unique_ptr<DeviceConfigProvider> create(DeviceCommunication& communication,
                                                        DeviceStatus& status);

    const std::u16string& getModelName() const { return port_.modelName(); }
    bool hasPclXlEmulation();
    // A printer without an interpreter leaves the text alone.
    bool getPostScriptKind(std::u16string& kind);

    bool getOptionIds(std::vector<DWORD>& ids) override;
    bool getMemory(std::u16string& size) override;
    bool getTrays(DeviceTrayRecords& trays) override;
    bool getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) override;
    bool getCopyControlSettings(CopyControlSettings& settings) override;
    bool getGenericFunctionTypes(WideStrings& types) override;
    bool getFlaggedNames(WideStrings& names) override;
    bool isFunctionEnabled() override;
    bool getDeviceTexts(DeviceTrayRecord& texts) override;

private:
    explicit DeviceConfigProvider(BidiPort& port) : port_(port) {}
    bool ensureChannel();
    bool getWords(DWORD question, std::vector<DWORD>& words);

    BidiPort& port_;
    DWORD channel_ = 0;
    // Unknown until the first question; a device that refused isn't asked again.
    std::optional<bool> channelAvailable_;
};
