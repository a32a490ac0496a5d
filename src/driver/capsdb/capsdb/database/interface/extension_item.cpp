#include "database/interface/extension_item.h"

#include <algorithm>

#include "model/customization_rule.h"
#include "model/range_item.h"
#include "model/string_checks.h"
#include "model/table_item.h"

namespace {

const OptionDetail* findOption(const KindData& data, std::u16string_view name) {
    const auto* options = std::get_if<std::vector<OptionDetail>>(&data);
    if (!options)
        return nullptr;
    const auto found =
        std::ranges::find_if(*options, [name](const auto& option) { return option.name == name; });
    return found == options->end() ? nullptr : &*found;
}

std::unique_ptr<CapsItem> createExtensionItem(CapsExtension& extension,
                                              const ExtensionItemDefinition& definition) {
    if (definition.kind == u"pickone")
        return std::make_unique<ExtensionPickOneItem>(extension, definition);
    if (definition.kind == u"string")
        return std::make_unique<ExtensionStringItem>(extension, definition);
    if (definition.kind == u"range")
        return std::make_unique<ExtensionRangeItem>(extension, definition);
    if (definition.kind == u"table")
        return std::make_unique<ExtensionTableItem>(extension, definition);
    return nullptr;
}

}  // namespace

ExtensionItem::ExtensionItem(CapsExtension& extension, const ExtensionItemDefinition& definition)
    : CapsItem({.name = definition.name,
                .category = definition.category,
                .defaultText = definition.defaultValue,
                .declaredHidden = definition.hidden,
                .priority = definition.order}),
      extension_(extension),
      kindName_(definition.kind),
      resettable_(definition.resettable) {}

bool ExtensionItem::isKnownValue(std::u16string_view value) const {
    return takes(moduleDetail().kindData, value, false);
}

bool ExtensionItem::isSelectableValue(std::u16string_view value) const {
    const ItemDetail detail = moduleDetail();
    return !detail.constrained && takes(detail.kindData, value, true);
}

bool ExtensionItem::setValueChecked(std::u16string_view value, int mode) {
    return (mode == SetNow ? isSelectableValue(value) : isKnownValue(value)) &&
           extension_.setItemValue(name_, value);
}

const std::u16string& ExtensionItem::currentValue() const {
    answer_ = extension_.currentValue(name_);
    return answer_;
}

bool ExtensionItem::setCurrentValue(std::u16string_view value, int mode) {
    return !locked_ && setValueChecked(value, mode);
}

bool ExtensionItem::setDefault(std::u16string_view value) {
    if (!isSelectableValue(value))
        return false;
    defaultValue_ = value;
    extension_.setItemValue(name_, defaultValue_);
    return true;
}

bool ExtensionItem::resetCurrentValue() {
    return resettable_ && isKnownValue(defaultValue_) &&
           extension_.setItemValue(name_, defaultValue_);
}

ItemDetail ExtensionItem::detail() {
    ItemDetail detail = moduleDetail();
    detail.resetValue = savedValue_.empty() ? defaultValue_ : savedValue_;
    if (rule_)
        rule_->applyOptionAvailability(detail);
    return detail;
}

bool ExtensionPickOneItem::takes(const KindData& data, std::u16string_view value, bool now) const {
    const OptionDetail* option = findOption(data, value);
    return option && !(now && option->constrained);
}

bool ExtensionPickOneItem::setCurrentValue(std::u16string_view value, int mode) {
    return (!rule_ || rule_->matchesName(value)) && ExtensionItem::setCurrentValue(value, mode);
}

bool ExtensionPickOneItem::setRuleValue(std::u16string_view value, int mode) {
    return setValueChecked(value, mode);
}

bool ExtensionPickOneItem::evaluate() {
    return ExtensionItem::evaluate() || (rule_ && rule_->applyToItem(*this));
}

bool ExtensionPickOneItem::valueChoices(std::u16string& fixedValue, WideStrings& options) const {
    const KindData known = moduleDetail().kindData;
    if (findOption(known, fixedValue)) {
        options.clear();
        return true;
    }
    fixedValue.clear();
    std::erase_if(options, [&](const auto& option) { return !findOption(known, option); });
    return !options.empty();
}

std::u16string ExtensionPickOneItem::optionDisplayText(std::u16string_view name) const {
    const KindData known = moduleDetail().kindData;
    const OptionDetail* option = findOption(known, name);
    return option ? option->displayText : std::u16string();
}

bool ExtensionRangeItem::takes(const KindData& data, std::u16string_view value, bool) const {
    const auto* limits = std::get_if<RangeLimits>(&data);
    return limits && isWithin(*limits, value);
}

bool ExtensionStringItem::takes(const KindData& data, std::u16string_view value, bool now) const {
    const auto* limits = std::get_if<StringLimits>(&data);
    return limits && checkStringValue(std::u16string(value), *limits, now);
}

bool ExtensionStringItem::setValueWithMode(std::u16string_view value, int mode) {
    if (mode == SetNow || mode == SetDeferred)
        return setValueChecked(value, mode);
    if (mode != SetFitting)
        return false;
    if (isSelectableValue(value))
        return setValueChecked(value, SetNow);
    const KindData data = moduleDetail().kindData;
    const auto* limits = std::get_if<StringLimits>(&data);
    std::u16string text(value);
    return limits && isValidStringChars(limits->chartype, text) &&
           truncateStringToMax(text, *limits) && setValueChecked(text, SetNow);
}

bool ExtensionStringItem::setCurrentValue(std::u16string_view value, int mode) {
    return !locked_ && !rule_ && setValueWithMode(value, mode);
}

bool ExtensionStringItem::setRuleValue(std::u16string_view value, int mode) {
    return setValueWithMode(value, mode);
}

bool ExtensionStringItem::valueChoices(std::u16string& fixedValue, WideStrings& options) const {
    options.clear();
    return takes(moduleDetail().kindData, fixedValue, true);
}

bool ExtensionTableItem::takes(const KindData& data, std::u16string_view value, bool) const {
    const auto* limits = std::get_if<TableLimits>(&data);
    return limits && checkTableTextAgainstLimits(value, *limits);
}

void addItemsFromDefinitions(ItemTable& table, const CapsExtensions& extensions) {
    for (const auto& extension : extensions) {
        for (const ExtensionItemDefinition& definition : extension->itemDefinitions())
            table.add(createExtensionItem(*extension, definition));
    }
}
