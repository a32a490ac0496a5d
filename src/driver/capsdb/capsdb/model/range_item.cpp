#include "model/range_item.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "model/record_context.h"

RangeDefinition::RangeDefinition(RecordContext& record) {
    ByteStream& stream = record.stream;
    limits.min = static_cast<LONG>(stream.requireU32());
    limits.max = static_cast<LONG>(stream.requireU32());
    limits.step = static_cast<LONG>(stream.requireU32());
    limits.magnification = static_cast<LONG>(stream.requireU32());
    if (record.formats.hasRle)
        selectors = record.readList([&] { return ItemSelector(record); });
}

void RangeDefinition::serialize(ByteStream& stream) const {
    for (LONG number : {limits.min, limits.max, limits.step, limits.magnification})
        stream.writeU32(static_cast<DWORD>(number));
    serializeSelectors(stream, selectors);
}

RangeItem::RangeItem(RecordContext& record) : CapsItem(record) {
    if (record.formats.hasRle)
        definitions_ = record.readList([&] { return RangeDefinition(record); });
    else
        definitions_.emplace_back(record);
}

void RangeItem::serialize(ByteStream& stream) const {
    stream.writeWString(u"range");
    writeCommonItemRecord(stream);
    stream.writeU32(static_cast<DWORD>(definitions_.size()));
    for (const RangeDefinition& definition : definitions_)
        definition.serialize(stream);
}

bool isWithin(const RangeLimits& limits, std::u16string_view value) {
    value.remove_prefix(std::min(value.find_first_not_of(u' '), value.size()));
    const auto number = parseWholeNumber<LONG>(value);
    return number && limits.min <= *number && *number <= limits.max;
}

bool RangeItem::isKnownValue(std::u16string_view value) const {
    return std::ranges::any_of(definitions_, [value](const RangeDefinition& definition) {
        return isWithin(definition.limits, value);
    });
}

bool RangeItem::isSelectableValue(std::u16string_view value) {
    return std::ranges::any_of(definitions_, [value](RangeDefinition& definition) {
        return isWithin(definition.limits, value) && !isSwitchedOff(definition.selectors);
    });
}

bool RangeItem::setCurrentValue(std::u16string_view value, int mode) {
    if (locked_ || !(mode == SetDeferred ? isKnownValue(value) : isSelectableValue(value)))
        return false;
    currentValue_ = toWideNumber(parseInt(value));
    return true;
}

bool RangeItem::setDefault(std::u16string_view value) {
    if (!isKnownValue(value))
        return false;
    defaultValue_ = toWideNumber(parseInt(value));
    currentValue_ = defaultValue_;
    return true;
}

bool RangeItem::evaluate() {
    const bool setByCondition = applyConstraints();
    if (!constrained_ && isKnownValue(currentValue_) && !isSelectableValue(currentValue_))
        currentValue_ = clampToRangeLimits(currentValue_, *this);
    return setByCondition;
}

ItemDetail RangeItem::detail() {
    ItemDetail detail = CapsItem::detail();
    detail.kindName = familyName();
    if (const RangeDefinition* definition = firstInUse(definitions_))
        detail.kindData = definition->limits;
    return detail;
}

std::u16string clampToRangeLimits(std::u16string value, CapsItem& item) {
    const ItemDetail detail = item.detail();
    const auto* limits = std::get_if<RangeLimits>(&detail.kindData);
    if (!limits)
        return value;
    const LONG number = parseInt(value);
    // In this order: with limits that contradict each other the upper one wins.
    if (limits->max < number)
        return toWideNumber(limits->max);
    if (limits->min > number)
        return toWideNumber(limits->min);
    return value;
}
