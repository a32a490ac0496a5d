// Bitmap files in memory, as the driver's data has them and as pictures are kept.
#pragma once

#include <wingdi.h>

#include <optional>

#include "foundation/system/basic_types.h"

// Bytes in a row of pixels: rows are padded to four bytes.
int getDibStride(int width, int bitCount);
// None when the bytes hold less than their header tells, and for a compressed bitmap.
std::optional<BITMAPINFOHEADER> getBitmapInfoHeader(const Bytes& file);

// Like the context's. Without a size, as large as the file's picture. Null when it can't be made;
// the caller deletes it.
HBITMAP createBitmapFromBmpFile(const Bytes& file, HDC context, int width, int height);

// The bitmap's rows, the lowest first, in 24 bits a pixel. Empty when they can't be read.
Bytes readBitmapRows(HBITMAP bitmap, HDC context);
// A file of such rows; empty for too few bytes.
Bytes buildBmpFile(const Bytes& rows, int width, int height, int bitCount);
