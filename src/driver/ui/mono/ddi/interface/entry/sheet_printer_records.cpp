#include "entry/sheet_printer_records.h"

// Nothing is noted so far.

void storeUiPopupFlags(const PrinterEnvironment&, MetaDataIF*) {}

bool storeModelNameIfChanged(const PrinterEnvironment&, MetaDataIF*) {
    return false;
}

bool isUpgradeBidiWorked(const PrinterEnvironment&) {
    return false;
}

void registerPrinterUser(const PrinterEnvironment&) {}
