#pragma once

#include <map>
#include <memory>
#include <string>

#include "entry/printer_state.h"
#include "services/record/drv_devmode.h"

class PropertySheets;

// What a thread keeps from one call of the printer interface to the next.
class ThreadCache {
public:
    ThreadCache();
    ~ThreadCache();

    // The document session without a user interface.
    std::unique_ptr<PropertySheets> sheets;

    // How many elements a printer's list of capabilities had when the thread last asked.
    std::map<std::pair<std::u16string, WORD>, DWORD> capabilityCounts;

    // The last default DEVMODE. A printer without a name has none.
    void storeDefaultDevmode(PrinterState state, const DrvDevmode_S& devmode);
    const DrvDevmode_S* findDefaultDevmode(const PrinterState& state) const;

private:
    struct DefaultDevmodeCache_S {
        PrinterState state;
        DrvDevmode_S devmode;
    };
    std::unique_ptr<DefaultDevmodeCache_S> defaultDevmode_;
};
