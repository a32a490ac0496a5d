#include "foundation/storage/compressed_blob.h"

#include <zlib.h>

#include <cstring>

namespace {

constexpr std::size_t lengthSize = sizeof(DWORD);
// Deflate can't pack its data any tighter, so a larger claim is damage.
constexpr std::size_t highestRatio = 1032;

}  // namespace

bool compressBuffer(const Bytes& data, Bytes& blob) {
    if (data.empty())
        return false;

    uLongf packed = compressBound(data.size());
    blob.resize(lengthSize + packed);
    const auto length = static_cast<DWORD>(data.size());
    std::memcpy(blob.data(), &length, lengthSize);
    const int result = compress(blob.data() + lengthSize, &packed, data.data(), data.size());
    blob.resize(lengthSize + packed);
    return result == Z_OK;
}

bool uncompressBuffer(const Bytes& blob, Bytes& data) {
    if (blob.size() <= lengthSize)
        return false;

    DWORD length;
    std::memcpy(&length, blob.data(), lengthSize);
    const std::size_t packed = blob.size() - lengthSize;
    if (length / highestRatio > packed)
        return false;

    data.assign(length, 0);
    uLongf unpacked = length;
    // A buffer of no bytes would be a null pointer, which zlib takes for an error.
    BYTE nothing;
    return uncompress(length ? data.data() : &nothing, &unpacked, blob.data() + lengthSize,
                      packed) == Z_OK &&
           unpacked == length;
}
