#pragma once

#include <minizip/ioapi.h>

#include "foundation/system/basic_types.h"
#include "foundation/system/unique_handle.h"

// A file that the zip library reads: found under its wide path, and buffered, as the library asks
// for its directory byte by byte.
class PackageFile {
public:
    // What the library calls instead of the C library; its file names are const WCHAR*.
    static zlib_filefunc64_def functions();

private:
    explicit PackageFile(UniqueHandle file) : file_(std::move(file)), buffer_(bufferSize) {}
    static void* open(const WCHAR* path);
    std::size_t read(BYTE* target, std::size_t count);
    bool fill();

    static constexpr DWORD bufferSize = 0x4000;

    UniqueHandle file_;
    ULONGLONG size_ = 0;
    ULONGLONG position_ = 0;
    Bytes buffer_;
    ULONGLONG bufferStart_ = 0;
    DWORD buffered_ = 0;
};
