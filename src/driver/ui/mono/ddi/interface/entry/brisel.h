#pragma once

#include "entry/driver_context.h"
#include "foundation/system/basic_types.h"
#include "services/encrypt.h"
#include "services/printer_environment.h"

// The settings streams that lie outside the DEVMODE: the device settings in the printer's data, and
// the user's job codes.
class Brisel {
public:
    Brisel(const PrinterEnvironment& environment, Encrypt* translator, const DriverContext* context)
        : environment_(environment), translator_(translator), context_(context) {}

    // Both answer an empty stream when nothing is stored.
    Bytes loadDeviceSettings();
    Bytes deserializeBrisel();

    bool saveDeviceSettings(const Bytes& stream);
    bool serializeBrisel(const Bytes& stream);

private:
    [[maybe_unused]] PrinterEnvironment environment_;
    [[maybe_unused]] Encrypt* translator_;
    [[maybe_unused]] const DriverContext* context_;
};
