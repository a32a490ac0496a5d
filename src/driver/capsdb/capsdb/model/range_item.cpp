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

bool RangeItem::isValidValue(std::u16string_view value) {
    const LONG number = parseInt(value);
    return std::any_of(
        definitions_.begin(), definitions_.end(), [number](RangeDefinition& definition) {
            return definition.limits.min <= number && number <= definition.limits.max &&
                   !isSwitchedOff(definition.selectors);
        });
}

bool RangeItem::setCurrentValue(std::u16string_view value, int) {
    if (locked_ || !isValidValue(value))
        return false;
    currentValue_ = value;
    return true;
}

bool RangeItem::setDefault(std::u16string_view value) {
    if (!isValidValue(value))
        return false;
    defaultValue_ = value;
    currentValue_ = defaultValue_;
    return true;
}

ItemDetail RangeItem::detail() {
    ItemDetail detail = CapsItem::detail();
    detail.kindName = familyName();
    if (const RangeDefinition* definition = firstInUse(definitions_))
        detail.kindData = definition->limits;
    return detail;
}
