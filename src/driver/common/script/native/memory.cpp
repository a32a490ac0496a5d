#include "script/native/memory.h"

#include <algorithm>
#include <charconv>

#include "script/native/little_endian.h"

namespace Native {

Memory::Memory(std::uint32_t size) : size_(size) {
    if (size_ != 0)
        bytes_ = allocateScriptBlock(size_);
}

std::uint32_t Memory::dataAddress() const {
    return ownsBytes() ? scriptAddress(bytes_) : address_;
}

std::span<BYTE> Memory::bytesAt(std::uint32_t offset, std::uint32_t count) const {
    std::span<BYTE> bytes;
    if (ownsBytes())
        bytes = {bytes_.get() + std::min(offset, size_), size_ - std::min(offset, size_)};
    else if (address_ != 0)
        bytes = scriptBytesAt(address_ + offset);
    return bytes.first(std::min<std::size_t>(count, bytes.size()));
}

std::uint32_t Memory::read(std::uint32_t width) const {
    const std::span<BYTE> bytes = bytesAt(0, width);
    return bytes.size() == width ? readLittleEndian(bytes) : 0;
}

std::string Memory::as_string() const {
    const std::span<BYTE> bytes = bytesAt(0, size_);
    return {bytes.begin(), std::ranges::find(bytes, 0)};
}

void Memory::copy_string(const std::string& text) {
    if (!ownsBytes() && isProtected_)
        return;
    const std::span<BYTE> bytes = bytesAt(0, static_cast<std::uint32_t>(text.size() + 1));
    std::copy_n(text.c_str(), bytes.size(), bytes.begin());
}

void Memory::deepcopy(const Memory& source) {
    const std::uint32_t size = source.size_;
    ScriptBlock bytes = source.bytes_;
    if (!bytes && size != 0) {
        bytes = allocateScriptBlock(size);
        std::ranges::copy(source.bytesAt(0, size), bytes.get());
    }
    address_ = 0;
    size_ = size;
    bytes_ = std::move(bytes);
}

Pointer Memory::ptr() const {
    return {dataAddress(), size_};
}

Pointer Memory::ptrWithStep(std::uint32_t step) const {
    return {dataAddress(), step};
}

bool Memory::operator==(const Memory& other) const {
    if (!ownsBytes())
        return address_ == other.address_;
    return bytes_ == other.bytes_ && size_ == other.size_;
}

std::string Pointer::value() const {
    char digits[8];
    return {digits, std::to_chars(std::begin(digits), std::end(digits), address_, 16).ptr};
}

}  // namespace Native
