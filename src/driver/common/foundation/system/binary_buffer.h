#pragma once

#include <cstdint>

#include "foundation/system/basic_types.h"

// A compact binary file of 32-bit words and counted texts, closed by a checksum.
class BinaryBuffer {
public:
    void allocate(std::uint32_t size);
    // Loads a finished image; false, and an empty buffer, when it is damaged.
    bool assign(const Bytes& image);
    void reset();

    void write(const WCHAR* units, std::uint32_t count);
    void writeWords(const std::uint32_t* words, std::uint32_t count);
    void writeString(const std::u16string& text);

    // All `count` words or, with the cursor as it was, none.
    bool read(std::uint32_t* words, std::uint32_t count);
    bool readUnits(WCHAR* units, std::uint32_t count);
    // Null at the end and for a text that is not closed.
    const WCHAR* readString();
    bool atEnd() const;

    // The contents with their checksum.
    const Bytes& finish();

private:
    void append(const void* source, std::size_t size);
    bool take(void* target, std::size_t size, std::uint32_t count);

    Bytes data_;
    std::size_t readPos_ = 0;
    bool finished_ = false;
};

std::uint32_t computeBufferChecksum(const void* data, std::size_t length);
// An expected value of 0 never holds.
bool verifyBufferChecksum(const void* data, std::size_t length, std::uint32_t expected);
