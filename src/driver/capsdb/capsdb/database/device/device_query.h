#pragma once

#include <memory>

#include "database/device/device_information.h"

class DataAccessAdapter;
class ItemTable;

// The device behind a printer, for as long as one update asks it.
class DeviceQuery {
public:
    // Null when no device can be asked; `result` tells whether a later try may succeed. The items
    // tell as whom the device is asked and, when the user entered one, at which address.
    static std::unique_ptr<DeviceQuery> open(const std::u16string& printerName,
                                             const ItemTable& items, DWORD driverType,
                                             AttachResult& result);
    ~DeviceQuery();

    // Both as DeviceInformation has them.
    DWORD checkModel(const std::u16string& modelName, const WideStrings& models) {
        return information_.checkModel(modelName, models);
    }
    std::u16string deviceModelName() const { return information_.modelName(); }
    // Writes the answers into the items of the device's model, or of the generic one.
    void applyToItems(ItemTable& items, const DataAccessAdapter& data, bool isGenericModel);

private:
    explicit DeviceQuery(std::unique_ptr<DeviceCommunication> communication);

    // The information asks through it.
    std::unique_ptr<DeviceCommunication> communication_;
    DeviceInformation information_;
};
