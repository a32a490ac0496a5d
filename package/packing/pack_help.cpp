// Packs a folder of pages into a help file, uncompressed:
//     pack_help FOLDER HELP_FILE
#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <string>
#include <vector>

namespace {

namespace fs = std::filesystem;

constexpr std::size_t headerSize = 0x60;
constexpr std::size_t sizesSize = 0x18;
constexpr std::size_t directoryHeaderSize = 0x54;
constexpr std::size_t chunkSize = 0x1000;
constexpr std::size_t chunkHeaderSize = 0x14;
constexpr std::size_t contentsOffset = headerSize + sizesSize + directoryHeaderSize + chunkSize;
constexpr std::uint32_t english = 0x0409;

class Bytes {
public:
    Bytes& text(const std::string& value) {
        value_ += value;
        return *this;
    }
    Bytes& number(std::uint64_t value, int size = 4) {
        for (; size > 0; --size, value >>= 8)
            value_ += static_cast<char>(value);
        return *this;
    }
    // Seven bits a byte, the highest first; all but the last have the top bit set.
    Bytes& packed(std::uint64_t value) {
        std::string digits(1, static_cast<char>(value & 0x7F));
        while (value >>= 7)
            digits.insert(digits.begin(), static_cast<char>(value | 0x80));
        return text(digits);
    }
    std::size_t size() const { return value_.size(); }
    const std::string& value() const { return value_; }

private:
    std::string value_;
};

void appendIdentifier(Bytes& bytes, std::uint32_t first, std::uint16_t second, std::uint16_t third,
                      const std::array<std::uint8_t, 8>& rest) {
    bytes.number(first).number(second, 2).number(third, 2);
    for (std::uint8_t byte : rest)
        bytes.number(byte, 1);
}

struct Page {
    std::string name;
    std::string contents;
};

std::vector<Page> readPages(const fs::path& folder) {
    std::vector<Page> pages;
    for (const auto& file : fs::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file())
            continue;
        std::ostringstream contents;
        contents << std::ifstream(file.path(), std::ios::binary).rdbuf();
        pages.push_back(
            {"/" + file.path().lexically_relative(folder).generic_string(), contents.str()});
    }
    std::sort(pages.begin(), pages.end(),
              [](const Page& left, const Page& right) { return left.name < right.name; });
    return pages;
}

// The only chunk of the directory: the pages' names, places and sizes.
std::string makeChunk(const std::vector<Page>& pages) {
    Bytes entries;
    std::size_t place = 0;
    for (const Page& page : pages) {
        entries.packed(page.name.size()).text(page.name).packed(0).packed(place);
        entries.packed(page.contents.size());
        place += page.contents.size();
    }
    // The number of entries stands at the end.
    constexpr std::size_t room = chunkSize - chunkHeaderSize - 2;
    if (entries.size() > room)
        throw std::runtime_error("too many pages");
    const std::size_t unused = room - entries.size();
    Bytes chunk;
    chunk.text("PMGL").number(unused + 2).number(0).number(~0u).number(~0u);
    chunk.text(entries.value()).text(std::string(unused, '\0')).number(pages.size(), 2);
    return chunk.value();
}

std::string makeHelpFile(const std::vector<Page>& pages) {
    std::string contents;
    for (const Page& page : pages)
        contents += page.contents;

    constexpr std::array<std::uint8_t, 8> maker = {0x9E, 0x0C, 0x00, 0xA0, 0xC9, 0x22, 0xE6, 0xEC};
    Bytes file;
    file.text("ITSF").number(3).number(headerSize).number(1).number(0).number(english);
    appendIdentifier(file, 0x7C01FD10, 0x7BAA, 0x11D0, maker);
    appendIdentifier(file, 0x7C01FD11, 0x7BAA, 0x11D0, maker);
    file.number(headerSize, 8).number(sizesSize, 8);
    file.number(headerSize + sizesSize, 8).number(directoryHeaderSize + chunkSize, 8);
    file.number(contentsOffset, 8);

    file.number(0x1FE).number(0).number(contentsOffset + contents.size(), 8).number(0, 8);

    file.text("ITSP").number(1).number(directoryHeaderSize).number(10).number(chunkSize);
    file.number(2).number(1).number(~0u).number(0).number(0).number(~0u).number(1).number(english);
    appendIdentifier(file, 0x5D02926A, 0x212E, 0x11D0,
                     {0x9D, 0xF9, 0x00, 0xA0, 0xC9, 0x22, 0xE6, 0xEC});
    file.number(directoryHeaderSize).number(~0u).number(~0u).number(~0u);
    return file.value() + makeChunk(pages) + contents;
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc != 3)
        throw std::runtime_error("FOLDER HELP_FILE are needed");
    fs::create_directories(fs::path(argv[2]).parent_path());
    std::ofstream file(argv[2], std::ios::binary);
    file << makeHelpFile(readPages(argv[1]));
    if (!file.flush())
        throw std::runtime_error(std::string("can't write ") + argv[2]);
} catch (const std::exception& error) {
    std::cerr << "pack_help: " << error.what() << "\n";
    return 1;
}
