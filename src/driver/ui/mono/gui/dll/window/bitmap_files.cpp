#include "window/bitmap_files.h"

#include <cstring>

#include "window/gdi_objects.h"

namespace {

#pragma pack(push, 2)
struct FileHeader {
    WORD signature;
    DWORD fileSize;
    DWORD reserved;
    DWORD rowsOffset;
};
#pragma pack(pop)
static_assert(sizeof(FileHeader) == 14);

constexpr WORD signature = 0x4D42;
constexpr std::size_t headersSize = sizeof(FileHeader) + sizeof(BITMAPINFOHEADER);

long long strideOf(long long width, int bitCount) {
    return (width * bitCount + 31) / 32 * 4;
}

DWORD colourCount(const BITMAPINFOHEADER& header) {
    if (header.biBitCount > 8)
        return 0;
    return header.biClrUsed ? header.biClrUsed : 1u << header.biBitCount;
}

BITMAPINFO makeRowsInfo(int width, int height) {
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof(BITMAPINFOHEADER);
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = height;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 24;
    return info;
}

}  // namespace

int getDibStride(int width, int bitCount) {
    return static_cast<int>(strideOf(width, bitCount));
}

std::optional<BITMAPINFOHEADER> getBitmapInfoHeader(const Bytes& file) {
    FileHeader fileHeader;
    BITMAPINFOHEADER header;
    if (file.size() < headersSize)
        return std::nullopt;
    std::memcpy(&fileHeader, file.data(), sizeof(fileHeader));
    std::memcpy(&header, file.data() + sizeof(fileHeader), sizeof(header));
    constexpr LONG longestSide = 0x7FFF;
    const bool hasKnownForm = header.biBitCount == 1 || header.biBitCount == 4 ||
                              header.biBitCount == 8 || header.biBitCount == 24 ||
                              header.biBitCount == 32;
    if (fileHeader.signature != signature || header.biSize != sizeof(header) ||
        header.biCompression != BI_RGB || !hasKnownForm || header.biWidth <= 0 ||
        header.biWidth > longestSide || header.biHeight <= 0 || header.biHeight > longestSide ||
        colourCount(header) > 256)
        return std::nullopt;
    const auto rowsSize = strideOf(header.biWidth, header.biBitCount) * header.biHeight;
    if (fileHeader.rowsOffset < headersSize + colourCount(header) * sizeof(RGBQUAD) ||
        static_cast<long long>(file.size()) - fileHeader.rowsOffset < rowsSize)
        return std::nullopt;
    return header;
}

HBITMAP createBitmapFromBmpFile(const Bytes& file, HDC context, int width, int height) {
    const std::optional<BITMAPINFOHEADER> stored = getBitmapInfoHeader(file);
    if (!stored || !context)
        return nullptr;
    FileHeader fileHeader;
    std::memcpy(&fileHeader, file.data(), sizeof(fileHeader));
    const BYTE* const rows = file.data() + fileHeader.rowsOffset;
    struct {
        BITMAPINFOHEADER header;
        RGBQUAD colours[256];
    } info{*stored, {}};
    std::memcpy(info.colours, file.data() + headersSize,
                colourCount(info.header) * sizeof(RGBQUAD));
    const auto* const description = reinterpret_cast<const BITMAPINFO*>(&info);
    UniqueBitmap bitmap(
        CreateDIBitmap(context, &info.header, CBM_INIT, rows, description, DIB_RGB_COLORS));
    if (!bitmap || width <= 0 || height <= 0 ||
        (width == info.header.biWidth && height == info.header.biHeight))
        return bitmap.release();
    UniqueBitmap scaled(CreateCompatibleBitmap(context, width, height));
    if (!scaled)
        return nullptr;
    const BitmapContext source(context, bitmap.get());
    {
        const BitmapContext target(context, scaled.get());
        if (!StretchBlt(target, 0, 0, width, height, source, 0, 0, info.header.biWidth,
                        info.header.biHeight, SRCCOPY))
            return nullptr;
    }
    return scaled.release();
}

Bytes readBitmapRows(HBITMAP bitmap, HDC context) {
    BITMAP size{};
    if (!bitmap || !GetObjectW(bitmap, sizeof(size), &size))
        return {};
    const BITMAPINFO info = makeRowsInfo(size.bmWidth, size.bmHeight);
    void* bits = nullptr;
    const UniqueBitmap section(CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0));
    if (!section || !bits)
        return {};
    const BitmapContext source(context, bitmap);
    const BitmapContext target(context, section.get());
    if (!BitBlt(target, 0, 0, size.bmWidth, size.bmHeight, source, 0, 0, SRCCOPY))
        return {};
    const auto* const rows = static_cast<const BYTE*>(bits);
    return {rows, rows + static_cast<std::size_t>(getDibStride(size.bmWidth, 24)) * size.bmHeight};
}

Bytes buildBmpFile(const Bytes& rows, int width, int height, int bitCount) {
    const std::size_t rowsSize = static_cast<std::size_t>(getDibStride(width, bitCount)) * height;
    if (rowsSize == 0 || rows.size() < rowsSize)
        return {};
    const FileHeader fileHeader{signature, static_cast<DWORD>(headersSize + rowsSize), 0,
                                static_cast<DWORD>(headersSize)};
    BITMAPINFOHEADER header = makeRowsInfo(width, height).bmiHeader;
    header.biBitCount = static_cast<WORD>(bitCount);
    Bytes file(headersSize + rowsSize);
    std::memcpy(file.data(), &fileHeader, sizeof(fileHeader));
    std::memcpy(file.data() + sizeof(fileHeader), &header, sizeof(header));
    std::memcpy(file.data() + headersSize, rows.data(), rowsSize);
    return file;
}
