#include "settings_fixture.h"

#include <winspool.h>

#include "foundation/feature_values.h"
#include "foundation/ini_configuration.h"
#include "support/test_printer.h"

namespace {

const std::u16string printerName = u"Sample Printer";

}  // namespace

OpenedSettings::OpenedSettings(HMODULE module, DWORD callFlags)
    : printer_(PrinterHandle::create(printerName.c_str(), 1, 0)),
      environment_{module, &lock_, printer_.get()},
      context_(callFlags),
      factory_(DatabaseFactory::create(environment_, &context_, nullptr)),
      validation_(Validation::create(environment_, nullptr, printer_->getPrinterName(),
                                     printer_->getDriverName(), this, &context_, nullptr)) {
    lock_.initialize();
    validation_->usePluginStream();
}

OpenedSettings::~OpenedSettings() {
    validation_.reset();
    factory_.reset();
    lock_.destroy();
}

std::u16string OpenedSettings::value(const WCHAR* item) {
    return getItemCurrentValueString(getCapsDB(), item);
}

bool OpenedSettings::set(const WCHAR* item, const std::u16string& value) {
    return getCapsDB()->SetItemCurrentValue(item, value.c_str(), 0);
}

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
