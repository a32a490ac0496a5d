/*
 * Answers item queries from maps that a test fills, in place of a real device. Texts go out as
 * fresh heap copies and ranges as fresh item structures, and the caller owes each one back through
 * the release method that fits it. One counter rises with every loan and falls when it comes back,
 * so a test can check the balance. Changes made through the interface are not stored.
 */
#pragma once

#include <map>
#include <string>

#include "foundation/caps_db_if.h"

// A device whose items a test sets. It counts what was taken and not given back.
class FakeCapsDB : public CapsDBIF {
public:
    std::map<std::u16string, std::u16string> values;
    // By the item's name or "<item>_<option>".
    std::map<std::u16string, std::u16string> displayTexts;
    std::map<std::u16string, CDB_RangeInfo_S> ranges;
    std::u16string model = u"Model";
    int lent = 0;

    void setValueQuery(const CDB_ValueQuery_S*) override {}
    CDB_Name_S* GetExtendDLLFileNameList() override { return nullptr; }
    const CDB_Name_S* GetFeatureNameList() override { return nullptr; }
    const CDB_Name_S* GetOptionNameList() override { return nullptr; }
    const CDB_Name_S* GetAttributeNameList() override { return nullptr; }
    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override { return lend(values, itemName); }
    CDB_Item_S* GetItem(const WCHAR* itemName) override {
        const auto range = ranges.find(itemName);
        if (range == ranges.end())
            return nullptr;
        ++lent;
        // The item stores only a pointer to its kind, so the text has to outlive the item and is
        // not freed with it.
        static char16_t kind[] = u"range";
        auto* item = new CDB_Item_S{};
        item->kind = kind;
        // Points into the map, so the entry must stay there while the item is in use, and a later
        // change of the range shows through.
        item->kindData = &range->second;
        return item;
    }
    WCHAR* GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) override {
        // Item tray with option two looks up tray_two, while a null option looks up tray.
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
    WCHAR* lend(const std::map<std::u16string, std::u16string>& texts, const std::u16string& name) {
        const auto text = texts.find(name);
        if (text == texts.end())
            return nullptr;
        ++lent;
        // The extra zeroed element ends the text, since copy writes no terminator.
        auto* copy = new WCHAR[text->second.size() + 1]{};
        text->second.copy(copy, text->second.size());
        return copy;
    }
};
