#include "ui/dialogs/captions.h"

#include <winnls.h>

#include <algorithm>
#include <iterator>

namespace platform {
namespace {

struct Captions {
    // The lower ten bits of a language's number, which its variants share.
    WORD language;
    // By button number, IDOK to IDHELP; the first one is for "Apply".
    const char16_t* texts[IDHELP + 1];
};

constexpr Captions captions[] = {
    {0x09,
     {u"&Apply", u"OK", u"Cancel", u"&Abort", u"&Retry", u"&Ignore", u"&Yes", u"&No", u"Close",
      u"Help"}},
    {0x07,
     {u"Ü&bernehmen", u"OK", u"Abbrechen", u"&Abbrechen", u"&Wiederholen", u"&Ignorieren", u"&Ja",
      u"&Nein", u"Schließen", u"Hilfe"}},
    {0x11,
     {u"適用(&A)", u"OK", u"キャンセル", u"中止(&A)", u"再試行(&R)", u"無視(&I)", u"はい(&Y)",
      u"いいえ(&N)", u"閉じる", u"ヘルプ"}},
    {0x01,
     {u"&تطبيق", u"موافق", u"إلغاء الأمر", u"إي&قاف", u"إ&عادة المحاولة", u"ت&جاهل", u"&نعم",
      u"&لا", u"إغلاق", u"تعليمات"}},
};

}  // namespace

LPCWSTR captionOf(int button) {
    const WORD language = GetUserDefaultUILanguage() & 0x3FF;
    const auto found = std::find_if(std::begin(captions), std::end(captions),
                                    [&](const Captions& one) { return one.language == language; });
    return (found == std::end(captions) ? captions[0] : *found).texts[button];
}

}  // namespace platform
