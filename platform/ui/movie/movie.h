// The pictures of an AVI file, each of which stands for itself: uncompressed or as JPEG.
#pragma once

#include <windef.h>

#include <QImage>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "ui/gdi/dib.h"

namespace platform {

class Movie {
public:
    // Empty for a damaged file and for pictures that can't be read.
    static std::optional<Movie> read(std::vector<BYTE> file);

    int frameCount() const { return static_cast<int>(frames_.size()); }
    int millisecondsPerFrame() const { return millisecondsPerFrame_; }
    // Null for a damaged one.
    QImage frame(int index) const;

private:
    explicit Movie(std::vector<BYTE> file) : file_(std::move(file)) {}
    void readChunks(std::span<const BYTE> chunks);
    void readChunk(std::string_view kind, std::span<const BYTE> data);

    std::vector<BYTE> file_;
    std::vector<std::span<const BYTE>> frames_;
    // Of uncompressed pictures; the others are JPEGs.
    std::optional<DibFormat> format_;
    bool isJpeg_ = false;
    bool isVideo_ = false;
    int millisecondsPerFrame_ = 0;
};

}  // namespace platform
