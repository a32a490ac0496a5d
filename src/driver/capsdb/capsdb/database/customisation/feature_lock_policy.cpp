#include "database/customisation/feature_lock_policy.h"

#include "database/customisation/customization_file.h"
#include "database/customisation/group_policy.h"
#include "foundation/system/environment.h"
#include "input/printer_info_accessor.h"
#include "model/customization_rule.h"
#include "model/item_table.h"

namespace {

bool isWindows2000() {
    const OsVersion version = getOsVersion();
    return version.major == 5 && version.minor == 0;
}

WideStrings listAllowedOptions(const CustomizationFile& file, const std::u16string& itemPath) {
    WideStrings options;
    for (const XmlNodeRecord& option : file.select(itemPath + u"/pickone"))
        options.push_back(option.attributeText(u"name"));
    return options;
}

// False when the item has a lock already.
bool attachLock(CapsItem& item, const CustomizationRule& rule) {
    if (!item.attachRule(std::make_unique<CustomizationRule>(rule)))
        return false;
    rule.applyToItem(item);
    return true;
}

}  // namespace

FeatureLockPolicy::FeatureLockPolicy(ItemTable& table, const PrinterInfoAccessor& printer)
    : table_(table),
      printer_(printer),
      halfLocksHold_(printer.accessMode() == 0 && !isWindows2000()) {}

bool FeatureLockPolicy::applyFileLocks(const CustomizationFile& file) const {
    const std::vector<XmlNodeRecord> locks = file.select(u"featurelock/item");
    for (const XmlNodeRecord& lock : locks) {
        if (halfLocksHold_ || lock.attributeText(u"except") != u"application")
            lockFeature(file, lock.attributeText(u"name"), lock.attributeValue(u"fixvalue"));
    }
    return !locks.empty();
}

void FeatureLockPolicy::lockFeature(const CustomizationFile& file, const std::u16string& itemName,
                                    const XmlValue& fixValue) const {
    CapsItem* item = table_.find(itemName);
    if (!item)
        return;
    // Elements of one name share their options.
    WideStrings options = listAllowedOptions(
        file, u"featurelock/item" + CustomizationFile::attributePredicate(u"name", itemName));
    if (!fixValue.isPresent() && options.empty())
        return;
    std::u16string value = substituteLoginName(fixValue.text());
    if (item->valueChoices(value, options))
        attachLock(*item, {value, options});
}

bool FeatureLockPolicy::applyGroupPolicy(const std::vector<PolicySetting>& settings) const {
    bool changed = false;
    for (const auto& [itemName, value, type] : settings) {
        if (type == PolicyType::Lock || (type == PolicyType::HalfLock && halfLocksHold_))
            changed |= lockItemValue(itemName, value);
        else if (type == PolicyType::HalfLock)
            changed |= presetItemValue(itemName, value);
    }
    return changed;
}

bool FeatureLockPolicy::lockItemValue(std::u16string_view itemName,
                                      const std::u16string& value) const {
    CapsItem* item = table_.find(itemName);
    std::u16string fixValue = substituteLoginName(value);
    WideStrings options;
    if (!item || !item->valueChoices(fixValue, options))
        return false;
    item->detachRule();
    return attachLock(*item, {fixValue, options});
}

bool FeatureLockPolicy::presetItemValue(std::u16string_view itemName,
                                        std::u16string_view value) const {
    CapsItem* item = table_.find(itemName);
    if (!item)
        return false;
    item->detachRule();
    return item->setDefault(value);
}

std::u16string FeatureLockPolicy::substituteLoginName(const std::u16string& value) const {
    if (value.find(u'@') == value.npos)
        return value;
    return value.find(u"@loginname") == value.npos ? u"" : printer_.loginName();
}
