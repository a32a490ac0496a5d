#include "foundation/files/zip_archive.h"

#include <minizip/unzip.h>

#include "foundation/files/package_file.h"
#include "foundation/files/paths.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr uLong directoryAttribute = 0x10;

bool getCurrentInfo(void* archive, unz_file_info64& info) {
    return unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) == UNZ_OK;
}

}  // namespace

std::u16string normalizeEntryName(const std::u16string& name) {
    std::u16string_view relative = name;
    const auto isSeparator = [](WCHAR unit) { return unit == u'/' || unit == u'\\'; };
    if (relative.size() >= 2 && relative[0] == u'.' && isSeparator(relative[1]))
        relative.remove_prefix(2);
    else if (!relative.empty() && isSeparator(relative[0]))
        relative.remove_prefix(1);
    return toLowerString(unifyPathSeparators(relative, u'/'));
}

std::unique_ptr<ZipArchive> ZipArchive::openZipArchive(const std::u16string& path) {
    zlib_filefunc64_def functions = PackageFile::functions();
    void* handle = unzOpen2_64(path.c_str(), &functions);
    return std::unique_ptr<ZipArchive>(handle ? new ZipArchive(handle) : nullptr);
}

ZipArchive::~ZipArchive() {
    unzClose(handle_);
}

// Empty for a folder.
std::u16string ZipArchive::currentEntryName() {
    unz_file_info64 info;
    if (!getCurrentInfo(handle_, info) || (info.external_fa & directoryAttribute))
        return {};
    std::string name(info.size_filename, '\0');
    if (unzGetCurrentFileInfo64(handle_, nullptr, name.data(), name.size(), nullptr, 0, nullptr,
                                0) != UNZ_OK ||
        name.ends_with('/'))
        return {};
    return toLowerString(multiByteToWide(name, getUiCodePage()));
}

const ZipEntryIndex& ZipArchive::entries() {
    if (!entryIndex_.empty())
        return entryIndex_;
    for (int state = unzGoToFirstFile(handle_); state == UNZ_OK; state = unzGoToNextFile(handle_)) {
        const std::u16string name = currentEntryName();
        unz64_file_pos position;
        if (!name.empty() && unzGetFilePos64(handle_, &position) == UNZ_OK)
            entryIndex_.emplace(
                name, ZipEntryPosition{static_cast<std::uint32_t>(position.pos_in_zip_directory),
                                       static_cast<std::uint32_t>(position.num_of_file)});
    }
    return entryIndex_;
}

WideStrings ZipArchive::entryNames() {
    WideStrings names;
    for (const auto& [name, position] : entries())
        names.push_back(name);
    return names;
}

// The library's own search takes no long names.
bool ZipArchive::locate(const std::u16string& name) {
    const std::u16string wanted = normalizeEntryName(name);
    if (wanted.empty())
        return false;
    if (!entryIndex_.empty()) {
        const auto found = entryIndex_.find(wanted);
        return found != entryIndex_.end() && moveTo(found->second);
    }
    for (int state = unzGoToFirstFile(handle_); state == UNZ_OK; state = unzGoToNextFile(handle_))
        if (currentEntryName() == wanted)
            return true;
    return false;
}

bool ZipArchive::moveTo(const ZipEntryPosition& position) {
    const unz64_file_pos place{position.directoryOffset, position.fileNumber};
    return unzGoToFilePos64(handle_, &place) == UNZ_OK;
}

DateTime ZipArchive::entryTime(const std::u16string& name) {
    unz_file_info64 info;
    if (!locate(name) || !getCurrentInfo(handle_, info))
        return {};
    const tm_unz& time = info.tmu_date;
    const auto field = [](auto value) { return static_cast<WORD>(value); };
    // The library counts months from 0.
    return {field(time.tm_year), field(time.tm_mon + 1), field(time.tm_mday),
            field(time.tm_hour), field(time.tm_min),     field(time.tm_sec)};
}

std::uint32_t ZipArchive::entryCrc(const std::u16string& name) {
    unz_file_info64 info;
    if (!locate(name) || !getCurrentInfo(handle_, info))
        return 0;
    return static_cast<std::uint32_t>(info.crc);
}

bool ZipArchive::readFile(const std::u16string& name, Bytes& bytes) {
    bytes.clear();
    return locate(name) && readCurrentEntry(bytes);
}

bool ZipArchive::readEntryAt(const ZipEntryIndex::value_type& entry, Bytes& bytes) {
    bytes.clear();
    return moveTo(entry.second) && currentEntryName() == entry.first && readCurrentEntry(bytes);
}

bool ZipArchive::readCurrentEntry(Bytes& bytes) {
    unz_file_info64 info;
    if (!getCurrentInfo(handle_, info) || unzOpenCurrentFile(handle_) != UNZ_OK)
        return false;

    // The stated size is no reason to make room: a damaged entry may claim anything.
    Bytes chunk(0x10000);
    int read;
    while ((read = unzReadCurrentFile(handle_, chunk.data(), static_cast<unsigned>(chunk.size()))) >
           0)
        bytes.insert(bytes.end(), chunk.begin(), chunk.begin() + read);
    // Closing compares the checksum.
    const bool whole = unzCloseCurrentFile(handle_) == UNZ_OK && read == 0 &&
                       bytes.size() == info.uncompressed_size;
    if (!whole)
        bytes.clear();
    return whole;
}
