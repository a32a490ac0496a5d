/*
 * Converts between UTF-8 and UTF-16 with two calls each way: the first counts the units, the
 * second fills a string of that size.
 */
#include "text.h"

#include <windows.h>

std::u16string toWide(std::string_view text) {
    // MultiByteToWideChar takes a length of 0 as an error.
    if (text.empty())
        return {};
    int length = static_cast<int>(text.size());
    // With the length given, no terminator is counted.
    std::u16string wide(MultiByteToWideChar(CP_UTF8, 0, text.data(), length, nullptr, 0), u'\0');
    MultiByteToWideChar(CP_UTF8, 0, text.data(), length, wide.data(),
                        static_cast<int>(wide.size()));
    return wide;
}

std::string toUtf8(std::u16string_view text) {
    if (text.empty())
        return {};
    int length = static_cast<int>(text.size());
    std::string bytes(
        WideCharToMultiByte(CP_UTF8, 0, text.data(), length, nullptr, 0, nullptr, nullptr), '\0');
    WideCharToMultiByte(CP_UTF8, 0, text.data(), length, bytes.data(),
                        static_cast<int>(bytes.size()), nullptr, nullptr);
    return bytes;
}
