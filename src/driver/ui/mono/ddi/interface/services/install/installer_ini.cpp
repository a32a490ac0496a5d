#include "services/install/installer_ini.h"

#include <fileapi.h>
#include <winnls.h>

#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/base64.h"
#include "foundation/text/text_conversion.h"
#include "services/system_queries.h"

namespace {

constexpr struct {
    const WCHAR* key;
    const WCHAR* item;
    bool isSwitch;  // "1" for on
} itemKeys[] = {
    {u"SetUserID", u"userid", false},
    {u"SetOwnerID", u"username", false},
    {u"SetAuthenticationMode", u"userauthentication", true},
    {u"SetAuthenticationUserName", u"loginusername", false},
    {u"SetAuthenticationSecureMode", u"withencryption", true},
    {u"SetAuthenticationNetworkKey", u"driverencryptionkey", false},
    {u"SetUserCode", u"usercode", false},
};

std::u16string getInstallerIniPath() {
    return getAllUsersProfileDirectory() + u"\\mpdinstv.ini";
}

// Without the server of a connection.
std::u16string getSectionName(const std::u16string& printerName) {
    return printerName.substr(printerName.rfind(u'\\') + 1);
}

std::u16string decodeIni(const Bytes& bytes) {
    constexpr std::string_view utf8Mark = "\xEF\xBB\xBF";
    const std::string text(bytes.begin(), bytes.end());
    return text.starts_with(utf8Mark) ? utf8ToWide(text.substr(utf8Mark.size()))
                                      : multiByteToWide(text, CP_ACP);
}

// An entry is [value, type, encoding].
bool writeEntry(PrinterDataStore& data, const std::u16string& scope, const std::u16string& name,
                const Json::Value& entry) {
    const Json::Value& value = entry.get(0u, Json::nullValue);
    const std::u16string type = getJsonString(entry, u"[1]");
    if (type == u"REG_DWORD")
        return value.isUInt() && data.setDword(name, value.asUInt(), scope);
    if (!value.isString())
        return false;
    if (type == u"REG_SZ")
        return data.setStringValue(name, utf8ToWide(value.asString()), scope);
    Bytes bytes;
    return type == u"REG_BINARY" && getJsonString(entry, u"[2]") == u"base64" &&
           base64Decode(value.asString(), bytes) && !bytes.empty() &&
           data.setBytes(name, bytes, scope);
}

bool importSection(PrinterDataStore& data, const Json::Value* section) {
    if (!section)
        return false;
    bool done = true;
    if (!section->isObject())
        return done;
    for (const std::string& scope : section->getMemberNames()) {
        const Json::Value& entries = (*section)[scope];
        if (!entries.isObject())
            continue;
        for (const std::string& name : entries.getMemberNames())
            if (entries[name].isArray())
                done = writeEntry(data, scope == "root" ? u"" : utf8ToWide(scope), utf8ToWide(name),
                                  entries[name]) &&
                       done;
    }
    return done;
}

}  // namespace

std::optional<std::u16string> InstallerIni::find(const std::u16string& printerName,
                                                 const WCHAR* key) const {
    const auto value = ini_.find(getSectionName(printerName), key);
    return value ? value : ini_.find(environment_.printer->getDriverName(), key);
}

std::unique_ptr<InstallerIni> InstallerIni::read(const PrinterEnvironment& environment) try {
    const std::u16string path = getInstallerIniPath();
    Bytes bytes;
    if (!environment.printer || !fileCanBeOpened(path) || !readFileLocked(path, bytes))
        return nullptr;
    std::unique_ptr<InstallerIni> installer(new InstallerIni(environment, decodeIni(bytes)));
    const auto find = [&](const WCHAR* key) {
        return installer->find(environment.printer->getPrinterName(), key).value_or(u"");
    };
    installer->defaultRcf_ = find(u"defaultRCF");
    installer->customRegistry_ = find(u"CustomRegistry");
    installer->installBidi_ = find(u"InstallBidi");
    return installer;
} catch (const std::bad_alloc&) {
    throw;
} catch (const std::exception&) {
    return nullptr;
}

std::map<std::u16string, std::u16string> InstallerIni::getItemValues(
    const std::u16string& printerName) const {
    std::map<std::u16string, std::u16string> values;
    for (const auto& [key, item, isSwitch] : itemKeys)
        if (const auto value = find(printerName, key))
            values[item] = !isSwitch ? *value : *value == u"1" ? u"on" : u"off";
    return values;
}

void InstallerIni::removeFile() const {
    DeleteFileW(getInstallerIniPath().c_str());
}

Bytes InstallerIni::readDefaultRcfData() const {
    Bytes bytes;
    if (!defaultRcf_.empty())
        readFileLocked(defaultRcf_, bytes);
    return bytes;
}

bool InstallerIni::importPrinterDataEntries() const {
    Bytes bytes;
    Json::Value document;
    std::u16string messages;
    if (customRegistry_.empty() || !readFileLocked(customRegistry_, bytes) ||
        !parseJsonText(textUpToZero(bytes), document, messages))
        return false;
    PrinterDataStore data(environment_.printer, environment_.lock);
    return importSection(data, jsonFindMember(document, u"common")) &&
           importSection(
               data,
               jsonFindMember(document, getSectionName(environment_.printer->getPrinterName())));
}
