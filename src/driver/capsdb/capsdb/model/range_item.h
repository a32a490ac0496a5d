#pragma once

#include "model/caps_item.h"

struct RangeDefinition {
    RangeDefinition(const RangeLimits& limits, ItemSelectors selectors)
        : limits(limits), selectors(std::move(selectors)) {}
    explicit RangeDefinition(RecordContext& record);
    void serialize(ByteStream& stream) const;

    RangeLimits limits;
    ItemSelectors selectors;  // an active one switches the definition off
};

// False for what is no whole number, too.
bool isWithin(const RangeLimits& limits, std::u16string_view value);

// A whole number within one of its definitions. When they change, it becomes the nearest one.
class RangeItem : public CapsItem {
public:
    RangeItem(ItemData data, std::vector<RangeDefinition> definitions)
        : CapsItem(std::move(data)), definitions_(std::move(definitions)) {}
    explicit RangeItem(RecordContext& record);

    // Whether the item may ever hold the value, and whether it may now.
    bool isKnownValue(std::u16string_view value) const;
    bool isSelectableValue(std::u16string_view value);

    std::u16string_view familyName() const override { return u"range"; }
    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    bool evaluate() override;
    std::u16string dataValue(LONG) const override { return currentValue_; }
    ItemDetail detail() override;
    void serialize(ByteStream& stream) const override;

private:
    std::vector<RangeDefinition> definitions_;
};

// The nearest value within a range item's present limits; other items take any value.
std::u16string clampToRangeLimits(std::u16string value, CapsItem& item);
