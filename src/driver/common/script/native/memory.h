#pragma once

#include <string>

#include "script/native/script_memory.h"

namespace Native {

class Pointer;

// Bytes of a script: its own, which copies share, or a view of those at some address.
class Memory {
public:
    Memory() = default;
    explicit Memory(std::uint32_t size);
    Memory(std::uint32_t address, std::uint32_t size) : address_(address), size_(size) {}
    Memory(ScriptBlock bytes, std::uint32_t size) : size_(size), bytes_(std::move(bytes)) {}
    // A copy is protected whatever the original is.
    Memory(const Memory& other)
        : address_(other.address_), size_(other.size_), bytes_(other.bytes_) {}
    Memory& operator=(const Memory&) = default;

    std::uint32_t size() const { return size_; }
    std::uint32_t dataAddress() const;
    // At most `count` bytes, as far as there are any.
    std::span<BYTE> bytesAt(std::uint32_t offset, std::uint32_t count) const;

    // Little-endian; 0 when the bytes aren't there.
    BYTE as_byte() const { return static_cast<BYTE>(read(1)); }
    WORD as_word() const { return static_cast<WORD>(read(2)); }
    std::uint32_t as_dword() const { return read(4); }
    std::int32_t as_int() const { return static_cast<std::int32_t>(read(4)); }
    std::string as_string() const;
    // With its closing zero, if there is room. Only an unprotected view is written to, and as far
    // as there are bytes, whatever its size.
    void copy_string(const std::string& text);
    void protect(bool isProtected) { isProtected_ = isProtected; }
    // Shares the source's own bytes, and copies those that it views.
    void deepcopy(const Memory& source);
    Pointer ptr() const;
    Pointer ptrWithStep(std::uint32_t step) const;
    bool operator==(const Memory& other) const;

private:
    bool ownsBytes() const { return bytes_ && size_ != 0; }
    std::uint32_t read(std::uint32_t width) const;

    std::uint32_t address_ = 0;
    std::uint32_t size_ = 0;
    ScriptBlock bytes_;
    bool isProtected_ = true;
};

// An address, and the size of what stands there.
class Pointer {
public:
    Pointer() = default;
    Pointer(std::uint32_t address, std::uint32_t step) : address_(address), step_(step) {}

    std::uint32_t address() const { return address_; }
    void move(std::int32_t count) { address_ += step_ * static_cast<std::uint32_t>(count); }
    Memory memory() const { return {address_, step_}; }
    // In hexadecimal.
    std::string value() const;
    bool operator==(const Pointer& other) const { return address_ == other.address_; }

private:
    std::uint32_t address_ = 0;
    std::uint32_t step_ = 0;
};

}  // namespace Native
