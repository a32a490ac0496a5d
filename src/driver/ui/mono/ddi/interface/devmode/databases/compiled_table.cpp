#include "devmode/databases/compiled_table.h"

#include <stdexcept>

#include "foundation/storage/read_only_storage.h"
#include "services/driver_archive.h"

namespace {

constexpr DWORD initialCapacity = 0x2000;

void require(bool complete) {
    if (!complete)
        throw std::runtime_error("compiled file ends too early");
}

bool readTable(const CompiledTable& table, BinaryBuffer& buffer) try {
    CompiledReader reader(buffer);
    table.read(reader);
    return true;
} catch (const std::runtime_error&) {
    return false;
}

}  // namespace

WORD CompiledReader::readCount() {
    WCHAR count = 0;
    require(buffer_.readUnits(&count, 1));
    return count;
}

DWORD CompiledReader::readWord() {
    DWORD word = 0;
    require(buffer_.read(&word, 1));
    return word;
}

std::u16string CompiledReader::readText() {
    const WCHAR* text = buffer_.readString();
    require(text);
    return text;
}

bool loadCompiledTable(const PrinterEnvironment& environment, const CompiledTable& table) {
    const auto storage = openDriverStorage(environment);
    const std::u16string path = getDriverCommonPath(environment.printer, table.file);
    // Taken before the document is read: when the archive is replaced meanwhile, the file is stale
    // and not wrong.
    const DateTime archiveTime = getArchiveTime(*storage);
    BinaryBuffer buffer;
    if (loadCompiledFile(path, archiveTime, buffer) && readTable(table, buffer))
        return true;

    const Json::Value* document = storage->getReadOnly()->getDocument(table.folder, table.document);
    if (!document)
        return false;
    buffer.allocate(initialCapacity);
    table.compile(*document, buffer);
    saveCompiledFile(path, archiveTime, buffer);
    return readTable(table, buffer);
}
