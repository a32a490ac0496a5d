/*
 * Checks the helpers for text, numbers, paths, dates, random ids, Base64 and regular expressions,
 * largely by comparing inputs with expected results. What depends on the user's language or locale
 * runs in TextTest, where a test sets the language or locale before it calls the helper, because
 * the same input gives another result under another setting. The remaining tests pass everything
 * the helper needs as arguments.
 */
#include <gtest/gtest.h>
#include <platform/control.h>

#include "foundation/files/paths.h"
#include "foundation/system/random_id.h"
#include "foundation/text/base64.h"
#include "foundation/text/date_time.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "foundation/text/wide_regex.h"
#include "support/platform_test.h"

namespace {

constexpr LANGID english = 0x0409;
constexpr LANGID german = 0x0407;
constexpr LANGID hebrew = 0x040D;
constexpr LANGID japanese = 0x0411;

TEST(Utf8, IsReadStrictly) {
    // One bad sequence empties the whole result, even after a good "A". C0 AF and E0 80 AF are
    // overlong forms of a slash, F0 8F BF BF is one of U+FFFF, and F4 90 80 80 lies beyond
    // U+10FFFF. An encoded surrogate is let through as a single unit.
    const struct {
        std::string bytes;
        std::u16string text;
    } cases[] = {
        {"\xC3\xA9", u"\u00e9"},
        {"\xC0\xAF", u""},
        {"\xE0\x80\xAF", u""},
        {"\xED\xA0\x80", std::u16string(1, 0xD800)},
        {"\xF0\x9F\x98\x80", u"\U0001F600"},
        {"\xF0\x8F\xBF\xBF", u""},
        {"\xF4\x90\x80\x80", u""},
        {"\xFF", u""},
        {"A\x80", u""},
        {"A\xE2\x82", u""},
        {std::string("A\0B", 3), std::u16string(u"A\0B", 3)},
    };
    for (const auto& test : cases)
        EXPECT_EQ(utf8ToWide(test.bytes), test.text) << testing::PrintToString(test.bytes);
}

TEST(Utf8, LowLevelDecoderCountsAndConverts) {
    WCHAR units[3] = {u'x', u'x', u'x'};
    // A length of -1 means up to and including the closing null, so "AB" needs 3 units. A buffer
    // of 2 gives 0 and leaves the first unit as it was.
    EXPECT_EQ(decodeUtf8Strict(-1, 0, "AB", nullptr, 0), 3);
    EXPECT_EQ(decodeUtf8Strict(-1, 0, "AB", units, 2), 0);
    EXPECT_EQ(units[0], u'x');
    EXPECT_EQ(decodeUtf8Strict(-1, 0, "AB", units, 3), 3);
    EXPECT_EQ(units[2], 0);
    EXPECT_EQ(decodeUtf8Strict(-2, 0, "AB", units, 3), 0);
}

TEST(Utf8, LoneSurrogatesAreNotWritten) {
    EXPECT_EQ(wideToUtf8(u"\u20ac\U0001F600"), "\xE2\x82\xAC\xF0\x9F\x98\x80");
    // A single lone surrogate empties the whole result, the "a" before it included. The next line
    // has both halves, but in the wrong order, so they form no pair.
    EXPECT_EQ(wideToUtf8(std::u16string{u'a', 0xD800}), "");
    EXPECT_EQ(wideToUtf8(std::u16string{0xDC00, 0xD800}), "");
}

class TextTest : public PlatformTest {};

TEST_F(TextTest, CodePagesFollowTheUserInterface) {
    const std::pair<LANGID, UINT> cases[] = {
        {english, 1252}, {german, 1252}, {0x0C0C, 1252}, {hebrew, 862}, {japanese, 932}};
    for (const auto& [language, codePage] : cases) {
        platform::setUserInterfaceLanguage(language);
        EXPECT_EQ(getUiCodePage(), codePage) << language;
    }
    EXPECT_EQ(multiByteToWide("\xE9", 1252), u"\u00e9");
    // Four bytes go in, but the result ends at the null among them.
    EXPECT_EQ(multiByteToWide(std::string("ab\0c", 4), 1252), u"ab");
    // Code page 932 has no euro sign, so a question mark takes its place.
    EXPECT_EQ(wideToMultiByte(u"\u65e5\u20ac", 932), "\x93\xFA?");
}

TEST_F(TextTest, TypedTextIsCutToItsByteLimit) {
    const struct {
        LANGID language;
        std::u16string text;
        std::u16string previous;
        unsigned limit;
        std::u16string kept;
    } cases[] = {
        {english, u"abXYZc", u"abc", 4, u"abXc"},
        {english, u"abXYZc", u"abc", 5, u"abXYc"},
        {english, u"abXYZc", u"abc", 6, u"abXYZc"},
        {english, u"ab\r\n", u"ab", 2, u"ab"},
        {english, u"ab\r\n", u"ab", 3, u"ab"},
        {english, u"Xabc", u"abc", 2, u"abc"},
        {english, std::u16string(100000, u'x'), u"", 10, u"xxxxxxxxxx"},
        {japanese, u"a\u65e5\u65e5b", u"ab", 5, u"a\u65e5b"},
        {japanese, u"a\u65e5zb", u"ab", 3, u"ab"},
    };
    for (const auto& test : cases) {
        platform::setUserInterfaceLanguage(test.language);
        std::u16string text = test.text;
        // The return value is the number of characters taken out, not of bytes.
        EXPECT_EQ(trimInsertedTextToByteLimit(text, test.previous, test.limit),
                  test.text.size() - test.kept.size());
        EXPECT_EQ(text, test.kept);
    }
}

TEST_F(TextTest, NumbersAreWrittenAsTheUserDoes) {
    platform::setUserLocale(german);
    // The second argument is the number of decimals kept in the integer, so 1,25 with 2 becomes
    // 125. A point is understood as well as the German comma, and a unit behind the number is
    // ignored.
    EXPECT_EQ(parseDouble(u"1,25", 2), 125);
    EXPECT_EQ(parseDouble(u" 1.25 mm", 2), 125);
    // -0.25 with one decimal is -2.5, and halves are rounded away from zero.
    EXPECT_EQ(parseDouble(u"-0.25", 1), -3);
    EXPECT_EQ(parseDouble(u"2,5", 0), 3);
    EXPECT_EQ(parseDouble(u"12e", 0), 12);
    EXPECT_EQ(parseDouble(u"inf", 0), 0);
    EXPECT_EQ(parseDouble(u"", 3), 0);
    // Values beyond the range of an int end at its limits instead of wrapping round.
    EXPECT_EQ(parseDouble(u"99999999999", 2), 2147483647);
    EXPECT_EQ(parseDouble(u"-1e999", 0), -2147483647 - 1);
    EXPECT_EQ(parseDouble(u"1e-999", 0), 0);
    EXPECT_EQ(formatDouble(125, 2), u"1,25");
    EXPECT_EQ(formatDouble(-5, 1), u"-0,5");
    EXPECT_EQ(formatDouble(-5, 0), u"-5");
}

TEST(Strings, AreSplitAndJoined) {
    EXPECT_EQ(splitString(u"a;;b", u";"), (WideStrings{u"a", u"", u"b"}));
    EXPECT_EQ(splitString(u"a;", u";"), (WideStrings{u"a", u""}));
    // With true the empty part at the end is dropped, so an empty text yields no parts, where it
    // otherwise yields one empty part.
    EXPECT_EQ(splitString(u"a;", u";", true), WideStrings{u"a"});
    EXPECT_EQ(splitString(u"", u";"), WideStrings{u""});
    EXPECT_EQ(splitString(u"", u";", true), WideStrings{});
    EXPECT_EQ(joinStrings({u"a", u"b"}, u", "), u"a, b");
    EXPECT_EQ(truncateAtAnyOf(u"key:value;x", u";"), u"key:value");
    // Only the ASCII letter is raised; the accented ones stay as they are.
    EXPECT_EQ(toUpperString(u"a\u00e9\u0101"), u"A\u00e9\u0101");
    EXPECT_EQ(makeQuotedPairList({{u"a", u"1"}, {u"b", u"\""}}), u"{\"a\":\"1\",\"b\":\"\\\"\"}");
    EXPECT_EQ(makeQuotedPairList({}), u"");
}

TEST(Strings, NumbersAreReadAsFarAsTheyGo) {
    EXPECT_EQ(parseInt(u" \t-12x"), -12);
    EXPECT_EQ(parseInt(u"+7"), 7);
    EXPECT_EQ(parseInt(u"x1"), 0);
    EXPECT_EQ(parseInt(u"99999999999999999999999"), 2147483647);
    EXPECT_EQ(parseInt(u"-99999999999999999999999"), -2147483647 - 1);
    EXPECT_EQ(toWideNumber(-30), u"-30");
    EXPECT_EQ(parseWholeNumber(u"-0120"), -120);
    // Unlike parseInt, this takes a text only if all of it is the number. Leading blanks, trailing
    // letters, a bare sign and overflow yield no value.
    for (const WCHAR* const text : {u"", u"-", u"1x", u" 1", u"1.5", u"9999999999999999999"})
        EXPECT_FALSE(parseWholeNumber(text));
}

TEST(Paths, AreTakenApartAndResolved) {
    EXPECT_EQ(appendPathSeparator(u"C:\\a", u'\\'), u"C:\\a\\");
    EXPECT_EQ(appendPathSeparator(u"C:\\a\\", u'\\'), u"C:\\a\\");
    // An empty path stays empty, since a separator alone would mean the root.
    EXPECT_EQ(appendPathSeparator(u"", u'\\'), u"");
    EXPECT_EQ(splitPathAtLastSeparator(u"a\\b\\c.txt", u'\\'),
              std::pair(std::u16string(u"a\\b"), std::u16string(u"c.txt")));
    // Without a separator the whole text is the first part.
    EXPECT_EQ(splitPathAtLastSeparator(u"c.txt", u'\\').first, u"c.txt");

    // The base counts as a folder with or without a slash at its end. A leading slash starts again
    // from the top, a ".." that would climb above the top is dropped, and backslashes become
    // slashes.
    const std::u16string relativeCases[][3] = {
        {u"lua/gui/", u"../common/util", u"lua/common/util"},
        {u"a/b", u"/x/y", u"x/y"},
        {u"a", u"../../b", u"b"},
        {u"a/b", u"c/", u"a/b/c/"},
        {u"a\\b", u"./c", u"a/b/c"},
    };
    for (const auto& [base, relative, resolved] : relativeCases)
        EXPECT_EQ(resolveRelativePath(base, relative), resolved);
}

TEST(Paths, ANameIsNeverMoreThanOneFolder) {
    // A replaced character becomes an underscore and its hexadecimal code: 5C for the backslash,
    // 3A for the colon.
    EXPECT_EQ(escapeFileName(u"Office Printer\\Floor:1"), u"Office Printer_5CFloor_3A1");
    EXPECT_EQ(escapeFileName(u"a_b.c"), u"a_b.c");
    // Dots are kept inside a name, but a name of dots alone would mean a folder.
    EXPECT_EQ(escapeFileName(u".."), u"_2E_2E");

    for (const std::u16string_view safe : {u"", u"gui/main", u"a..b\\c.json", u"./a", u".hidden"})
        EXPECT_TRUE(isSafeRelativePath(safe)) << testing::PrintToString(safe);
    // A ".." is refused wherever it is a whole part, even if the path would end up inside again,
    // and also with a blank behind it. Within a longer name, as in "a..b", it is accepted.
    for (const std::u16string_view unsafe :
         {u"..", u"a/../../b", u"a\\..", u".. /a", u"/a", u"\\\\server\\a", u"C:a", u"a:b"})
        EXPECT_FALSE(isSafeRelativePath(unsafe)) << testing::PrintToString(unsafe);
}

TEST(DateTime, IsFormatted) {
    EXPECT_EQ((DateTime{2024, 1, 5, 9, 30, 7}).formatDateTime(), u"2024-01-05 09:30:07");
    // The compact form pads a short year with a blank rather than a zero.
    EXPECT_EQ((DateTime{999, 12, 31, 0, 0, 0}).formatDateTimeCompact(), u" 9991231000000");
}

TEST(RandomId, HasUpToSixDigits) {
    EXPECT_EQ(formatBase36(0), u"0");
    EXPECT_EQ(formatBase36(35), u"z");
    // 36 is 1 * 36 + 0, the first value with two digits.
    EXPECT_EQ(formatBase36(36), u"10");
    RandomIdSource source;
    const std::u16string first = source.makeRandomId();
    EXPECT_LE(first.size(), 6u);
    EXPECT_NE(first, source.makeRandomId());
}

TEST(Base64, GoesThereAndBack) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"\xFF\xFE\xFD\xFC", "//79/A=="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(base64EncodeString(bytes), text);
        EXPECT_EQ(base64DecodeString(text), bytes);
    }
}

TEST(Base64, DecodesWhatOthersWrite) {
    EXPECT_EQ(base64DecodeString("YWI"), "ab");
    EXPECT_EQ(base64DecodeString("YWJjZA==garbage"), "abcd");
    // The brace is outside the alphabet: from there on the group counts as zeros, so the j is lost
    // but three bytes are still written.
    EXPECT_EQ(base64DecodeString("YW}j"), std::string("a`\0", 3));
    // Z stands for 25, whose six bits give 25 * 4 = 100, the letter d. The other two bytes of its
    // group are zeros.
    EXPECT_EQ(base64DecodeString("YWJjZ"), std::string("abcd\0\0", 6));
    // A refused text must leave the target untouched, so it starts with something recognisable.
    Bytes kept{1, 2};
    EXPECT_FALSE(base64Decode("YW Jj", kept));
    EXPECT_FALSE(base64Decode("YWJ\xC3", kept));
    EXPECT_EQ(kept, (Bytes{1, 2}));
}

TEST(WideRegex, MatchesWholeTexts) {
    const WideRegex accessKey(u"^(.*)[(]\\&[[:alnum:]][)](.*)$");
    // The result holds the whole text first, then the two groups. The access key is in no group
    // and is left out.
    EXPECT_EQ(accessKey.match(u"\u5370\u5237(&P)..."),
              (WideStrings{u"\u5370\u5237(&P)...", u"\u5370\u5237", u"..."}));
    EXPECT_EQ(accessKey.match(u"Print"), std::nullopt);
    EXPECT_TRUE(WideRegex(u"Screen::.*").matches(u"Screen::PropertyPage"));
    EXPECT_FALSE(WideRegex(u"Screen::.*").matches(u"A Screen::PropertyPage"));
    EXPECT_TRUE(WideRegex(u"\\d+\\s[^\\w]x{2,3}").matches(u"12\t-xxx"));
    EXPECT_TRUE(WideRegex(u".*b").matches(u"a\nb"));
    EXPECT_TRUE(WideRegex(u"(?i)[a-c]D").matches(u"Bd"));
    EXPECT_TRUE(WideRegex(u"[[:alpha:]]+").matches(u"\u00dcber\u0416"));
    // U+0141 ends in the byte 0x41, which is "A", so comparing low bytes only would match here.
    EXPECT_FALSE(WideRegex(u"\u0141").matches(u"A"));
    EXPECT_THROW(WideRegex(u"(a"), std::runtime_error);
}

}  // namespace
