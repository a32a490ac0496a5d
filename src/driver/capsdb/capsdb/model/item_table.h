#pragma once

#include <unordered_map>

#include "model/action_cascade.h"
#include "model/caps_item.h"

// Every item of one model. Conditions keep its address, so it stays where it was made.
class ItemTable {
public:
    using Items = std::vector<std::unique_ptr<CapsItem>>;

    ItemTable() = default;
    ItemTable(const ItemTable&) = delete;
    ItemTable& operator=(const ItemTable&) = delete;

    // Null when no item has exactly that name; the first one when several do.
    CapsItem* find(std::u16string_view name) const;
    void add(std::unique_ptr<CapsItem> item);
    // Puts a filter in the item's place. The item comes back, for the filter to own.
    std::unique_ptr<CapsItem> replace(const CapsItem& item, std::unique_ptr<CapsItem> filter);

    // In the order of their priority, those of equal priority as they were added.
    Items::const_iterator begin();
    Items::const_iterator end();
    void evaluateAllItems();
    ActionCascade& cascade() { return cascade_; }

    // Changes whenever a name may stand for another item.
    unsigned revision() const { return revision_; }

    // Whether the check files didn't certify the descriptions.
    bool checkFileMismatch() const { return checkFileMismatch_; }
    void setCheckFileMismatch(bool mismatch) { checkFileMismatch_ = mismatch; }

    void serialize(ByteStream& stream);

private:
    void sort();

    Items items_;
    // The keys are the items' own names.
    std::unordered_map<std::u16string_view, CapsItem*> itemsByName_;
    unsigned revision_ = 1;
    ActionCascade cascade_;
    bool sorted_ = false;
    bool checkFileMismatch_ = false;
};

// The item behind all filters. Null when there is none of that name or it is of another class.
template <class Item>
Item* findItem(const ItemTable& table, std::u16string_view name) {
    CapsItem* item = table.find(name);
    return item ? dynamic_cast<Item*>(&item->baseItem()) : nullptr;
}

// Null when the stream is damaged: a model is never half used. `user` as for selectors.
std::unique_ptr<ItemTable> readItemTable(ByteStream& stream, const PrinterInfoAccessor* user);
