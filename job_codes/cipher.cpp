/*
 * Encrypts and decrypts byte strings under a key brought to size by SHA-256. encrypt derives the
 * nonce from key and value and puts nonce and tag before the data, so decrypt needs nothing but
 * the key and the bytes. Both answer nullopt when an OpenSSL call fails, which for decrypt
 * includes a tag that doesn't match.
 */
#include "cipher.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <algorithm>
#include <memory>

namespace {

constexpr int nonceSize = 12;
constexpr int tagSize = 16;
// Ties these sizes to the header's 28: 5 plain bytes become 33, with the nonce at 0, the tag at 12
// and the data at 28.
static_assert(nonceSize + tagSize == Cipher::overhead);

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
Context makeContext() {
    return {EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
}

}  // namespace

Cipher::Cipher(const Bytes& key) {
    // The digest's 32 bytes are just what AES-256 needs.
    if (!EVP_Digest(key.data(), key.size(), key_.data(), nullptr, EVP_sha256(), nullptr))
        throw std::bad_alloc();
}

// The nonce, the tag, the encrypted bytes. A nonce made of key and value never comes twice for two
// values.
std::optional<Bytes> Cipher::encrypt(const Bytes& plain) const {
    BYTE digest[EVP_MAX_MD_SIZE];
    const Context context = makeContext();
    Bytes result(overhead + plain.size());
    BYTE* const tag = result.data() + nonceSize;
    int written = 0;
    if (!context || !HMAC(EVP_sha256(), key_.data(), static_cast<int>(key_.size()), plain.data(),
                          plain.size(), digest, nullptr))
        return std::nullopt;
    // The first 12 of the HMAC's 32 bytes. GCM expects 12 by default, so no nonce length is set.
    std::copy_n(digest, nonceSize, result.data());
    // The tag exists only after the final step, so it is fetched last. In GCM that step writes no
    // bytes; digest merely serves as its buffer.
    if (EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key_.data(), result.data()) !=
            1 ||
        EVP_EncryptUpdate(context.get(), tag + tagSize, &written, plain.data(),
                          static_cast<int>(plain.size())) != 1 ||
        EVP_EncryptFinal_ex(context.get(), digest, &written) != 1 ||
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag) != 1)
        return std::nullopt;
    return result;
}

std::optional<Bytes> Cipher::decrypt(const Bytes& encrypted) const {
    // Keeps the subtraction below from wrapping.
    if (encrypted.size() < overhead)
        return std::nullopt;
    const Context context = makeContext();
    Bytes result(encrypted.size() - overhead);
    BYTE end[EVP_MAX_BLOCK_LENGTH];
    BYTE tag[tagSize];
    std::copy_n(encrypted.data() + nonceSize, tagSize, tag);
    int written = 0;
    // The final step compares the tag, so the tag must be set before it, and result may be handed
    // out only after it.
    if (!context ||
        EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key_.data(),
                           encrypted.data()) != 1 ||
        EVP_DecryptUpdate(context.get(), result.data(), &written, encrypted.data() + overhead,
                          static_cast<int>(result.size())) != 1 ||
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag) != 1 ||
        EVP_DecryptFinal_ex(context.get(), end, &written) != 1)
        return std::nullopt;
    return result;
}
