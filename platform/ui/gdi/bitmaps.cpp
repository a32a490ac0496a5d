// Making, describing and loading bitmaps.
#include <windows.h>

#include <cstring>

#include "files/whole_file.h"
#include "ui/gdi/context.h"
#include "ui/gdi/dib.h"

using platform::Bitmap;
using platform::findContext;
using platform::findDrawingObject;

namespace {

HBITMAP addBitmap(std::shared_ptr<Bitmap> bitmap) {
    return static_cast<HBITMAP>(platform::addDrawingObject(std::move(bitmap)));
}

// A null image, as from a failed read, becomes a null handle here, so callers needn't test for it.
HBITMAP addColourBitmap(const QImage& image) {
    return image.isNull() ? nullptr : addBitmap(std::make_shared<Bitmap>(image, false));
}

// Only bitmaps that keep rows in a program's format get the header and the pointer to the bits;
// for others just dsBm is filled.
DIBSECTION describe(const Bitmap& bitmap) {
    DIBSECTION description{};
    BITMAP& base = description.dsBm;
    base.bmWidth = bitmap.image.width();
    base.bmHeight = bitmap.image.height();
    base.bmPlanes = 1;
    const bool isSection = !bitmap.rows.empty();
    base.bmBitsPixel = static_cast<WORD>(isSection             ? bitmap.format.bitCount
                                         : bitmap.isMonochrome ? 1
                                                               : 32);
    // Other bitmaps' rows are padded to 16 bits only.
    base.bmWidthBytes = isSection ? static_cast<LONG>(bitmap.format.stride())
                                  : (base.bmWidth * base.bmBitsPixel + 15) / 16 * 2;
    if (!isSection)
        return description;
    // Points to the bitmap's own rows, not to a copy, so it is valid only while the bitmap exists.
    base.bmBits = const_cast<BYTE*>(bitmap.rows.data());
    BITMAPINFOHEADER& header = description.dsBmih;
    header.biSize = sizeof header;
    header.biWidth = base.bmWidth;
    // A negative height marks rows that are stored from the top down.
    header.biHeight = bitmap.format.isTopDown ? -base.bmHeight : base.bmHeight;
    header.biPlanes = 1;
    header.biBitCount = base.bmBitsPixel;
    header.biSizeImage = static_cast<DWORD>(bitmap.rows.size());
    return description;
}

// Without a buffer the answer is the size needed. Otherwise as much as fits is copied and counted;
// a negative capacity copies nothing and gives 0.
int answer(const void* description, int size, int capacity, LPVOID buffer) {
    if (!buffer)
        return size;
    std::memcpy(buffer, description, static_cast<std::size_t>(std::clamp(capacity, 0, size)));
    return std::clamp(capacity, 0, size);
}

}  // namespace

HBITMAP CreateCompatibleBitmap(HDC handle, int width, int height) {
    const auto context = findContext(handle);
    constexpr int longestSide = 0x7FFF;
    if (!context || width < 0 || height < 0 || width > longestSide || height > longestSide) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    // A width or height of 0 is raised to 1, so that the image isn't null and the program still
    // gets a bitmap.
    QImage image(std::max(width, 1), std::max(height, 1), QImage::Format_RGB32);
    if (image.isNull()) {
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    // A new QImage has undefined contents.
    image.fill(Qt::black);
    // Whether the bitmap is monochrome follows the one that the context holds now.
    return addBitmap(std::make_shared<Bitmap>(image, context->bitmap->isMonochrome));
}

HBITMAP CreateDIBitmap(HDC, const BITMAPINFOHEADER* header, DWORD flags, LPCVOID rows,
                       const BITMAPINFO* rowsInfo, UINT colours) {
    if (!header || colours != DIB_RGB_COLORS)
        return nullptr;
    // With CBM_INIT the size and format come from rowsInfo, and the header only has to be there.
    // Without it the header's size gives a black bitmap.
    if (flags & CBM_INIT) {
        const auto format = rowsInfo ? platform::readDibFormat(*rowsInfo) : std::nullopt;
        if (!format || !rows)
            return nullptr;
        return addColourBitmap(platform::readDibRows(*format, static_cast<const BYTE*>(rows)));
    }
    // The height is negative for rows from the top down, and only its amount counts here.
    QImage image(header->biWidth, std::abs(header->biHeight), QImage::Format_RGB32);
    image.fill(Qt::black);
    return addColourBitmap(image);
}

// The program draws straight into the bitmap's rows through the pointer it gets. Bits in a file
// mapping are refused.
HBITMAP CreateDIBSection(HDC, const BITMAPINFO* info, UINT colours, LPVOID* bits, HANDLE section,
                         DWORD) {
    const auto format = info ? platform::readDibFormat(*info) : std::nullopt;
    // Cleared before the checks, so that a failed call leaves a null pointer behind.
    if (bits)
        *bits = nullptr;
    if (!format || colours != DIB_RGB_COLORS || section) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    auto bitmap = std::make_shared<Bitmap>(*format);
    // Moving the shared pointer below leaves the bitmap where it is, so this address stays right.
    if (bits)
        *bits = bitmap->rows.data();
    return addBitmap(std::move(bitmap));
}

int GetObjectW(HANDLE handle, int size, LPVOID buffer) {
    const auto object = findDrawingObject(handle);
    if (const auto bitmap = std::dynamic_pointer_cast<Bitmap>(object)) {
        const DIBSECTION description = describe(*bitmap);
        // A section is described in full only if the buffer has room for it. A smaller buffer, or
        // a call that just asks for the size, gets the plain BITMAP.
        const bool wantsSection =
            !bitmap->rows.empty() && buffer && size >= int{sizeof description};
        return answer(&description, wantsSection ? sizeof description : sizeof description.dsBm,
                      size, buffer);
    }
    if (const auto font = std::dynamic_pointer_cast<platform::Font>(object))
        return answer(&font->description, sizeof font->description, size, buffer);
    // Unknown handles end here, and so do objects that are neither bitmaps nor fonts.
    return 0;
}

// Loads bitmaps from files only; resource numbers and other kinds of image are refused.
HANDLE LoadImageW(HINSTANCE, LPCWSTR name, UINT kind, int width, int height, UINT flags) {
    if (!name || IS_INTRESOURCE(name) || kind != IMAGE_BITMAP || !(flags & LR_LOADFROMFILE)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    const QImage image = platform::readBitmapFile(platform::readWholeFile(name));
    // With neither side given the image keeps its size, and a null image comes out as a null
    // handle.
    if (image.isNull() || (width <= 0 && height <= 0))
        return addColourBitmap(image);
    // A side that isn't given keeps the image's own length, not its proportion: 32 by 32 with a
    // width of 64 and a height of 0 becomes 64 by 32.
    return addColourBitmap(
        image.scaled(width > 0 ? width : image.width(), height > 0 ? height : image.height()));
}
