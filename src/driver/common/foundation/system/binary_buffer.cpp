#include "foundation/system/binary_buffer.h"

#include <array>
#include <cstring>
#include <stdexcept>

namespace {

constexpr std::size_t wordSize = sizeof(std::uint32_t);

constexpr std::array<std::uint32_t, 256> makeChecksumTable() {
    constexpr std::uint32_t topBit = 0x80000000;
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t i = 0; i < table.size(); ++i) {
        for (std::uint32_t mask = 0x80; mask != 0; mask >>= 1) {
            if (i & mask)
                table[i] ^= topBit;
            table[i] = table[i] & topBit ? table[i] << 1 ^ 0x1021 : table[i] << 1;
        }
    }
    return table;
}

constexpr std::array<std::uint32_t, 256> checksumTable = makeChecksumTable();

}  // namespace

void BinaryBuffer::allocate(std::uint32_t size) {
    reset();
    try {
        data_.reserve(size);
    } catch (const std::exception&) {
        throw std::runtime_error("Bad allocation");
    }
}

bool BinaryBuffer::assign(const Bytes& image) {
    reset();
    if (image.size() < wordSize)
        return false;
    const std::size_t length = image.size() - wordSize;
    std::uint32_t checksum;
    std::memcpy(&checksum, image.data() + length, wordSize);
    if (!verifyBufferChecksum(image.data(), length, checksum))
        return false;
    append(image.data(), length);
    return true;
}

void BinaryBuffer::reset() {
    *this = {};
}

void BinaryBuffer::append(const void* source, std::size_t size) {
    if (finished_)
        data_.erase(data_.end() - wordSize, data_.end());
    finished_ = false;
    const auto* bytes = static_cast<const BYTE*>(source);
    try {
        data_.insert(data_.end(), bytes, bytes + size);
    } catch (const std::exception&) {
        throw std::runtime_error("Bad allocation");
    }
}

void BinaryBuffer::write(const WCHAR* units, std::uint32_t count) {
    append(units, count * sizeof(WCHAR));
}

void BinaryBuffer::writeWords(const std::uint32_t* words, std::uint32_t count) {
    append(words, count * wordSize);
}

void BinaryBuffer::writeString(const std::u16string& text) {
    const auto count = static_cast<WCHAR>(text.size() + 1);
    write(&count, 1);
    write(text.c_str(), count);
}

bool BinaryBuffer::take(void* target, std::size_t size, std::uint32_t count) {
    if ((data_.size() - readPos_) / size < count)
        return false;
    std::memcpy(target, data_.data() + readPos_, count * size);
    readPos_ += count * size;
    return true;
}

bool BinaryBuffer::read(std::uint32_t* words, std::uint32_t count) {
    return take(words, wordSize, count);
}

bool BinaryBuffer::readUnits(WCHAR* units, std::uint32_t count) {
    return take(units, sizeof(WCHAR), count);
}

const WCHAR* BinaryBuffer::readString() {
    if (data_.size() - readPos_ < sizeof(WCHAR))
        return nullptr;
    const auto* units = reinterpret_cast<const WCHAR*>(data_.data() + readPos_);
    const std::size_t count = *units++;
    readPos_ += sizeof(WCHAR);
    if ((data_.size() - readPos_) / sizeof(WCHAR) < count)
        return nullptr;
    readPos_ += count * sizeof(WCHAR);
    return count > 0 && units[count - 1] == 0 ? units : nullptr;
}

bool BinaryBuffer::atEnd() const {
    return readPos_ + (finished_ ? wordSize : 0) == data_.size();
}

const Bytes& BinaryBuffer::finish() {
    if (!finished_) {
        const std::uint32_t checksum = computeBufferChecksum(data_.data(), data_.size());
        writeWords(&checksum, 1);
        finished_ = true;
    }
    return data_;
}

std::uint32_t computeBufferChecksum(const void* data, std::size_t length) {
    if (!data)
        return 0;
    std::uint32_t value = 0xFFFF;
    const auto* bytes = static_cast<const BYTE*>(data);
    for (std::size_t i = 0; i < length; ++i)
        value = checksumTable[(value >> 24 ^ bytes[i]) & 0xFF] ^ value << 8;
    return value;
}

bool verifyBufferChecksum(const void* data, std::size_t length, std::uint32_t expected) {
    return length != 0 && expected != 0 && computeBufferChecksum(data, length) == expected;
}
