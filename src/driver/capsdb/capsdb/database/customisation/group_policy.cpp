#include "database/customisation/group_policy.h"

#include <winreg.h>

#include "foundation/storage/registry.h"
#include "foundation/text/strings.h"
#include "input/data_access_adapter.h"

namespace {

constexpr WCHAR policyKey[] = u"Software\\Policies\\Morva\\MORVA_DRV";
// The printing policies of another product, which an administrator may have set already.
constexpr WCHAR outsidePolicyKey[] = LUMBEX_OUTSIDE_POLICY_KEY;

// The driver type that follows group policies.
constexpr DWORD managedDriverType = 2;

std::u16string readText(const std::u16string& key, const std::u16string& name) {
    std::u16string text;
    readRegistryString(HKEY_CURRENT_USER, key, name, text);
    return text;
}

// The texts of a key that aren't empty.
std::vector<std::pair<std::u16string, std::u16string>> readTexts(const std::u16string& key) {
    WideStrings names;
    listRegistryValueNames(HKEY_CURRENT_USER, key, names);
    std::vector<std::pair<std::u16string, std::u16string>> texts;
    for (std::u16string& name : names) {
        if (std::u16string text = readText(key, name); !text.empty())
            texts.emplace_back(std::move(name), std::move(text));
    }
    return texts;
}

PolicyType readPolicyType(const std::u16string& itemName) {
    const std::u16string word = readText(std::u16string(policyKey) + u"\\CustomType", itemName);
    if (word == u"default")
        return PolicyType::Preset;
    return word == u"halflock" ? PolicyType::HalfLock : PolicyType::Lock;
}

std::vector<PolicySetting> readSettings() {
    std::vector<PolicySetting> settings;
    for (auto& [itemName, value] : readTexts(std::u16string(policyKey) + u"\\Settings")) {
        const PolicyType type = readPolicyType(itemName);
        settings.push_back({std::move(itemName), std::move(value), type});
    }
    return settings;
}

std::vector<PolicyStringLimit> readStringLimits() {
    std::vector<PolicyStringLimit> limits;
    for (auto& [name, value] : readTexts(std::u16string(policyKey) + u"\\ModifyString")) {
        WideStrings parts = splitString(name, u"::", true);
        if (parts.size() == 2)
            limits.push_back({std::move(parts[0]), std::move(parts[1]), std::move(value)});
    }
    return limits;
}

struct OutsidePolicy {
    std::u16string_view valueName;
    DWORD number;
    const WCHAR* itemName;
    const WCHAR* option;
};

constexpr OutsidePolicy outsidePolicies[] = {
    {u"GrayscaleDefault", 1, u"colorbw", u"blackandwhite"},
    {u"Color", 0, u"colorbw", u"color"},
    {u"Color", 1, u"colorbw", u"blackandwhite"},
    {u"DuplexDefault", 1, u"duplex", u"longedgeleftortop"},
    {u"DuplexDefault", 2, u"duplex", u"shortedgetoporleft"},
    {u"PrivatePrintDefault", 1, u"jobtype", u"sampleprint"},
    {u"PrivatePrintDefault", 2, u"jobtype", u"lockedprint"},
    {u"PrivatePrintDefault", 3, u"jobtype", u"storeandprint"},
    {u"PrivatePrintDefault", 5, u"jobtype", u"documentserver"},
    {u"PrivatePrintDefault", 6, u"jobtype", u"lockedprint"},
    {u"PrivatePrintDefault", 8, u"jobtype", u"lockedprint"},
    {u"PrivatePrintDefault", 9, u"jobtype", u"documentserver"},
    {u"EconomodeDefault", 1, u"tonersaving", u"on"},
    {u"EconomodeDefault", 1, u"economycolormode", u"on"},
};

void addOutsideSettings(std::vector<PolicySetting>& settings, std::u16string_view valueName,
                        DWORD number, PolicyType type) {
    for (const OutsidePolicy& policy : outsidePolicies) {
        if (policy.valueName == valueName && policy.number == number)
            settings.push_back({policy.itemName, policy.option, type});
    }
}

std::vector<PolicySetting> readOutsideSettings() {
    std::vector<PolicySetting> settings;
    for (const WCHAR* valueName :
         {u"GrayscaleDefault", u"DuplexDefault", u"PrivatePrintDefault", u"EconomodeDefault"}) {
        // From 101 on, a number locks what the number without the hundred proposes.
        PolicyType type = PolicyType::Lock;
        DWORD number = 0;
        if (readRegistryDword(HKEY_CURRENT_USER, outsidePolicyKey, valueName, &number)) {
            if (number > 100)
                number -= 100;
            else
                type = PolicyType::HalfLock;
            addOutsideSettings(settings, valueName, number, type);
        }
        // "Color" only speaks when "GrayscaleDefault" names no colour mode, and with its weight.
        if (valueName == std::u16string_view(u"GrayscaleDefault") && settings.empty() &&
            readRegistryDword(HKEY_CURRENT_USER, outsidePolicyKey, u"Color", &number))
            addOutsideSettings(settings, u"Color", number, type);
    }
    return settings;
}

bool isSwitchedOn(const std::u16string& name) {
    DWORD value = 0;
    return readRegistryDword(HKEY_CURRENT_USER, policyKey, name, &value) && value == 1;
}

}  // namespace

GroupPolicy readGroupPolicy(const DataAccessAdapter& data) {
    if (data.driverType() != managedDriverType || !isSwitchedOn(u"Settings"))
        return {};
    if (isSwitchedOn(u"gpoemulation"))
        return {readOutsideSettings(), {}};
    return {readSettings(), readStringLimits()};
}

std::u16string listPolicies(const GroupPolicy& policy) {
    std::u16string text;
    const auto add = [&text](std::u16string_view word) { text.append(word).push_back(u'\n'); };
    for (const PolicySetting& setting : policy.settings) {
        add(setting.itemName);
        add(setting.value);
        add(toWideNumber(static_cast<int>(setting.type)));
    }
    for (const PolicyStringLimit& limit : policy.stringLimits) {
        add(limit.itemName);
        add(limit.property);
        add(limit.value);
    }
    return text;
}
