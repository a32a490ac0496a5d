#include "database/store/custom_media_types.h"

#include <windows.h>

#include "database/device/device_keywords.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "input/data_access_adapter.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"

namespace {

constexpr char storedNames[] = "CDB_CUSTOM_MEDIA_TYPE_MULTI";

// Four lines for each media type.
std::u16string writeLines(const CustomMediaTypes& types) {
    std::u16string lines;
    for (const CustomMediaType& type : types)
        lines += type.baseKeyword + u"\n" + type.keyword + u"\n" + type.displayName + u"\n" +
                 toWideNumber(type.charsetCode) + u"\n";
    return lines;
}

CustomMediaTypes readLines(const std::u16string& text) {
    const WideStrings lines = splitString(text, u"\n");
    const auto lineAt = [&](std::size_t i) { return i < lines.size() ? lines[i] : u""; };
    CustomMediaTypes types;
    for (std::size_t i = 0; i < lines.size(); i += 4) {
        if (!lineAt(i + 1).empty())
            types.push_back({lineAt(i + 1), lineAt(i + 2), lineAt(i),
                             static_cast<DWORD>(parseInt(lineAt(i + 3)))});
    }
    return types;
}

// The names as the device sent them, behind a table that tells where each ends.
std::string writeDeviceNames(const std::vector<DeviceCustomMediaType>& types) {
    std::string table = "\nv2\t";
    std::string names;
    for (const DeviceCustomMediaType& type : types) {
        table += wideToMultiByte(type.baseKeyword, CP_THREAD_ACP) + "\t" +
                 wideToMultiByte(type.keyword, CP_THREAD_ACP) + "\t" +
                 std::to_string(type.charsetCode) + "\t" + std::to_string(type.displayName.size()) +
                 "\t";
        names += type.displayName;
    }
    return table + "v2\n" + names;
}

std::u16string writeInfo(const CustomMediaTypes& types) {
    std::u16string info;
    for (const CustomMediaType& type : types)
        info += type.displayName + u"\n" + toWideNumber(type.charsetCode) + u"\n\n";
    return info + u"\n\n";
}

}  // namespace

CustomMediaTypes storeCustomMediaTypes(const std::vector<DeviceCustomMediaType>& reported,
                                       const DataAccessAdapter& data) {
    CustomMediaTypes types;
    for (const DeviceCustomMediaType& type : reported) {
        // A line feed in the name would end its line and mix up all that follow.
        const std::u16string name = decodeDeviceText(type.displayName, type.charsetCode);
        types.push_back(
            {type.keyword, replaceChar(name, u'\n', u' '), type.baseKeyword, type.charsetCode});
    }
    data.setString(customMediaTypesValue, writeLines(types));
    const std::string names = writeDeviceNames(reported);
    // With the terminator.
    data.setBlob(storedNames, names.c_str(), static_cast<DWORD>(names.size() + 1));
    return types;
}

bool loadCustomMediaTypes(const DataAccessAdapter& data, ItemTable& table) {
    std::u16string lines;
    if (!data.getString(customMediaTypesValue, &lines))
        return false;
    applyCustomMediaTypeInfo(table, readLines(lines));
    return true;
}

void applyCustomMediaTypeInfo(ItemTable& table, const CustomMediaTypes& types) {
    if (types.empty())
        return;
    if (CapsItem* info = table.find(u"custommediatype_info"))
        info->setCurrentValue(writeInfo(types), SetNow);
    for (const auto& item : table) {
        auto* pickOne = dynamic_cast<PickOneItem*>(&item->baseItem());
        if (!pickOne || pickOne->name().find(u"_mediatype") == std::u16string::npos)
            continue;
        pickOne->unregisterCustomOptions();
        for (const CustomMediaType& type : types)
            pickOne->enableCustomOption(type.keyword, type.baseKeyword, type.displayName);
    }
}
