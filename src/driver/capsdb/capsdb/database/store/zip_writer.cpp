/*
 * Builds a zip archive in a byte vector by giving minizip file callbacks that work on memory. The
 * constructor opens the archive over archive_, addEntry compresses one entry into it, and finish
 * completes it and moves the bytes out. They share zip_, which is null after finish or a failed
 * opening; addEntry then refuses and finish answers an empty result.
 */
#include "database/store/zip_writer.h"

#include <minizip/zip.h>

#include <algorithm>
#include <utility>

#include "foundation/text/text_conversion.h"

namespace {

// The file functions that the zip library asks for, over a block of memory.
struct MemoryFile {
    Bytes& bytes;
    ZPOS64_T position = 0;

    static MemoryFile& of(voidpf stream) { return *static_cast<MemoryFile*>(stream); }

    static voidpf open(voidpf bytes, const void*, int) {
        // The pointer is the last field of the function table, the address of archive_, so the
        // file writes into the writer's own vector.
        return new MemoryFile{*static_cast<Bytes*>(bytes)};
    }
    static int close(voidpf, voidpf stream) {
        delete &of(stream);
        return 0;
    }
    static int error(voidpf, voidpf) { return 0; }

    static uLong read(voidpf, voidpf stream, void* buffer, uLong size) {
        MemoryFile& file = of(stream);
        // Clips at the end: with 10 bytes and position 8, a request for 4 gives 2. The subtraction
        // can't wrap, because seek refuses positions behind the end and write grows the vector
        // first.
        const auto count = std::min<ZPOS64_T>(size, file.bytes.size() - file.position);
        std::copy_n(file.bytes.begin() + file.position, count, static_cast<BYTE*>(buffer));
        file.position += count;
        return count;
    }
    static uLong write(voidpf, voidpf stream, const void* buffer, uLong size) {
        MemoryFile& file = of(stream);
        // Grows only when the write passes the end. Minizip goes back to complete an entry's
        // header, and overwriting 12 bytes at position 14 of 100 must leave the size at 100.
        file.bytes.resize(std::max<std::size_t>(file.bytes.size(), file.position + size));
        std::copy_n(static_cast<const BYTE*>(buffer), size, file.bytes.begin() + file.position);
        file.position += size;
        return size;
    }
    static ZPOS64_T tell(voidpf, voidpf stream) { return of(stream).position; }
    static long seek(voidpf, voidpf stream, ZPOS64_T offset, int origin) {
        MemoryFile& file = of(stream);
        if (origin == ZLIB_FILEFUNC_SEEK_CUR)
            offset += file.position;
        else if (origin == ZLIB_FILEFUNC_SEEK_END)
            offset += file.bytes.size();
        if (offset > file.bytes.size())
            return -1;
        file.position = offset;
        return 0;
    }
};

zip_fileinfo makeFileInfo(const DateTime& time) {
    zip_fileinfo info{};
    info.tmz_date.tm_year = time.year;
    // Minizip counts months from 0, so month 1 becomes 0.
    info.tmz_date.tm_mon = time.month - 1;
    info.tmz_date.tm_mday = time.day;
    info.tmz_date.tm_hour = time.hour;
    info.tmz_date.tm_min = time.minute;
    info.tmz_date.tm_sec = time.second;
    return info;
}

}  // namespace

ZipWriter::ZipWriter() {
    zlib_filefunc64_def functions{MemoryFile::open,  MemoryFile::read, MemoryFile::write,
                                  MemoryFile::tell,  MemoryFile::seek, MemoryFile::close,
                                  MemoryFile::error, &archive_};
    zip_ = zipOpen2_64("", APPEND_STATUS_CREATE, nullptr, &functions);
}

ZipWriter::~ZipWriter() {
    // Closes the archive and so frees the MemoryFile when finish was never called; after an
    // earlier finish it does nothing.
    finish();
}

bool ZipWriter::addEntry(const std::u16string& name, const Bytes& contents, const DateTime& time) {
    if (!zip_ || name.empty() || contents.empty())
        return false;

    const zip_fileinfo info = makeFileInfo(time);
    const std::string narrowName = wideToMultiByte(name, getUiCodePage());
    // Negative window bits select raw deflate without a zlib header, as zip entries need it.
    if (zipOpenNewFileInZip3(zip_, narrowName.c_str(), &info, nullptr, 0, nullptr, 0, nullptr,
                             Z_DEFLATED, Z_DEFAULT_COMPRESSION, 0, -MAX_WBITS, DEF_MEM_LEVEL,
                             Z_DEFAULT_STRATEGY, nullptr, 0) != ZIP_OK)
        return false;
    const bool written = zipWriteInFileInZip(zip_, contents.data(),
                                             static_cast<unsigned>(contents.size())) == ZIP_OK;
    // The close comes first in the condition so that it also runs after a failed write; an open
    // entry would otherwise remain.
    return zipCloseFileInZip(zip_) == ZIP_OK && written;
}

Bytes ZipWriter::finish() {
    // Clearing zip_ before closing keeps a second call, such as the destructor's, from closing the
    // same handle again.
    void* const zip = std::exchange(zip_, nullptr);
    if (!zip || zipClose(zip, nullptr) != ZIP_OK)
        return {};
    return std::move(archive_);
}
