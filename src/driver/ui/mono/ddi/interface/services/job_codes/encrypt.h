#pragma once

#include <windef.h>

#include <memory>

#include "foundation/system/basic_types.h"
#include "foundation/system/growable_buffer.h"

// Translates job codes, passwords and stored values through the job-code module of the driver
// package. Without that module every operation fails. Plug-ins may get this object: the order of
// the operations is their contract.
class Encrypt {
public:
    // `module` is lumbexui, beside which the job-code module lies.
    static std::unique_ptr<Encrypt> create(HMODULE module);

    virtual ~Encrypt() = default;
    virtual BOOL translateToText(const StreamBuffer& input, StreamBuffer& output) = 0;
    virtual BOOL translateText(const char* text, StreamBuffer& output) = 0;
    virtual BOOL translateWithUserKey(const WCHAR* userName, const char* text,
                                      const WCHAR* networkKey, StreamBuffer& output) = 0;
    virtual BOOL translateWithUserKeyBytes(const BYTE* user, DWORD userLength, const char* text,
                                           const BYTE* key, DWORD keyLength,
                                           StreamBuffer& output) = 0;
    virtual BOOL translateWithUserKeyAes(const WCHAR* userName, const char* text,
                                         const WCHAR* networkKey, StreamBuffer& output) = 0;
    // The buffers that these six fill are empty after a failure. The key parts have 8 and 7 bytes.
    virtual void encodeWithKey(const StreamBuffer& input, const BYTE* keyPart1,
                               const BYTE* keyPart2, StreamBuffer& output) = 0;
    virtual void encodeFixed(const StreamBuffer& input, StreamBuffer& output) = 0;
    virtual void decodeWithKey(const StreamBuffer& input, const BYTE* keyPart1,
                               const BYTE* keyPart2, StreamBuffer& output) = 0;
    virtual void decodeFixed(const StreamBuffer& input, StreamBuffer& output) = 0;
    virtual void translateBytesWithKeys(const BYTE* input, DWORD length, const StreamBuffer& key,
                                        const StreamBuffer& value, StreamBuffer& output) = 0;
    virtual void translateWithKeys(const StreamBuffer& input, const StreamBuffer& key,
                                   const StreamBuffer& value, StreamBuffer& output) = 0;
    virtual BOOL translateTextPlain(const char* text, StreamBuffer& output) = 0;
    // Tried again by every operation as long as it fails.
    virtual BOOL bind() = 0;
    virtual void release() = 0;
};
