#include "services/log/log_text.h"

#include <cstdio>

#include "foundation/text/strings.h"

namespace {

const std::u16string nullText = u"NULL Pointer.";

std::u16string formatHex(const char* format, ULONG_PTR value) {
    char text[24];
    const int length = std::snprintf(text, sizeof text, format, static_cast<ULONGLONG>(value));
    return {text, text + length};
}

}  // namespace

std::u16string maskedText(std::u16string_view text) {
    return std::u16string(text.size(), u'*');
}

std::u16string maskedText(const WCHAR* text) {
    return text ? maskedText(std::u16string_view(text)) : nullText;
}

std::u16string quotedText(std::u16string_view text) {
    return u'"' + std::u16string(text) + u'"';
}

std::u16string quotedText(const WCHAR* text) {
    return quotedText(text ? std::u16string_view(text) : nullText);
}

std::u16string hexText(ULONG_PTR value) {
    return formatHex("%llx", value);
}

std::u16string pointerText(ULONG_PTR value) {
    return formatHex("%08llX", value);
}

std::u16string pointerText(const void* pointer) {
    return pointerText(reinterpret_cast<ULONG_PTR>(pointer));
}

std::u16string numberLine(std::u16string_view label, DWORD value) {
    return logLine(label, toWideNumber(value));
}

std::u16string logBlock(std::u16string_view name, std::u16string_view lines) {
    return u">>" + std::u16string(name) + u"\n{\n" + std::u16string(lines) + u"}\n";
}
