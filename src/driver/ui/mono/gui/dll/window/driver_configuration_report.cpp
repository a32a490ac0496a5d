/*
 * Gathers one long UTF-16 text in memory and saves it as UTF-8 in a single step. The parts come in
 * a fixed order: system, driver files, options, features. Each item goes from describeItems to
 * describeValue, and a table's cells go on through describeRow to describeCell. Secrecy is checked
 * by item name and once more by column name, so a table can be shown with some columns masked.
 * Pieces that can't be found out are left out or stay blank; only the last step, converting and
 * writing, can make the report fail.
 */
#include "window/driver_configuration_report.h"

#include <windows.h>
#include <winspool.h>

#include <algorithm>

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/secret_features.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/files/file_version.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/printer/driver_info.h"
#include "foundation/printer/win_spool.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "window/application.h"
#include "window/private_features.h"
#include "window/wordings.h"

namespace {

// Programs that read the reports expect it like this.
constexpr std::u16string_view lineEnd = u"\r\r\n";

// Appends the parts in the order given, then the line end. Called with the text alone it adds a
// blank line, which is how the sections are spaced.
template <class... Parts>
void appendLine(std::u16string& text, const Parts&... parts) {
    (text.append(parts), ...);
    text.append(lineEnd);
}

std::u16string describeSystem() {
    OSVERSIONINFOEXW version{};
    // GetVersionExW tells from the size which structure it was given, so this must be set before
    // the call. If the call fails, the zeros from the initialization are reported.
    version.dwOSVersionInfoSize = sizeof(version);
    GetVersionExW(&version);
    // Eleven characters hold "0x", eight digits and the terminator that wsprintfW writes. Its
    // return value leaves the terminator out, so the resize cuts the text to ten: a mask of 0x100
    // becomes 0x00000100.
    std::u16string suites(11, u'\0');
    suites.resize(wsprintfW(suites.data(), u"0x%08lx", DWORD{version.wSuiteMask}));

    std::u16string text;
    appendLine(text, u"[OS Version]");
    appendLine(text);
    appendLine(text, u"OSVERSIONINFOEX");
    appendLine(text, u"  dwMajorVersion : ", toWideNumber(version.dwMajorVersion));
    appendLine(text, u"  dwMinorVersion : ", toWideNumber(version.dwMinorVersion));
    appendLine(text, u"  dwBuildNumber : ", toWideNumber(version.dwBuildNumber));
    appendLine(text, u"  dwPlatformId : ", toWideNumber(version.dwPlatformId));
    appendLine(text, u"  szCSDVersio : ", version.szCSDVersion);
    appendLine(text, u"  wServicePackMajor : ", toWideNumber(version.wServicePackMajor));
    appendLine(text, u"  wServicePackMinor : ", toWideNumber(version.wServicePackMinor));
    appendLine(text, u"  wSuiteMask : ", suites);
    appendLine(text, u"  wProductType : ", toWideNumber(version.wProductType));
    appendLine(text);
    return text;
}

std::u16string describeFile(const std::u16string& path) {
    std::u16string text;
    appendLine(text, splitPathAtLastSeparator(path, u'\\').second);
    // A file without version information still gets its name and date; just this line is missing.
    if (const auto version = FileVersion::create(path))
        appendLine(text, u"  FileVersion : ", version->getFileVersion());
    appendLine(text, u"  Date : ", getLocalFileTimeLocked(path).formatDateTime());
    appendLine(text);
    return text;
}

// Turns a range item's raw value into the number shown in brackets, with the item's magnification
// handed to the formatting. A value with characters other than digits, minus and point gives an
// empty text: "-1.5" is formatted, "Auto" and "1e3" are not. An empty value passes this test and
// goes on to the parser.
std::u16string formatRangeValue(const std::u16string& value, const CDB_RangeInfo_S& range) {
    if (value.find_first_not_of(u"-0123456789.") != std::u16string::npos)
        return {};
    return formatDouble(parseDouble(value, 0), static_cast<unsigned>(range.magnification));
}

}  // namespace

// Printer, settings and lock are plain pointers that the report doesn't own, so they must outlive
// it. The other three are shared.
DriverConfigurationReport::DriverConfigurationReport(PrinterHandle* printer, MetaDataIF* settings,
                                                     CriticalSection* lock,
                                                     std::shared_ptr<DriverInfo> driverInfo,
                                                     std::shared_ptr<Application> application,
                                                     std::shared_ptr<LocalStorage> storage)
    : printer_(printer),
      settings_(settings),
      lock_(lock),
      driverInfo_(std::move(driverInfo)),
      application_(std::move(application)),
      storage_(std::move(storage)) {}

bool DriverConfigurationReport::write(const std::u16string& path) {
    std::u16string text = describeSystem() + describeDriver();
    appendLine(text, u"[Options]");
    appendLine(text);
    text += describeItems(application_->getOptionNames());
    appendLine(text, u"[Features]");
    appendLine(text);
    WideStrings features = application_->getFeatureNames();
    // Drops feature names with "btn" anywhere in them. The list is a local copy, so the
    // application's own names stay as they are. Options aren't filtered like this.
    std::erase_if(features, [](const std::u16string& name) {
        return name.find(u"btn") != std::u16string::npos;
    });
    text += describeItems(features);
    appendLine(text, u"[Extensions]");

    const std::string bytes = wideToUtf8(text);
    // The text always holds at least its headings, so no bytes here means that the conversion
    // failed. Then no file is written.
    return !bytes.empty() && writeFileLocked(path, Bytes(bytes.begin(), bytes.end()));
}

std::u16string DriverConfigurationReport::describeDriver() const {
    std::u16string version;
    // The result isn't checked: the version line is written either way, with nothing after the
    // colon if no value came back.
    driverInfo_->getPrinterDataString(u"DriverProductVersion", version, u"common_scope");
    std::u16string text;
    appendLine(text, u"[Driver Configuration]");
    appendLine(text);
    appendLine(text, u"DriverVersion : ", version);
    appendLine(text);
    appendLine(text, u"Platform : x86");
    appendLine(text);

    // Receives the DRIVER_INFO_3W and, behind it, the strings that its pointers lead to. It must
    // therefore live until the last file is described.
    Bytes block;
    const auto spooler = WinSpool::create(printer_, lock_);
    // Level 3 is asked for because level 2 has no list of dependent files. On failure the report
    // goes on without any files.
    if (!spooler || !spooler->getPrinterDriver(nullptr, 3, block) || block.empty())
        return text;
    const auto& driver = *reinterpret_cast<const DRIVER_INFO_3W*>(block.data());
    const WCHAR* const files[] = {driver.pDriverPath, driver.pDataFile, driver.pConfigFile,
                                  driver.pHelpFile};
    // One missing pointer leaves out all files, also those that are named.
    if (!driver.pDependentFiles || std::ranges::find(files, nullptr) != std::end(files))
        return text;
    for (const WCHAR* file : files)
        text += describeFile(file);
    // The names lie one after another, each zero-terminated, and an empty one ends the list. With
    // "a.dll", "b.dll" the first step is 5 + 1 characters, and the second lands on the closing
    // zero, where the loop stops.
    for (const WCHAR* file = driver.pDependentFiles; *file;
         file += std::char_traits<WCHAR>::length(file) + 1)
        text += describeFile(file);
    return text;
}

std::u16string DriverConfigurationReport::describeItems(const WideStrings& names) const {
    const WideStrings privateNames = getPrivateFeatures(*storage_);
    std::u16string text;
    for (const std::u16string& name : names) {
        const bool isPrivate = std::ranges::find(privateNames, name) != privateNames.end();
        // A private item is treated like an unknown one: it is skipped before its heading, so not
        // even its name shows up in the report.
        const CDB_Item_S* item = isPrivate ? nullptr : application_->getItem(name);
        if (!item)
            continue;
        appendLine(text, name, u" <", wordingOf(name), u">", u" :");
        text += describeValue(*item, name);
        appendLine(text);
    }
    return text;
}

std::u16string DriverConfigurationReport::describeValue(const CDB_Item_S& item,
                                                        const std::u16string& name) const {
    const std::u16string value = item.currentValue ? item.currentValue : u"";
    std::u16string text;
    // This test must stay ahead of the kinds, as each branch below writes the value in clear. A
    // kind that no branch knows adds nothing, and the item keeps just its heading.
    if (secrecyOf(name) >= Secrecy::Code) {
        appendLine(text, u"  ***");
    } else if (isItemKind(item.kind, u"pickone")) {
        // The wording for this item's choice is tried first, then one for the value alone: for
        // item "Tray" with value "Auto" the keys are "Tray_Auto" and "Auto". If both are empty,
        // the brackets stay empty.
        std::u16string wording = wordingOf(name + u"_" + value);
        if (wording.empty())
            wording = wordingOf(value);
        appendLine(text, u"  ", value, u" <", wording, u">");
    } else if (isItemKind(item.kind, u"range") && item.kindData) {
        // What kindData points to depends on the kind, so the cast is valid only after the kind
        // was tested.
        const auto& range = *static_cast<const CDB_RangeInfo_S*>(item.kindData);
        appendLine(text, u"  ", value, u" <", formatRangeValue(value, range), u">");
    } else if (isItemKind(item.kind, u"string")) {
        appendLine(text, u"  \"", value, u"\"");
    } else if (isItemKind(item.kind, u"table") && item.kindData) {
        const auto& table = *static_cast<const CDB_TableInfo_S*>(item.kindData);
        const WideStrings columns = parseTableRow(table.columns ? table.columns : u"");
        for (const WideStrings& row : parseTableValue(value))
            appendLine(text, u"  ", describeRow(columns, row));
    } else if (isItemKind(item.kind, u"attribute")) {
        appendLine(text, u"  ", value);
    }
    return text;
}

// Joins the cells as "value <wording>, ", with the comma after the last one too. For a secret
// column both value and wording give way to asterisks, since the wording would reveal the choice.
std::u16string DriverConfigurationReport::describeRow(const WideStrings& columns,
                                                      const WideStrings& row) const {
    std::u16string text;
    for (std::size_t i = 0; i < row.size(); ++i) {
        // A row may have more cells than there are columns. The extra ones get an empty column
        // name instead of reading past the list.
        const std::u16string column = i < columns.size() ? columns[i] : u"";
        if (secrecyOf(column) >= Secrecy::Code) {
            text += u"***, ";
            continue;
        }
        text += row[i] + u" <" + describeCell(column, row[i]) + u">, ";
    }
    return text;
}

// Most columns are items themselves. Only choices have wordings: those of other values would be the
// column's own, which patterns give to every key that begins like it.
std::u16string DriverConfigurationReport::describeCell(const std::u16string& column,
                                                       const std::u16string& value) const {
    const CDB_Item_S* item = application_->getItem(column);
    if (item && isItemKind(item->kind, u"range") && item->kindData)
        return formatRangeValue(value, *static_cast<const CDB_RangeInfo_S*>(item->kindData));
    // A column that is no item at all goes on to the wordings, like a choice.
    if (item && !isItemKind(item->kind, u"pickone"))
        return value;
    std::u16string wording = wordingOf(column + u"_" + value);
    if (wording.empty())
        wording = wordingOf(value);
    // Unlike describeValue, this repeats the value where there is no wording, so a cell with a
    // value has no empty brackets.
    return wording.empty() ? value : wording;
}

// Without what follows a colon.
std::u16string DriverConfigurationReport::wordingOf(const std::u16string& key) const {
    std::u16string text = key.empty() ? u"" : getWording(settings_, key);
    // "Size: A4" becomes "Size", while a text that begins with a colon is kept whole. The cut
    // comes before the lines are split, so a colon in the first line also removes all lines after
    // it.
    if (const std::size_t colon = text.find(u':', 1);
        colon != std::u16string::npos && text[0] != u':')
        text.erase(colon);
    return joinStrings(splitString(text, u"\n"), u"\r\n");
}
