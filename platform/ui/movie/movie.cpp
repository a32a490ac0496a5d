/*
 * Cuts an AVI file held in memory into its pictures and decodes one when it is asked for.
 * Movie::read checks the outer names, then readChunks walks the nested lists and hands the other
 * chunks to readChunk, which keeps the pace, the format and a span for each picture. These spans
 * point into file_ and hold only while its buffer does; moving a Movie hands the buffer on and
 * keeps them good.
 */
#include "ui/movie/movie.h"

#include <algorithm>
#include <cstring>

namespace platform {
namespace {

DWORD numberAt(std::span<const BYTE> data, std::size_t offset) {
    DWORD number = 0;
    // A number that isn't wholly inside the data reads as 0.
    if (offset + sizeof number <= data.size())
        std::memcpy(&number, data.data() + offset, sizeof number);
    return number;
}

std::string_view nameAt(std::span<const BYTE> data, std::size_t offset) {
    constexpr std::size_t length = 4;
    if (offset + length > data.size())
        return {};
    return {reinterpret_cast<const char*>(data.data()) + offset, length};
}

std::optional<DibFormat> readFormat(std::span<const BYTE> data) {
    BITMAPINFOHEADER header;
    if (data.size() < sizeof header)
        return std::nullopt;
    std::memcpy(&header, data.data(), sizeof header);
    const std::size_t size = dibHeaderSize(header);
    if (!size || size > data.size())
        return std::nullopt;
    // DWORDs give the alignment that BITMAPINFO needs; the extra one makes room when the size is
    // no multiple of four, so 42 bytes get 11 DWORDs.
    std::vector<DWORD> info(size / sizeof(DWORD) + 1);
    std::memcpy(info.data(), data.data(), size);
    return readDibFormat(*reinterpret_cast<const BITMAPINFO*>(info.data()));
}

}  // namespace

std::optional<Movie> Movie::read(std::vector<BYTE> file) {
    Movie movie(std::move(file));
    const std::span<const BYTE> all = movie.file_;
    constexpr std::size_t headerSize = 12;
    if (nameAt(all, 0) != "RIFF" || nameAt(all, 8) != "AVI ")
        return std::nullopt;
    movie.readChunks(all.subspan(headerSize));
    if (movie.frames_.empty() || movie.frame(0).isNull())
        return std::nullopt;
    return movie;
}

// A chunk is a name, a size and as many bytes, rounded up to an even number.
void Movie::readChunks(std::span<const BYTE> chunks) {
    constexpr std::size_t headerSize = 8;
    while (chunks.size() > headerSize) {
        const std::string_view name = nameAt(chunks, 0);
        const std::size_t size = numberAt(chunks, 4);
        chunks = chunks.subspan(headerSize);
        // A size beyond the end is cut to what is left, so a truncated last chunk still counts.
        const auto data = chunks.first(std::min(size, chunks.size()));
        constexpr std::size_t listNameSize = 4;
        if (name == "LIST" && data.size() > listNameSize)
            readChunks(data.subspan(listNameSize));
        else
            readChunk(name, data);
        chunks = chunks.subspan(std::min(size + size % 2, chunks.size()));
    }
}

void Movie::readChunk(std::string_view kind, std::span<const BYTE> data) {
    if (kind == "avih") {
        constexpr DWORD slowest = 10'000'000;
        // From microseconds to milliseconds: 40'000 becomes 40, and 0 is raised to 10.
        millisecondsPerFrame_ =
            static_cast<int>(std::clamp<DWORD>(numberAt(data, 0), 10'000, slowest) / 1000);
    } else if (kind == "strh") {
        // The format chunk after this header belongs to the same stream, so a sound stream's is
        // passed over.
        isVideo_ = nameAt(data, 0) == "vids";
    } else if (kind == "strf" && isVideo_) {
        isJpeg_ = nameAt(data, offsetof(BITMAPINFOHEADER, biCompression)) == "MJPG";
        if (!isJpeg_)
            format_ = readFormat(data);
    } else if (kind.ends_with("dc") || kind.ends_with("db")) {
        frames_.push_back(data);
    }
}

QImage Movie::frame(int index) const {
    const std::span<const BYTE> data = frames_.at(static_cast<std::size_t>(index));
    if (isJpeg_)
        return QImage::fromData(data.data(), static_cast<int>(data.size()), "JPEG");
    // The rows are read without a length, so data shorter than the format asks for must stop here.
    return format_ && data.size() >= format_->size() ? readDibRows(*format_, data.data())
                                                     : QImage();
}

}  // namespace platform
