#pragma once

#include <json/json.h>

#include <set>

#include "devmode/fake_caps_db.h"
#include "entry/fake_meta_data.h"
#include "foundation/text/text_conversion.h"

// A device whose text items can be changed; "sealed" ones refuse.
class SheetCapabilities : public FakeCapsDB {
public:
    std::set<std::u16string> sealedItems;
    WideStrings featureNames;
    WideStrings optionNames;

    CDB_Item_S* GetItem(const WCHAR* itemName) override {
        static char16_t kind[] = u"string";
        const auto value = values.find(itemName);
        if (value == values.end())
            return FakeCapsDB::GetItem(itemName);
        ++lent;
        auto* item = new CDB_Item_S{};
        item->kind = kind;
        // As the database does, an item has a text of its own.
        item->currentValue = texts_.emplace_back(value->second).data();
        return item;
    }
    bool SetItemCurrentValue(const WCHAR* itemName, const WCHAR* value, DWORD) override {
        if (!values.contains(itemName) || sealedItems.contains(itemName))
            return false;
        values[itemName] = value;
        return true;
    }
    void SetMultiItemCurrentValue(const WCHAR* pairs) override {
        Json::Value document;
        const std::string text = wideToUtf8(pairs);
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        reader->parse(text.data(), text.data() + text.size(), &document, nullptr);
        for (const std::string& name : document.getMemberNames())
            values[utf8ToWide(name)] = utf8ToWide(document[name].asString());
    }
    const CDB_Name_S* GetFeatureNameList() override { return list(featureNames, featureNodes_); }
    const CDB_Name_S* GetOptionNameList() override { return list(optionNames, optionNodes_); }

private:
    static const CDB_Name_S* list(WideStrings& names, std::list<CDB_Name_S>& nodes) {
        nodes.clear();
        for (auto name = names.rbegin(); name != names.rend(); ++name)
            nodes.push_front({0, nodes.empty() ? nullptr : &nodes.front(), name->data()});
        return nodes.empty() ? nullptr : &nodes.front();
    }

    std::list<std::u16string> texts_;
    std::list<CDB_Name_S> featureNodes_;
    std::list<CDB_Name_S> optionNodes_;
};
