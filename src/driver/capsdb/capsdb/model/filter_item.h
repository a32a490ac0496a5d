/*
 * Lets actions be laid around an item while the rest of the model goes on using it like any other.
 * A call runs through the chain of filters to the item at its end, and the answer comes back the
 * same way. A filter is made without its item, and setWrappedItem has to follow before anything is
 * passed on. ActionFilter adds the list of actions, which can be read from a record, joined with
 * another filter's and written back; applying them is left to derived classes.
 */
#pragma once

#include "model/item_table.h"
#include "model/record_context.h"

// Stands in an item's place in the table, passes on what is asked of the item and adds to some of
// it. Filters may stand in front of one another. What isn't passed on concerns the filter alone.
class FilterItem : public CapsItem {
public:
    // Goes through the whole chain, whereas wrappedItem takes one step: with filter A around
    // filter B around an item, A's wrappedItem is B and its baseItem is the item.
    CapsItem& baseItem() override { return wrapped_->baseItem(); }
    CapsItem& wrappedItem() override { return *wrapped_; }
    // Takes ownership, and destroys an item that was wrapped before.
    void setWrappedItem(std::unique_ptr<CapsItem> item) { wrapped_ = std::move(item); }
    // Known before there is an item to ask.
    const std::u16string& filterName() const { return name_; }

    // The item's name, so that the filter is known by it; the filter's own name is in filterName.
    const std::u16string& name() const override { return wrapped_->name(); }
    const std::u16string& typeName() const override { return wrapped_->typeName(); }
    std::u16string_view familyName() const override { return wrapped_->familyName(); }
    const std::u16string& displayText() const override { return wrapped_->displayText(); }
    const std::u16string& optionSource() const override { return wrapped_->optionSource(); }

    LONG priority() const override { return wrapped_->priority(); }
    bool hasPriority() const override { return wrapped_->hasPriority(); }
    void setPriority(LONG priority) override { wrapped_->setPriority(priority); }

    // The value is the wrapped item's. The one in the filter's own base part plays no role in
    // these calls.
    const std::u16string& currentValue() const override { return wrapped_->currentValue(); }
    const std::u16string& valueText() const override { return wrapped_->valueText(); }
    bool setCurrentValue(std::u16string_view value, int mode) override {
        return wrapped_->setCurrentValue(value, mode);
    }
    bool setRuleValue(std::u16string_view value, int mode) override {
        return wrapped_->setRuleValue(value, mode);
    }
    bool setDefault(std::u16string_view value) override { return wrapped_->setDefault(value); }
    bool resetCurrentValue() override { return wrapped_->resetCurrentValue(); }
    void saveValue() override { wrapped_->saveValue(); }
    void keepOpenedValue() override { wrapped_->keepOpenedValue(); }
    void restoreOpenedValue() override { wrapped_->restoreOpenedValue(); }

    // Other items' filters set the item behind this one.
    void lock() override { wrapped_->lock(); }
    bool isLocked() const override { return wrapped_->isLocked(); }

    // Answers for the item, although the filter itself is declared hidden.
    bool isHidden() const override { return wrapped_->isHidden(); }
    bool evaluate() override { return wrapped_->evaluate(); }
    bool applyConstraints() override { return wrapped_->applyConstraints(); }
    bool applyRuleValue(const ItemSelector& selector) override {
        return wrapped_->applyRuleValue(selector);
    }

    bool hasDataInfo() const override { return wrapped_->hasDataInfo(); }
    const std::vector<DataInfo>& dataInfo() const override { return wrapped_->dataInfo(); }
    void setDataInfo(std::vector<DataInfo> infos) override {
        wrapped_->setDataInfo(std::move(infos));
    }
    bool hasDataValues() const override { return wrapped_->hasDataValues(); }
    // Not passed on: the answer is empty even where the item has data values.
    std::u16string dataValue(LONG) const override { return {}; }
    std::vector<DataItem> dataItems() const override { return wrapped_->dataItems(); }

    ItemDetail detail() override { return wrapped_->detail(); }
    ItemStaticInfo staticInfo() const override { return wrapped_->staticInfo(); }

    bool attachRule(std::unique_ptr<CustomizationRule> rule) override;
    void detachRule() override { wrapped_->detachRule(); }
    bool valueChoices(std::u16string& fixedValue, WideStrings& options) const override {
        return wrapped_->valueChoices(fixedValue, options);
    }
    bool setRequired(bool required) override { return wrapped_->setRequired(required); }

    bool hasOption(std::u16string_view option) const override {
        return wrapped_->hasOption(option);
    }
    std::u16string optionDisplayText(std::u16string_view option) const override {
        return wrapped_->optionDisplayText(option);
    }
    std::u16string optionValueName(std::u16string_view option) const override {
        return wrapped_->optionValueName(option);
    }
    void applyDeviceOptions(std::u16string_view kind, const std::vector<DWORD>& codes) override {
        wrapped_->applyDeviceOptions(kind, codes);
    }
    void applyPluginOptions(const WideStrings& names) override {
        wrapped_->applyPluginOptions(names);
    }
    bool enableCustomOption(std::u16string_view keyword, std::u16string_view baseKeyword,
                            std::u16string_view displayName) override {
        return wrapped_->enableCustomOption(keyword, baseKeyword, displayName);
    }

    bool isExtensionItem() const override { return wrapped_->isExtensionItem(); }

    // Takes over the actions of another filter of the same kind; false for another kind.
    virtual bool absorb(FilterItem& other) = 0;

protected:
    // Hidden and priority 0 describe only the filter's own base part; isHidden and priority still
    // ask the wrapped item.
    FilterItem(std::u16string name, ItemTable& table)
        : CapsItem({.name = std::move(name), .declaredHidden = true, .priority = 0}),
          table_(table) {}
    // Restores the filter alone; the item is still to be set.
    explicit FilterItem(RecordContext& record) : CapsItem(record), table_(record.table) {}

    // Must outlive the filter, which only refers to it.
    ItemTable& table_;

private:
    // Null until setWrappedItem, and the calls above don't check it. As the owner, a filter takes
    // the whole chain behind it along when it is destroyed.
    std::unique_ptr<CapsItem> wrapped_;
};

// The filter of one kind of action, with all those of its item. `Action` knows the word that its
// filter's record begins with.
template <class Action>
class ActionFilter : public FilterItem {
public:
    // The actions keep the order in which they are given.
    ActionFilter(std::u16string name, ItemTable& table, std::vector<Action> actions)
        : FilterItem(std::move(name), table), actions_(std::move(actions)) {}
    // The base is built before the members, so the common part is read before the actions, the
    // order in which serialize writes them.
    explicit ActionFilter(RecordContext& record)
        : FilterItem(record), actions_(record.readList([&] { return Action(record); })) {}

    // The other filter's actions go behind this one's: two that absorb three make five. The other
    // keeps only moved-from actions and shouldn't be used for them again. It must not be this
    // filter itself, since appending to the list while reading from it would invalidate the
    // iterators.
    bool absorb(FilterItem& other) override {
        auto* same = dynamic_cast<ActionFilter*>(&other);
        if (!same)
            return false;
        std::move(same->actions_.begin(), same->actions_.end(), std::back_inserter(actions_));
        return true;
    }

    // Writes the filter without the item that it wraps. The kind, the common part, the count and
    // the actions must stay in this order, as the reading side depends on it.
    void serialize(ByteStream& stream) const override {
        stream.writeWString(Action::filterKind);
        writeCommonItemRecord(stream);
        stream.writeU32(static_cast<DWORD>(actions_.size()));
        for (const Action& action : actions_)
            action.serialize(stream);
    }

protected:
    // This filter's own actions first, then the absorbed ones in the order of absorption.
    std::vector<Action> actions_;
};
