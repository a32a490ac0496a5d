#pragma once

#include <list>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "foundation/capabilities/caps_db_if.h"

// A device whose items a test sets. It counts what was taken and not given back.
class FakeCapsDB : public CapsDBIF {
public:
    struct Option {
        std::u16string name;
        std::vector<std::u16string> values;
        bool disabled = false;
    };

    std::map<std::u16string, std::u16string> values;
    // By the item's name or "<item>_<option>".
    std::map<std::u16string, std::u16string> displayTexts;
    std::map<std::u16string, CDB_RangeInfo_S> ranges;
    std::map<std::u16string, std::vector<Option>> options;
    std::u16string model = u"Model";
    int lent = 0;

    void setValueQuery(const CDB_ValueQuery_S*) override {}
    CDB_Name_S* GetExtendDLLFileNameList() override { return nullptr; }
    const CDB_Name_S* GetFeatureNameList() override { return nullptr; }
    const CDB_Name_S* GetOptionNameList() override { return nullptr; }
    const CDB_Name_S* GetAttributeNameList() override { return nullptr; }
    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override { return lend(values, itemName); }
    CDB_Item_S* GetItem(const WCHAR* itemName) override {
        static char16_t rangeKind[] = u"range";
        static char16_t pickOneKind[] = u"pickone";
        if (const auto range = ranges.find(itemName); range != ranges.end())
            return lendItem(rangeKind, &range->second);
        if (const auto list = options.find(itemName); list != options.end())
            return lendItem(pickOneKind, describeOptions(list->second));
        return nullptr;
    }
    WCHAR* GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) override {
        return lend(displayTexts,
                    optionName ? itemName + std::u16string(u"_") + optionName : itemName);
    }
    CDB_ItemStaticInfo_S* GetItemStaticInfo(const WCHAR*) override { return nullptr; }
    CDB_DataItem_S* GetDataItemList(const WCHAR*) override { return nullptr; }
    void ReleaseStream(void* text) override {
        --lent;
        delete[] static_cast<WCHAR*>(text);
    }
    void ReleaseList(void* item) override {
        --lent;
        delete static_cast<CDB_Item_S*>(item);
    }
    void ReleaseList(CDB_ItemStaticInfo_S*) override {}
    void ReleaseList(CDB_DataItem_S*) override {}
    bool SetItemCurrentValue(const WCHAR*, const WCHAR*, DWORD) override { return false; }
    void SetMultiItemCurrentValue(const WCHAR*) override {}
    void ResetItemCurrentValue(const WCHAR*) override {}
    void ResetMultiItemCurrentValue(const WCHAR*) override {}
    INT DoUpdateNow(bool) override { return 6; }
    const WCHAR* GetModelName() override { return model.empty() ? nullptr : model.c_str(); }
    bool ReopenForModel(const WCHAR*) override { return false; }
    bool UpdateExtPSZ(const WCHAR*) override { return false; }

private:
    CDB_Item_S* lendItem(WCHAR* kind, void* kindData) {
        ++lent;
        auto* item = new CDB_Item_S{};
        item->kind = kind;
        item->kindData = kindData;
        return item;
    }
    // The nodes live as long as the device.
    CDB_PickOneElement_S* describeOptions(std::vector<Option>& list) {
        CDB_PickOneElement_S* first = nullptr;
        for (auto option = list.rbegin(); option != list.rend(); ++option) {
            CDB_PickOneElement_S& node = optionNodes_.emplace_back();
            node.next = std::exchange(first, &node);
            node.name = option->name.empty() ? nullptr : option->name.data();
            node.constrained = option->disabled;
            for (auto text = option->values.rbegin(); text != option->values.rend(); ++text) {
                CDB_DataValue_S& value = valueNodes_.emplace_back();
                value.next = std::exchange(node.dataValues, &value);
                value.value = text->data();
            }
        }
        return first;
    }
    WCHAR* lend(const std::map<std::u16string, std::u16string>& texts, const std::u16string& name) {
        const auto text = texts.find(name);
        if (text == texts.end())
            return nullptr;
        ++lent;
        auto* copy = new WCHAR[text->second.size() + 1]{};
        text->second.copy(copy, text->second.size());
        return copy;
    }

    std::list<CDB_PickOneElement_S> optionNodes_;
    std::list<CDB_DataValue_S> valueNodes_;
};
