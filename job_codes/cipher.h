#pragma once

#include <array>
#include <optional>

#include "foundation/system/basic_types.h"

// Encrypts with AES-256-GCM. Equal values give equal bytes, so that storing one again changes
// nothing; bytes that were altered, or encrypted with another key, don't decrypt.
class Cipher {
public:
    static constexpr std::size_t overhead = 28;

    // The key may have any length.
    explicit Cipher(const Bytes& key);

    std::optional<Bytes> encrypt(const Bytes& plain) const;
    std::optional<Bytes> decrypt(const Bytes& encrypted) const;

private:
    std::array<BYTE, 32> key_;
};
