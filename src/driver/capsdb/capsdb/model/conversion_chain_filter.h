#pragma once

#include "model/filter_item.h"
#include "model/range_item.h"

// Keeps an item that has the same length in another unit in step.
class ConversionEntry {
public:
    static constexpr std::u16string_view filterKind = u"conversionchainfilter";

    // The type is the name of a conversion, such as "mmtoinch_round".
    ConversionEntry(std::u16string target, std::u16string type, ItemReferences conditions);
    explicit ConversionEntry(RecordContext& record);

    // The other item; null while the entry doesn't apply.
    CapsItem* follower(const ItemTable& table);
    // Calls `set` with the other item and its converted value, or the nearest one when that is
    // refused. False when that item may not receive any, as it was given a value of its own.
    template <class Set>
    bool apply(const ItemTable& table, std::u16string_view value, Set set);
    // Empty for an unknown type.
    std::u16string convert(std::u16string_view value) const;
    bool markTarget(const ItemTable& table) const;
    void serialize(ByteStream& stream) const;

private:
    std::u16string target_;
    std::u16string type_;
    ItemReferences conditions_;
};

// Carries its item's value into the items of other units. Of several deferred changes each item
// keeps the value that it was given itself.
class ConversionChainFilter : public ActionFilter<ConversionEntry> {
public:
    using ActionFilter::ActionFilter;

    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool resetCurrentValue() override;
    bool setDefault(std::u16string_view value) override;
    void restoreOpenedValue() override;
    bool evaluate() override;
    bool isConversionReady() const override { return conversionReady_; }
    bool markConversionReady() override;

private:
    void carryOver(const std::u16string& value, int mode);

    bool conversionReady_ = true;
};

template <class Set>
bool ConversionEntry::apply(const ItemTable& table, std::u16string_view value, Set set) {
    CapsItem* target = follower(table);
    if (!target)
        return true;
    if (!target->isConversionReady())
        return false;
    // The item itself, so that its own conversions don't answer.
    CapsItem& item = target->baseItem();
    const std::u16string converted = convert(value);
    if (!set(item, converted))
        set(item, clampToRangeLimits(converted, item));
    return true;
}
