#pragma once

#include "devmode/record/settings_streams.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/system/basic_types.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

class PrinterDataStore;

// The settings streams that lie outside the DEVMODE: the device settings, which all users share, in
// the printer's data, and the user's job codes.
//
// What a device tells when its driver is upgraded waits, with its model's name, beside the settings
// in force until somebody reads them who may write the printer's data. All who write settings hold
// the lock of the file below; who only reads takes what waits, and never waits itself.
//
// Users who may not do so leave what they learnt from the device in a file. It takes the place of
// the printer's data when it is the later of the two, when the settings in the printer's data let
// users update, and when it is about the printer's model: another one may have been at the address
// for a while. Whoever writes the printer's data has seen what the file holds, and removes it.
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
    // What an installation gives everybody, and what it was when a former release stored settings.
    ItemValues installedSettings();
    ItemValues formerInstalledSettings();
    // All that the streams are read from, to tell whether they changed.
    Bytes storedDeviceSettings();
    Bytes storedJobCode();

    bool saveDeviceSettings(const Bytes& stream);
    // Device settings that wait. False, with nothing changed, when not all could be stored.
    bool saveUpgradeSettings(const Bytes& stream);
    // Stores what changed since `before`.
    bool serializeBrisel(const Bytes& stream, const ItemValues& before = {});

private:
    // Streams are plain, stored bytes encoded.
    Bytes readPrinterSettings(PrinterDataStore& data);
    bool writePrinterSettings(PrinterDataStore& data, const Bytes& stream, const Bytes& stored);
    bool writeUpgrade(PrinterDataStore& data, const Bytes& stored, const std::u16string& model);
    // For who holds the lock.
    void applyPendingUpgrade(PrinterDataStore& data);
    bool isForPrintersModel(PrinterDataStore& data, const Bytes& stream);
    bool isUserUpdateEnabled(const Bytes& printerStream);
    // Empty unless the file is in force, as far as its time and its model tell.
    Bytes readSharedSettings(PrinterDataStore& data);
    bool writeSharedSettingsFile(PrinterDataStore& data, const Bytes& stream, const Bytes& stored);
    void dropSharedSettings(PrinterDataStore& data);
    std::u16string sharedSettingsPath();

    PrinterEnvironment environment_;
    Encrypt* translator_;
    MetaDataIF* settings_;
    const DriverContext* context_;
};
