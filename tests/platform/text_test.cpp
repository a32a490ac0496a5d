/*
 * Checks the Win32 calls for text: code page conversion both ways, facts about locales, and
 * wsprintfW. The conversions mostly go through two helpers that compare whole strings; calls whose
 * flags, limits or errors matter are made directly. The error code is read right after the call
 * that failed, before another call can replace it.
 */
#include <platform/control.h>
#include <windows.h>

#include "support/platform_test.h"

namespace {

class TextTest : public PlatformTest {
protected:
    static std::u16string toWide(const std::string& text, UINT codePage) {
        // Without a buffer the call only counts. The explicit length keeps a closing zero out of
        // the result, and the second call must write as many units as were counted.
        const int size = MultiByteToWideChar(codePage, 0, text.data(), text.size(), nullptr, 0);
        std::u16string wide(size, 0);
        EXPECT_EQ(MultiByteToWideChar(codePage, 0, text.data(), text.size(), wide.data(), size),
                  size);
        return wide;
    }
    static std::string toBytes(const std::u16string& text, UINT codePage) {
        const int size = WideCharToMultiByte(codePage, 0, text.data(), text.size(), nullptr, 0,
                                             nullptr, nullptr);
        std::string bytes(size, 0);
        EXPECT_EQ(WideCharToMultiByte(codePage, 0, text.data(), text.size(), bytes.data(), size,
                                      nullptr, nullptr),
                  size);
        return bytes;
    }
};

TEST_F(TextTest, ConvertsCodePagesBothWays) {
    // Bytes and units differ in number: the row for 932 turns six bytes into four units, and the
    // one for CP_UTF8 seven bytes into three, two of them a surrogate pair.
    struct {
        UINT codePage;
        std::string bytes;
        std::u16string text;
    } const cases[] = {
        {862, "\x80\x9A", u"\u05D0\u05EA"},
        {874, "\xA1\x80", u"\u0E01\u20AC"},
        {932, "\x93\xFA\x41\xB1\x87\x40", u"\u65E5A\uFF71\u2460"},
        {936, "\xC4\xE3", u"\u4F60"},
        {949, "\xB0\xA1\x81\x41", u"\uAC00\uAC02"},
        {950, "\xA4\xA4", u"\u4E2D"},
        {1250, "\xB3", u"\u0142"},
        {1251, "\xDF", u"\u042F"},
        {1252, "\x80\x81\xE9", u"\u20AC\u0081\u00E9"},
        {1253, "\xE1", u"\u03B1"},
        {1254, "\xDD", u"\u0130"},
        {1255, "\xE0\xC7", u"\u05D0\u05B7"},
        {1256, "\xC7", u"\u0627"},
        {1257, "\xE0", u"\u0105"},
        {1258, "\xD0", u"\u0110"},
        {CP_UTF8, "\xE2\x82\xAC\xF0\x9F\x98\x80", u"\u20AC\U0001F600"},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(toWide(each.bytes, each.codePage), each.text) << each.codePage;
        EXPECT_EQ(toBytes(each.text, each.codePage), each.bytes) << each.codePage;
    }
}

TEST_F(TextTest, ReplacesWhatACodePageLacks) {
    // A question mark stands for a character, not for a unit: the surrogate pair gives one, so
    // five units become four bytes.
    EXPECT_EQ(toBytes(u"a\u65E5\U0001F600b", 1252), "a??b");
    BOOL usedDefault = FALSE;
    char byte;
    EXPECT_EQ(WideCharToMultiByte(1252, 0, u"\u65E5", 1, &byte, 1, "_", &usedDefault), 1);
    EXPECT_EQ(byte, '_');
    EXPECT_TRUE(usedDefault);
    EXPECT_EQ(toWide("a\xFF", CP_UTF8), u"a\uFFFD");
    WCHAR unit;
    // An overlong form of the slash. With the flag the call fails instead of putting U+FFFD in its
    // place.
    EXPECT_EQ(MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, "\xC0\xAF", 2, &unit, 1), 0);
    EXPECT_EQ(GetLastError(), ERROR_NO_UNICODE_TRANSLATION);
}

TEST_F(TextTest, CountsTheClosingZeroAndRefusesSmallBuffers) {
    WCHAR wide[4];
    // Length -1 reads up to the zero and counts it: one unit for 93 FA, one for the exclamation
    // mark, one for the zero.
    EXPECT_EQ(MultiByteToWideChar(932, 0, "\x93\xFA!", -1, nullptr, 0), 3);
    // A lead byte at the end doesn't swallow the zero.
    EXPECT_EQ(MultiByteToWideChar(932, 0, "a\x93", -1, wide, 4), 3);
    EXPECT_EQ(wide[2], u'\0');
    EXPECT_EQ(MultiByteToWideChar(1252, 0, "abc", 3, wide, 2), 0);
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    EXPECT_EQ(MultiByteToWideChar(7, 0, "abc", 3, wide, 4), 0);
    EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
}

TEST_F(TextTest, FollowsTheLocales) {
    // CP_THREAD_ACP goes by the user locale, here Japanese, where B1 is a half-width katakana;
    // CP_ACP goes by the system locale, here German, where it is the plus-minus sign.
    platform::setUserLocale(0x0411);
    platform::setSystemLocale(0x0407);
    EXPECT_EQ(toWide("\xB1", CP_THREAD_ACP), u"\uFF71");
    EXPECT_EQ(toWide("\xB1", CP_ACP), u"\u00B1");

    WCHAR text[4];
    DWORD country = 0;
    EXPECT_EQ(GetLocaleInfoW(LOCALE_SYSTEM_DEFAULT, LOCALE_SDECIMAL, text, 4), 2);
    EXPECT_EQ(text[0], u',');
    // The number is written as a DWORD into the text buffer, whose size counts in WCHARs: four
    // bytes are two units, which is also the answer.
    EXPECT_EQ(GetLocaleInfoW(LOCALE_SYSTEM_DEFAULT, LOCALE_ICOUNTRY | LOCALE_RETURN_NUMBER,
                             reinterpret_cast<WCHAR*>(&country), 2),
              2);
    EXPECT_EQ(country, 49u);
    EXPECT_EQ(GetLocaleInfoW(0x0409, LOCALE_IMEASURE, text, 4), 2);
    EXPECT_EQ(text[0], u'1');
    EXPECT_EQ(GetLocaleInfoW(0x7FFF, LOCALE_IMEASURE, text, 4), 0);
}

TEST_F(TextTest, FormatsNumbersAndTexts) {
    WCHAR text[64];
    // The 35 leaves out the closing zero. A precision cuts text, so %.2s makes cu of cut, and in
    // %03d the sign takes one of the three places.
    EXPECT_EQ(wsprintfW(text, u"%04x%04X|%d|%5d|%-3u|%03d|%s|%.2s|%%", 0xAB, 0xCDEF, -7, 42, 1, -5,
                        u"wide", u"cut"),
              35);
    EXPECT_EQ(std::u16string(text), u"00abCDEF|-7|   42|1  |-05|wide|cu|%");
}

}  // namespace
