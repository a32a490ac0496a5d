#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "model/item_selector.h"

// A data value of an option: the text that the data information of that number takes from it.
struct ItemNameRef {
    LONG number = 0;
    SharedText text;
};

// What a description says of an option.
struct OptionData {
    ItemSelectors selectors = {};
    SharedText name;
    std::vector<DWORD> numbersA = {};  // the device's codes for it
    std::vector<DWORD> numbersB = {};  // the same for local options
    WideStrings texts = {};            // the plug-in functions that it requires
    // Features that the option stands for, with their options.
    std::vector<std::pair<std::u16string, std::u16string>> textPairs = {};
    std::vector<ItemNameRef> dataValues = {};
};

// One option of a pick-one item.
class OptionElement {
public:
    explicit OptionElement(OptionData data);
    explicit OptionElement(RecordContext& record);
    virtual ~OptionElement() = default;
    OptionElement(const OptionElement&) = delete;
    OptionElement& operator=(const OptionElement&) = delete;

    const std::u16string& name() const { return name_; }
    const std::u16string& displayText() const { return extras().displayText; }
    void setDisplayText(std::u16string text);
    // The name that conditions compare with.
    virtual const std::u16string& matchName() const { return name_; }

    const std::vector<DWORD>& numbersA() const { return extras().numbersA; }
    const std::vector<DWORD>& numbersB() const { return extras().numbersB; }
    const WideStrings& texts() const { return extras().texts; }
    const auto& textPairs() const { return extras().textPairs; }

    bool hasDataValues() const { return !dataValues_.empty(); }
    std::u16string dataValueText(LONG number) const;
    void replaceDataValues(std::vector<ItemNameRef> values);
    void addSelector(ItemSelector selector) { selectors_.push_back(std::move(selector)); }

    // Evaluates every selector.
    virtual bool isConstrained();
    // False for a custom paper size beyond the number of sizes that are offered.
    virtual bool isWithinLimit() const { return true; }

    // With the rules that the last evaluation found in force; none when the option isn't offered.
    virtual std::optional<OptionDetail> detail() const;
    OptionDetail detailAllRules() const;
    OptionSummary summary() const;

    virtual void serialize(ByteStream& stream) const;

protected:
    void writeBody(ByteStream& stream) const;

private:
    // What only few options have.
    struct Extras {
        std::vector<DWORD> numbersA;
        std::vector<DWORD> numbersB;
        WideStrings texts;
        std::vector<std::pair<std::u16string, std::u16string>> textPairs;
        std::u16string displayText;

        bool operator==(const Extras&) const = default;
    };

    const Extras& extras() const;
    void setExtras(Extras extras);
    WideStrings dataValueTexts() const;

    // First, as every evaluation reads those of all options.
    ItemSelectors selectors_;
    SharedText name_;
    std::vector<ItemNameRef> dataValues_;
    std::unique_ptr<Extras> extras_;
};

// A CustomOptionElement for custom paper sizes and for names that begin with "+".
std::unique_ptr<OptionElement> makeOptionElement(OptionData data);
std::unique_ptr<OptionElement> readOptionElement(RecordContext& record);
