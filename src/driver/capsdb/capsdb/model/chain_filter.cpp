#include "model/chain_filter.h"

#include "model/computed_names.h"

ChainEntry::ChainEntry(std::u16string trigger, std::u16string target, std::u16string value,
                       ActionConditions conditions)
    : trigger_(std::move(trigger)),
      target_(std::move(target)),
      value_(std::move(value)),
      conditions_(std::move(conditions)) {}

ChainEntry::ChainEntry(RecordContext& record)
    : trigger_(record.stream.requireWString()),
      target_(record.stream.requireWString()),
      value_(record.stream.requireWString()),
      conditions_(record) {}

void ChainEntry::serialize(ByteStream& stream) const {
    stream.writeWString(trigger_);
    stream.writeWString(target_);
    stream.writeWString(value_);
    conditions_.serialize(stream);
}

bool ChainEntry::mayStartWith(std::u16string_view value) const {
    return value == trigger_ || isComputedName(trigger_);
}

bool ChainEntry::apply(const ItemTable& table, const std::u16string& value) {
    const WideStrings triggers = resolveComputedItemNames(&table, trigger_, nullptr);
    if (std::find(triggers.begin(), triggers.end(), value) == triggers.end() || !conditions_.hold())
        return false;
    const WideStrings values = resolveComputedItemNames(&table, value_, nullptr);
    CapsItem* target = table.find(target_);
    return target && !values.empty() && target->setCurrentValue(values.front(), SetNow);
}

bool ChainFilter::setCurrentValue(std::u16string_view newValue, int mode) {
    // The text may be another item's, which the chains change.
    const std::u16string value(newValue);
    if (!FilterItem::setCurrentValue(value, mode))
        return false;
    if (mode == SetNow)
        startChains(value);
    return true;
}

void ChainFilter::startChains(const std::u16string& value) {
    ActionCascade& cascade = table_.cascade();
    const bool mayStart = std::any_of(actions_.begin(), actions_.end(),
                                      [&](const ChainEntry& e) { return e.mayStartWith(value); });
    // The chains may lead back to this item. What another action changes needs an evaluation of its
    // own only when it sets off more.
    if (std::find(startedBy_.begin(), startedBy_.end(), value) != startedBy_.end() ||
        (cascade.isUnderWay() && !mayStart))
        return;

    const ActionCascade::Step step(cascade);
    if (!cascade.startChains())
        return;
    startedBy_.push_back(value);
    const struct Started {
        WideStrings& values;
        ~Started() { values.pop_back(); }
    } started{startedBy_};
    // The conditions of the chains are about a table that knows the new value.
    table_.evaluateAllItems();
    for (ChainEntry& chain : actions_)
        chain.apply(table_, value);
}
