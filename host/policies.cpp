/*
 * Switches a model to following group policies and prints those of the current user.
 * followPolicies first changes the stored values, then lists the value names under the Settings
 * key; if that listing fails, it writes the samples and lists again. The two keys run in parallel:
 * an item has its value under Settings and its sort under CustomType, with the same name in both.
 */
#include "policies.h"

#include <winreg.h>

#include <iostream>

#include "foundation/storage/registry.h"
#include "foundation/text/text_conversion.h"

namespace {

const std::u16string policyKey = u"Software\\Policies\\Morva\\MORVA_DRV";
const std::u16string settingsKey = policyKey + u"\\Settings";
const std::u16string typesKey = policyKey + u"\\CustomType";

struct Policy {
    const WCHAR* item;
    const WCHAR* value;
    const WCHAR* type;
};

constexpr Policy samplePolicies[] = {
    {u"duplex", u"shortedgetoporleft", u"lock"},
    {u"documentsize", u"letter", u"halflock"},
    {u"copies", u"2", u"default"},
};

void writeSamplePolicies() {
    for (const auto& [item, value, type] : samplePolicies) {
        writeRegistryString(HKEY_CURRENT_USER, settingsKey, item, value);
        writeRegistryString(HKEY_CURRENT_USER, typesKey, item, type);
    }
    // This value has the same name as the Settings subkey beside it; the registry keeps the two
    // apart.
    writeRegistryDword(HKEY_CURRENT_USER, policyKey, u"Settings", 1);
}

std::string readText(const std::u16string& key, const std::u16string& name) {
    std::u16string text;
    readRegistryString(HKEY_CURRENT_USER, key, name, text);
    return wideToUtf8(text);
}

}  // namespace

void followPolicies(StoredValues& storedValues) {
    // Only this driver type does.
    storedValues[u"common_scope::DriverType"] = {2, 0, 0, 0};

    WideStrings items;
    if (!listRegistryValueNames(HKEY_CURRENT_USER, settingsKey, items)) {
        writeSamplePolicies();
        listRegistryValueNames(HKEY_CURRENT_USER, settingsKey, items);
    }
    std::cout << "== group policies in HKEY_CURRENT_USER\\" << wideToUtf8(policyKey) << "\n";
    for (const std::u16string& item : items)
        std::cout << wideToUtf8(item) << " = " << readText(settingsKey, item) << "  ("
                  << readText(typesKey, item) << ")\n";
}
