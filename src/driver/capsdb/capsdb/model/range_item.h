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

// A whole number within one of its definitions.
class RangeItem : public CapsItem {
public:
    RangeItem(ItemData data, std::vector<RangeDefinition> definitions)
        : CapsItem(std::move(data)), definitions_(std::move(definitions)) {}
    explicit RangeItem(RecordContext& record);

    bool isValidValue(std::u16string_view value);

    std::u16string_view familyName() const override { return u"range"; }
    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    std::u16string dataValue(LONG) const override { return currentValue_; }
    ItemDetail detail() override;
    void serialize(ByteStream& stream) const override;

private:
    std::vector<RangeDefinition> definitions_;
};
