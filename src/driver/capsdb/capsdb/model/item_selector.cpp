/*
 * Joins conditions into a rule that is either in force or not, and stores it with the value and
 * hidden state that it imposes. evaluate() keeps its outcome in lastResult_, which activeRule(),
 * declaredRule() and serialize() merely read, so they are as current as the last evaluation. The
 * texts are held as optionals, which keeps an absent text apart from an empty one.
 */
#include "model/item_selector.h"

#include <algorithm>

#include "model/computed_names.h"
#include "model/record_context.h"

namespace {

// `describe` is a pointer to the member of ItemReference that gives each condition's form,
// resolved or declared.
template <class Describe>
ConstraintRule makeRule(bool inForce, const ItemReferences& conditions, Describe describe) {
    ConstraintRule rule{inForce, {}, {}};
    rule.conditions.reserve(conditions.size());
    for (const ItemReference& condition : conditions)
        rule.conditions.push_back((condition.*describe)());
    return rule;
}

std::optional<SharedText> share(const XmlValue& value) {
    return value.isPresent() ? std::optional<SharedText>(value.text()) : std::nullopt;
}

XmlValue unshare(const std::optional<SharedText>& text) {
    return text ? XmlValue(*text) : XmlValue();
}

}  // namespace

XmlValue readXmlValue(ByteStream& stream) {
    const bool present = stream.requireU8() == 1;
    // The text is in the stream even when the value is absent, so it must be read in both cases or
    // the next read would start inside it.
    std::u16string text = stream.requireWString();
    return present ? XmlValue(std::move(text)) : XmlValue();
}

void writeXmlValue(ByteStream& stream, const XmlValue& value) {
    stream.writeU8(value.isPresent());
    stream.writeWString(value.text());
}

ItemSelector::ItemSelector(const ItemTable& table, const PrinterInfoAccessor* user,
                           const XmlValue& valueText, const XmlValue& hiddenText,
                           ItemReferences conditions)
    : conditions_(std::move(conditions)),
      valueText_(share(valueText)),
      hiddenText_(share(hiddenText)),
      table_(&table),
      user_(user) {}

ItemSelector::ItemSelector(RecordContext& record) : table_(&record.table), user_(record.user) {
    // The hidden text comes before the value here, the other way round than in the other
    // constructor; serialize() writes it in this order.
    hiddenText_ = share(readXmlValue(record.stream));
    valueText_ = share(readXmlValue(record.stream));
    conditions_ = readItemReferences(record);
    lastResult_ = record.stream.requireU8();
}

void ItemSelector::serialize(ByteStream& stream) const {
    writeXmlValue(stream, unshare(hiddenText_));
    writeXmlValue(stream, unshare(valueText_));
    serializeConditions(stream, conditions_);
    stream.writeU8(lastResult_);
}

WideStrings ItemSelector::values() const {
    return resolveComputedItemNames(table_, unshare(valueText_).text(), user_);
}

bool ItemSelector::evaluate() {
    lastResult_ = allHold(conditions_);
    return lastResult_;
}

ConstraintRule ItemSelector::activeRule() const {
    return lastResult_ ? makeRule(true, conditions_, &ItemReference::resolvedInfo)
                       : ConstraintRule();
}

ConstraintRule ItemSelector::declaredRule() const {
    ConstraintRule rule = makeRule(lastResult_, conditions_, &ItemReference::declaredInfo);
    // The text stays as declared, with computed names unresolved; values() is what resolves them.
    rule.text = unshare(valueText_).text();
    return rule;
}

// No selectors means in use, but a selector without conditions switches the definition off.
bool isSwitchedOff(ItemSelectors& selectors) {
    return std::any_of(selectors.begin(), selectors.end(),
                       [](ItemSelector& selector) { return selector.evaluate(); });
}

void serializeSelectors(ByteStream& stream, const ItemSelectors& selectors) {
    stream.writeU32(static_cast<DWORD>(selectors.size()));
    for (const ItemSelector& selector : selectors)
        selector.serialize(stream);
}
