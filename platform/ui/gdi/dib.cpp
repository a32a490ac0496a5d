/*
 * Packed bitmap rows are turned into 32-bit images and back. readDibFormat checks a header and
 * boils it down to a DibFormat; readDibRows and writeDibRows then go through the rows with it,
 * pixel by pixel, and don't check the buffer, which must hold size() bytes. readBitmapFile takes
 * the whole path for a file and compares the lengths with what the file holds on the way.
 */
#include "ui/gdi/dib.h"

#include <cstring>

namespace platform {
namespace {

// More than any screen or printer picture; keeps the sizes below far from overflow.
constexpr LONG longestSide = 0x7FFF;

bool hasKnownLayout(const BITMAPINFOHEADER& header) {
    switch (header.biBitCount) {
        case 1:
        case 4:
        case 8:
        case 24:
            return header.biCompression == BI_RGB;
        case 16:
        case 32:
            return header.biCompression == BI_RGB || header.biCompression == BI_BITFIELDS;
    }
    return false;
}

std::size_t colourCount(const BITMAPINFOHEADER& header) {
    if (header.biBitCount > 8)
        return 0;
    const std::size_t most = std::size_t{1} << header.biBitCount;
    // No count means a full table: 16 colours at 4 bits. A larger count is cut to that, so an
    // index found by nearestColour fits the pixel's bits.
    return header.biClrUsed ? std::min<std::size_t>(header.biClrUsed, most) : most;
}

// Newer headers hold the masks themselves.
bool hasMasksBehind(const BITMAPINFOHEADER& header) {
    return header.biCompression == BI_BITFIELDS && header.biSize == sizeof(BITMAPINFOHEADER);
}

int spread(DWORD pixel, DWORD mask) {
    // An empty mask would make the division below one by zero.
    if (!mask)
        return 0;
    const int shift = std::countr_zero(mask);
    const DWORD most = mask >> shift;
    // With the mask 0x7C00 the most is 31, so a field of 16 gives 16 * 255 / 31 = 131. Done in 64
    // bits, as the field of a wide mask times 255 wouldn't fit in 32.
    return static_cast<int>(std::uint64_t{(pixel & mask) >> shift} * 255 / most);
}

DWORD gather(int value, DWORD mask) {
    if (!mask)
        return 0;
    const int shift = std::countr_zero(mask);
    const DWORD most = mask >> shift;
    // Adding 127 rounds to the nearest, which undoes spread: 131 becomes (31 * 131 + 127) / 255 =
    // 16, where plain division would give 15.
    return static_cast<DWORD>((std::uint64_t{most} * static_cast<unsigned>(value) + 127) / 255)
           << shift;
}

int nearestColour(const std::vector<QRgb>& colours, QRgb wanted) {
    int best = 0;
    int leastDistance = INT_MAX;
    // Stops at an exact match; of equally near colours the first wins.
    for (std::size_t i = 0; i < colours.size() && leastDistance; ++i) {
        const int red = qRed(colours[i]) - qRed(wanted);
        const int green = qGreen(colours[i]) - qGreen(wanted);
        const int blue = qBlue(colours[i]) - qBlue(wanted);
        const int distance = red * red + green * green + blue * blue;
        if (distance < leastDistance) {
            leastDistance = distance;
            best = static_cast<int>(i);
        }
    }
    return best;
}

QRgb readPixel(const DibFormat& format, const BYTE* row, int x) {
    switch (format.bitCount) {
        case 24:
            return qRgb(row[x * 3 + 2], row[x * 3 + 1], row[x * 3]);
        case 16: {
            const DWORD pixel = row[x * 2] | row[x * 2 + 1] << 8;
            return qRgb(spread(pixel, format.masks[0]), spread(pixel, format.masks[1]),
                        spread(pixel, format.masks[2]));
        }
        case 32: {
            DWORD pixel;
            std::memcpy(&pixel, row + x * 4, sizeof pixel);
            return qRgb(spread(pixel, format.masks[0]), spread(pixel, format.masks[1]),
                        spread(pixel, format.masks[2]));
        }
    }
    // The leftmost pixel lies in the highest bits: at 4 bits, x = 1 starts at bit 4 and is shifted
    // by 8 - 4 - 4 = 0, so it is the low half of the byte.
    const int bit = x * format.bitCount;
    const unsigned index =
        row[bit / 8] >> (8 - format.bitCount - bit % 8) & ((1u << format.bitCount) - 1);
    // A table may be shorter than the bits allow; an index past its end shows black.
    return index < format.colours.size() ? format.colours[index] : qRgb(0, 0, 0);
}

void writePixel(const DibFormat& format, QRgb colour, BYTE* row, int x) {
    const DWORD masked = gather(qRed(colour), format.masks[0]) |
                         gather(qGreen(colour), format.masks[1]) |
                         gather(qBlue(colour), format.masks[2]);
    switch (format.bitCount) {
        case 24:
            row[x * 3] = static_cast<BYTE>(qBlue(colour));
            row[x * 3 + 1] = static_cast<BYTE>(qGreen(colour));
            row[x * 3 + 2] = static_cast<BYTE>(qRed(colour));
            return;
        case 16:
            row[x * 2] = static_cast<BYTE>(masked);
            row[x * 2 + 1] = static_cast<BYTE>(masked >> 8);
            return;
        case 32:
            std::memcpy(row + x * 4, &masked, sizeof masked);
            return;
    }
    const int bit = x * format.bitCount;
    const int shift = 8 - format.bitCount - bit % 8;
    const int mask = ((1 << format.bitCount) - 1) << shift;
    row[bit / 8] =
        static_cast<BYTE>((row[bit / 8] & ~mask) | nearestColour(format.colours, colour) << shift);
}

int rowInMemory(const DibFormat& format, int y) {
    return format.isTopDown ? y : format.height - 1 - y;
}

}  // namespace

std::size_t DibFormat::stride() const {
    // Rows fill whole groups of 4 bytes: 3 pixels of 24 bits are 72 bits, and (72 + 31) / 32 * 4 =
    // 12 bytes.
    return (static_cast<std::size_t>(width) * static_cast<std::size_t>(bitCount) + 31) / 32 * 4;
}

std::size_t dibHeaderSize(const BITMAPINFOHEADER& header) {
    if (header.biSize < sizeof(BITMAPINFOHEADER) || header.biSize > 0xFFFF)
        return 0;
    return header.biSize + (hasMasksBehind(header) ? 3 * sizeof(DWORD) : 0) +
           colourCount(header) * sizeof(RGBQUAD);
}

// Reads the masks and colours behind the header too, so the caller has to have dibHeaderSize bytes
// there.
std::optional<DibFormat> readDibFormat(const BITMAPINFO& info) {
    const BITMAPINFOHEADER& header = info.bmiHeader;
    // The limits on the height also keep abs below from overflowing on the lowest LONG.
    if (!dibHeaderSize(header) || header.biPlanes != 1 || !hasKnownLayout(header) ||
        header.biWidth <= 0 || header.biWidth > longestSide || header.biHeight == 0 ||
        header.biHeight < -longestSide || header.biHeight > longestSide)
        return std::nullopt;
    DibFormat format;
    format.width = header.biWidth;
    format.height = std::abs(header.biHeight);
    format.isTopDown = header.biHeight < 0;
    format.bitCount = header.biBitCount;

    const BYTE* behind = reinterpret_cast<const BYTE*>(&info) + header.biSize;
    if (header.biCompression == BI_BITFIELDS) {
        // The same place for both kinds: right behind the short header, or inside a longer one,
        // which must then have room for all three masks.
        const BYTE* masks = reinterpret_cast<const BYTE*>(&info) + sizeof(BITMAPINFOHEADER);
        if (!hasMasksBehind(header) &&
            header.biSize < sizeof(BITMAPINFOHEADER) + sizeof format.masks)
            return std::nullopt;
        std::memcpy(format.masks, masks, sizeof format.masks);
    } else if (format.bitCount == 16) {
        format.masks[0] = 0x7C00;
        format.masks[1] = 0x03E0;
        format.masks[2] = 0x001F;
    } else if (format.bitCount == 32) {
        format.masks[0] = 0xFF0000;
        format.masks[1] = 0x00FF00;
        format.masks[2] = 0x0000FF;
    }
    for (std::size_t i = 0; i < colourCount(header); ++i) {
        // Stored as blue, green, red and a spare byte. No masks lie before the table, as
        // hasKnownLayout refuses them for bitmaps that have one.
        const BYTE* colour = behind + i * sizeof(RGBQUAD);
        format.colours.push_back(qRgb(colour[2], colour[1], colour[0]));
    }
    return format;
}

QImage readDibRows(const DibFormat& format, const BYTE* rows) {
    QImage image(format.width, format.height, QImage::Format_RGB32);
    for (int y = 0; y < format.height && !image.isNull(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        const BYTE* row = rows + format.stride() * static_cast<std::size_t>(rowInMemory(format, y));
        for (int x = 0; x < format.width; ++x)
            pixels[x] = readPixel(format, row, x);
    }
    return image;
}

// The image must have 32-bit pixels and at least the format's size. The bytes that pad a row are
// left as they are.
void writeDibRows(const DibFormat& format, const QImage& image, BYTE* rows) {
    for (int y = 0; y < format.height; ++y) {
        const auto* pixels = reinterpret_cast<const QRgb*>(image.constScanLine(y));
        BYTE* row = rows + format.stride() * static_cast<std::size_t>(rowInMemory(format, y));
        for (int x = 0; x < format.width; ++x)
            writePixel(format, pixels[x], row, x);
    }
}

QImage readBitmapFile(std::span<const BYTE> file) {
    constexpr std::size_t leastSize = sizeof(BITMAPFILEHEADER) + sizeof(BITMAPINFOHEADER);
    if (file.size() < leastSize || file[0] != 'B' || file[1] != 'M')
        return {};
    BITMAPFILEHEADER fileHeader;
    std::memcpy(&fileHeader, file.data(), sizeof fileHeader);
    const auto description = file.subspan(sizeof fileHeader);
    BITMAPINFOHEADER header;
    std::memcpy(&header, description.data(), sizeof header);
    const std::size_t headerSize = dibHeaderSize(header);
    // The size follows from the file's own fields, so it is compared with what is there before
    // that much is copied.
    if (!headerSize || headerSize > description.size())
        return {};
    // Copied, since it lies unaligned in the file.
    std::vector<DWORD> info(headerSize / sizeof(DWORD) + 1);
    std::memcpy(info.data(), description.data(), headerSize);
    const auto format = readDibFormat(*reinterpret_cast<const BITMAPINFO*>(info.data()));
    // The offset is checked first, since the subtraction is unsigned and would wrap round to a
    // huge rest.
    if (!format || fileHeader.bfOffBits > file.size() ||
        file.size() - fileHeader.bfOffBits < format->size())
        return {};
    return readDibRows(*format, file.data() + fileHeader.bfOffBits);
}

}  // namespace platform
