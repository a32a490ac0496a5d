/*
 * Implements free text that is checked against a list of definitions, each with limits and
 * selectors that can switch it off. Setters, defaults and rules all end in setValueWithMode, which
 * picks how strictly the definitions are applied and leaves the current value alone when it
 * refuses. The record constructors and serialize form a pair and must keep the same field order.
 */
#include "model/string_item.h"

#include <algorithm>

#include "model/customization_rule.h"
#include "model/record_context.h"
#include "model/string_checks.h"

namespace {

constexpr DWORD currentSleVersion = 1;

}  // namespace

StringDefinition::StringDefinition(RecordContext& record) {
    ByteStream& stream = record.stream;
    limits.min = stream.requireU32();
    limits.max = stream.requireU32();
    limits.chartype = stream.requireWString();
    limits.firstFlag = stream.requireU8();
    limits.required = stream.requireU8();
    // Only records of this version hold the extra byte. Reading it from an older one would take a
    // byte of the selector list and shift everything after it.
    if (record.formats.sleVersion == currentSleVersion)
        limits.aspossible = stream.requireU8();
    selectors = record.readList([&] { return ItemSelector(record); });
}

// Writes the aspossible byte in every case, so the model must be stored with the current version
// number for string definitions.
void StringDefinition::serialize(ByteStream& stream) const {
    stream.writeU32(limits.min);
    stream.writeU32(limits.max);
    stream.writeWString(limits.chartype);
    stream.writeU8(limits.firstFlag);
    stream.writeU8(limits.required);
    stream.writeU8(limits.aspossible);
    serializeSelectors(stream, selectors);
}

// The base class reads the common record first, then the counted definitions follow, in the order
// in which serialize writes them.
StringItem::StringItem(RecordContext& record)
    : CapsItem(record), definitions_(record.readList([&] { return StringDefinition(record); })) {}

void StringItem::serialize(ByteStream& stream) const {
    stream.writeWString(u"string");
    writeCommonItemRecord(stream);
    stream.writeU32(static_cast<DWORD>(definitions_.size()));
    for (const StringDefinition& definition : definitions_)
        definition.serialize(stream);
}

bool StringItem::setValueWithMode(std::u16string_view value, int mode) {
    // Without definitions no text is acceptable. SetFitting also relies on this, as it takes the
    // first definition unasked.
    if (definitions_.empty())
        return false;
    switch (mode) {
        case SetNow:
            return setIfAnyDefinitionTakes(value);
        case SetDeferred:
            // An empty text passes here even if it is required; SetNow refuses it when the minimum
            // is above 0.
            if (!anyDefinitionAllows(value, false))
                return false;
            currentValue_ = value;
            return true;
        case SetFitting:
            return setFittingValue(std::u16string(value));
        default:
            return false;
    }
}

bool StringItem::setIfAnyDefinitionTakes(std::u16string_view value) {
    const std::u16string text(value);
    const bool taken =
        std::any_of(definitions_.begin(), definitions_.end(), [&](StringDefinition& definition) {
            return !isSwitchedOff(definition.selectors) &&
                   checkStringValue(text, definition.limits, true);
        });
    if (taken)
        currentValue_ = text;
    return taken;
}

// Only the first definition counts, even if it is switched off. With aspossible the text is cut at
// the first invalid character, then to the maximum: for one-byte letters and a maximum of 4,
// "abcdef" becomes "abcd".
bool StringItem::setFittingValue(std::u16string value) {
    const StringLimits& limits = definitions_.front().limits;
    if (limits.aspossible) {
        std::u16string valid = filterStringChars(limits.chartype, value);
        // Nothing usable was left of a text that wasn't empty. Storing the rest would clear the
        // value instead of fitting it.
        if (valid.empty() && !value.empty())
            return false;
        value = std::move(valid);
    }
    // A text that is too long is cut and goes on; one that is too short can't be helped and is
    // refused.
    if (!checkStringLength(value, limits, false) && !truncateStringToMax(value, limits))
        return false;
    // Tested after the cut, so an invalid character in the part that was cut off doesn't matter.
    if (!limits.aspossible && !isValidStringChars(limits.chartype, value))
        return false;
    currentValue_ = std::move(value);
    return true;
}

bool StringItem::setCurrentValue(std::u16string_view value, int mode) {
    // A lock or a rule blocks every mode. A constrained item still takes deferred and fitting
    // values, but not SetNow.
    if (locked_ || rule_ || (constrained_ && mode != SetDeferred && mode != SetFitting))
        return false;
    return setValueWithMode(value, mode);
}

// Skips the tests of setCurrentValue, so a rule can write to an item that refuses other changes.
bool StringItem::setRuleValue(std::u16string_view value, int mode) {
    return setValueWithMode(value, mode);
}

// Changes the current value as well, and takes the default from it once the value has been
// accepted.
bool StringItem::setDefault(std::u16string_view value) {
    if (!setValueWithMode(value, SetDeferred))
        return false;
    defaultValue_ = currentValue_;
    return true;
}

bool StringItem::applyRuleValue(const ItemSelector& selector) {
    const WideStrings values = selector.values();
    // Stops at the first value that can be fitted. If the selector has none, or none fits, the
    // result is false and the current value stays.
    return std::any_of(values.begin(), values.end(),
                       [this](const auto& value) { return setValueWithMode(value, SetFitting); });
}

ItemDetail StringItem::detail() {
    ItemDetail detail = CapsItem::detail();
    detail.kindName = familyName();
    // Describes the limits of the first definition in use; if all are switched off, kindData stays
    // as the base class left it.
    if (const StringDefinition* definition = firstInUse(definitions_))
        detail.kindData = definition->limits;
    if (rule_)
        rule_->applyOptionAvailability(detail);
    return detail;
}

bool StringItem::valueChoices(std::u16string& fixedValue, WideStrings& options) const {
    // Free text has no list to offer. The result only tells whether some definition takes the
    // given value, which isn't changed.
    options.clear();
    return anyDefinitionAllows(fixedValue, true);
}

bool StringItem::anyDefinitionAllows(std::u16string_view value, bool testRequired) const {
    const std::u16string text(value);
    return std::ranges::any_of(definitions_, [&](const StringDefinition& definition) {
        return checkStringValue(text, definition.limits, testRequired);
    });
}

// Applies to all definitions, including those switched off. The current value isn't checked again,
// so an empty one may remain.
bool StringItem::setRequired(bool required) {
    for (StringDefinition& definition : definitions_)
        definition.limits.required = required;
    return true;
}
