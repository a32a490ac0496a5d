// How values are written in log records.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>

std::u16string maskedText(std::u16string_view text);
// Null is told.
std::u16string maskedText(const WCHAR* text);
std::u16string quotedText(std::u16string_view text);
std::u16string quotedText(const WCHAR* text);
// Lower case, without leading zeros.
std::u16string hexText(ULONG_PTR value);
// Upper case, at least eight digits.
std::u16string pointerText(ULONG_PTR value);
std::u16string pointerText(const void* pointer);

inline std::u16string logLine(std::u16string_view label, std::u16string_view value) {
    return std::u16string(label) + std::u16string(value) + u"\n";
}
std::u16string numberLine(std::u16string_view label, DWORD value);
std::u16string logBlock(std::u16string_view name, std::u16string_view lines);
