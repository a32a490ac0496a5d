#pragma once

#include "database/interface/caps_extension.h"
#include "model/item_table.h"

// An item whose value, options and rules an extension module keeps: whatever is asked is asked of
// the module anew. Stored models can't hold such items; they are made after every load.
class ExtensionItem : public CapsItem {
public:
    ExtensionItem(CapsExtension& extension, const ExtensionItemDefinition& definition);

    // Whether the item may ever hold the value, and whether it may now.
    bool isKnownValue(std::u16string_view value) const;
    bool isSelectableValue(std::u16string_view value) const;
    // The module has the last word.
    bool setValueChecked(std::u16string_view value, int mode);

    std::u16string_view familyName() const override { return kindName_; }
    bool isExtensionItem() const override { return true; }
    const std::u16string& currentValue() const override;
    const std::u16string& valueText() const override { return currentValue(); }
    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setDefault(std::u16string_view value) override;
    bool resetCurrentValue() override;
    void saveValue() override { savedValue_ = currentValue(); }
    void keepOpenedValue() override { openedValue_ = currentValue(); }
    void restoreOpenedValue() override { extension_.setItemValue(name_, openedValue_); }
    bool evaluate() override { return extension_.evaluateItem(name_); }
    std::u16string dataValue(LONG) const override { return {}; }
    std::vector<DataItem> dataItems() const override { return {}; }
    ItemDetail detail() override;
    ItemStaticInfo staticInfo() const override { return {}; }
    void serialize(ByteStream&) const override {}

protected:
    ItemDetail moduleDetail() const { return extension_.itemDetail(name_); }

private:
    // Whether an item with such options or limits takes the value. `now`: what is only ruled out at
    // present counts as well.
    virtual bool takes(const KindData& data, std::u16string_view value, bool now) const = 0;

    CapsExtension& extension_;
    std::u16string kindName_;
    bool resettable_;
    // The module's last answer, for those who want a reference.
    mutable std::u16string answer_;
};

class ExtensionPickOneItem : public ExtensionItem {
public:
    using ExtensionItem::ExtensionItem;

    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setRuleValue(std::u16string_view value, int mode) override;
    bool evaluate() override;
    bool valueChoices(std::u16string& fixedValue, WideStrings& options) const override;
    bool hasOption(std::u16string_view option) const override { return isKnownValue(option); }
    std::u16string optionDisplayText(std::u16string_view option) const override;

private:
    bool takes(const KindData& data, std::u16string_view value, bool now) const override;
};

class ExtensionRangeItem : public ExtensionItem {
public:
    using ExtensionItem::ExtensionItem;

private:
    bool takes(const KindData& data, std::u16string_view value, bool now) const override;
};

class ExtensionStringItem : public ExtensionItem {
public:
    using ExtensionItem::ExtensionItem;

    // SetFitting cuts a value that is too long.
    bool setValueWithMode(std::u16string_view value, int mode);

    bool setCurrentValue(std::u16string_view value, int mode) override;
    bool setRuleValue(std::u16string_view value, int mode) override;
    bool valueChoices(std::u16string& fixedValue, WideStrings& options) const override;

private:
    bool takes(const KindData& data, std::u16string_view value, bool now) const override;
};

class ExtensionTableItem : public ExtensionItem {
public:
    using ExtensionItem::ExtensionItem;

private:
    bool takes(const KindData& data, std::u16string_view value, bool now) const override;
};

// The items that the modules declare; those of an unknown kind are left out.
void addItemsFromDefinitions(ItemTable& table, const CapsExtensions& extensions);
