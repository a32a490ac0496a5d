#pragma once

#include "model/item_detail.h"

class CapsItem;

// The lock that an item can carry: it holds the item to a fixed value or to a choice of options.
class CustomizationRule {
public:
    CustomizationRule(std::u16string fixValue, WideStrings allowedOptions)
        : fixValue_(std::move(fixValue)), allowedOptions_(std::move(allowedOptions)) {}

    // What an item with that default returns to.
    const std::u16string& resetValue(const std::u16string& defaultValue) const;
    bool matchesName(std::u16string_view name) const;

    // True when a pick-one item took one of the rule's values; string items always answer false.
    bool applyToItem(CapsItem& item) const;
    // Marks the options that the rule excludes, or the text that it fixes.
    void applyOptionAvailability(ItemDetail& detail) const;

private:
    std::u16string fixValue_;
    WideStrings allowedOptions_;
};
