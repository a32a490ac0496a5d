#pragma once

#include <optional>
#include <string>

#include "foundation/text/wide_regex.h"

// Type names that a regular expression matches as a whole. Nearly every pattern is a plain name,
// or a prefix as "Screen::.*", and those are compared without one.
// The pattern's text must outlive this.
class TypePattern {
public:
    // Throws std::runtime_error for a pattern that is none.
    explicit TypePattern(std::u16string_view pattern);

    bool matches(std::u16string_view typeName) const;

private:
    std::u16string_view literal_;
    bool isPrefix_ = false;
    std::optional<WideRegex> regex_;
};
