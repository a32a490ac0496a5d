#pragma once

#include <vector>

#include "foundation/system/basic_types.h"
#include "input/xml_value.h"
#include "model/item_reference.h"

class PrinterInfoAccessor;

// Conditions that must all hold, with the value and the hidden state that they then impose.
// Without conditions it is always active.
class ItemSelector {
public:
    // `user` knows the login name; it may be null.
    ItemSelector(const ItemTable& table, const PrinterInfoAccessor* user, const XmlValue& valueText,
                 const XmlValue& hiddenText, ItemReferences conditions);
    explicit ItemSelector(RecordContext& record);

    bool hasValue() const { return valueText_.has_value(); }
    WideStrings values() const;
    bool hasHiddenText() const { return hiddenText_.has_value(); }
    bool hiddenTextIsYes() const { return hiddenText_ == u"yes"; }

    bool evaluate();
    bool lastResult() const { return lastResult_; }
    // The rule while it is in force, else an empty one; and as it was declared.
    ConstraintRule activeRule() const;
    ConstraintRule declaredRule() const;
    void serialize(ByteStream& stream) const;

private:
    ItemReferences conditions_;
    bool lastResult_ = false;
    std::optional<SharedText> valueText_;
    std::optional<SharedText> hiddenText_;
    const ItemTable* table_;
    const PrinterInfoAccessor* user_;
};

using ItemSelectors = std::vector<ItemSelector>;

// Stops at the first active one: a definition with such a selector is switched off.
bool isSwitchedOff(ItemSelectors& selectors);
// The first definition that isn't; null when all are.
template <class Definition>
Definition* firstInUse(std::vector<Definition>& definitions) {
    for (Definition& definition : definitions) {
        if (!isSwitchedOff(definition.selectors))
            return &definition;
    }
    return nullptr;
}
void serializeSelectors(ByteStream& stream, const ItemSelectors& selectors);
