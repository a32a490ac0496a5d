#include <windows.h>

#include <algorithm>
#include <string>

#include "system/last_error.h"
#include "text/code_page.h"
#include "text/utf.h"

namespace {

using platform::failWith;

UINT resolveCodePage(UINT codePage) {
    return codePage == CP_ACP          ? platform::systemCodePage()
           : codePage == CP_THREAD_ACP ? platform::threadCodePage()
                                       : codePage;
}

template <class Character>
bool areArgumentsValid(const Character* text, int length, const void* output, int capacity) {
    return text && length && length >= -1 && capacity >= 0 && (output || !capacity);
}

template <class Character>
std::basic_string_view<Character> inputText(const Character* text, int length) {
    if (length >= 0)
        return {text, static_cast<std::size_t>(length)};
    return {text, std::char_traits<Character>::length(text) + 1};
}

template <class Character>
int deliver(const std::basic_string<Character>& result, Character* output, int capacity) {
    const int size = static_cast<int>(result.size());
    if (!capacity)
        return size;
    if (size > capacity)
        return failWith(ERROR_INSUFFICIENT_BUFFER);
    std::copy(result.begin(), result.end(), output);
    return size;
}

}  // namespace

int MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int length, LPWSTR output,
                        int capacity) {
    if (!areArgumentsValid(text, length, output, capacity))
        return failWith(ERROR_INVALID_PARAMETER);
    const std::string_view bytes = inputText(text, length);
    std::u16string wide;
    bool isExact = true;
    if (codePage == CP_UTF8) {
        wide = platform::toWide(bytes);
        if (platform::replaceLoneSurrogates(wide) || platform::toUtf8(wide) != bytes)
            isExact = false;
    } else if (const auto* page = platform::CodePage::find(resolveCodePage(codePage))) {
        wide = page->decode(bytes, isExact);
    } else {
        return failWith(ERROR_INVALID_PARAMETER);
    }
    if (!isExact && flags & MB_ERR_INVALID_CHARS)
        return failWith(ERROR_NO_UNICODE_TRANSLATION);
    return deliver(wide, output, capacity);
}

int WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length, LPSTR output,
                        int capacity, LPCSTR defaultCharacter, BOOL* usedDefault) {
    if (!areArgumentsValid(text, length, output, capacity))
        return failWith(ERROR_INVALID_PARAMETER);
    const std::u16string_view wide = inputText(text, length);
    if (codePage == CP_UTF8) {
        if (defaultCharacter || usedDefault)
            return failWith(ERROR_INVALID_PARAMETER);
        std::u16string valid(wide);
        if (platform::replaceLoneSurrogates(valid) && flags & WC_ERR_INVALID_CHARS)
            return failWith(ERROR_NO_UNICODE_TRANSLATION);
        return deliver(platform::toUtf8(valid), output, capacity);
    }
    const auto* page = platform::CodePage::find(resolveCodePage(codePage));
    if (!page)
        return failWith(ERROR_INVALID_PARAMETER);
    bool isExact = true;
    const std::string bytes =
        page->encode(wide, defaultCharacter ? defaultCharacter : "?", isExact);
    if (usedDefault)
        *usedDefault = !isExact;
    return deliver(bytes, output, capacity);
}
