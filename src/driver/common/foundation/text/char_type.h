#pragma once

#include <windef.h>

#include <optional>
#include <string>
#include <string_view>

// The characters that a text item takes, as a word such as "alphanumeric" describes them,
// optionally with extra ones allowed or forbidden: "alphabet;0x2D,^0x41". Fields and items share
// it, so that what can be typed can be stored.
class CharType {
public:
    // Takes every character.
    CharType() = default;
    // None for a text that is no description.
    static std::optional<CharType> parse(std::u16string_view description);

    bool accepts(WCHAR character) const;

private:
    // Null for every character.
    bool (*isOfClass_)(WCHAR character) = nullptr;
    std::u16string allowed_;
    std::u16string forbidden_;
};
