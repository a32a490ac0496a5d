/*
 * Converts text between UTF-8 and 16-bit units, one character at a time. On the way there
 * takeCharacter cuts characters off a view and toWide splits those above 0xFFFF into surrogate
 * pairs; on the way back toUtf8 joins pairs and appendUtf8 writes the bytes. Neither way refuses a
 * lone surrogate, which travels as three bytes; replaceLoneSurrogates is the separate step that
 * removes them.
 */
#include "text/utf.h"

#include <cstdint>

namespace platform {

namespace {

bool isHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit < 0xDC00;
}
bool isLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit < 0xE000;
}

void appendUtf8(std::string& text, char32_t value) {
    if (value < 0x80) {
        text += static_cast<char>(value);
        return;
    }
    // For 0x20AC two bytes follow: the lead is 0xE0 | 2 = 0xE2, then come 0x82 and 0xAC.
    int following = value < 0x800 ? 1 : value < 0x10000 ? 2 : 3;
    static constexpr std::uint8_t leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(leads[following] | (value >> (6 * following)));
    while (following--)
        text += static_cast<char>(0x80 | ((value >> (6 * following)) & 0x3F));
}

// One character or lone surrogate from the text's start, which it cuts off.
char32_t takeCharacter(std::string_view& text) {
    auto byte = [&](std::size_t index) { return static_cast<std::uint8_t>(text[index]); };
    const std::uint8_t lead = byte(0);
    // 0 marks bytes that can't begin a character: continuation bytes, 0xC0 and 0xC1, which could
    // only begin overlong forms, and those from 0xF5 on, beyond 0x10FFFF.
    const std::size_t length = lead < 0x80   ? 1
                               : lead < 0xC2 ? 0
                               : lead < 0xE0 ? 2
                               : lead < 0xF0 ? 3
                               : lead < 0xF5 ? 4
                                             : 0;
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    static constexpr std::uint8_t leadBits[] = {0, 0x7F, 0x1F, 0x0F, 0x07};
    std::size_t used = 1;
    char32_t value = lead & leadBits[length];
    while (used < length && used < text.size() && (byte(used) & 0xC0) == 0x80)
        value = value << 6 | (byte(used++) & 0x3F);
    // The smallest value for each length refuses overlong forms: E0 80 80 gives 0, below 0x800.
    const bool isValid =
        length != 0 && used == length && value >= smallest[length] && value <= 0x10FFFF;
    // A failure costs one byte, so toWide still moves on and no good character is swallowed: E2 82
    // 41 becomes two invalidCharacter and an A.
    text.remove_prefix(isValid ? length : 1);
    return isValid ? value : invalidCharacter;
}

}  // namespace

std::u16string toWide(std::string_view text) {
    std::u16string wide;
    wide.reserve(text.size());
    while (!text.empty()) {
        char32_t value = takeCharacter(text);
        if (value >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10: 0x1F600 becomes 0xD83D and 0xDE00.
            wide += static_cast<char16_t>(0xD7C0 + (value >> 10));
            value = 0xDC00 | (value & 0x3FF);
        }
        wide += static_cast<char16_t>(value);
    }
    return wide;
}

std::string toUtf8(std::u16string_view text) {
    std::string narrow;
    narrow.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t value = text[i];
        if (isHighSurrogate(value) && i + 1 < text.size() && isLowSurrogate(text[i + 1]))
            value = 0x10000 + ((value & 0x3FF) << 10) + (text[++i] & 0x3FF);
        appendUtf8(narrow, value);
    }
    return narrow;
}

bool replaceLoneSurrogates(std::u16string& text) {
    bool found = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (isHighSurrogate(text[i]) && i + 1 < text.size() && isLowSurrogate(text[i + 1])) {
            ++i;
        } else if (isHighSurrogate(text[i]) || isLowSurrogate(text[i])) {
            text[i] = invalidCharacter;
            found = true;
        }
    }
    return found;
}

}  // namespace platform
