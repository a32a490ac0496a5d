#include "model/platform_helpers.h"

#include <fileapi.h>
#include <processthreadsapi.h>
#include <winnls.h>

#include "foundation/system/environment.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

// A thread in the spooler carries its client's token; any other works for the process's user.
UniqueHandle openUserToken() {
    HANDLE token = nullptr;
    if (!OpenThreadToken(GetCurrentThread(), TOKEN_QUERY, TRUE, &token) &&
        !OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &token))
        return nullptr;
    return UniqueHandle(token);
}

}  // namespace

std::size_t truncateToByteLength(std::u16string& text, std::size_t byteLimit) {
    const std::size_t length = text.size();
    for (;;) {
        const std::size_t bytes = wideToMultiByte(text, getUiCodePage()).size();
        if (bytes <= byteLimit)
            return length - text.size();
        // No character has more than two bytes, so at least half of the surplus can go at once.
        text.resize(text.size() - (bytes - byteLimit + 1) / 2);
    }
}

bool fileTimeText(const WCHAR* path, std::u16string& text) {
    if (!path)
        return false;
    const UniqueHandle file =
        ownHandle(CreateFileW(path, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                              OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    FILETIME time{};
    if (!file || !GetFileTime(file.get(), nullptr, nullptr, &time))
        return false;
    text = toWideNumber(time.dwHighDateTime) + toWideNumber(time.dwLowDateTime);
    return true;
}

std::u16string getUserDomainName() {
    const UniqueHandle token = openUserToken();
    if (!token)
        return {};
    DWORD size = 0;
    GetTokenInformation(token.get(), TokenUser, nullptr, 0, &size);
    Bytes information(size);
    if (size < sizeof(TOKEN_USER) ||
        !GetTokenInformation(token.get(), TokenUser, information.data(), size, &size))
        return {};

    PSID sid = reinterpret_cast<const TOKEN_USER*>(information.data())->User.Sid;
    std::u16string name;
    std::u16string domain;
    lookUpAccount(sid, name, domain);
    return domain;
}

int getSystemCountryCode() {
    DWORD code = 0;
    constexpr LCTYPE type = LOCALE_ICOUNTRY | LOCALE_RETURN_NUMBER;
    if (!GetLocaleInfoW(LOCALE_SYSTEM_DEFAULT, type, reinterpret_cast<WCHAR*>(&code),
                        sizeof code / sizeof(WCHAR)))
        return 0;
    return static_cast<int>(code);
}

bool usesMetricPaper() {
    const int code = getSystemCountryCode();
    const bool northAmerican = code == 1 || code == 2 || (code >= 50 && code <= 59 && code != 55) ||
                               (code >= 500 && code <= 599);
    return !northAmerican;
}
