// Tables that come from a document of the driver's archive. The first reader compiles the document
// into a file that all printers of the driver share; it serves until the archive changes, and is
// made again when it is missing or damaged.
#pragma once

#include <json/json.h>

#include <functional>

#include "foundation/system/binary_buffer.h"
#include "services/printer_environment.h"

// Reads a compiled file, field by field. Throws where the file ends too early.
class CompiledReader {
public:
    explicit CompiledReader(BinaryBuffer& buffer) : buffer_(buffer) {}

    WORD readCount();
    DWORD readWord();
    std::u16string readText();

private:
    BinaryBuffer& buffer_;
};

struct CompiledTable {
    std::u16string folder;
    std::u16string document;
    // Below the driver's "_common" folder.
    std::u16string file;
    std::function<void(const Json::Value& document, BinaryBuffer& buffer)> compile;
    // Called again, after the file was made anew, when it threw.
    std::function<void(CompiledReader& reader)> read;
};

// False when there is no document either; what `compile` throws is passed on.
bool loadCompiledTable(const PrinterEnvironment& environment, const CompiledTable& table);
