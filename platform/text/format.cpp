#include <windows.h>

#include <algorithm>
#include <cstdarg>
#include <string>

namespace {

constexpr std::size_t longestResult = 1023;

struct Field {
    bool isLeft = false;
    bool hasZeros = false;
    std::size_t width = 0;
    std::size_t precision = std::u16string::npos;
    WCHAR kind = 0;
};

std::size_t takeNumber(LPCWSTR& format) {
    std::size_t number = 0;
    while (*format >= u'0' && *format <= u'9')
        number = std::min<std::size_t>(number * 10 + (*format++ - u'0'), longestResult);
    return number;
}

Field takeField(LPCWSTR& format) {
    Field field;
    for (; *format == u'-' || *format == u'0'; ++format)
        (*format == u'-' ? field.isLeft : field.hasZeros) = true;
    field.width = takeNumber(format);
    if (*format == u'.')
        field.precision = takeNumber(++format);
    // A long has 32 bits and a text is wide, with or without it.
    if (*format == u'l')
        ++format;
    if (*format)
        field.kind = *format++;
    return field;
}

std::u16string numberText(const Field& field, UINT value) {
    const bool isNegative = field.kind == u'd' && static_cast<INT>(value) < 0;
    if (isNegative)
        value = 0 - value;
    const UINT base = field.kind == u'x' || field.kind == u'X' ? 16 : 10;
    const char* digits = field.kind == u'x' ? "0123456789abcdef" : "0123456789ABCDEF";
    std::u16string text;
    do
        text.insert(text.begin(), digits[value % base]);
    while (value /= base);

    std::size_t length = field.precision == std::u16string::npos ? 0 : field.precision;
    if (field.hasZeros && !field.isLeft)
        length = std::max(length, field.width - std::min<std::size_t>(field.width, isNegative));
    if (text.size() < length)
        text.insert(0, length - text.size(), u'0');
    return isNegative ? u'-' + text : text;
}

std::u16string fieldText(const Field& field, va_list& arguments) {
    switch (field.kind) {
        case u'd':
        case u'u':
        case u'x':
        case u'X':
            return numberText(field, va_arg(arguments, UINT));
        case u'c':
            return {static_cast<WCHAR>(va_arg(arguments, int))};
        case u's': {
            const std::u16string_view text = va_arg(arguments, const WCHAR*);
            return std::u16string(text.substr(0, field.precision));
        }
        default:
            // "%%", and what is no conversion, stands for itself.
            return std::u16string(field.kind ? 1 : 0, field.kind);
    }
}

}  // namespace

int wsprintfW(LPWSTR text, LPCWSTR format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::u16string result;
    while (*format) {
        if (*format != u'%') {
            result += *format++;
            continue;
        }
        const Field field = takeField(++format);
        std::u16string part = fieldText(field, arguments);
        if (part.size() < field.width)
            part.insert(field.isLeft ? part.size() : 0, field.width - part.size(), u' ');
        result += part;
    }
    va_end(arguments);
    result.resize(std::min(result.size(), longestResult));
    *std::copy(result.begin(), result.end(), text) = 0;
    return static_cast<int>(result.size());
}
