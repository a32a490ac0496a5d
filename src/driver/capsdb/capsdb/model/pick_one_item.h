#pragma once

#include "model/caps_item.h"
#include "model/option_element.h"

// An item whose value is one of its options.
class PickOneItem : public CapsItem {
public:
    using Options = std::vector<std::unique_ptr<OptionElement>>;

    PickOneItem(ItemData data, Options options);
    explicit PickOneItem(RecordContext& record);

    const Options& elements() const { return options_; }
    OptionElement* findOption(std::u16string_view name) const;
    // Null when the default names no option.
    OptionElement* currentOption() const { return currentOption_; }
    // Refuses unknown options and, unless the set is deferred, constrained ones. SetNow also
    // evaluates, and answers false when a selector then put the former value back.
    bool trySelect(std::u16string_view value, int mode);

    // Custom media types lose their meaning until enableCustomOption gives them one.
    void unregisterCustomOptions();
    // How many custom paper sizes are offered; a text without a number changes nothing.
    void applyCustomPaperSize(const std::u16string& count);

    std::u16string_view familyName() const override { return u"pickone"; }
    const std::u16string& valueText() const override;
    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setRuleValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    void keepOpenedValue() override;
    void restoreOpenedValue() override;
    bool evaluate() override;
    bool applyRuleValue(const ItemSelector& selector) override;
    bool hasDataValues() const override;
    std::u16string dataValue(LONG id) const override;
    ItemDetail detail() override;
    ItemDetail detailNoEvaluate() override;
    bool valueChoices(std::u16string& fixedValue, WideStrings& options) const override;
    bool hasOption(std::u16string_view option) const override;
    std::u16string optionDisplayText(std::u16string_view option) const override;
    std::u16string optionValueName(std::u16string_view option) const override;
    std::vector<OptionSummary> optionInfos() const override;
    void applyDeviceOptions(std::u16string_view kind, const std::vector<DWORD>& codes) override;
    void applyPluginOptions(const WideStrings& names) override;
    bool enableCustomOption(std::u16string_view keyword, std::u16string_view baseKeyword,
                            std::u16string_view displayName) override;
    void serialize(ByteStream& stream) const override;

protected:
    void writeRecord(ByteStream& stream, std::u16string_view kindWord) const;

private:
    void settleValue();
    void selectOtherAvailableOption();
    template <class IsReported, class NeedsNone>
    void selectReported(IsReported isReported, NeedsNone needsNone);
    void completeDetail(ItemDetail& detail, std::vector<OptionDetail> options) const;

    Options options_;
    OptionElement* currentOption_ = nullptr;
    OptionElement* openedOption_ = nullptr;
};

// Keeps its value when the others return to their defaults.
class PickOneNoResetItem : public PickOneItem {
public:
    using PickOneItem::PickOneItem;

    bool resetCurrentValue() override { return true; }
    void serialize(ByteStream& stream) const override;
};
