#include "database/customisation/ui_customization.h"

#include "database/customisation/customization_file.h"
#include "database/customisation/feature_lock_policy.h"
#include "foundation/text/strings.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/storage_item.h"
#include "model/string_item.h"

namespace {

void overrideLimit(StringLimits& limits, std::u16string_view property,
                   const std::u16string& value) {
    if (property == u"min")
        limits.min = static_cast<DWORD>(parseInt(value));
    else if (property == u"max")
        limits.max = static_cast<DWORD>(parseInt(value));
    else if (property == u"chartype")
        limits.chartype = value;
    else if (property == u"required")
        limits.required = value == u"yes";
    else if (property == u"aspossible")
        limits.aspossible = value == u"yes";
}

void overrideLimits(StringItem& item, const XmlNodeRecord& rule) {
    for (const WCHAR* property : {u"min", u"max", u"chartype", u"required", u"aspossible"}) {
        const XmlValue value = rule.attributeValue(property);
        if (!value.isPresent())
            continue;
        for (StringDefinition& definition : item.definitions())
            overrideLimit(definition.limits, property, value.text());
    }
}

// None when one of them has no number.
std::vector<ItemNameRef> readDataValues(const std::vector<XmlNodeRecord>& elements) {
    std::vector<ItemNameRef> values;
    for (const XmlNodeRecord& element : elements) {
        const XmlValue id = element.attributeValue(u"id");
        const XmlValue value = element.attributeValue(u"value");
        if (!id.isPresent() || !value.isPresent())
            continue;
        const auto number = parseWholeNumber<LONG>(id.text());
        if (!number)
            return {};
        values.push_back({*number, value.text()});
    }
    return values;
}

void replaceDataValues(PickOneItem& item, const CustomizationFile& file,
                       const std::u16string& itemPath) {
    for (const XmlNodeRecord& rule : file.select(itemPath + u"/pickone")) {
        const std::u16string name = rule.attributeText(u"name");
        OptionElement* option = item.findOption(name);
        auto values = readDataValues(
            file.select(itemPath + u"/pickone" +
                        CustomizationFile::attributePredicate(u"name", name) + u"//datavalue"));
        if (option && !values.empty())
            option->replaceDataValues(std::move(values));
    }
}

}  // namespace

bool applyModifyItems(ItemTable& table, const CustomizationFile& file) {
    const std::vector<XmlNodeRecord> rules = file.select(u"modifyitem/item");
    for (const XmlNodeRecord& rule : rules) {
        const std::u16string name = rule.attributeText(u"name");
        const std::u16string path =
            u"modifyitem/item" + CustomizationFile::attributePredicate(u"name", name);
        if (auto* text = findItem<StringItem>(table, name)) {
            if (const auto limits = file.select(path + u"/string"); !limits.empty())
                overrideLimits(*text, limits.front());
        } else if (auto* pickOne = findItem<PickOneItem>(table, name)) {
            replaceDataValues(*pickOne, file, path);
        }
    }
    return !rules.empty();
}

bool applyPolicyStringLimits(ItemTable& table, const std::vector<PolicyStringLimit>& limits) {
    bool changed = false;
    for (const auto& [itemName, property, value] : limits) {
        auto* item = findItem<StringItem>(table, itemName);
        if (!item)
            continue;
        for (StringDefinition& definition : item->definitions()) {
            overrideLimit(definition.limits, property, value);
            changed = true;
        }
    }
    return changed;
}

bool addCustomerId(ItemTable& table, const CustomizationFile& file) {
    const std::vector<XmlNodeRecord> customers = file.select(u"customer");
    if (customers.empty())
        return false;
    table.add(std::make_unique<StorageItem>(u"customerid", u"feature",
                                            customers.front().attributeText(u"id")));
    return true;
}

bool addBidiUpdateItems(ItemTable& table, const CustomizationFile& file,
                        const FeatureLockPolicy& locks) {
    bool changed = false;
    for (const XmlNodeRecord& element : file.select(u"updatewithbidi")) {
        const std::u16string timing = element.attributeText(u"timing");
        const std::u16string value = element.attributeText(u"value");
        if (timing.empty() || value.empty())
            continue;
        const std::u16string name = u"updatewithbidi_" + timing;
        // Behind an item that the model has itself, a second one would go unnoticed.
        if (table.find(name))
            changed |= locks.lockItemValue(name, value);
        else {
            table.add(std::make_unique<StorageItem>(name, u"feature", value));
            changed = true;
        }
    }
    return changed;
}

bool applyDeviceSettings(ItemTable& table, const CustomizationFile& file,
                         std::u16string_view driverName, bool lockValues) {
    bool changed = false;
    for (const XmlNodeRecord& section : file.select(u"devicesettings")) {
        const std::u16string independent = section.attributeText(u"independent");
        if (independent != u"yes" &&
            (independent != u"no" || section.attributeText(u"drivername") != driverName))
            continue;
        changed = true;
        for (const XmlNodeRecord& setting : section.children(u"item")) {
            CapsItem* item = table.find(setting.attributeText(u"name"));
            if (!item)
                continue;
            const XmlValue value = setting.attributeValue(u"value");
            if (value.isPresent() && item->setDefault(value.text()) && lockValues)
                item->lock();
            // Filters keep a flag of their own, which nobody sees.
            const XmlValue hidden = setting.attributeValue(u"hidden");
            if (hidden.isPresent())
                item->baseItem().setHidden(hidden.text() == u"yes");
        }
    }
    return changed;
}

bool applyPolicyDefaults(ItemTable& table, const std::vector<PolicySetting>& settings) {
    bool changed = false;
    for (const auto& [itemName, value, type] : settings) {
        CapsItem* item = type == PolicyType::Preset ? table.find(itemName) : nullptr;
        changed |= item && item->setDefault(value);
    }
    return changed;
}
