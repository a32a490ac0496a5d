/*
 * Replaces names that start with @ by lists worked out from the item table, the Windows locale or
 * the user. resolveComputedItemNames gives values, expandComputedItemNames gives item names; both
 * look for known words in a fixed order, and the first match picks the helper. Other names, and
 * words that the function doesn't know, come back unchanged as the only entry. The lists follow
 * the settings at the time of the call, so they go stale when those change.
 */
#include "model/computed_names.h"

#include <winnls.h>

#include "foundation/text/strings.h"
#include "input/printer_info_accessor.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/platform_helpers.h"

namespace {

bool contains(std::u16string_view text, std::u16string_view word) {
    return text.find(word) != std::u16string_view::npos;
}

std::u16string afterColon(std::u16string_view name) {
    const std::size_t colon = name.find(u':');
    return colon == std::u16string_view::npos ? std::u16string()
                                              : std::u16string(name.substr(colon + 1));
}

bool isOn(const ItemTable& table, std::u16string_view itemName) {
    const CapsItem* item = table.find(itemName);
    return item && item->currentValue() == u"on";
}

// Windows reports "0" for metric and "1" for U.S. measurement, so "@measure:a,b" gives "a" on a
// metric system. When the locale can't be read the list is empty.
WideStrings measureChoice(const std::u16string& name) {
    WCHAR system[4]{};
    if (!GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_IMEASURE, system, std::size(system)))
        return {};
    auto [metric, us] = splitComputedArguments(name);
    return {std::u16string_view(system) == u"0" ? std::move(metric) : std::move(us)};
}

WideStrings paperLocaleChoice(const std::u16string& name) {
    auto [metric, northAmerican] = splitComputedArguments(name);
    return {usesMetricPaper() ? std::move(metric) : std::move(northAmerican)};
}

// The paper decides before the country: without metric paper the answer is northamerica whatever
// the code. Codes that aren't listed count as europe.
std::u16string punchRegion() {
    if (!usesMetricPaper())
        return u"northamerica";
    switch (getSystemCountryCode()) {
        case 81:
            return u"japan";
        case 45:
        case 46:
        case 47:
        case 298:
        case 299:
        case 354:
        case 358:
            return u"northeurope";
        default:
            return u"europe";
    }
}

// Each row has the form pages:mode:tray, so the text after the second colon is the tray:
// "3:oneside:tray1" gives "tray1". Trays used by several rows appear several times, and a row
// without a tray gives an empty text.
WideStrings chapterPagesTrays(const ItemTable& table) {
    const CapsItem* setting = table.find(u"chapterpages_setting");
    if (!setting)
        return {};
    WideStrings trays;
    for (const std::u16string& row : splitString(setting->currentValue(), u";", true))
        trays.push_back(afterColon(afterColon(row)));
    return trays;
}

// A missing item gives one empty text, not an empty list.
WideStrings optionText(const ItemTable& table, const std::u16string& name) {
    const auto [itemName, option] = splitComputedArguments(name);
    const CapsItem* item = table.find(itemName);
    return {item ? item->optionDisplayText(option) : std::u16string()};
}

// Gives two texts: the user's login name and the one after the colon. "@loginname:guest" adds
// "guest", a plain "@loginname" adds "unknown".
WideStrings loginNames(const std::u16string& name, const PrinterInfoAccessor* user) {
    if (!user)
        return {};
    return {user->loginName(), contains(name, u":") ? afterColon(name) : u"unknown"};
}

// The item's own value counts only while it is a custom or synchrocut size. Any other value, or a
// missing item, gives the general word.
WideStrings customPaperSize(const ItemTable& table, std::u16string_view itemName) {
    if (const CapsItem* item = table.find(itemName)) {
        const std::u16string& value = item->currentValue();
        if (contains(value, u"custompapersize") || contains(value, u"synchrocut"))
            return {value};
    }
    return {u"custompapersize"};
}

WideStrings bodyTraysExceptAuto(const ItemTable& table) {
    // With slip sheets the body is printed on the transparency tray, so that item's options are
    // listed. bodyNames makes the same distinction.
    const auto* trays = findItem<PickOneItem>(
        table, isOn(table, u"slipsheet") ? u"transparency_inputtray" : u"standardpages_inputtray");
    if (!trays)
        return {};
    WideStrings names;
    for (const auto& option : trays->elements()) {
        if (option->name() != u"autotrayselect")
            names.push_back(option->name());
    }
    return names;
}

WideStrings bodyNames(const ItemTable& table, const std::u16string& suffix) {
    if (isOn(table, u"slipsheet"))
        return {u"transparency" + suffix, u"slipsheet" + suffix};
    return {u"standardpages" + suffix};
}

WideStrings allPaperNames(const ItemTable& table, const std::u16string& suffix) {
    WideStrings names = bodyNames(table, suffix);
    if (isOn(table, u"frontcover"))
        names.push_back(u"frontcover" + suffix);
    if (isOn(table, u"backcover"))
        names.push_back(u"backcover" + suffix);
    // This entry is a computed name itself. With "_inputtray" it becomes the word that
    // resolveComputedItemNames turns into the trays of the chapter page list.
    if (isOn(table, u"chapterpages"))
        names.push_back(u"@chapterpages" + suffix);
    return names;
}

}  // namespace

std::pair<std::u16string, std::u16string> splitComputedArguments(std::u16string_view name) {
    const std::size_t colon = name.find(u':');
    if (colon == std::u16string_view::npos)
        return {};
    // The search starts at the colon, and only the first comma after it separates:
    // "@measure:a,b,c" gives "a" and "b,c".
    const std::size_t comma = name.find(u',', colon);
    if (comma == std::u16string_view::npos)
        return {};
    return {std::u16string(name.substr(colon + 1, comma - colon - 1)),
            std::u16string(name.substr(comma + 1))};
}

WideStrings resolveComputedItemNames(const ItemTable* table, const std::u16string& name,
                                     const PrinterInfoAccessor* user) {
    if (!isComputedName(name))
        return {name};

    // Stands in for an absent table, so that the helpers can take a reference and simply find no
    // item.
    static const ItemTable noItems;
    const ItemTable& items = table ? *table : noItems;
    // Words may contain one another, so their order counts.
    if (contains(name, u"@refitem")) {
        const CapsItem* item = items.find(afterColon(name));
        return item ? WideStrings{item->currentValue()} : WideStrings();
    }
    if (contains(name, u"@measure"))
        return measureChoice(name);
    if (contains(name, u"@chapterpages_inputtray"))
        return chapterPagesTrays(items);
    if (contains(name, u"@base_pickoneelement"))
        return optionText(items, name);
    if (contains(name, u"@loginname"))
        return loginNames(name, user);
    if (contains(name, u"@paperlocale"))
        return paperLocaleChoice(name);
    if (contains(name, u"@domainname"))
        return {getUserDomainName()};
    if (contains(name, u"@documentsize_custompapersize"))
        return table ? customPaperSize(items, u"documentsize") : WideStrings();
    if (contains(name, u"@printsize_custompapersize"))
        return table ? customPaperSize(items, u"printsize") : WideStrings();
    if (contains(name, u"@punchlocale"))
        return {punchRegion()};
    if (contains(name, u"@documentbodyinputtray_exceptauto"))
        return bodyTraysExceptAuto(items);
    return {name};
}

WideStrings expandComputedItemNames(const ItemTable& table, const std::u16string& name) {
    if (!isComputedName(name))
        return {name};
    if (contains(name, u"@all_inputtray"))
        return allPaperNames(table, u"_inputtray");
    if (contains(name, u"@all_mediatype"))
        return allPaperNames(table, u"_mediatype");
    if (contains(name, u"@documentbody_inputtray"))
        return bodyNames(table, u"_inputtray");
    if (contains(name, u"@documentbody_mediatype"))
        return bodyNames(table, u"_mediatype");
    if (contains(name, u"@measure"))
        return measureChoice(name);
    if (contains(name, u"@paperlocale"))
        return paperLocaleChoice(name);
    // Words that only resolveComputedItemNames knows, such as "@refitem", also end here and are
    // passed on as they are.
    return {name};
}
