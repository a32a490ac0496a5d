#pragma once

#include "model/filter_item.h"

// Gives another item a value when its own item takes the trigger value. Both values may be
// computed names.
class ChainEntry {
public:
    static constexpr std::u16string_view filterKind = u"chainfilter";

    ChainEntry(std::u16string trigger, std::u16string target, std::u16string value,
               ItemReferences conditions);
    explicit ChainEntry(RecordContext& record);

    // Whether the value may be the trigger; a computed one has to be looked at when it counts.
    bool mayStartWith(std::u16string_view value) const;
    // True when the other item's value changed.
    bool apply(const ItemTable& table, const std::u16string& value);
    void serialize(ByteStream& stream) const;

private:
    std::u16string trigger_;
    std::u16string target_;
    std::u16string value_;
    ItemReferences conditions_;
};

class ChainFilter : public ActionFilter<ChainEntry> {
public:
    using ActionFilter::ActionFilter;

    // A deferred change starts no chains.
    bool setCurrentValue(std::u16string_view value, int mode) override;

private:
    // True when another item's value changed.
    bool startChains(const std::u16string& value);

    // The values whose chains are under way.
    WideStrings startedBy_;
};
