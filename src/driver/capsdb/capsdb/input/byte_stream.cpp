/*
 * Encodes numbers and texts into a byte vector and decodes them in the same order. Writing appends
 * to bytes_, while reading moves position_ towards readableSize_, which is set by setReadable once
 * data was passed in or uncompressed. Bytes just written to a new stream are therefore not
 * readable yet. The read methods answer false on a short stream, and the require methods turn that
 * into an exception.
 */
#include "input/byte_stream.h"

#include <bit>
#include <cstring>
#include <stdexcept>

#include "foundation/storage/compressed_blob.h"
#include "input/data_access_adapter.h"

static_assert(std::endian::native == std::endian::little, "the encoding is copied as it stands");

namespace {

// A reservation in bytes, not a limit; a larger model makes the vector grow.
constexpr std::size_t usualModelSize = 100000;

void append(Bytes& bytes, const void* data, std::size_t size) {
    const auto* first = static_cast<const BYTE*>(data);
    bytes.insert(bytes.end(), first, first + size);
}

// Shared by the require methods. The exception type matters to callers: parseModelList catches
// std::runtime_error.
template <class T>
T required(ByteStream& stream, bool (ByteStream::*read)(T&)) {
    T value{};
    if (!(stream.*read)(value))
        throw std::runtime_error("unexpected end of stream");
    return value;
}

}  // namespace

ByteStream createByteStreamWriter() {
    ByteStream stream;
    stream.bytes_.reserve(usualModelSize);
    return stream;
}

ByteStream::ByteStream(Bytes data) : bytes_(std::move(data)) {
    setReadable();
}

void ByteStream::setReadable() {
    position_ = 0;
    readableSize_ = bytes_.size();
}

void ByteStream::writeU8(BYTE value) {
    bytes_.push_back(value);
}

void ByteStream::writeU32(DWORD value) {
    append(bytes_, &value, sizeof value);
}

void ByteStream::writeWString(std::u16string_view text) {
    constexpr WCHAR terminator = 0;
    const std::size_t size = text.size() * sizeof(WCHAR);
    // The size counts bytes and includes the terminator: "ab" is stored as the number 6, four
    // bytes of letters and two zero bytes. An empty text has size 2.
    writeU32(static_cast<DWORD>(size + sizeof terminator));
    append(bytes_, text.data(), size);
    append(bytes_, &terminator, sizeof terminator);
}

bool ByteStream::readU8(BYTE& value) {
    if (remaining() < sizeof value)
        return false;
    value = bytes_[position_++];
    return true;
}

bool ByteStream::readU32(DWORD& value) {
    if (remaining() < sizeof value)
        return false;
    std::memcpy(&value, bytes_.data() + position_, sizeof value);
    position_ += sizeof value;
    return true;
}

bool ByteStream::readWString(std::u16string& text) {
    DWORD size;
    // The order matters: the size can be compared with remaining only after readU32 has moved past
    // the size itself.
    if (remaining() <= sizeof size || !readU32(size) || size > remaining())
        return false;
    if (size == 0)
        return true;

    // Rounds down to whole characters: a size of 7 copies 3 of them, yet the position moves on by
    // all 7 bytes. The text is then cut at its first zero character.
    text.resize(size / sizeof(WCHAR));
    std::memcpy(text.data(), bytes_.data() + position_, text.size() * sizeof(WCHAR));
    if (const auto end = text.find(u'\0'); end != std::u16string::npos)
        text.resize(end);
    position_ += size;
    return true;
}

BYTE ByteStream::requireU8() {
    return required(*this, &ByteStream::readU8);
}

DWORD ByteStream::requireU32() {
    return required(*this, &ByteStream::readU32);
}

std::u16string ByteStream::requireWString() {
    return required(*this, &ByteStream::readWString);
}

bool ByteStream::loadCompressed(const Bytes& blob) {
    if (!uncompressBuffer(blob, bytes_))
        return false;
    setReadable();
    return true;
}

Bytes ByteStream::compress() const {
    Bytes blob;
    if (!compressBuffer(bytes_, blob))
        blob.clear();
    return blob;
}

void ByteStream::saveTo(const DataAccessAdapter& adapter, const char* name) const {
    const Bytes blob = compress();
    // When compression gives nothing, the host is not called and keeps what it has under this
    // name.
    if (!blob.empty())
        adapter.setBlob(name, blob.data(), static_cast<DWORD>(blob.size()));
}

bool ByteStream::loadFrom(const DataAccessAdapter& adapter, const char* name) {
    Bytes blob;
    return adapter.getBlob(name, blob) && loadCompressed(blob);
}
