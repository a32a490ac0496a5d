#include "services/cache_blob.h"

#include <cstring>
#include <stdexcept>

namespace {

// Numbers are 32 bits long; texts and values follow their length.
class CacheBlobWriter {
public:
    CacheBlobWriter() { bytes_.reserve(initialCapacity); }

    void writeNumber(std::size_t number) {
        const auto value = static_cast<DWORD>(number);
        append(&value, sizeof value);
    }
    template <class Units>
    void write(const Units& units) {
        writeNumber(units.size());
        append(units.data(), units.size() * sizeof(*units.data()));
    }
    Bytes take() { return std::move(bytes_); }

private:
    static constexpr std::size_t initialCapacity = 0x4000;

    void append(const void* data, std::size_t size) {
        const auto* const first = static_cast<const BYTE*>(data);
        bytes_.insert(bytes_.end(), first, first + size);
    }

    Bytes bytes_;
};

class CacheBlobReader {
public:
    explicit CacheBlobReader(const Bytes& bytes) : bytes_(bytes) {}

    DWORD readNumber() {
        DWORD value = 0;
        std::memcpy(&value, take(sizeof value), sizeof value);
        return value;
    }
    template <class Units>
    Units read() {
        const std::size_t count = readNumber();
        constexpr std::size_t unitSize = sizeof(typename Units::value_type);
        const BYTE* const data = take(count * unitSize);
        Units units(count, {});
        if (count != 0)
            std::memcpy(units.data(), data, count * unitSize);
        return units;
    }

private:
    const BYTE* take(std::size_t size) {
        if (size > bytes_.size() - position_)
            throw std::length_error("Buffer is over");
        position_ += size;
        return bytes_.data() + position_ - size;
    }

    const Bytes& bytes_;
    std::size_t position_ = 0;
};

}  // namespace

Bytes packCacheEntries(const CacheEntries& entries) {
    // The printer's data holds no value without bytes.
    if (entries.empty())
        return {0};
    CacheBlobWriter writer;
    writer.writeNumber(entries.size());
    for (const auto& [key, value] : entries) {
        writer.write(key);
        writer.write(value);
    }
    return writer.take();
}

CacheEntries unpackCacheEntries(const Bytes& blob) try {
    CacheEntries entries;
    CacheBlobReader reader(blob);
    for (DWORD left = reader.readNumber(); left != 0; --left) {
        std::u16string key = reader.read<std::u16string>();
        entries[std::move(key)] = reader.read<Bytes>();
    }
    return entries;
} catch (const std::length_error&) {
    return {};
}
