// The driver's archive as seen through one printer, and the files compiled from it, which all
// printers of the driver share.
#pragma once

#include "foundation/storage/local_storage.h"
#include "foundation/system/binary_buffer.h"
#include "foundation/text/date_time.h"
#include "services/printer_environment.h"

// The printer's storage over the driver's archive. Throws when it can't be made.
std::unique_ptr<LocalStorage> openDriverStorage(const PrinterEnvironment& environment);
// The same over another package; `archiveExtension` is its kind ("cfz", "ewz").
std::unique_ptr<LocalStorage> openDriverStorage(const PrinterEnvironment& environment,
                                                const std::u16string& packagePath,
                                                const std::u16string& archiveExtension);
// The time of the last write of the storage's archive.
DateTime getArchiveTime(LocalStorage& storage);

// The driver's "_common" folder, with its closing backslash; empty without a driver name.
std::u16string getDriverCommonFolder(PrinterHandle* printer);
// The path of a file there; empty, too, without a driver name.
std::u16string getDriverCommonPath(PrinterHandle* printer, std::u16string_view file);

// A compiled file is good as long as its time is that of its source and its checksum holds.
bool loadCompiledFile(const std::u16string& path, const DateTime& sourceTime, BinaryBuffer& buffer);
bool saveCompiledFile(const std::u16string& path, const DateTime& sourceTime, BinaryBuffer& buffer);
