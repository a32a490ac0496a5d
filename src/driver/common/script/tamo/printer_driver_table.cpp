#include <winreg.h>
#include <winspool.h>

#include "foundation/files/file_version.h"
#include "foundation/files/locked_files.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/driver_tables.h"

namespace {

struct VersionEntry {
    const char* key;
    const WCHAR* resource;
};
constexpr VersionEntry versionEntries[] = {{"comments", u"Comments"},
                                           {"internal_name", u"InternalName"},
                                           {"product_name", u"ProductName"},
                                           {"company_name", u"CompanyName"},
                                           {"legal_copyright", u"LegalCopyright"},
                                           {"product_version", u"ProductVersion"},
                                           {"file_description", u"FileDescription"},
                                           {"legal_trademarks", u"LegalTrademarks"},
                                           {"private_build", u"PrivateBuild"},
                                           {"file_version", u"FileVersion"},
                                           {"original_filename", u"OriginalFilename"},
                                           {"special_build", u"SpecialBuild"}};

int pushUnlessEmpty(lua_State* state, const std::u16string& text) {
    return text.empty() ? 0 : LuaValueList(state).addString(wideToUtf8(text)).push();
}

int getDriverName(lua_State* state) {
    return pushUnlessEmpty(state,
                           luaUpValue<PrinterDriverAccess>(state)->information->getDriverName());
}

int getPrinterName(lua_State* state) {
    return pushUnlessEmpty(state,
                           luaUpValue<PrinterDriverAccess>(state)->information->getPrinterName());
}

int getPrinterData(lua_State* state) {
    LuaArguments arguments(state);
    const bool hasScope = arguments.fetch(0).count() > 1;
    const std::u16string scope = hasScope ? arguments.getText(0) : std::u16string();
    const std::u16string name = arguments.getText(hasScope ? 1 : 0);

    const auto& driver = *luaUpValue<PrinterDriverAccess>(state);
    DriverInfo& information = *driver.information;
    // What is asked as another type comes as that, whatever was stored.
    DWORD type = REG_NONE;
    Bytes bytes;
    WinSpool::create(driver.printer, driver.lock)
        ->getDataToVector(makeScopedValueName(scope, name).c_str(), &type, bytes);
    DWORD number = 0;
    if (type != REG_SZ && type != REG_MULTI_SZ && information.getScopedDword(name, number, scope))
        return LuaValueList(state).addNumber(number).push();
    std::u16string text;
    if (type != REG_MULTI_SZ && information.getScopedString(name, text, scope))
        return LuaValueList(state).addString(wideToUtf8(text)).push();
    WideStrings list;
    if (!information.getScopedStringArray(name, list, scope))
        return LuaValueList(state).addNil().push();
    pushLuaStringArray(state, list);
    return 1;
}

int getModulePath(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(0);
    const std::u16string scope = arguments.getText(0);
    const std::u16string key = arguments.getText(1);
    return pushUnlessEmpty(state,
                           luaUpValue<PrinterDriverAccess>(state)->information->getConfigFilePath(
                               key.c_str(), scope.c_str()));
}

void addFile(LuaTableBuilder& files, const std::u16string& path) {
    LuaTableBuilder& entry = files.tableNamed(wideToUtf8(path).c_str());
    if (const auto version = FileVersion::create(path)) {
        for (const auto& [key, resource] : versionEntries)
            entry.value(key, wideToUtf8(version->queryString(resource)));
    }
    entry.value("date", wideToUtf8(getLocalFileTimeLocked(path).formatDateTime())).end();
}

int getConfiguration(lua_State* state) {
    const auto& driver = *luaUpValue<PrinterDriverAccess>(state);
    Bytes bytes;
    if (!WinSpool::create(driver.printer, driver.lock)->getPrinterDriver(nullptr, 3, bytes) ||
        bytes.size() < sizeof(DRIVER_INFO_3W))
        return 0;
    const auto& information = *reinterpret_cast<const DRIVER_INFO_3W*>(bytes.data());
    LuaTableBuilder builder(state);
    LuaTableBuilder& files = builder.tableNamed(nullptr);
    for (const WCHAR* path : {information.pDriverPath, information.pDataFile,
                              information.pConfigFile, information.pHelpFile}) {
        if (path && *path)
            addFile(files, path);
    }
    for (const WCHAR* path = information.pDependentFiles; path && *path;
         path += std::u16string_view(path).size() + 1)
        addFile(files, path);
    files.end();
    return 1;
}

}  // namespace

void registerPrinterDriverTable(lua_State* state, PrinterDriverAccess& driver) {
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("PrinterDriver", &driver)
        .function("driver_name", getDriverName)
        .function("printer_name", getPrinterName)
        .function("get_printer_data", getPrinterData)
        .function("module_path", getModulePath)
        .function("configuration", getConfiguration)
        .end()
        .end();
}
