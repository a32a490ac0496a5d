/*
 * Decides which values a locked item may have, gives the item one of them and marks the rest in
 * its description. A fixed value goes before the choice of options, except that an item keeps a
 * current value that is among the options.
 */
#include "model/customization_rule.h"

#include <algorithm>

#include "model/caps_item.h"

namespace {

bool contains(const WideStrings& names, std::u16string_view name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

}  // namespace

bool CustomizationRule::matchesName(std::u16string_view name) const {
    return name == fixValue_ || contains(allowedOptions_, name);
}

// The result may refer to the argument, which must then outlive it. With neither a fixed value nor
// options it is empty.
const std::u16string& CustomizationRule::resetValue(const std::u16string& defaultValue) const {
    if (!fixValue_.empty() || allowedOptions_.empty())
        return fixValue_;
    return contains(allowedOptions_, defaultValue) ? defaultValue : allowedOptions_.front();
}

bool CustomizationRule::applyToItem(CapsItem& item) const {
    if (item.familyName() == u"string") {
        item.setRuleValue(fixValue_, SetDeferred);
        return false;
    }
    if (item.familyName() != u"pickone")
        return false;

    // A copy, because setting a value may change the string behind the reference.
    const std::u16string current = item.currentValue();
    if (contains(allowedOptions_, current) && item.setRuleValue(current, SetNow))
        return true;
    if (item.setRuleValue(fixValue_, SetNow))
        return true;
    // Tries the options in order and stops at the first that the item takes.
    return std::any_of(allowedOptions_.begin(), allowedOptions_.end(),
                       [&](const auto& option) { return item.setRuleValue(option, SetNow); });
}

void CustomizationRule::applyOptionAvailability(ItemDetail& detail) const {
    if (auto* options = std::get_if<std::vector<OptionDetail>>(&detail.kindData)) {
        detail.customizationFixed = false;
        // The current value stays open even if the rule excludes it.
        for (OptionDetail& option : *options)
            option.locked = !matchesName(option.name) && option.name != detail.currentValue;
    } else if (std::holds_alternative<StringLimits>(detail.kindData)) {
        detail.customizationFixed = true;
    }
}
