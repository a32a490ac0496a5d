#include <algorithm>
#include <bit>

#include "database/device/device_keywords.h"
#include "database/device/media_type_tables.h"
#include "foundation/text/strings.h"

namespace {

constexpr DWORD customMediaTypes = 200;
constexpr DWORD firstCustomCode = 100;

std::u16string findKeyword(std::span<const MediaTypeCode> table, DWORD code) {
    const auto row = std::ranges::find(table, code, &MediaTypeCode::code);
    return row == table.end() ? std::u16string() : std::u16string(row->keyword);
}

std::u16string customKeyword(DWORD number) {
    return u"+custom" + toWideNumber(number);
}

// A byte with more than one bit names nothing; the bytes behind it still may.
std::u16string findExtended(std::span<const BYTE> bitmap) {
    for (std::size_t i = 0; i < bitmap.size(); ++i) {
        for (const MediaTypeBit& row : extendedMediaTypeTable) {
            if (row.byteIndex == i && row.bitMask == bitmap[i])
                return std::u16string(row.keyword);
        }
    }
    return {};
}

std::u16string findCustom(std::span<const BYTE> bitmap) {
    const std::size_t size = std::min<std::size_t>(bitmap.size(), customMediaTypes / 8);
    for (std::size_t i = 0; i < size; ++i) {
        if (std::has_single_bit(bitmap[i]))
            return customKeyword(static_cast<DWORD>(i * 8 + std::bit_width(bitmap[i])));
    }
    return {};
}

}  // namespace

std::u16string deviceMediaTypeKeywordWithoutCustom(DWORD bits, std::span<const BYTE> bitmap) {
    std::u16string keyword = findKeyword(mediaTypeBitTable, bits);
    return keyword == namedByExtendedBitmap ? findExtended(bitmap) : keyword;
}

std::u16string deviceMediaTypeKeyword(DWORD bits, std::span<const BYTE> bitmap,
                                      std::span<const BYTE> customBitmap) {
    std::u16string keyword = deviceMediaTypeKeywordWithoutCustom(bits, bitmap);
    return keyword == namedByCustomBitmap ? findCustom(customBitmap) : keyword;
}

std::u16string mediaTypeFromCode(DWORD code) {
    if (code >= firstCustomCode && code < firstCustomCode + customMediaTypes)
        return customKeyword(code - firstCustomCode + 1);
    return findKeyword(mediaTypeCodeTable, code);
}
