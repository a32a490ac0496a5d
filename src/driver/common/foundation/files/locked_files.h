// File operations that no other thread or process can tear. Each that changes something holds the
// global mutex of its path, and puts a whole new file in the old one's place: those that only read
// wait for nobody, not even for a process that was stopped on the way. None throws; a failure is
// the result.
#pragma once

#include <functional>
#include <limits>

#include "foundation/system/basic_types.h"
#include "foundation/system/security_descriptor.h"
#include "foundation/text/date_time.h"

bool createDirectoryLocked(const std::u16string& path, const AccessList* access = nullptr);
bool directoryExistsLocked(const std::u16string& path);
// Every file below a folder that is given with its closing separator.
WideStrings listFilesLocked(const std::u16string& folder);
// The names of the folders in a folder that is given with its closing separator.
WideStrings listFoldersLocked(const std::u16string& folder);
// Whether nothing but folders lies below a folder that is given with its closing separator. False,
// too, when that can't be told.
bool folderTreeHasNoFiles(const std::u16string& folder);
bool readFileLocked(const std::u16string& path, Bytes& bytes, ULONGLONG offset = 0,
                    DWORD maximum = std::numeric_limits<DWORD>::max());
bool writeFileLocked(const std::u16string& path, const Bytes& bytes,
                     const AccessList* access = nullptr, DWORD attributes = 0x80);
// For a file made from another one, whose time it gets in the same step.
bool writeDerivedFileLocked(const std::u16string& path, const Bytes& bytes,
                            const DateTime& sourceTime);
bool fileExistsLocked(const std::u16string& path);
bool deleteFileLocked(const std::u16string& path);
bool copyFileLocked(const std::u16string& source, const std::u16string& target, bool overwrite);
DateTime getLocalFileTimeLocked(const std::u16string& path);
DateTime getFileTimeLocked(const std::u16string& path);
bool tryGetFileTimeLocked(const std::u16string& path, DateTime& time);
bool setFileTimeLocked(const std::u16string& path, const DateTime& time);
// Packages are open without a lock while they are read. Repeats the step that replaces or deletes
// one until it succeeds, for two seconds at most.
bool waitForPackageReaders(const std::function<bool()>& step);
bool removeDirectoryTreeLocked(const std::u16string& folder);
bool copyDirectoryTree(const std::u16string& source, const std::u16string& target, bool overwrite);
