#pragma once

#include <map>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/storage/printer_data_store.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// What a former generation of the driver left in the printer's data: its model and its device
// settings. A mark tells which generation it was; it goes once they are taken over.
class LegacyPrinterSettings {
public:
    enum class Generation { None, First, Second };

    LegacyPrinterSettings(const PrinterEnvironment& environment, Encrypt& translator);

    Generation generation() const { return generation_; }
    // Opens the old model in `capsDB` and gives its items the old values.
    bool apply(CapsDBIF* capsDB);
    // What apply has set, but for the installed options.
    const std::map<std::u16string, std::u16string>& getItemValues() const { return itemValues_; }
    void removeMark();

private:
    std::u16string readModelName();
    std::u16string readAnsiText(const std::u16string& name);
    bool importModel(CapsDBIF& capsDB, bool& modelMatches);
    void importItem(CapsDBIF& capsDB, const WCHAR* item, const std::u16string& value);
    void importSwitch(CapsDBIF& capsDB, const WCHAR* item, DWORD on);
    void importFirst(CapsDBIF& capsDB, bool modelMatches);
    void importSecond(CapsDBIF& capsDB, bool modelMatches);

    Encrypt& translator_;
    PrinterDataStore data_;
    Generation generation_;
    std::map<std::u16string, std::u16string> itemValues_;
};

// The settings block of the first generation, whichever of its two layouts `stored` has; empty for
// anything else.
Bytes convertLegacyPrinterData(const Bytes& stored);
