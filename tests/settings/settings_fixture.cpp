#include "settings_fixture.h"

#include <winspool.h>

#include "foundation/storage/ini_configuration.h"
#include "support/test_printer.h"

SettingsTest::SettingsTest()
    : module_(LoadLibraryW((getModuleFolder(nullptr) + u"lumbexui.dll").c_str())) {
    addTestPrinter(printerName, u"Lumbex Printer Driver");
    setModel(u"MORVA M 4520MF");
}

SettingsTest::~SettingsTest() {
    FreeLibrary(module_);
}

void SettingsTest::setModel(const std::u16string& model) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 1, 0);
    const std::u16string name = u"common_scope::PrinterModelName";
    SetPrinterDataW(printer->getHandle(), name.c_str(), REG_SZ,
                    reinterpret_cast<const BYTE*>(model.c_str()),
                    static_cast<DWORD>((model.size() + 1) * sizeof(WCHAR)));
}

void SettingsTest::setPrinterDevmode(DrvDevmode_S devmode) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 1, 0);
    PRINTER_INFO_8W info{&devmode.dmPublic};
    SetPrinterW(printer->getHandle(), 8, reinterpret_cast<BYTE*>(&info), 0);
}
