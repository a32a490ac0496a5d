#pragma once

#include <wingdi.h>

#include <cstdint>
#include <string>

inline std::string number(std::uint32_t value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

inline std::string chunk(const std::string& name, const std::string& data) {
    return name + number(static_cast<std::uint32_t>(data.size())) + data;
}

// One red picture of 2 by 2, then blue ones.
inline std::string makeFilm() {
    BITMAPINFOHEADER format{sizeof format, 2, 2, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    const auto picture = [](std::uint32_t colour) {
        return chunk("00db", number(colour) + number(colour) + number(colour) + number(colour));
    };
    const std::string stream =
        chunk("strh", "vids" + std::string(52, 0)) +
        chunk("strf", {reinterpret_cast<const char*>(&format), sizeof format});
    const std::string header =
        chunk("avih", number(20'000) + std::string(52, 0)) + chunk("LIST", "strl" + stream);
    return chunk("RIFF", "AVI " + chunk("LIST", "hdrl" + header) +
                             chunk("LIST", "movi" + picture(0xFF0000) + picture(0x0000FF)));
}
