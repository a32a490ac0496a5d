#pragma once

#include <memory>

#include "devmode/drv_devmode.h"
#include "entry/driver_context.h"
#include "entry/meta_data_if.h"
#include "services/encrypt.h"
#include "services/printer_environment.h"
#include "services/trace_logger.h"

// Moves settings between a DEVMODE and the capabilities of the configured device. False stands for
// any failure; nothing throws.
class ValidationIF {
public:
    virtual ~ValidationIF() = default;
    // Reads, then writes.
    virtual bool convert(const DEVMODEW* input, DrvDevmode_S* output) = 0;
    // Reads the settings; `output`, which may be null, is what serialize will fill.
    virtual bool deserialize(const DEVMODEW* input, DrvDevmode_S* output) = 0;
    virtual bool serialize() = 0;
    virtual bool resetToDefault(DrvDevmode_S* output) = 0;
    // Which settings outside the core stream take part: the user's job codes, the device settings
    // in the printer's data, and the plug-ins' stream of the DEVMODE. None does at first.
    virtual void useJobcodeStream() = 0;
    virtual void useRegistoryStream() = 0;
    virtual void usePluginStream() = 0;
    virtual void skipJobcodeStream() = 0;
    virtual void skipRegistoryStream() = 0;
    virtual void skipPluginStream() = 0;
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
};
