#include "foundation/files/package_file.h"

#include <fileapi.h>

#include <algorithm>
#include <cstring>

void* PackageFile::open(const WCHAR* path) try {
    std::unique_ptr<PackageFile> file(
        new PackageFile(ownHandle(CreateFileW(path, GENERIC_READ, FILE_SHARE_READ, nullptr,
                                              OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr))));
    LARGE_INTEGER size;
    if (!file->file_ || !GetFileSizeEx(file->file_.get(), &size))
        return nullptr;
    file->size_ = static_cast<ULONGLONG>(size.QuadPart);
    return file.release();
} catch (const std::bad_alloc&) {
    return nullptr;
}

// Brings the block around the position into the buffer. It doesn't begin at the position, as the
// library looks for the directory from the file's end backwards.
bool PackageFile::fill() {
    LARGE_INTEGER target;
    bufferStart_ = position_ - position_ % bufferSize;
    target.QuadPart = static_cast<LONGLONG>(bufferStart_);
    buffered_ = 0;
    return SetFilePointerEx(file_.get(), target, nullptr, FILE_BEGIN) &&
           ReadFile(file_.get(), buffer_.data(), bufferSize, &buffered_, nullptr) &&
           position_ < bufferStart_ + buffered_;
}

std::size_t PackageFile::read(BYTE* target, std::size_t count) {
    std::size_t done = 0;
    while (done < count) {
        if (position_ < bufferStart_ || position_ >= bufferStart_ + buffered_)
            if (!fill())
                break;
        const std::size_t offset = position_ - bufferStart_;
        const std::size_t part = std::min<std::size_t>(count - done, buffered_ - offset);
        std::memcpy(target + done, buffer_.data() + offset, part);
        done += part;
        position_ += part;
    }
    return done;
}

zlib_filefunc64_def PackageFile::functions() {
    zlib_filefunc64_def functions{};
    functions.zopen64_file = [](void*, const void* path, int) {
        return open(static_cast<const WCHAR*>(path));
    };
    functions.zread_file = [](void*, void* file, void* target, uLong count) -> uLong {
        return static_cast<PackageFile*>(file)->read(static_cast<BYTE*>(target), count);
    };
    functions.zwrite_file = [](void*, void*, const void*, uLong) -> uLong { return 0; };
    functions.ztell64_file = [](void*, void* file) -> ZPOS64_T {
        return static_cast<PackageFile*>(file)->position_;
    };
    functions.zseek64_file = [](void*, void* stream, ZPOS64_T offset, int origin) -> long {
        auto* file = static_cast<PackageFile*>(stream);
        if (origin == ZLIB_FILEFUNC_SEEK_CUR)
            offset += file->position_;
        else if (origin == ZLIB_FILEFUNC_SEEK_END)
            offset += file->size_;
        // Offsets come from the package: one past its end is damage.
        if (offset > file->size_)
            return -1;
        file->position_ = offset;
        return 0;
    };
    functions.zclose_file = [](void*, void* file) {
        delete static_cast<PackageFile*>(file);
        return 0;
    };
    functions.zerror_file = [](void*, void*) { return 0; };
    return functions;
}
