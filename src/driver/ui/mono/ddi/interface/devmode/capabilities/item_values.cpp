#include "devmode/capabilities/item_values.h"

#include <stdexcept>

#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"

namespace {

std::u16string limitText(const CDB_Item_S* item, LONG CDB_RangeInfo_S::*rangeLimit,
                         LONG CDB_StringInfo_S::*lengthLimit) {
    if (!item || !item->kindData)
        return {};
    if (isItemKind(item->kind, u"range")) {
        const auto range = static_cast<const CDB_RangeInfo_S*>(item->kindData);
        return formatDouble(range->*rangeLimit, static_cast<unsigned>(range->magnification));
    }
    if (isItemKind(item->kind, u"string"))
        return toWideNumber(static_cast<const CDB_StringInfo_S*>(item->kindData)->*lengthLimit);
    return {};
}

const CDB_PickOneElementInfo_S* optionsOf(const CDB_ItemStaticInfo_S* info) {
    return info && isItemKind(info->kind, u"pickone") ? info->options : nullptr;
}

int numberOf(const CDB_DataValue_S* value) {
    return value && value->value ? parseInt(value->value) : 0;
}

}  // namespace

std::u16string getItemMinimumText(const CDB_Item_S* item) {
    return limitText(item, &CDB_RangeInfo_S::minimum, &CDB_StringInfo_S::minimumLength);
}

std::u16string getItemMaximumText(const CDB_Item_S* item) {
    return limitText(item, &CDB_RangeInfo_S::maximum, &CDB_StringInfo_S::maximumLength);
}

std::u16string getPickOneOptionNameByValue(const CDB_ItemStaticInfo_S* info, DWORD value) {
    for (auto option = optionsOf(info); option; option = option->next)
        if (option->name && static_cast<DWORD>(numberOf(option->dataValues)) == value)
            return option->name;
    return {};
}

LONG getDataValue(const CDB_DataValue_S* value) {
    if (!value || !value->value)
        return 0;
    const auto number = parseWholeNumber<LONG>(value->value);
    if (!number)
        throw std::invalid_argument("The option's value is no number.");
    return *number;
}

LONG getPickOneOptionValue(const CDB_ItemStaticInfo_S* info, std::u16string_view optionName) {
    if (optionName.empty())
        return 0;
    for (auto option = optionsOf(info); option; option = option->next) {
        if (!option->name || option->name != optionName || !option->dataValues)
            continue;
        return getDataValue(option->dataValues);
    }
    return 0;
}

WideStrings getResolutionOptionNames(const CDB_ItemStaticInfo_S* info, WORD x, WORD y) {
    WideStrings names;
    if (x == 0 || y == 0 || !info || !isItemKind(info->name, u"resolution"))
        return names;
    for (auto option = optionsOf(info); option; option = option->next) {
        const CDB_DataValue_S* first = option->dataValues;
        const CDB_DataValue_S* second = first ? first->next : nullptr;
        if (option->name && static_cast<WORD>(numberOf(first)) == x &&
            static_cast<WORD>(numberOf(second)) == y)
            names.emplace_back(option->name);
    }
    return names;
}

bool appendNameList(const CDB_Name_S* list, WideStrings& names) {
    for (auto node = list; node; node = node->next)
        if (node->name)
            names.emplace_back(node->name);
    return list != nullptr;
}
