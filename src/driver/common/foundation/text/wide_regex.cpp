/*
 * Compiles patterns over 16-bit text with Boost.Xpressive and matches whole texts against them.
 * The compiler asks WideRegexTraits for class names, digit values and case, and the traits sort
 * single code units through classesOf, which answers a set of CharacterClass bits. The compiled
 * regex sits behind compiled_, which keeps the library's templates out of the header. Classes and
 * case follow the tables here, not a locale.
 */
#include "foundation/text/wide_regex.h"

#include <boost/xpressive/traits/null_regex_traits.hpp>
#include <boost/xpressive/xpressive_dynamic.hpp>

namespace {

namespace xpressive = boost::xpressive;

// Each basic class is one bit, so a unit can be in several classes and a name can stand for a
// union of them.
enum CharacterClass : int {
    Digit = 1,
    HexDigit = 2,
    Lower = 4,
    Upper = 8,
    OtherLetter = 16,
    Underscore = 32,
    Blank = 64,
    LineBreak = 128,
    OtherSpace = 256,
    Control = 512,
    Punctuation = 1024,
    Letter = Lower | Upper | OtherLetter,
    Space = Blank | LineBreak | OtherSpace,
};

struct ClassName {
    std::u16string_view name;
    int classes;
};

// A unit belongs to a name when they share at least one bit. Tab is Blank and Control, so "print"
// takes it as well as "cntrl".
constexpr ClassName classNames[] = {
    {u"alnum", Letter | Digit},
    {u"alpha", Letter},
    {u"blank", Blank},
    {u"cntrl", Control},
    {u"d", Digit},
    {u"digit", Digit},
    {u"graph", Letter | Digit | Punctuation},
    {u"lower", Lower},
    {u"newline", LineBreak},
    {u"print", Letter | Digit | Punctuation | Blank},
    {u"punct", Punctuation},
    {u"s", Space},
    {u"space", Space},
    {u"upper", Upper},
    {u"w", Letter | Digit | Underscore},
    {u"xdigit", HexDigit},
};

// Letters beyond ASCII of the languages that the driver speaks.
constexpr struct {
    // Both ends belong to the range. The gaps at 0x00D7 and 0x00F7 leave out the multiplication
    // and division signs. Surrogates lie in no range, so a character of two units has no class.
    WCHAR first;
    WCHAR last;
} otherLetters[] = {
    {0x00C0, 0x00D6}, {0x00D8, 0x00F6}, {0x00F8, 0x024F}, {0x0386, 0x0386}, {0x0388, 0x0481},
    {0x048A, 0x0556}, {0x0561, 0x0587}, {0x05D0, 0x05EA}, {0x0620, 0x064A}, {0x066E, 0x06D3},
    {0x0E01, 0x0E30}, {0x0E40, 0x0E46}, {0x1E00, 0x1FFC}, {0x3041, 0x3096}, {0x30A1, 0x30FE},
    {0x3400, 0x9FFF}, {0xAC00, 0xD7A3}, {0xF900, 0xFAFF}, {0xFF21, 0xFF3A}, {0xFF41, 0xFF5A},
    {0xFF66, 0xFFDC},
};

int classesOf(WCHAR unit) {
    if (unit >= u'0' && unit <= u'9')
        return Digit | HexDigit;
    if (unit >= u'a' && unit <= u'z')
        return unit <= u'f' ? Lower | HexDigit : Lower;
    if (unit >= u'A' && unit <= u'Z')
        return unit <= u'F' ? Upper | HexDigit : Upper;
    if (unit == u' ' || unit == 0x00A0 || unit == 0x3000)
        return Blank;
    if (unit == u'\t')
        return Blank | Control;
    if (unit == u'\n' || unit == u'\r' || unit == u'\f')
        return LineBreak | Control;
    if (unit == u'\v')
        return OtherSpace | Control;
    // Has to come before the control range: 0x0085 lies between 0x7F and 0xA0 and would count as
    // Control there.
    if (unit == 0x0085 || unit == 0x2028 || unit == 0x2029)
        return LineBreak;
    if (unit < 0x20 || (unit >= 0x7F && unit < 0xA0))
        return Control;
    if (unit == u'_')
        return Underscore | Punctuation;
    if (unit < 0x7F)
        return Punctuation;
    for (const auto& range : otherLetters)
        if (unit >= range.first && unit <= range.last)
            return OtherLetter;
    return 0;
}

// The library has traits for char and wchar_t only; these know the character classes and, for
// "(?i)", the case of ASCII letters.
struct WideRegexTraits : xpressive::null_regex_traits<WCHAR> {
    static WCHAR translate_nocase(WCHAR unit) {
        return unit >= u'A' && unit <= u'Z' ? static_cast<WCHAR>(unit + 0x20) : unit;
    }
    // The ends are compared as given, so the unit is tried in both cases: for A to F and the unit
    // c, c is outside but C is inside.
    static bool in_range_nocase(WCHAR first, WCHAR last, WCHAR unit) {
        const WCHAR lower = translate_nocase(unit);
        const WCHAR upper =
            lower >= u'a' && lower <= u'z' ? static_cast<WCHAR>(lower - 0x20) : lower;
        return in_range(first, last, lower) || in_range(first, last, upper);
    }
    // Without regard to case, "lower" and "upper" both become Lower | Upper; otherwise
    // "(?i)[[:upper:]]" would refuse "a". An unknown name gives 0, which shares no bit with a
    // unit.
    template <class Iterator>
    static char_class_type lookup_classname(Iterator begin, Iterator end, bool ignoreCase) {
        const std::u16string name(begin, end);
        for (const ClassName& known : classNames)
            if (known.name == name)
                return ignoreCase && (known.classes == Lower || known.classes == Upper)
                           ? Lower | Upper
                           : known.classes;
        return 0;
    }
    static bool isctype(WCHAR unit, char_class_type classes) {
        return (classesOf(unit) & classes) != 0;
    }
    // The digit's value, or -1 when the radix doesn't have it: C becomes c, 0x63 - 0x61 + 10 = 12,
    // which is valid in radix 16 and -1 in radix 10.
    static int value(WCHAR unit, int radix) {
        int digit = -1;
        if (unit >= u'0' && unit <= u'9')
            digit = unit - u'0';
        else if (isctype(unit, HexDigit))
            digit = translate_nocase(unit) - u'a' + 10;
        return digit < radix ? digit : -1;
    }
};

using Iterator = std::u16string_view::const_iterator;

}  // namespace

struct WideRegex::Compiled {
    xpressive::basic_regex<Iterator> regex;
};

WideRegex::WideRegex(std::u16string_view pattern)
    : compiled_(new Compiled{xpressive::regex_compiler<Iterator, WideRegexTraits>().compile(
          pattern.begin(), pattern.end())}) {}

// Defined here because unique_ptr needs the complete Compiled to delete it. A moved-from object
// holds no regex and must be assigned to before it matches again.
WideRegex::~WideRegex() = default;
WideRegex::WideRegex(WideRegex&&) noexcept = default;
WideRegex& WideRegex::operator=(WideRegex&&) noexcept = default;

bool WideRegex::matches(std::u16string_view text) const {
    return xpressive::regex_match(text.begin(), text.end(), compiled_->regex);
}

// Entry 0 is the whole text, then come the groups in order: "(a)|(b)" on "b" gives "b", "", "b".
// The entries are copies and may outlive `text`.
std::optional<WideStrings> WideRegex::match(std::u16string_view text) const {
    xpressive::match_results<Iterator> groups;
    if (!xpressive::regex_match(text.begin(), text.end(), groups, compiled_->regex))
        return std::nullopt;
    WideStrings texts;
    for (const auto& group : groups)
        texts.emplace_back(group.matched ? std::u16string(group.first, group.second)
                                         : std::u16string());
    return texts;
}
