#include "services/install/installer_ini.h"

#include <fileapi.h>
#include <winnls.h>

#include <algorithm>
#include <stdexcept>

#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/base64.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/install/ini_text.h"
#include "services/system_queries.h"

namespace {

constexpr const WCHAR* defaultRcf = u"defaultrcf";
constexpr const WCHAR* customRegistry = u"customregistry";

constexpr struct {
    const WCHAR* key;
    const WCHAR* item;
    bool isSwitch;  // "1" for on
} itemKeys[] = {
    {u"setuserid", u"userid", false},
    {u"setownerid", u"username", false},
    {u"setauthenticationmode", u"userauthentication", true},
    {u"setauthenticationusername", u"loginusername", false},
    {u"setauthenticationsecuremode", u"withencryption", true},
    {u"setauthenticationnetworkkey", u"driverencryptionkey", false},
    {u"setusercode", u"usercode", false},
};

std::u16string getInstallerIniPath() {
    return getAllUsersProfileDirectory() + u"\\mpdinstv.ini";
}

// Without the server of a connection.
std::u16string getSectionName(const std::u16string& printerName) {
    return printerName.substr(printerName.rfind(u'\\') + 1);
}

// In lower case; the printer's own counts first.
WideStrings getSections(const PrinterEnvironment& environment) {
    return {toLowerString(getSectionName(environment.printer->getPrinterName())),
            toLowerString(environment.printer->getDriverName())};
}

Bytes decodeContents(const std::u16string& text) {
    Bytes bytes;
    base64Decode(wideToUtf8(text), bytes);
    return bytes;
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

Json::Value readPrinterDataEntries(const std::u16string& contents) {
    Json::Value document;
    std::u16string messages;
    return parseJsonText(textUpToZero(decodeContents(contents)), document, messages)
               ? document
               : Json::Value();
}

}  // namespace

std::optional<InstallerIni::LeftFile> InstallerIni::readFile() {
    const std::u16string path = getInstallerIniPath();
    if (!fileExistsLocked(path))
        return std::nullopt;
    const std::u16string time = getFileTimeLocked(path).formatDateTimeCompact();
    Bytes bytes;
    if (!readFileLocked(path, bytes))
        throw std::runtime_error("A set-up program's file can't be read.");
    return LeftFile{decodeIni(bytes), time + utf8ToWide(base64Encode(bytes))};
}

InstallerValues InstallerIni::readValues(const PrinterEnvironment& environment,
                                         const LeftFile& file, InstallerValues before,
                                         bool& isWhole) {
    const WideStrings sections = getSections(environment);
    InstallerValues values = readIniText(file.text);
    isWhole = true;
    for (auto& [name, text] : values) {
        const std::size_t end = name.rfind(u'\\');
        const std::u16string key = name.substr(end + 1);
        if ((key != defaultRcf && key != customRegistry) || text.empty())
            continue;
        if (Bytes bytes; readFileLocked(text, bytes)) {
            text = utf8ToWide(base64Encode(bytes));
            continue;
        }
        text = before[name];
        if (!text.empty())
            continue;
        if (std::ranges::count(sections, name.substr(0, end)))
            throw std::runtime_error("A set-up program names a file that can't be read.");
        isWhole = false;
    }
    return values;
}

bool InstallerIni::removeFile() {
    return deleteFileLocked(getInstallerIniPath());
}

InstallerIni::InstallerIni(const PrinterEnvironment& environment, const InstallerValues& values)
    : environment_(environment) {
    for (const std::u16string& section : getSections(environment)) {
        const std::u16string start = section + u'\\';
        for (auto at = values.lower_bound(start);
             at != values.end() && at->first.starts_with(start); ++at)
            values_.emplace(at->first.substr(start.size()), at->second);
    }
}

const std::u16string* InstallerIni::find(const std::u16string& key) const {
    const auto value = values_.find(key);
    return value != values_.end() ? &value->second : nullptr;
}

std::u16string InstallerIni::getInstallBidi() const {
    const std::u16string* const value = find(u"installbidi");
    return value ? *value : u"";
}

std::map<std::u16string, std::u16string> InstallerIni::getItemValues() const {
    std::map<std::u16string, std::u16string> values;
    for (const auto& [key, item, isSwitch] : itemKeys)
        if (const std::u16string* const value = find(key))
            values[item] = !isSwitch ? *value : *value == u"1" ? u"on" : u"off";
        else if (const std::u16string* const former = find(item))
            values[item] = *former;
    return values;
}

Bytes InstallerIni::readDefaultRcfData() const {
    const std::u16string* const contents = find(defaultRcf);
    return contents ? decodeContents(*contents) : Bytes();
}

bool InstallerIni::importPrinterDataEntries() const {
    const std::u16string* const contents = find(customRegistry);
    if (!contents)
        return false;
    const Json::Value document = readPrinterDataEntries(*contents);
    PrinterDataStore data(environment_.printer, environment_.lock);
    return importSection(data, jsonFindMember(document, u"common")) &&
           importSection(
               data,
               jsonFindMember(document, getSectionName(environment_.printer->getPrinterName())));
}
