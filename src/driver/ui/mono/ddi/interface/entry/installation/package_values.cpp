#include "entry/installation/package_values.h"

#include <winreg.h>

#include "foundation/files/local_file_access.h"
#include "foundation/files/locked_files.h"
#include "foundation/json/json_helper.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/job_codes/stored_bytes.h"

namespace {

// "0102" are the four bytes 0, 1, 0 and 2.
Bytes readDigits(const std::u16string& text) {
    Bytes bytes;
    for (const char unit : wideToUtf8(text))
        bytes.push_back(unit >= '0' && unit <= '9' ? static_cast<BYTE>(unit - '0') : 0);
    return bytes;
}

class PackageValues {
public:
    PackageValues(const PrinterEnvironment& environment, Encrypt& translator)
        : data_(environment.printer, environment.lock), translator_(translator) {}

    // The names of drivers and values may hold dots: paths take them as arguments.
    bool importSection(const Json::Value& document, const std::u16string& section) {
        bool written = false;
        for (const std::u16string& scope : getJsonMemberNames(document, u".%", {section}))
            for (const std::u16string& name :
                 getJsonMemberNames(document, u".%.%", {section, scope})) {
                WideStrings entry = getJsonStringArray(document, u".%.%.%", {section, scope, name});
                if (entry.size() < 2)
                    continue;
                entry.resize(4);
                written = importEntry(scope == u"root" ? u"" : scope, name, entry);
            }
        return written;
    }

private:
    // Value, type, option, and whether a value that is there stays. That is no failure.
    bool importEntry(const std::u16string& scope, const std::u16string& name,
                     const WideStrings& entry) {
        const std::u16string& text = entry[0];
        if (entry[3] == u"disable_overwrite" && data_.hasValue(name, scope))
            return true;
        if (entry[1] == u"REG_DWORD")
            return data_.setDword(name, static_cast<DWORD>(parseInt(text)), scope);
        if (entry[1] != u"REG_BINARY")
            return data_.setStringValue(name, text, scope);
        if (entry[2] != u"encrypt")
            return data_.setBytes(name, readDigits(text), scope);
        const auto* const begin = reinterpret_cast<const BYTE*>(text.c_str());
        Bytes stored;
        return encodeStoredBytes(translator_, {begin, begin + (text.size() + 1) * sizeof(WCHAR)},
                                 stored) &&
               data_.setBytes(name, stored, scope);
    }

    PrinterDataStore data_;
    Encrypt& translator_;
};

std::u16string pathBeside(HMODULE module, const WCHAR* extension) {
    return getModuleFolder(module) + getModuleBaseName(module) + extension;
}

}  // namespace

bool importInstallRegistry(const PrinterEnvironment& environment, Encrypt& translator) {
    LocalFileAccess files;
    const auto document = JsonHelper::create(&files, pathBeside(environment.module, u".irj"));
    if (!document)
        return false;
    PackageValues values(environment, translator);
    const bool written = values.importSection(document->root(), u"common");
    values.importSection(document->root(), environment.printer->getDriverName());
    return written;
}

void importUiCustomize(const PrinterEnvironment& environment, const InstallerIni& installer) {
    PrinterDataStore data(environment.printer, environment.lock);
    Bytes customisation;
    if (data.getBinary(u"UI_Customize", customisation, u"capsdb_scope"))
        return;
    std::u16string text;
    readRegistryString(HKEY_LOCAL_MACHINE, u"SOFTWARE\\MORVA\\MORVA_DRV", u"RCFData", text);
    const std::string utf8 = wideToUtf8(text);
    customisation.assign(utf8.begin(), utf8.end());
    if (customisation.empty())
        customisation = installer.readDefaultRcfData();
    if (customisation.empty())
        readFileLocked(pathBeside(environment.module, u".rcf"), customisation);
    // Without any it is looked for again at the next time.
    if (!customisation.empty())
        data.setBytes(u"UI_Customize", customisation, u"capsdb_scope");
}
