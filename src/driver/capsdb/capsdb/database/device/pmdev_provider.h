/*
 * Declares the provider that answers driver questions from a device's PMDev records, and the base
 * that QelDeviceInfo builds on. Subclasses reach the device through `device_` and `information`,
 * and override the getters whose records differ in their module.
 */
#pragma once

#include "database/device/device_communication.h"
#include "database/device/device_provider.h"

// Asks through the device's management functions.
class PMDevProvider : public DeviceProvider {
public:
    // Null when the device has no management functions.
    static std::unique_ptr<PMDevProvider> create(DeviceCommunication& communication,
                                                 DeviceStatus& status, DWORD driverType);

    bool getLocalOptionIds(std::vector<DWORD>& ids);

    bool getOptionIds(std::vector<DWORD>& ids) override;
    bool getMemory(std::u16string& size) override;
    bool getTrays(DeviceTrayRecords& trays) override;
    bool getCustomMediaTypes(std::vector<DeviceCustomMediaType>& types) override;
    bool getCopyControlSettings(CopyControlSettings& settings) override;
    bool getGenericFunctionTypes(WideStrings& types) override;
    bool getFlaggedNames(WideStrings& names) override;
    bool isFunctionEnabled() override;
    bool getDeviceTexts(DeviceTrayRecord& texts) override;

protected:
    explicit PMDevProvider(const PMDevDevice& device, DWORD driverType = 0)
        : device_(device), driverType_(driverType) {}

    // Null when the device tells nothing of the category.
    PMDevAnswer<PMDevInformation> information(DWORD category) const {
        // `category` is a copy that the device overwrites, so the caller doesn't learn what it has
        // and must test the record's own pointers.
        return device_.information(category);
    }

    // Borrowed: whoever creates the provider keeps the device alive.
    const PMDevDevice& device_;

private:
    // Needed only for the paper sizes in getTrays.
    DWORD driverType_;
};
