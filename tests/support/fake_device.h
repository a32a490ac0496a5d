#pragma once

#include <functional>
#include <list>
#include <map>

#include "foundation/system/basic_types.h"
#include "support/empty_caps_db.h"

// A device described item by item. It takes every value that an item's options don't rule out.
class FakeDevice : public EmptyCapsDB {
public:
    struct Option {
        std::u16string name;
        bool constrained = false;
        bool locked = false;
        std::vector<CDB_ConstraintRule_S> constraints = {};
    };
    struct Item {
        std::u16string kind = u"string";
        std::u16string value;
        std::u16string resetValue;
        bool constrained = false;
        bool fixed = false;
        bool hidden = false;
        bool locked = false;
        std::vector<Option> options = {};
        CDB_RangeInfo_S range = {};
        CDB_StringInfo_S text = {};
        std::u16string columns = {};
        DWORD minimumRows = 0;
        DWORD maximumRows = 100;
        CDB_ConstraintRule_S* constraints = nullptr;
    };

    std::map<std::u16string, Item> items;
    // Of these, the ones that can be installed.
    WideStrings optionNames;
    // Runs after each change, as rules do.
    std::function<void()> rules = [] {};
    std::function<INT()> query = [] { return 0; };

    void addPickOne(const std::u16string& name, const WideStrings& options) {
        Item& item = items[name];
        item.kind = u"pickone";
        item.value = item.resetValue = options.front();
        for (const std::u16string& option : options)
            item.options.push_back({option});
    }
    Item& addText(const std::u16string& name, const std::u16string& value) {
        items[name].value = items[name].resetValue = value;
        return items[name];
    }
    void addNumber(const std::u16string& name, const std::u16string& value, LONG minimum,
                   LONG maximum, LONG decimals = 0) {
        Item& item = addText(name, value);
        item.kind = u"range";
        item.range = {cdbTag("RANG"), minimum, maximum, 1, decimals};
    }
    void addTable(const std::u16string& name, const std::u16string& columns,
                  const std::u16string& value) {
        Item& item = addText(name, value);
        item.kind = u"table";
        item.columns = columns;
    }

    const CDB_Name_S* GetFeatureNameList() override;
    const CDB_Name_S* GetOptionNameList() override { return list(optionNames, listedOptions_); }
    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override {
        const auto item = items.find(itemName);
        return item == items.end() ? nullptr : lend(item->second.value);
    }
    CDB_Item_S* GetItem(const WCHAR* itemName) override;
    void ReleaseList(void* item) override {
        --lent;
        delete static_cast<LentItem*>(static_cast<CDB_Item_S*>(item));
    }
    bool SetItemCurrentValue(const WCHAR* itemName, const WCHAR* value, DWORD) override {
        const bool taken = take(itemName, value);
        rules();
        return taken;
    }
    void SetMultiItemCurrentValue(const WCHAR* values) override;
    void ResetItemCurrentValue(const WCHAR* itemName) override {
        if (const auto item = items.find(itemName); item != items.end())
            item->second.value = item->second.resetValue;
    }
    void ResetMultiItemCurrentValue(const WCHAR* names) override;
    INT DoUpdateNow(bool) override { return query(); }

private:
    // Owns what it points to, so that the use of an outdated description shows.
    struct LentItem : CDB_Item_S {
        Item source;
        std::list<CDB_PickOneElement_S> nodes;
        CDB_TableInfo_S table{};
    };

    bool take(const std::u16string& name, const std::u16string& value);

    static const CDB_Name_S* list(WideStrings& names, std::list<CDB_Name_S>& nodes);

    WideStrings featureNames_;
    std::list<CDB_Name_S> listedFeatures_;
    std::list<CDB_Name_S> listedOptions_;
};
