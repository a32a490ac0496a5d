/*
 * Passes a changed length on to the items that hold it in other units. The flag conversionReady_
 * tells whether an item may still receive a converted value; a deferred change clears it, and
 * carryOver sets it again for all once no other unit can receive one. Values go to the target's
 * base item, so a target doesn't convert back.
 */
#include "model/conversion_chain_filter.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "model/length_units.h"

namespace {

struct UnitConversion {
    std::u16string_view type;
    LONG (*convert)(LONG length);
};

constexpr UnitConversion conversions[] = {
    {u"mmtoinch_round", mmToInchRound},   {u"inchtomm_round", inchToMmRound},
    {u"mmtopoint_round", mmToPointRound}, {u"inchtopoint_round", inchToPointRound},
    {u"pointtomm_round", pointToMmRound}, {u"pointtoinch_round", pointToInchRound},
};

}  // namespace

ConversionEntry::ConversionEntry(std::u16string target, std::u16string type,
                                 ItemReferences conditions)
    : target_(std::move(target)), type_(std::move(type)), conditions_(std::move(conditions)) {}

// The fields are read in the order in which the class declares them, which must stay the order
// that serialize writes.
ConversionEntry::ConversionEntry(RecordContext& record)
    : target_(record.stream.requireWString()),
      type_(record.stream.requireWString()),
      conditions_(readItemReferences(record)) {}

void ConversionEntry::serialize(ByteStream& stream) const {
    stream.writeWString(target_);
    stream.writeWString(type_);
    serializeConditions(stream, conditions_);
}

CapsItem* ConversionEntry::follower(const ItemTable& table) {
    return allHold(conditions_) ? table.find(target_) : nullptr;
}

std::u16string ConversionEntry::convert(std::u16string_view value) const {
    for (const UnitConversion& conversion : conversions) {
        if (conversion.type == type_)
            return toWideNumber(conversion.convert(parseInt(value)));
    }
    return {};
}

bool ConversionEntry::markTarget(const ItemTable& table) const {
    CapsItem* target = table.find(target_);
    return target && !target->isConversionReady() && target->markConversionReady();
}

bool ConversionChainFilter::setCurrentValue(std::u16string_view newValue, int mode) {
    // A length that is locked in one unit is locked in all.
    if (std::ranges::any_of(actions_, [this](ConversionEntry& entry) {
            // Only entries whose conditions hold count here, so a locked item behind an idle entry
            // doesn't block the change.
            const CapsItem* item = entry.follower(table_);
            return item && item->isLocked();
        }))
        return false;
    // The text may be that of an item which is kept in step.
    const std::u16string value(newValue);
    if (!FilterItem::setCurrentValue(value, mode))
        return false;
    carryOver(value, mode);
    return true;
}

bool ConversionChainFilter::resetCurrentValue() {
    const std::u16string before = currentValue();
    if (!FilterItem::resetCurrentValue())
        return false;
    // A reset that changes the value counts as a deferred change and clears the flag. One that
    // leaves it as it was touches no other item.
    if (const std::u16string value = currentValue(); value != before)
        carryOver(value, SetDeferred);
    return true;
}

void ConversionChainFilter::carryOver(const std::u16string& value, int mode) {
    // Take a millimetre and an inch item, both deferred. Setting millimetres clears its flag and
    // converts into inches. Setting inches then clears that flag too and finds millimetres not
    // ready, so both keep their own value and are marked ready again.
    if (mode == SetDeferred)
        conversionReady_ = false;

    bool anyReady = false;
    // An entry that doesn't apply reports true as well, and so keeps the round open.
    for (ConversionEntry& entry : actions_) {
        anyReady |= entry.apply(table_, value, [mode](CapsItem& item, const auto& converted) {
            return item.setCurrentValue(converted, mode);
        });
    }
    // Every other unit was given a value of its own: the round is complete.
    if (!anyReady) {
        conversionReady_ = true;
        for (const ConversionEntry& entry : actions_)
            entry.markTarget(table_);
    }
}

bool ConversionChainFilter::setDefault(std::u16string_view newValue) {
    const std::u16string value(newValue);
    if (!FilterItem::setDefault(value))
        return false;
    // Targets that were given a value of their own are passed over here too, but the flags stay as
    // they are.
    for (ConversionEntry& entry : actions_)
        entry.apply(table_, value, [](CapsItem& item, const auto& converted) {
            return item.setDefault(converted);
        });
    return true;
}

void ConversionChainFilter::restoreOpenedValue() {
    conversionReady_ = true;
    FilterItem::restoreOpenedValue();
}

bool ConversionChainFilter::evaluate() {
    // Evaluation starts a new round, in which this item may receive converted values again.
    conversionReady_ = true;
    return FilterItem::evaluate();
}

bool ConversionChainFilter::markConversionReady() {
    conversionReady_ = true;
    return true;
}
