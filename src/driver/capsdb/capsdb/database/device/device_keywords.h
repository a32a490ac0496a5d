// What devices report, as the keywords by which a model names its options. What has no keyword
// gives an empty text or list.
#pragma once

#include <span>

#include "foundation/system/basic_types.h"

// A bitmap has 256 bytes, or none when the device doesn't tell.
std::u16string deviceMediaTypeKeyword(DWORD bits, std::span<const BYTE> bitmap,
                                      std::span<const BYTE> customBitmap);
// For devices without custom media types.
std::u16string deviceMediaTypeKeywordWithoutCustom(DWORD bits, std::span<const BYTE> bitmap);
std::u16string mediaTypeFromCode(DWORD code);

struct PaperSizeKeyword {
    std::u16string size;
    std::u16string orientation;  // "lef", "sef" or empty
};
PaperSizeKeyword paperSizeFromCode(DWORD code);
// `feed` and `cross` are the sizes along and across the feed direction.
PaperSizeKeyword paperSizeFromMillimetres(DWORD flags, DWORD feed, DWORD cross);
// With the fallback mode 2, inch sizes are found as metric devices round them.
PaperSizeKeyword paperSizeFromMediaDimensions(DWORD flags, DWORD unit, DWORD feed, DWORD cross,
                                              DWORD fallbackMode);

// A tray of the device may stand for several of the model.
WideStrings trayKeywordsFromCode(DWORD code);
WideStrings trayKeywordsFromDeviceName(std::string_view name);

// The smallest size that a model may offer for it.
std::u16string memorySizeKeyword(DWORD megabytes);
std::u16string copyControlModeKeyword(DWORD code);
std::u16string copyControlTypeKeyword(DWORD code);
std::u16string genericFunctionTypeKeyword(DWORD code);

// Devices number character sets as IANA does; the driver keeps an index of its own, in which 0
// stands for the thread's code page.
DWORD charsetIndexFromMib(DWORD number);
std::u16string decodeDeviceText(const std::string& bytes, DWORD charsetIndex);
