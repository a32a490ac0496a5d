#include "files.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "foundation/text/text_conversion.h"

std::vector<BYTE> readFile(const std::u16string& name) {
    const std::string path = wideToUtf8(name);
    std::ifstream file(path, std::ios::binary);
    if (!file || std::filesystem::is_directory(path))
        throw std::runtime_error("can't read " + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

void writeFile(const std::u16string& name, const std::vector<BYTE>& bytes) {
    const std::string path = wideToUtf8(name);
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()),
               static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file)
        throw std::runtime_error("can't write " + path);
}
