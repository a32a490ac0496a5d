#pragma once

#include "foundation/system/basic_types.h"
#include "foundation/text/date_time.h"

// Makes a zip archive in memory, so that a file only ever holds a whole one.
class ZipWriter {
public:
    ZipWriter();
    ~ZipWriter();
    ZipWriter(const ZipWriter&) = delete;
    ZipWriter& operator=(const ZipWriter&) = delete;

    // False for an entry without a name or contents too.
    bool addEntry(const std::u16string& name, const Bytes& contents, const DateTime& time);
    // Nothing can be added afterwards. Empty when the archive couldn't be completed.
    Bytes finish();

private:
    Bytes archive_;
    void* zip_;
};
