#pragma once

#include "model/caps_item.h"

struct StringDefinition {
    StringDefinition(StringLimits limits, ItemSelectors selectors)
        : limits(std::move(limits)), selectors(std::move(selectors)) {}
    explicit StringDefinition(RecordContext& record);
    void serialize(ByteStream& stream) const;

    StringLimits limits;
    ItemSelectors selectors;  // an active one switches the definition off
};

// Free text within one of its definitions.
class StringItem : public CapsItem {
public:
    StringItem(ItemData data, std::vector<StringDefinition> definitions)
        : CapsItem(std::move(data)), definitions_(std::move(definitions)) {}
    explicit StringItem(RecordContext& record);

    std::vector<StringDefinition>& definitions() { return definitions_; }
    // SetNow looks for a definition in use that takes the value, SetDeferred for any; SetFitting
    // cuts the value to what the first one takes.
    bool setValueWithMode(std::u16string_view value, int mode);

    std::u16string_view familyName() const override { return u"string"; }
    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setRuleValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    bool applyRuleValue(const ItemSelector& selector) override;
    std::u16string dataValue(LONG) const override { return currentValue_; }
    ItemDetail detail() override;
    bool valueChoices(std::u16string& fixedValue, WideStrings& options) const override;
    bool setRequired(bool required) override;
    void serialize(ByteStream& stream) const override;

private:
    bool setIfAnyDefinitionTakes(std::u16string_view value);
    bool setFittingValue(std::u16string value);
    // Also those that are switched off.
    bool anyDefinitionAllows(std::u16string_view value, bool testRequired) const;

    std::vector<StringDefinition> definitions_;
};
