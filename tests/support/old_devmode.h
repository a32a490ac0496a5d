#pragma once

#include <algorithm>
#include <cstring>
#include <numeric>

#include <wingdi.h>
#include "devmode/legacy/legacy_fields.h"
#include "foundation/system/basic_types.h"

// A DEVMODE as a former release of the driver wrote it, by the total size of its generation.
class OldDevmode {
public:
    OldDevmode(WORD size, LegacyLayout layout) : layout_(layout), bytes_(size) {
        setPublic([&](DEVMODEW& devmode) {
            devmode.dmSize = sizeof devmode;
            devmode.dmDriverExtra = size - sizeof devmode;
            devmode.dmOrientation = DMORIENT_PORTRAIT;
        });
    }

    template <class Change>
    void setPublic(Change change) {
        change(*reinterpret_cast<DEVMODEW*>(bytes_.data()));
    }
    template <class Value>
    void set(std::u16string_view field, Value value) {
        const auto found = std::ranges::find(layout_, field, &LegacyField::name);
        setAt(found->offset, value);
    }
    template <class Value>
    void setAt(std::size_t offset, Value value) {
        std::memcpy(bytes_.data() + offset, &value, sizeof value);
    }

    // The version or the signature, and the check word, as its generation has them.
    void sign() {
        const std::size_t size = bytes_.size();
        if (size == 2992)
            return setAt<DWORD>(220, 0x56585549);
        const bool hasVersion = size > 4100;
        if (hasVersion)
            setAt<DWORD>(220, size == 4104 ? 0x2001 : size == 4112 ? 0x2010 : 0x2020);
        const std::size_t checkWordAt = hasVersion ? 224 : 220;
        setAt(checkWordAt,
              std::accumulate(bytes_.begin() + checkWordAt + 4, bytes_.end(), DWORD{0}));
    }
    void damage() { ++bytes_[220]; }

    const DEVMODEW* get() const { return reinterpret_cast<const DEVMODEW*>(bytes_.data()); }

private:
    LegacyLayout layout_;
    Bytes bytes_;
};
