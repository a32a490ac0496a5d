#pragma once

#include "model/action_conditions.h"
#include "model/filter_item.h"

// Keeps an item that has the same length in another unit in step.
class ConversionEntry {
public:
    static constexpr std::u16string_view filterKind = u"conversionchainfilter";

    // The type is the name of a conversion, such as "mmtoinch_round".
    ConversionEntry(std::u16string target, std::u16string type, ActionConditions conditions);
    explicit ConversionEntry(RecordContext& record);

    // How the other item takes the converted value.
    using Setter = bool (*)(CapsItem& item, std::u16string_view value, int mode);
    // `ready` tells whether the other item may still receive converted values. It stays as it is
    // when the entry doesn't apply.
    bool apply(const ItemTable& table, std::u16string_view value, Setter set, int mode,
               bool& ready);
    // Empty for an unknown type.
    std::u16string convert(std::u16string_view value) const;
    bool markTarget(const ItemTable& table) const;
    // Whether the other item may not follow.
    bool isHeld(const ItemTable& table);
    void serialize(ByteStream& stream) const;

private:
    std::u16string target_;
    std::u16string type_;
    ActionConditions conditions_;
};

// Carries its item's value into the items of other units. Of several deferred changes each item
// keeps the value that it was given itself.
class ConversionChainFilter : public ActionFilter<ConversionEntry> {
public:
    using ActionFilter::ActionFilter;

    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    void restoreOpenedValue() override;
    bool evaluate() override;
    bool isConversionReady() const override { return conversionReady_; }
    bool markConversionReady() override;

private:
    bool conversionReady_ = true;
};

// The nearest value within a range item's limits; other items take any value.
std::u16string clampToRangeLimits(std::u16string value, CapsItem& item);
