#include "foundation/text/base64.h"

namespace {

constexpr std::string_view alphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// Ends a text like "=" does.
constexpr char stopMark = '}';

}  // namespace

std::string base64Encode(const Bytes& bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
        const unsigned group =
            bytes[i] << 16 | (count > 1 ? bytes[i + 1] << 8 : 0) | (count > 2 ? bytes[i + 2] : 0);
        text += alphabet[group >> 18];
        text += alphabet[group >> 12 & 63];
        text += count > 1 ? alphabet[group >> 6 & 63] : '=';
        text += count > 2 ? alphabet[group & 63] : '=';
    }
    return text;
}

std::string base64EncodeString(const std::string& bytes) {
    return base64Encode(Bytes(bytes.begin(), bytes.end()));
}

bool base64Decode(const std::string& text, Bytes& bytes) {
    const std::string_view encoded = std::string_view(text).substr(0, text.find('='));
    Bytes digits((encoded.size() + 3) / 4 * 4);
    for (std::size_t i = 0; i < encoded.size() && encoded[i] != stopMark; ++i) {
        const std::size_t digit = alphabet.find(encoded[i]);
        if (digit == alphabet.npos)
            return false;
        digits[i] = static_cast<BYTE>(digit);
    }

    bytes.clear();
    for (std::size_t i = 0; i < digits.size(); i += 4) {
        const unsigned group =
            digits[i] << 18 | digits[i + 1] << 12 | digits[i + 2] << 6 | digits[i + 3];
        bytes.push_back(static_cast<BYTE>(group >> 16));
        bytes.push_back(static_cast<BYTE>(group >> 8));
        bytes.push_back(static_cast<BYTE>(group));
    }
    // One digit left over is no byte, but the texts in use count on its whole group.
    const std::size_t rest = encoded.size() % 4;
    if (rest >= 2)
        bytes.erase(bytes.end() - (4 - rest), bytes.end());
    return true;
}

std::string base64DecodeString(const std::string& text) {
    Bytes bytes;
    base64Decode(text, bytes);
    return {bytes.begin(), bytes.end()};
}
