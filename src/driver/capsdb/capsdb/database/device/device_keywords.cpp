#include "database/device/device_keywords.h"

#include <windows.h>

#include <algorithm>
#include <iterator>

#include "database/device/tray_tables.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

template <class Row, std::size_t count, class Key>
WideStrings keywordsOf(const Row (&table)[count], Key Row::*field, const Key& key) {
    WideStrings keywords;
    for (const Row& row : table) {
        if (row.*field == key)
            keywords.emplace_back(row.keyword);
    }
    return keywords;
}

// The codes count from 0.
template <std::size_t count>
std::u16string keywordAt(const std::u16string_view (&keywords)[count], DWORD place) {
    return place < count ? std::u16string(keywords[place]) : std::u16string();
}

constexpr DWORD memorySizes[] = {0,   128, 192,  196,  256,  320,  384,  512,
                                 640, 768, 1024, 1536, 2048, 2560, 3072, 4096};

struct Charset {
    DWORD mibNumber;  // 0: devices don't report it
    DWORD index;
    UINT codePage;
};

constexpr Charset charsets[] = {
    {2, 0, CP_THREAD_ACP}, {2024, 1, 932},  {2252, 2, 1252}, {2250, 3, 1250},    {2253, 4, 1253},
    {2251, 5, 1251},       {2254, 6, 1254}, {2257, 7, 1257}, {2025, 8, 936},     {2026, 9, 950},
    {0, 11, 1256},         {0, 12, 874},    {38, 13, 949},   {106, 33, CP_UTF8},
};

}  // namespace

WideStrings trayKeywordsFromCode(DWORD code) {
    return keywordsOf(trayCodeTable, &TrayCode::code, code);
}

WideStrings trayKeywordsFromDeviceName(std::string_view name) {
    return keywordsOf(trayNameTable, &TrayName::deviceName, name);
}

std::u16string memorySizeKeyword(DWORD megabytes) {
    const DWORD size =
        *std::ranges::lower_bound(memorySizes, std::min(megabytes, *std::rbegin(memorySizes)));
    return size == 0 ? std::u16string() : toWideNumber(size) + u"mb";
}

std::u16string copyControlModeKeyword(DWORD code) {
    return keywordAt({u"", u"driver", u"partialoverride", u"printer"}, code);
}

std::u16string copyControlTypeKeyword(DWORD code) {
    return keywordAt({u"", u"copyguard", u"preventioncopypattern"}, code);
}

std::u16string genericFunctionTypeKeyword(DWORD code) {
    return keywordAt({u"disable", u"outsingle", u"outbundle"}, code);
}

DWORD charsetIndexFromMib(DWORD number) {
    const auto* charset = std::ranges::find(charsets, number, &Charset::mibNumber);
    return charset == std::end(charsets) || number == 0 ? 0 : charset->index;
}

std::u16string decodeDeviceText(const std::string& bytes, DWORD charsetIndex) {
    const auto* charset = std::ranges::find(charsets, charsetIndex, &Charset::index);
    return multiByteToWide(bytes,
                           charset == std::end(charsets) ? CP_THREAD_ACP : charset->codePage);
}
