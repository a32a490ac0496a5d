#include "foundation/printer/driver_info.h"

#include "foundation/files/local_file_access.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/text/strings.h"

std::unique_ptr<DriverInfo> DriverInfo::create(CriticalSection* lock, HMODULE module,
                                               PrinterHandle* printer) {
    auto info = ownChecked("DriverInfo", new (std::nothrow) DriverInfo(module, printer));
    if (printer) {
        info->printerData_ = std::make_unique<PrinterDataStore>(printer, lock);
    } else {
        LocalFileAccess files;
        info->document_ = JsonHelper::create(&files, u".\\DriverInfo.json");
        if (!info->document_)
            throw BadAllocation("");
    }
    return info;
}

std::u16string DriverInfo::getConfigFilePath(const WCHAR* key, const WCHAR* section) const {
    return readConfigFilePath(module_, key, section);
}

std::u16string DriverInfo::getPrinterName() {
    return printer_ ? printer_->getPrinterName()
                    : getJsonString(document_->root(), u".printername");
}

std::u16string DriverInfo::getDriverName() {
    return printer_ ? printer_->getDriverName() : getJsonString(document_->root(), u".drivername");
}

bool DriverInfo::isRegistryWritable() {
    return !printerData_ || printerData_->setDword(u"Registry_Writable", 1, u"ui_scope");
}

bool DriverInfo::getPrinterDataDword(const std::u16string& name, DWORD& value,
                                     const std::u16string& scope) {
    return printerData_ && printerData_->getDword(name, value, scope);
}

bool DriverInfo::getPrinterDataString(const std::u16string& name, std::u16string& text,
                                      const std::u16string& scope) {
    return printerData_ && printerData_->getString(name, text, scope);
}

bool DriverInfo::getPrinterDataStringList(const std::u16string& name, WideStrings& list,
                                          const std::u16string& scope) {
    return printerData_ && printerData_->getStringList(name, list, scope);
}

bool DriverInfo::getScopedDword(const std::u16string& name, DWORD& value,
                                const std::u16string& scope) {
    if (printerData_)
        return getPrinterDataDword(name, value, scope);
    const std::u16string path = makeRegistoryKeyPath(name, scope);
    if (getJsonValueKind(document_->root(), path) == JsonValueKind::Number)
        value = static_cast<DWORD>(getJsonInt(document_->root(), path));
    return true;
}

bool DriverInfo::getScopedString(const std::u16string& name, std::u16string& text,
                                 const std::u16string& scope) {
    text.clear();
    if (printerData_)
        return getPrinterDataString(name, text, scope);
    const std::u16string path = makeRegistoryKeyPath(name, scope);
    getString(path, text);
    return getJsonValueKind(document_->root(), path) == JsonValueKind::String;
}

bool DriverInfo::getScopedStringArray(const std::u16string& name, WideStrings& list,
                                      const std::u16string& scope) {
    list.clear();
    if (printerData_)
        return getPrinterDataStringList(name, list, scope);
    const std::u16string path = makeRegistoryKeyPath(name, scope);
    getStringArray(path, list);
    return getJsonValueKind(document_->root(), path) == JsonValueKind::Array;
}

void DriverInfo::getInt(const std::u16string& path, LONG& value) const {
    if (document_)
        value = getJsonInt(document_->root(), path);
}

void DriverInfo::getString(const std::u16string& path, std::u16string& text) const {
    if (document_)
        text = getJsonString(document_->root(), path);
}

void DriverInfo::getStringArray(const std::u16string& path, WideStrings& list) const {
    if (document_)
        list = getJsonStringArray(document_->root(), path);
}

std::u16string makeRegistoryKeyPath(const std::u16string& name, const std::u16string& scope) {
    std::u16string path = u"registory";
    for (const std::u16string& part : splitString(scope, u"\\"))
        if (!part.empty())
            path += u"." + part;
    return path + u"." + name;
}
