#pragma once

#include "entry/meta_data_if.h"
#include "foundation/system/basic_types.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

class PrinterDataStore;

// The settings streams that lie outside the DEVMODE: the device settings, which all users share, in
// the printer's data, and the user's job codes.
//
// What a device tells when its driver is upgraded waits beside the settings in force until somebody
// reads them who may write the printer's data.
class Brisel {
public:
    Brisel(const PrinterEnvironment& environment, Encrypt* translator, MetaDataIF* settings,
           const DriverContext* context)
        : environment_(environment),
          translator_(translator),
          settings_(settings),
          context_(context) {}

    // Both answer an empty stream when nothing is stored.
    Bytes loadDeviceSettings();
    Bytes deserializeBrisel();
    // What an installation gave the printer's users since this one stored settings.
    Bytes newInstalledSettings();
    // All that the device settings are read from, to tell whether they changed.
    Bytes storedDeviceSettings();

    bool saveDeviceSettings(const Bytes& stream);
    bool serializeBrisel(const Bytes& stream);

private:
    bool isUserUpdateEnabled();
    void applyPendingUpgrade(PrinterDataStore& data);
    void mergeSharedSettingsFile(PrinterDataStore& data, Bytes& settings);
    bool writeSharedSettingsFile(PrinterDataStore& data, const Bytes& settings, bool inPrinterData);
    std::u16string sharedSettingsPath();

    PrinterEnvironment environment_;
    Encrypt* translator_;
    MetaDataIF* settings_;
    const DriverContext* context_;
};
