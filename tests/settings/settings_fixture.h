#pragma once

#include "entry/printer_interface_fixture.h"
#include "support/opened_settings.h"

// A printer whose settings the test opens as the exports do.
class SettingsTest : public PrinterInterfaceTest {
protected:
    OpenedSettings open(DWORD callFlags = propertySheetCall | spoolerQueryCall) {
        return OpenedSettings(module_, printerName_, callFlags);
    }
};
