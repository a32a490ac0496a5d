#include "foundation/files/archive_file_access.h"

#include "foundation/files/locked_files.h"

DateTime getFileDateTime(FileAccess* fileAccess) {
    return fileAccess ? fileAccess->getFileTime({}) : DateTime();
}

bool ArchiveFileAccess::setArchivePath(const std::u16string& path) {
    if (path.empty())
        return false;
    archivePath_ = path;
    return true;
}

WideStrings ArchiveFileAccess::listFiles(const std::u16string& folder) {
    const auto archive = ZipArchive::openZipArchive(archivePath_);
    if (!archive)
        return {};
    WideStrings names = archive->entryNames();
    const std::u16string prefix = normalizeEntryName(folder);
    std::erase_if(names, [&](const std::u16string& name) { return !name.starts_with(prefix); });
    return names;
}

bool ArchiveFileAccess::readFile(const std::u16string& name, Bytes& bytes) {
    const auto archive = ZipArchive::openZipArchive(archivePath_);
    return archive && archive->readFile(name, bytes);
}

bool ArchiveFileAccess::writeFile(const std::u16string&, const Bytes&) {
    return false;
}

DateTime ArchiveFileAccess::getFileTime(const std::u16string& name) {
    if (name.empty())
        return getFileTimeLocked(archivePath_);
    const auto archive = ZipArchive::openZipArchive(archivePath_);
    return archive ? archive->entryTime(name) : DateTime();
}

bool ArchiveFileAccess::readEntry(const ZipEntryIndex::value_type& entry, Bytes& bytes) {
    const auto archive = ZipArchive::openZipArchive(archivePath_);
    return archive && archive->readEntryAt(entry, bytes);
}

ZipEntryIndex ArchiveFileAccess::listEntries() {
    const auto archive = ZipArchive::openZipArchive(archivePath_);
    return archive ? archive->entries() : ZipEntryIndex();
}
