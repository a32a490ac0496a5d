#pragma once

#include <memory>

#include "model/item_detail.h"
#include "model/item_selector.h"

class CustomizationRule;

// What a description says of an item of any kind.
struct ItemData {
    std::u16string name = {};
    std::u16string category = {};
    std::u16string defaultText = {};  // may be a computed name
    bool declaredHidden = false;
    LONG priority = -1;
    std::vector<DataInfo> dataInfos = {};
    ItemSelectors conditions = {};
    // Knows the login name that a computed default may stand for; may be null.
    const PrinterInfoAccessor* user = nullptr;
};

// How a new value takes effect. Deferred: the caller evaluates the whole table later. The items
// that decide which values are allowed may still get theirs, so only those are refused that none of
// them could allow. Resets do the same.
enum SetMode : int { SetNow = 0, SetDeferred = 1, SetFitting = 2 };

// One feature, option or attribute of a model. Every operation is virtual, as a filter that takes
// an item's place answers in its stead. Texts handed out by reference live until the item's next
// change.
class CapsItem {
public:
    // The category "plugin" stands for an option that a plug-in sets.
    explicit CapsItem(ItemData data);
    explicit CapsItem(RecordContext& record);
    virtual ~CapsItem();
    CapsItem(const CapsItem&) = delete;
    CapsItem& operator=(const CapsItem&) = delete;

    // The item of the model behind all filters, and the next item inwards.
    virtual CapsItem& baseItem() { return *this; }
    virtual CapsItem& wrappedItem() { return *this; }

    virtual const std::u16string& name() const { return name_; }
    // "feature", "option", "attribute" or another word.
    virtual const std::u16string& typeName() const { return category_; }
    // The kind: "pickone", "range", "string", "table"; plain values answer their type word.
    virtual std::u16string_view familyName() const = 0;
    virtual const std::u16string& displayText() const { return displayText_; }
    // "device", "plugin" or "nooption".
    virtual const std::u16string& optionSource() const { return optionSource_; }

    // The table's order; below 0 stands for none.
    virtual LONG priority() const { return priority_; }
    virtual bool hasPriority() const { return priority_ >= 0; }
    virtual void setPriority(LONG priority) { priority_ = priority; }

    virtual const std::u16string& currentValue() const { return currentValue_; }
    // What conditions compare with: a custom media type counts as the one it is based on.
    virtual const std::u16string& valueText() const { return currentValue_; }
    // False when the item refuses the value.
    virtual bool setCurrentValue(std::u16string_view value, int mode) = 0;
    // Past the attached rule, which uses it; only pick-one and string items can.
    virtual bool setRuleValue(std::u16string_view value, int mode);
    virtual bool setDefault(std::u16string_view value);
    virtual bool resetCurrentValue();
    virtual void saveValue() { savedValue_ = currentValue_; }
    // Every task begins with the values that the opened model has. They come back past locks, rules
    // and checks; the caller evaluates the whole table later.
    virtual void keepOpenedValue() { openedValue_ = currentValue_; }
    virtual void restoreOpenedValue() { currentValue_ = openedValue_; }
    // From then on the item refuses new values.
    virtual void lock() { locked_ = true; }
    virtual bool isLocked() const { return locked_; }

    virtual bool isHidden() const { return hidden_; }
    virtual void setHidden(bool hidden) { hidden_ = declaredHidden_ = hidden; }

    // Brings the item up to date with the values of the others.
    virtual bool evaluate() { return applyConstraints(); }
    // True when a selector set the value.
    virtual bool applyConstraints();
    virtual bool applyRuleValue(const ItemSelector& selector);

    virtual bool hasDataInfo() const { return !dataInfos_.empty(); }
    virtual const std::vector<DataInfo>& dataInfo() const { return dataInfos_; }
    virtual void setDataInfo(std::vector<DataInfo> infos) { dataInfos_ = std::move(infos); }
    virtual bool hasDataValues() const { return true; }
    virtual std::u16string dataValue(LONG id) const = 0;
    virtual std::vector<DataItem> dataItems() const;

    // With the selectors in force, and with all of them.
    virtual ItemDetail detail();
    virtual ItemDetail detailNoEvaluate();
    virtual ItemStaticInfo staticInfo() const;

    // A rule locks the item to its values. A second one is refused.
    virtual bool attachRule(std::unique_ptr<CustomizationRule> rule);
    // Also returns the value to its default.
    virtual void detachRule();
    // Drops what the item couldn't take; false when nothing is left.
    virtual bool valueChoices(std::u16string& fixedValue, WideStrings& options) const;
    virtual bool setRequired(bool required);

    virtual bool hasOption(std::u16string_view option) const;
    virtual std::u16string optionDisplayText(std::u16string_view option) const;
    // The option as conditions see it.
    virtual std::u16string optionValueName(std::u16string_view option) const;
    virtual std::vector<OptionSummary> optionInfos() const { return {}; }
    // Codes that the device reported, of the kind "option" or "localoption".
    virtual void applyDeviceOptions(std::u16string_view kind, const std::vector<DWORD>& codes);
    virtual void applyPluginOptions(const WideStrings& names);
    virtual bool enableCustomOption(std::u16string_view keyword, std::u16string_view baseKeyword,
                                    std::u16string_view displayName);

    // Whether the value is held by an extension module.
    virtual bool isExtensionItem() const { return false; }
    // Whether converted values of other items may replace this one's.
    virtual bool isConversionReady() const { return true; }
    virtual bool markConversionReady() { return false; }

    // Kinds that can't be stored write nothing.
    virtual void serialize(ByteStream& stream) const = 0;

protected:
    void writeCommonItemRecord(ByteStream& stream) const;

    SharedText name_;
    std::u16string defaultValue_;
    std::u16string savedValue_;
    std::u16string openedValue_;

private:
    ItemDetail describe() const;

    LONG priority_;
    DWORD extraWord_ = 0;  // only stored
    SharedText displayText_;
    SharedText defaultText_;
    SharedText optionSource_;
    SharedText category_;
    std::vector<DataInfo> dataInfos_;

    // What every evaluation needs, beside the fields of the kinds.
    ItemSelectors conditions_;
    bool hidden_;
    bool declaredHidden_;

protected:
    bool constrained_ = false;
    bool setByCondition_ = false;
    bool locked_ = false;
    std::unique_ptr<CustomizationRule> rule_;
    std::u16string currentValue_;
};
