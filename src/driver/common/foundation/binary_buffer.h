#pragma once

#include <cstdint>

#include "foundation/basic_types.h"

// A compact binary file of 32-bit words and counted texts, closed by a checksum.
class BinaryBuffer {
public:
    ~BinaryBuffer() { reset(); }
    BinaryBuffer() = default;
    BinaryBuffer(const BinaryBuffer&) = delete;
    BinaryBuffer& operator=(const BinaryBuffer&) = delete;

    bool allocate(std::uint32_t size);
    // Loads a finished image; false, and an empty buffer, when it is damaged.
    bool assign(const void* bytes, std::uint32_t length);
    void reset();

    void write(const WCHAR* units, std::uint32_t count);
    void writeWords(const std::uint32_t* words, std::uint32_t count);
    void writeString(const WCHAR* text);

    const std::uint32_t* read(std::uint32_t count);
    // Null at the end and for a text that is not closed.
    const WCHAR* readString();
    bool atEnd() const;

    // Appends the checksum; the image runs from data() to the returned end.
    const BYTE* finish();
    const BYTE* data() const { return data_; }

private:
    void append(const void* source, std::uint32_t size);

    BYTE* data_ = nullptr;
    BYTE* readPos_ = nullptr;
    BYTE* writeEnd_ = nullptr;
    std::uint32_t capacity_ = 0;
    bool finished_ = false;
};

std::uint32_t computeBufferChecksum(const void* data, std::uint32_t length);
bool verifyBufferChecksum(const void* data, std::uint32_t length, std::uint32_t expected);
