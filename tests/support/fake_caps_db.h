/*
 * Provides a device whose answers a test sets by filling public maps. Values and display texts go
 * out as lent copies; ranges and options go out as items whose details stay owned by the device.
 * What is lent is counted and released by the base class, which also still refuses new values.
 */
#pragma once

#include <list>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "support/empty_caps_db.h"

// A device that answers what a test says and takes no values.
class FakeCapsDB : public EmptyCapsDB {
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

    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override { return find(values, itemName); }
    CDB_Item_S* GetItem(const WCHAR* itemName) override {
        // An item's kind is a pointer to writable characters, which a literal can't give; static
        // arrays also outlive every item.
        static char16_t rangeKind[] = u"range";
        static char16_t pickOneKind[] = u"pickone";
        // Ranges are looked up first, so a name in both maps is a range. The item points at the
        // map's own entry, which must not be erased while the item is in use.
        if (const auto range = ranges.find(itemName); range != ranges.end())
            return lendItem(rangeKind, &range->second);
        if (const auto list = options.find(itemName); list != options.end())
            return lendItem(pickOneKind, describeOptions(list->second));
        return nullptr;
    }
    WCHAR* GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) override {
        return find(displayTexts,
                    optionName ? itemName + std::u16string(u"_") + optionName : itemName);
    }

private:
    // Counts the item by hand, since lend does so only for texts. Releasing it deletes the item
    // alone, not what kindData points to.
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
        // Built from the back so that the list keeps the order: of A and B, B's node is made first
        // with no successor, then A's node points to B and is returned.
        for (auto option = list.rbegin(); option != list.rend(); ++option) {
            // A std::list never moves its elements when it grows, so pointers to earlier nodes
            // stay good. Each call adds new nodes.
            CDB_PickOneElement_S& node = optionNodes_.emplace_back();
            node.next = std::exchange(first, &node);
            // Points at the test's own string, so the options must stay unchanged while an item is
            // in use. An empty name becomes null.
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
    // An unknown name gives null and leaves the count alone; a known one gives a copy that the
    // caller has to release.
    WCHAR* find(const std::map<std::u16string, std::u16string>& texts, const std::u16string& name) {
        const auto text = texts.find(name);
        return text == texts.end() ? nullptr : lend(text->second);
    }

    std::list<CDB_PickOneElement_S> optionNodes_;
    std::list<CDB_DataValue_S> valueNodes_;
};
