#pragma once

#include <memory>

#include "devmode/record/brisel.h"
#include "devmode/record/driver_devmode.h"
#include "devmode/record/settings_streams.h"

// Moves settings between a DEVMODE and the capabilities of the configured device. False stands for
// any failure; nothing throws.
class ValidationIF {
public:
    virtual ~ValidationIF() = default;
    // Reads, then writes.
    virtual bool convert(const DEVMODEW* input, DrvDevmode_S* output) = 0;
    // Reads the settings; `output`, which may be null, is what serialize will fill.
    virtual bool deserialize(const DEVMODEW* input, DrvDevmode_S* output) = 0;
    // Those that were read, with the printer's own for what the input doesn't name.
    virtual const DEVMODEW& publicFields() const = 0;
    virtual bool serialize() = 0;
    // Writes what an upgraded driver has learnt from the device: see Brisel.
    virtual bool serializeUpgrade() = 0;
    virtual bool resetToDefault(DrvDevmode_S* output) = 0;
    // Which settings outside the core stream take part: the user's job codes, the device settings
    // in the printer's data, and the plug-ins' stream of the DEVMODE. None does at first.
    virtual void useJobcodeStream() = 0;
    virtual void useRegistoryStream() = 0;
    virtual void usePluginStream() = 0;
    virtual void skipJobcodeStream() = 0;
    virtual void skipRegistoryStream() = 0;
    virtual void skipPluginStream() = 0;
    // Of the settings outside the DEVMODE, serialize stores what is changed from here on. The rest
    // stays as it is stored, or isn't stored at all.
    virtual void beginChanges() = 0;
    // The written DEVMODEs become the printer's default: see Serialize.
    virtual void writeForEverybody() = 0;
};

class Validation : public ValidationIF {
public:
    // Null when an argument is missing; only the lock, the translator and the logger may be. What
    // is given must outlive the object.
    static std::unique_ptr<Validation> create(const PrinterEnvironment& environment,
                                              Encrypt* translator,
                                              const std::u16string& printerName,
                                              const std::u16string& driverName,
                                              MetaDataIF* settings, const DriverContext* context,
                                              TraceLogger* logger);

    bool convert(const DEVMODEW* input, DrvDevmode_S* output) override;
    bool deserialize(const DEVMODEW* input, DrvDevmode_S* output) override;
    const DEVMODEW& publicFields() const override { return devmode_->publicFields(); }
    bool serialize() override;
    bool serializeUpgrade() override;
    bool resetToDefault(DrvDevmode_S* output) override;
    void useJobcodeStream() override { useJobcode_ = true; }
    void useRegistoryStream() override { useRegistory_ = true; }
    void usePluginStream() override { usePlugin_ = true; }
    void skipJobcodeStream() override { useJobcode_ = false; }
    void skipRegistoryStream() override { useRegistory_ = false; }
    void skipPluginStream() override { usePlugin_ = false; }
    void beginChanges() override;
    void writeForEverybody() override { isForEverybody_ = true; }

private:
    Validation(const PrinterEnvironment& environment, Encrypt* translator, MetaDataIF* settings,
               const DriverContext* context, std::unique_ptr<DriverDevmode> devmode)
        : environment_(environment),
          settings_(settings),
          context_(context),
          devmode_(std::move(devmode)),
          brisel_(environment, translator, settings, context) {}

    Serialize* writer();
    bool storeDeviceSettings();
    bool storeJobCode();
    void applyInstalledNames();
    void renewFormerNames();
    Bytes buildDevmodeStream();

    PrinterEnvironment environment_;
    MetaDataIF* settings_;
    const DriverContext* context_;
    std::unique_ptr<DriverDevmode> devmode_;
    Brisel brisel_;
    std::unique_ptr<Serialize> writer_;  // made by the first writing
    ItemValues installedNames_;          // those that the model takes
    // The settings outside the DEVMODE before the next changes; empty while nobody changes any.
    ItemValues shownDeviceSettings_;
    ItemValues shownJobCode_;
    bool useJobcode_ = false;
    bool useRegistory_ = false;
    bool usePlugin_ = false;
    bool isForEverybody_ = false;
};
