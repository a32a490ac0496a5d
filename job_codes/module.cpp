/*
 * Offers two tables of functions for job codes, which JCGetInterface hands out by id. A caller of
 * the translator table creates a translator for one direction, gives it a key with setInfo, calls
 * translate as often as needed and disposes of it. The encryption itself is done by Cipher. The
 * table for values is there too, but opening or getting one fails.
 */
#include <windows.h>

#include <cstring>

#include "cipher.h"
#include "services/job_codes/job_code_module.h"

// Every function answers 0 for success. What belongs to the print data (codes with a user's name,
// texts for the job's header) is made by the renderer's module.
namespace {

constexpr INT failure = 1;
constexpr DWORD translatorId = 0x183;
constexpr DWORD encodeWithKey = 3;
constexpr DWORD decodeWithKey = 0x103;
constexpr DWORD keyInfo = 0x101;

// The handle that callers hold. The key stays empty until setInfo, and translate refuses to work
// without one.
struct Translator {
    DWORD kind;
    Bytes key;
};

// The direction is fixed here for the translator's life. Like the other functions that allocate,
// this one turns exceptions into a failure code, so that none reaches the caller through the
// table.
INT WINAPI createTranslator(DWORD kind, HANDLE* translator) try {
    if ((kind != encodeWithKey && kind != decodeWithKey) || !translator)
        return failure;
    *translator = new Translator{kind, {}};
    return 0;
} catch (const std::exception&) {
    return failure;
}

INT WINAPI disposeTranslator(HANDLE translator) {
    // Deleting null does nothing, so a null handle also counts as success.
    delete static_cast<Translator*>(translator);
    return 0;
}

INT WINAPI setInfo(HANDLE translator, DWORD infoType, const void* block, DWORD size) try {
    if (!translator || infoType != keyInfo || !block || size != sizeof(JobCodeKey))
        return failure;
    const auto* const bytes = static_cast<const BYTE*>(block);
    // The bytes are copied, so the caller's block may go afterwards. A second call replaces the
    // key.
    static_cast<Translator*>(translator)->key.assign(bytes, bytes + size);
    return 0;
} catch (const std::exception&) {
    return failure;
}

INT WINAPI translate(HANDLE handle, const BYTE* input, DWORD inputSize, BYTE* output,
                     DWORD outputSize, DWORD* resultSize) try {
    const auto* const translator = static_cast<const Translator*>(handle);
    if (!translator || translator->key.empty() || !input || !resultSize)
        return failure;
    const bool encodes = translator->kind == encodeWithKey;
    // Shorter input can't hold nonce and tag, and the size below would wrap.
    if (!encodes && inputSize < Cipher::overhead)
        return failure;
    *resultSize = encodes ? inputSize + Cipher::overhead : inputSize - Cipher::overhead;
    // Without an output buffer the call only tells the size needed: 10 bytes encode to 38, and 38
    // decode to 10.
    if (!output)
        return 0;
    const Cipher cipher(translator->key);
    const Bytes source(input, input + inputSize);
    const auto result = encodes ? cipher.encrypt(source) : cipher.decrypt(source);
    // A buffer that is too small gets nothing written, but resultSize already holds the size it
    // needs.
    if (!result || result->size() > outputSize)
        return failure;
    std::memcpy(output, result->data(), result->size());
    return 0;
} catch (const std::exception&) {
    return failure;
}

// Nobody has told this module anything about a user.
INT WINAPI openValues(const WCHAR*, HANDLE*) {
    return failure;
}
INT WINAPI closeValues(HANDLE) {
    return 0;
}
INT WINAPI getValue(HANDLE, DWORD, DWORD, void*, DWORD, DWORD*) {
    return failure;
}

}  // namespace

MODULE_EXPORT INT WINAPI JCGetInterface(DWORD id, const void** functions) {
    // Both tables are static, so the pointers handed out stay valid while the module is loaded,
    // and JCDisposeInterface has nothing to free.
    static constexpr JobCodeTranslator translator{&createTranslator, &disposeTranslator, &setInfo,
                                                  &translate};
    static constexpr JobCodeValues values{{}, &openValues, &closeValues, nullptr, &getValue};
    // For an unknown id the caller's pointer is left untouched.
    if (!functions || (id != translatorId && id != jobCodeValuesId))
        return failure;
    *functions = id == translatorId ? static_cast<const void*>(&translator) : &values;
    return 0;
}

MODULE_EXPORT INT WINAPI JCDisposeInterface(const void*) {
    return 0;
}
