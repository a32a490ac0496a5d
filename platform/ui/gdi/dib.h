// Bitmaps as they lie in memory and in files: rows of 1 to 32 bits a pixel, the lowest row first.
#pragma once

#include <wingdi.h>

#include <QImage>
#include <optional>
#include <span>
#include <vector>

namespace platform {

struct DibFormat {
    int width = 0;
    int height = 0;
    bool isTopDown = false;
    int bitCount = 0;
    // Of bitmaps of up to 8 bits.
    std::vector<QRgb> colours;
    // Where red, green and blue lie in the pixels of 16 and 32 bits.
    DWORD masks[3] = {};

    std::size_t stride() const;
    std::size_t size() const { return stride() * static_cast<std::size_t>(height); }
};

// Empty for what is no uncompressed bitmap.
std::optional<DibFormat> readDibFormat(const BITMAPINFO& info);
// The bytes that the header takes with its masks and colours; 0 for one that is none.
std::size_t dibHeaderSize(const BITMAPINFOHEADER& header);

// As 32-bit pixels without transparency.
QImage readDibRows(const DibFormat& format, const BYTE* rows);
void writeDibRows(const DibFormat& format, const QImage& image, BYTE* rows);

// Null when the file is no bitmap, or a damaged one.
QImage readBitmapFile(std::span<const BYTE> file);

}  // namespace platform
