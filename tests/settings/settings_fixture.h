#pragma once

#include "support/opened_settings.h"
#include "support/platform_test.h"

// A printer of the sample package, with the modules as they are built.
class SettingsTest : public PlatformTest {
protected:
    SettingsTest();
    ~SettingsTest() override;

    void setModel(const std::u16string& model);
    OpenedSettings open(DWORD callFlags = propertySheetCall | spoolerQueryCall) {
        return OpenedSettings(module_, printerName, callFlags);
    }
    // What the spooler keeps as the printer's default.
    void setPrinterDevmode(DrvDevmode_S devmode);

    const std::u16string printerName = u"Sample Printer";
    HMODULE module_;
};
