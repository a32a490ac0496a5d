#pragma once

#include "foundation/system/basic_types.h"

class DataAccessAdapter;

// The little-endian encoding of everything that the database stores. A stream is either written
// and then stored, or filled and then read from its start to its end.
class ByteStream {
public:
    ByteStream() = default;
    // Filled with data that is not compressed.
    explicit ByteStream(Bytes data);

    void writeU8(BYTE value);
    void writeU32(DWORD value);
    void writeWString(std::u16string_view text);

    // These answer false at the end of the data and then leave the value as it was.
    bool readU8(BYTE& value);
    bool readU32(DWORD& value);
    bool readWString(std::u16string& text);

    // For the fields inside a record, where an early end is damage: these throw.
    BYTE requireU8();
    DWORD requireU32();
    std::u16string requireWString();

    std::size_t remaining() const { return readableSize_ - position_; }
    // Everything that was written.
    const Bytes& bytes() const { return bytes_; }

    bool loadCompressed(const Bytes& blob);
    // Empty when nothing was written.
    Bytes compress() const;

    void saveTo(const DataAccessAdapter& adapter, const char* name) const;
    bool loadFrom(const DataAccessAdapter& adapter, const char* name);

private:
    friend ByteStream createByteStreamWriter();

    void setReadable();

    Bytes bytes_;
    std::size_t position_ = 0;
    std::size_t readableSize_ = 0;
};

// With room for a usual model, so that writing one doesn't move it about.
ByteStream createByteStreamWriter();
