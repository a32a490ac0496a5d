#include <platform/control.h>
#include <windows.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <iterator>
#include <string>

#include "system/last_error.h"
#include "text/code_page.h"
#include "text/locale_table.h"

namespace platform {

namespace {

constexpr LCID americanEnglish = 0x0409;
std::atomic<LANGID> interfaceLanguage = americanEnglish;
std::atomic<LCID> userLocale = americanEnglish;
std::atomic<LCID> systemLocale = americanEnglish;

const LocaleData* findLocale(LCID locale) {
    if (locale == LOCALE_USER_DEFAULT)
        locale = userLocale;
    else if (locale == LOCALE_SYSTEM_DEFAULT)
        locale = systemLocale;
    const LocaleData* found =
        std::lower_bound(std::begin(localeTable), std::end(localeTable), locale,
                         [](const LocaleData& row, LCID value) { return row.locale < value; });
    return found != std::end(localeTable) && found->locale == locale ? found : nullptr;
}

UINT codePageOf(LCID locale) {
    const LocaleData* data = findLocale(locale);
    return data ? data->ansiCodePage : 1252;
}

}  // namespace

void setUserInterfaceLanguage(LANGID language) {
    interfaceLanguage = language;
}

void setUserLocale(LCID locale) {
    userLocale = locale;
}

void setSystemLocale(LCID locale) {
    systemLocale = locale;
}

UINT systemCodePage() {
    return codePageOf(LOCALE_SYSTEM_DEFAULT);
}

UINT threadCodePage() {
    return codePageOf(LOCALE_USER_DEFAULT);
}

}  // namespace platform

LANGID GetUserDefaultUILanguage() {
    return platform::interfaceLanguage;
}

LCID GetUserDefaultLCID() {
    return platform::userLocale;
}

int GetLocaleInfoW(LCID locale, LCTYPE type, LPWSTR text, int capacity) {
    using namespace platform;
    const LocaleData* data = findLocale(locale);
    if (!data || capacity < 0 || (capacity && !text))
        return failWith(ERROR_INVALID_PARAMETER);

    DWORD number = 0;
    std::string answer;
    switch (type & ~LOCALE_RETURN_NUMBER) {
        case LOCALE_ICOUNTRY:
            number = data->country;
            break;
        case LOCALE_IMEASURE:
            number = data->isMetric ? 0 : 1;
            break;
        case LOCALE_SDECIMAL:
            if (type & LOCALE_RETURN_NUMBER)
                return failWith(ERROR_INVALID_FLAGS);
            answer = data->decimalSeparator;
            break;
        default:
            return failWith(ERROR_INVALID_FLAGS);
    }

    const bool asNumber = type & LOCALE_RETURN_NUMBER;
    if (answer.empty())
        answer = std::to_string(number);
    const int needed = asNumber ? sizeof number / sizeof(WCHAR) : answer.size() + 1;
    if (!capacity)
        return needed;
    if (capacity < needed)
        return failWith(ERROR_INSUFFICIENT_BUFFER);
    if (asNumber)
        std::memcpy(text, &number, sizeof number);
    else
        *std::copy(answer.begin(), answer.end(), text) = 0;
    return needed;
}
