#include "support/opened_settings.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "services/driver_archive.h"

OpenedSettings::OpenedSettings(HMODULE module, const std::u16string& printerName, DWORD callFlags)
    : printer_(PrinterHandle::create(printerName.c_str(), 1, 0)),
      environment_{module, &lock_, printer_.get()},
      context_(callFlags),
      factory_(DatabaseFactory::create(environment_, &context_, nullptr)),
      translator_(Encrypt::create(module)),
      validation_(Validation::create(environment_, translator_.get(), printer_->getPrinterName(),
                                     printer_->getDriverName(), this, &context_, nullptr)) {
    lock_.initialize();
    validation_->usePluginStream();
}

OpenedSettings::~OpenedSettings() {
    validation_.reset();
    factory_.reset();
    lock_.destroy();
}

WideStrings OpenedSettings::devmodeItems() {
    const auto storage = openDriverStorage(environment_);
    const Json::Value* const filter =
        storage->getReadOnly()->getDocument(u"metadata/config/", u"stream_filter");
    WideStrings items = getJsonStringArray(*filter, u".devmode");
    const WideStrings plugin = getJsonStringArray(*filter, u".plugin");
    items.insert(items.end(), plugin.begin(), plugin.end());
    return items;
}

std::u16string OpenedSettings::value(const WCHAR* item) {
    return getItemCurrentValueString(getCapsDB(), item);
}

bool OpenedSettings::set(const WCHAR* item, const std::u16string& value) {
    return getCapsDB()->SetItemCurrentValue(item, value.c_str(), 0);
}
