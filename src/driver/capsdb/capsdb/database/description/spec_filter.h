#pragma once

#include <map>
#include <memory>

#include "foundation/system/basic_types.h"

// The options that the shared description knows for its items.
class SpecFilter {
public:
    using OptionNames = std::map<std::u16string, WideStrings, std::less<>>;

    explicit SpecFilter(OptionNames names) : names_(std::move(names)) {}

    // Null for an item that isn't limited.
    const WideStrings* optionsOf(std::u16string_view itemName) const;
    // As a compressed blob.
    Bytes serialize() const;

private:
    OptionNames names_;
};

// Both answer null when the bytes can't be read.
std::unique_ptr<SpecFilter> createSpecFilterFromDescription(const Bytes& sharedDescription);
std::unique_ptr<SpecFilter> createSpecFilterFromData(const Bytes& blob);
