// Wide text to and from bytes. A failed conversion gives the empty text.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>

// Strict: one invalid sequence makes the whole text fail. `byteCount` -1 reads up to and including
// the terminating zero; capacity 0 asks for the size. 0 is a failure.
int decodeUtf8Strict(int byteCount, DWORD flags, const char* bytes, WCHAR* output, int capacity);

std::u16string utf8ToWide(std::string_view text);
std::string wideToUtf8(std::u16string_view text);

// Both stop at the first zero character.
std::u16string multiByteToWide(const std::string& text, UINT codePage);
std::string wideToMultiByte(const std::u16string& text, UINT codePage);

// The ANSI code page of the user-interface language.
UINT getUiCodePage();

// Drops what was typed last until the text fits; answers how many characters went.
unsigned trimInsertedTextToByteLimit(std::u16string& text, const std::u16string& previousText,
                                     unsigned byteLimit);
