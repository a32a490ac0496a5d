#pragma once

#include <map>
#include <string>

#include "foundation/capabilities/lang_db_if.h"

// Texts that a test sets, by key.
class FakeWordings : public LangDBIF {
public:
    std::map<std::u16string, std::u16string> texts;
    std::u16string language = u"english";
    std::u16string defaultLanguage = u"english";

    const WCHAR* getWording(const WCHAR* key, DWORD) override {
        const auto text = texts.find(key);
        return text == texts.end() ? u"" : text->second.c_str();
    }
    const WCHAR* getElementWording(const WCHAR* feature, const WCHAR* option,
                                   DWORD flags) override {
        const WCHAR* text = getWording((feature + std::u16string(u"_") + option).c_str(), flags);
        return *text ? text : getWording(option, flags);
    }
    const WCHAR* getLanguage() override { return language.c_str(); }
    const WCHAR* getDefaultLanguage() override { return defaultLanguage.c_str(); }
    void refreshForModel() override {}
    bool installExtensionWording(const WCHAR*) override { return false; }
    bool updateExtensionModelWording(const WCHAR*) override { return false; }
    bool installEwzArchive(const WCHAR*) override { return false; }
    bool removeEwzArchive() override { return false; }
    const WCHAR* getLanguageList() override { return u"english,"; }
};
