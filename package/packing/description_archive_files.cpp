#include "description_archive_files.h"

#include <minizip/unzip.h>
#include <minizip/zip.h>
#include <windows.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <numeric>
#include <sstream>
#include <stdexcept>

#include "database/interface/cdb.h"

void writeArchive(const std::filesystem::path& path, const ArchiveEntries& entries) {
    const zipFile zip = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
    require(zip != nullptr, "write " + path.string());
    // A fixed time, so that only the contents tell archives apart.
    zip_fileinfo info{};
    info.tmz_date.tm_year = 2024;
    info.tmz_date.tm_mday = 1;
    bool written = true;
    for (const auto& [name, contents] : entries)
        written = written &&
                  zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr,
                                      Z_DEFLATED, Z_DEFAULT_COMPRESSION) == ZIP_OK &&
                  zipWriteInFileInZip(zip, contents.data(),
                                      static_cast<unsigned>(contents.size())) == ZIP_OK &&
                  zipCloseFileInZip(zip) == ZIP_OK;
    require(zipClose(zip, nullptr) == ZIP_OK && written, "write " + path.string());
}

ArchiveEntries readArchive(const std::filesystem::path& path) {
    const std::unique_ptr<void, decltype(&unzClose)> zip(unzOpen64(path.c_str()), unzClose);
    require(zip != nullptr, "read " + path.string());
    ArchiveEntries entries;
    for (int found = unzGoToFirstFile(zip.get()); found == UNZ_OK;
         found = unzGoToNextFile(zip.get())) {
        char name[260];
        unz_file_info64 info;
        unzGetCurrentFileInfo64(zip.get(), &info, name, sizeof name, nullptr, 0, nullptr, 0);
        std::string contents(info.uncompressed_size, '\0');
        unzOpenCurrentFile(zip.get());
        unzReadCurrentFile(zip.get(), contents.data(), static_cast<unsigned>(contents.size()));
        require(unzCloseCurrentFile(zip.get()) == UNZ_OK, "read " + path.string());
        entries.emplace_back(name, std::move(contents));
    }
    return entries;
}

std::string makeCheckFile(const std::string& description) {
    const std::uint32_t sum = std::accumulate(
        description.begin(), description.end(), std::uint32_t(0),
        [](std::uint32_t total, char byte) { return total + static_cast<unsigned char>(byte); });
    std::ostringstream file;
    file << R"(<psdhash version="1.0"><key value=")" << std::hex << sum << "\"/></psdhash>\n";
    return file.str();
}

// Drive Z: is this machine's own file system.
std::u16string driverPath(const std::filesystem::path& path) {
    std::u16string text = u"Z:" + std::filesystem::absolute(path).u16string();
    std::replace(text.begin(), text.end(), u'/', u'\\');
    return text;
}

void addModels(const std::filesystem::path& module, const std::filesystem::path& source,
               const std::filesystem::path& target) {
    const HMODULE database = LoadLibraryW(driverPath(module).c_str());
    require(database != nullptr, "load " + module.string());
    const auto updateSsd =
        reinterpret_cast<decltype(&CDB_UpdateSSD)>(GetProcAddress(database, "CDB_UpdateSSD"));
    require(updateSsd && updateSsd(driverPath(source).c_str(), driverPath(target).c_str()),
            "build the models of " + source.string());
    FreeLibrary(database);
}

void require(bool success, const std::string& what) {
    if (!success)
        throw std::runtime_error("can't " + what);
}
