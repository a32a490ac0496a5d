#include "model/chain_filter.h"

#include <algorithm>

#include "foundation/system/scope_guard.h"
#include "model/computed_names.h"

ChainEntry::ChainEntry(std::u16string trigger, std::u16string target, std::u16string value,
                       ItemReferences conditions)
    : trigger_(std::move(trigger)),
      target_(std::move(target)),
      value_(std::move(value)),
      conditions_(std::move(conditions)) {}

ChainEntry::ChainEntry(RecordContext& record)
    : trigger_(record.stream.requireWString()),
      target_(record.stream.requireWString()),
      value_(record.stream.requireWString()),
      conditions_(readItemReferences(record)) {}

void ChainEntry::serialize(ByteStream& stream) const {
    stream.writeWString(trigger_);
    stream.writeWString(target_);
    stream.writeWString(value_);
    serializeConditions(stream, conditions_);
}

bool ChainEntry::mayStartWith(std::u16string_view value) const {
    return value == trigger_ || isComputedName(trigger_);
}

bool ChainEntry::apply(const ItemTable& table, const std::u16string& value) {
    const WideStrings triggers = resolveComputedItemNames(&table, trigger_, nullptr);
    if (std::find(triggers.begin(), triggers.end(), value) == triggers.end() ||
        !allHold(conditions_))
        return false;
    const WideStrings values = resolveComputedItemNames(&table, value_, nullptr);
    CapsItem* target = table.find(target_);
    if (!target || values.empty())
        return false;
    const std::u16string before = target->currentValue();
    target->setCurrentValue(values.front(), SetNow);
    return target->currentValue() != before;
}

bool ChainFilter::setCurrentValue(std::u16string_view newValue, int mode) {
    if (mode != SetNow)
        return FilterItem::setCurrentValue(newValue, mode);
    const std::u16string before = currentValue();
    if (!FilterItem::setCurrentValue(newValue, mode))
        return false;

    // A rule may have put another value in the new one's place.
    const std::u16string value = currentValue();
    ActionCascade& cascade = table_.cascade();
    if (!cascade.isUnderWay())
        table_.evaluateAllItems();
    else if (value != before)
        cascade.markOutdated();
    if (std::none_of(actions_.begin(), actions_.end(),
                     [&](const ChainEntry& chain) { return chain.mayStartWith(value); }))
        return true;
    if (cascade.isEvaluating())
        cascade.startLater([this, value] {
            if (startChains(value))
                table_.cascade().markOutdated();
        });
    else
        startChains(value);
    return true;
}

bool ChainFilter::startChains(const std::u16string& value) {
    ActionCascade& cascade = table_.cascade();
    const ActionCascade::Step step(cascade);
    // The chains may lead back to this item.
    if (std::find(startedBy_.begin(), startedBy_.end(), value) != startedBy_.end() ||
        !cascade.startChains())
        return false;
    startedBy_.push_back(value);
    const ScopeGuard ended([this] { startedBy_.pop_back(); });
    bool changed = false;
    for (ChainEntry& chain : actions_) {
        if (!chain.mayStartWith(value))
            continue;
        // The conditions are about a table that knows all that was set before.
        if (cascade.isOutdated())
            table_.evaluateAllItems();
        changed |= chain.apply(table_, value);
    }
    return changed;
}
