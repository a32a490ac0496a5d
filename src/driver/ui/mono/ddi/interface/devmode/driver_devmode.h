#pragma once

#include <memory>

#include "devmode/devmode_access.h"
#include "entry/driver_context.h"
#include "entry/meta_data_if.h"
#include "services/printer_environment.h"
#include "services/trace_logger.h"

enum class DevmodeArea { Core, Plugin };

// The working copy of a job's DEVMODE, between the caller's buffers and the capability items.
class DriverDevmode {
public:
    static std::unique_ptr<DriverDevmode> create(const PrinterEnvironment& environment,
                                                 const std::u16string& printerName,
                                                 MetaDataIF* settings, const DriverContext* context,
                                                 TraceLogger* logger);

    // Starts a reading: takes over the input, or a default with the input's public fields.
    void setupDevmode(const DEVMODEW* input, DrvDevmode_S* store);
    // The whole area with its closing zeros.
    Bytes readStream(DevmodeArea area);
    // False, with the old stream in place, when the new one is too long.
    bool writeStream(DevmodeArea area, const Bytes& stream);
    void applyPublicDevmode();
    void adjustLoadedSettings();
    // Ends a writing: only a DEVMODE that holds together reaches the caller's buffer.
    bool storeDevmode();

    void actRefrectPublicDevmodeValueByFields(const DEVMODEW* input, const DEVMODEW* defaults,
                                              DEVMODEW* output);
    bool actValidatePublicDevmode(DEVMODEW* devmode, const DevmodeAccess& access,
                                  bool computeFields);
    void actSetItemToPublicDevmode(DEVMODEW* devmode, const DevmodeAccess& access);

    const DEVMODEW* input() const { return input_; }
    DrvDevmode_S* store() const { return store_; }

private:
    DriverDevmode(const PrinterEnvironment& environment, const std::u16string& printerName,
                  MetaDataIF* settings, const DriverContext* context, TraceLogger* logger)
        : environment_(environment),
          printerName_(printerName),
          settings_(settings),
          context_(context),
          logger_(logger) {}

    PrinterEnvironment environment_;
    std::u16string printerName_;
    MetaDataIF* settings_;
    const DriverContext* context_;
    TraceLogger* logger_;
    const DEVMODEW* input_ = nullptr;
    DrvDevmode_S* store_ = nullptr;
    DrvDevmode_S working_{};
};
