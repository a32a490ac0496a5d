#include "foundation/text/text_conversion.h"

#include <windows.h>

#include <algorithm>
#include <array>

namespace {

struct LanguageCodePage {
    LANGID language;
    UINT codePage;
};

// Sorted by language. Hebrew has the OEM page: existing archives are written in it.
constexpr std::array<LanguageCodePage, 34> languageCodePages{{
    {0x0401, 1256}, {0x0404, 950},  {0x0405, 1250}, {0x0408, 1253}, {0x040D, 862},  {0x040E, 1250},
    {0x0411, 932},  {0x0412, 949},  {0x0415, 1250}, {0x0419, 1251}, {0x041E, 874},  {0x041F, 1254},
    {0x0429, 1256}, {0x042A, 1258}, {0x0801, 1256}, {0x0804, 936},  {0x0819, 1251}, {0x0C01, 1256},
    {0x0C04, 950},  {0x1001, 1256}, {0x1004, 936},  {0x1401, 1256}, {0x1404, 950},  {0x1801, 1256},
    {0x1C01, 1256}, {0x2001, 1256}, {0x2401, 1256}, {0x2801, 1256}, {0x2C01, 1256}, {0x3001, 1256},
    {0x3401, 1256}, {0x3801, 1256}, {0x3C01, 1256}, {0x4001, 1256},
}};

constexpr UINT westernCodePage = 1252;

bool isHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}
bool isLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}
bool isContinuation(BYTE byte) {
    return (byte & 0xC0) == 0x80;
}

// The character at the front of `text`, which is shortened by it; false for an invalid sequence.
// Encoded surrogates pass, as texts cut in the middle of a pair are stored that way.
bool takeUtf8Character(std::string_view& text, char32_t& character) {
    const auto byteAt = [&](std::size_t i) { return static_cast<BYTE>(text[i]); };
    const BYTE lead = byteAt(0);
    std::size_t length;
    char32_t smallest;
    if (lead < 0x80) {
        length = 1;
        smallest = 0;
        character = lead;
    } else if ((lead & 0xE0) == 0xC0) {
        length = 2;
        smallest = 0x80;
        character = lead & 0x1F;
    } else if ((lead & 0xF0) == 0xE0) {
        length = 3;
        smallest = 0x800;
        character = lead & 0x0F;
    } else if ((lead & 0xF8) == 0xF0) {
        length = 4;
        smallest = 0x10000;
        character = lead & 0x07;
    } else {
        return false;
    }
    if (text.size() < length)
        return false;
    for (std::size_t i = 1; i < length; ++i) {
        if (!isContinuation(byteAt(i)))
            return false;
        character = character << 6 | (byteAt(i) & 0x3F);
    }
    text.remove_prefix(length);
    return character >= smallest && character <= 0x10FFFF;
}

bool decodeUtf8(std::string_view text, std::u16string& result) {
    result.reserve(text.size());
    while (!text.empty()) {
        char32_t character;
        if (!takeUtf8Character(text, character))
            return false;
        if (character < 0x10000) {
            result += static_cast<WCHAR>(character);
        } else {
            result += static_cast<WCHAR>(0xD800 + ((character - 0x10000) >> 10));
            result += static_cast<WCHAR>(0xDC00 + (character & 0x3FF));
        }
    }
    return true;
}

}  // namespace

int decodeUtf8Strict(int byteCount, DWORD, const char* bytes, WCHAR* output, int capacity) {
    if (!bytes || byteCount < -1 || capacity < 0 || (capacity > 0 && !output))
        return 0;
    const std::string_view text = byteCount == -1
                                      ? std::string_view(bytes, std::string_view(bytes).size() + 1)
                                      : std::string_view(bytes, byteCount);
    try {
        std::u16string units;
        if (!decodeUtf8(text, units))
            return 0;
        const int count = static_cast<int>(units.size());
        if (capacity == 0)
            return count;
        if (capacity < count)
            return 0;
        std::copy(units.begin(), units.end(), output);
        return count;
    } catch (const std::bad_alloc&) {
        return 0;
    }
}

std::u16string utf8ToWide(std::string_view text) {
    try {
        std::u16string result;
        if (decodeUtf8(text, result))
            return result;
    } catch (const std::bad_alloc&) {
    }
    return {};
}

std::string wideToUtf8(std::u16string_view text) {
    try {
        std::string result;
        result.reserve(text.size());
        for (std::size_t i = 0; i < text.size(); ++i) {
            char32_t character = text[i];
            if (isHighSurrogate(character) && i + 1 < text.size() && isLowSurrogate(text[i + 1]))
                character = 0x10000 + ((character & 0x3FF) << 10) + (text[++i] & 0x3FF);
            else if (isHighSurrogate(character) || isLowSurrogate(character))
                return {};

            const auto continuation = [&](int shift) {
                result += static_cast<char>(0x80 | (character >> shift & 0x3F));
            };
            if (character < 0x80) {
                result += static_cast<char>(character);
            } else if (character < 0x800) {
                result += static_cast<char>(0xC0 | character >> 6);
                continuation(0);
            } else if (character < 0x10000) {
                result += static_cast<char>(0xE0 | character >> 12);
                continuation(6);
                continuation(0);
            } else {
                result += static_cast<char>(0xF0 | character >> 18);
                continuation(12);
                continuation(6);
                continuation(0);
            }
        }
        return result;
    } catch (const std::bad_alloc&) {
        return {};
    }
}

std::u16string multiByteToWide(const std::string& text, UINT codePage) {
    if (text.empty())
        return {};
    try {
        const int size = MultiByteToWideChar(codePage, 0, text.c_str(), -1, nullptr, 0);
        if (size <= 1)
            return {};
        std::u16string result(size, u'\0');
        if (MultiByteToWideChar(codePage, 0, text.c_str(), -1, result.data(), size) != size)
            return {};
        result.pop_back();
        return result;
    } catch (const std::bad_alloc&) {
        return {};
    }
}

std::string wideToMultiByte(const std::u16string& text, UINT codePage) {
    if (text.empty())
        return {};
    try {
        const int size =
            WideCharToMultiByte(codePage, 0, text.c_str(), -1, nullptr, 0, nullptr, nullptr);
        if (size <= 1)
            return {};
        std::string result(size, '\0');
        if (WideCharToMultiByte(codePage, 0, text.c_str(), -1, result.data(), size, nullptr,
                                nullptr) != size)
            return {};
        result.pop_back();
        return result;
    } catch (const std::bad_alloc&) {
        return {};
    }
}

UINT getUiCodePage() {
    const LANGID language = GetUserDefaultUILanguage();
    const auto found =
        std::ranges::lower_bound(languageCodePages, language, {}, &LanguageCodePage::language);
    return found != languageCodePages.end() && found->language == language ? found->codePage
                                                                           : westernCodePage;
}

unsigned trimInsertedTextToByteLimit(std::u16string& text, const std::u16string& previousText,
                                     unsigned byteLimit) {
    const UINT codePage = getUiCodePage();
    const std::size_t fullLength = text.size();
    // What was typed ends where the tail that both texts share begins.
    std::size_t editEnd =
        std::mismatch(text.rbegin(), text.rend(), previousText.rbegin(), previousText.rend())
            .first.base() -
        text.begin();

    while (editEnd > 0) {
        const std::size_t byteCount = wideToMultiByte(text, codePage).size();
        if (byteCount <= byteLimit)
            break;
        // No character has more than two bytes in these code pages, so this many have to go
        // before another conversion is worth while.
        const std::size_t surplus = (byteCount - byteLimit + 1) / 2;
        std::size_t begin = editEnd;
        while (begin > 0 && editEnd - begin < surplus)
            begin -= begin > 1 && text[begin - 1] == u'\n' && text[begin - 2] == u'\r' ? 2 : 1;
        text.erase(begin, editEnd - begin);
        editEnd = begin;
    }
    return static_cast<unsigned>(fullLength - text.size());
}
