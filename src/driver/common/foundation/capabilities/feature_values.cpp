#include "foundation/capabilities/feature_values.h"

CapsItem getCapsItem(CapsDBIF* capsDB, const WCHAR* itemName) {
    return {capsDB ? capsDB->GetItem(itemName) : nullptr, CapsRelease{capsDB}};
}

CapsItemStaticInfo getCapsItemStaticInfo(CapsDBIF* capsDB, const WCHAR* itemName) {
    return {capsDB ? capsDB->GetItemStaticInfo(itemName) : nullptr, CapsRelease{capsDB}};
}

std::optional<std::u16string> findItemCurrentValue(CapsDBIF* capsDB, const WCHAR* itemName) {
    const auto release = [capsDB](WCHAR* text) { capsDB->ReleaseStream(text); };
    const std::unique_ptr<WCHAR, decltype(release)> value(
        capsDB ? capsDB->GetItemCurrentValue(itemName) : nullptr, release);
    return value ? std::optional<std::u16string>(value.get()) : std::nullopt;
}

std::u16string getItemCurrentValueString(CapsDBIF* capsDB, const WCHAR* itemName) {
    return findItemCurrentValue(capsDB, itemName).value_or(u"");
}

bool isItemKind(const WCHAR* kind, std::u16string_view expected) {
    return kind && kind == expected;
}

WideStrings getPickOneElementNames(const CDB_Item_S* item, bool skipDisabled) {
    WideStrings names;
    if (!item || !isItemKind(item->kind, u"pickone"))
        return names;
    for (auto element = static_cast<const CDB_PickOneElement_S*>(item->kindData); element;
         element = element->next) {
        if (element->name && !(skipDisabled && element->constrained))
            names.emplace_back(element->name);
    }
    return names;
}

bool getSynchrocutMaxCutSize(PaperExtent& size, CapsDBIF* capsDB, PaperUnit unit) {
    const std::u16string limited = getItemCurrentValueString(capsDB, u"synchrocut_setmaxcutsize");
    if (limited != u"off")
        return limited == u"on";
    const CapsItem item =
        getCapsItem(capsDB, unit == PaperUnit::Millimetre ? u"synchrocut_maxcutsize_mm"
                                                          : u"synchrocut_maxcutsize_inch");
    if (!item || !isItemKind(item->kind, u"range") || !item->kindData)
        return false;
    size.length = static_cast<const CDB_RangeInfo_S*>(item->kindData)->maximum;
    return true;
}
