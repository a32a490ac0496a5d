#pragma once

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/storage/printer_data_store.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// What a former generation of the driver left in the printer's data: its model and its device
// settings. They are taken over once; a mark tells which generation it was.
class LegacyPrinterSettings {
public:
    enum class Generation { None, First, Second };

    LegacyPrinterSettings(const PrinterEnvironment& environment, Encrypt& translator);
    // Removes the mark.
    ~LegacyPrinterSettings();
    LegacyPrinterSettings(const LegacyPrinterSettings&) = delete;
    LegacyPrinterSettings& operator=(const LegacyPrinterSettings&) = delete;

    Generation generation() const { return generation_; }
    // Opens the old model in `capsDB` and gives its items the old values.
    bool apply(CapsDBIF* capsDB);

private:
    std::u16string readModelName();
    std::u16string readAnsiText(const std::u16string& name);
    bool importModel(CapsDBIF& capsDB, bool& modelMatches);
    void importFirst(CapsDBIF& capsDB, bool modelMatches);
    void importSecond(CapsDBIF& capsDB, bool modelMatches);

    Encrypt& translator_;
    PrinterDataStore data_;
    Generation generation_;
};

// The settings block of the first generation, whichever of its two layouts `stored` has; empty for
// anything else.
Bytes convertLegacyPrinterData(const Bytes& stored);
