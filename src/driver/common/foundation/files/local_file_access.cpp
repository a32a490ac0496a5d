#include "foundation/files/local_file_access.h"

#include "foundation/files/locked_files.h"

WideStrings LocalFileAccess::listFiles(const std::u16string& folder) {
    return listFilesLocked(folder);
}

bool LocalFileAccess::readFile(const std::u16string& path, Bytes& bytes) {
    return readFileLocked(path, bytes);
}

bool LocalFileAccess::writeFile(const std::u16string& path, const Bytes& bytes) {
    return writeFileLocked(path, bytes);
}

DateTime LocalFileAccess::getFileTime(const std::u16string& path) {
    return getFileTimeLocked(path);
}
