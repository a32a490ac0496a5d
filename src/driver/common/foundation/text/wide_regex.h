#pragma once

#include <memory>
#include <optional>

#include "foundation/system/basic_types.h"

// A regular expression (ECMAScript syntax, "." matches line breaks too) over wide text.
class WideRegex {
public:
    // Throws std::runtime_error for a pattern that is none.
    explicit WideRegex(std::u16string_view pattern);
    ~WideRegex();
    WideRegex(WideRegex&&) noexcept;
    WideRegex& operator=(WideRegex&&) noexcept;

    // Whether the whole text matches.
    bool matches(std::u16string_view text) const;
    // The whole text and its groups, a group that took no part being empty; nothing when the
    // whole text doesn't match.
    std::optional<WideStrings> match(std::u16string_view text) const;

private:
    struct Compiled;
    std::unique_ptr<Compiled> compiled_;
};
