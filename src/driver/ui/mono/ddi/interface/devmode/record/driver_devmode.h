#pragma once

#include <memory>

#include "devmode/record/devmode_access.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/capabilities/paper_sizes.h"
#include "services/log/trace_logger.h"
#include "services/printer_environment.h"

enum class DevmodeArea { Core, Plugin };

// The working copy of a job's DEVMODE, between the caller's buffers and the capability items.
class DriverDevmode {
public:
    static std::unique_ptr<DriverDevmode> create(const PrinterEnvironment& environment,
                                                 const std::u16string& printerName,
                                                 MetaDataIF* settings, TraceLogger* logger);

    // Starts a reading: takes over the input, or a default with the input's public fields.
    void setupDevmode(const DEVMODEW* input, DrvDevmode_S* store);
    // The whole area with its closing zeros.
    Bytes readStream(DevmodeArea area);
    // False, with the old stream in place, when the new one is too long.
    bool writeStream(DevmodeArea area, const Bytes& stream);
    // Sets the items that the public fields stand for.
    void applyPublicDevmode();
    // Brings what earlier releases stored into today's items.
    void adjustLoadedSettings();
    // Tells in a new core stream on which edge a size of the user's own enters the device.
    void setCustomPaperFeedDirection(Bytes& stream);
    // Ends a writing: only a DEVMODE that holds together reaches the caller's buffer.
    bool storeDevmode();

    // What the working copy's streams hold; the item's own value when they don't.
    std::u16string storedValue(const WCHAR* item);

    DrvDevmode_S* store() const { return store_; }
    const DEVMODEW& publicFields() const { return working_.dmPublic; }

private:
    DriverDevmode(const PrinterEnvironment& environment, const std::u16string& printerName,
                  MetaDataIF* settings, TraceLogger* logger)
        : environment_(environment),
          printerName_(printerName),
          settings_(settings),
          logger_(logger) {}

    void adoptForeignDevmode(const DEVMODEW& input);
    void actRefrectPublicDevmodeValueByFields(const DEVMODEW& defaults);
    // Takes a size that is told by its lengths alone for the paper that has them.
    void findPaperByLengths();
    void setPublicDevmodeToItems();
    void setCustomPaperItems(std::u16string_view paper, std::u16string_view width,
                             std::u16string_view length);
    void setDuplexItem(std::u16string_view present, std::u16string_view layout);
    void setItem(const WCHAR* item, std::u16string_view value);
    void renameLegacyFoldValue();
    void migrateDriverType2Settings();
    void importFaxSendResultSettings();
    void actSetItemToPublicDevmode();
    void setResolutionFields(const std::u16string& option);
    bool actValidatePublicDevmode();
    bool validatePaperSize(const DEVMODEW& reference);
    bool isItemValue(const WCHAR* itemName, LONG value, int dataValueIndex);
    // The item whose value names the table of papers.
    const WCHAR* paperTableItem();
    bool getPaperSize(const std::u16string& table, const std::u16string& paper, PaperExtent& size);

    // The settings in the working copy; null when its core stream can't be read.
    const DevmodeAccess* openStreams();
    void log(LogPhase phase, const WCHAR* function, const WCHAR* variable, const DEVMODEW* devmode);

    PrinterEnvironment environment_;
    std::u16string printerName_;
    MetaDataIF* settings_;
    TraceLogger* logger_;
    DrvDevmode_S* store_ = nullptr;
    DrvDevmode_S working_{};
    bool foreign_ = false;  // the public fields are those of another driver's DEVMODE
    std::unique_ptr<DevmodeAccess> streams_;
};
