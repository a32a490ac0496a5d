// What is done with whole files and folders.
#pragma once

#include <windef.h>

#include <string>

namespace platform {

// Puts one host file in another's place in one step, unless that one is read-only or open. The
// caller holds the FolderLock of the target.
BOOL replaceEntry(const std::string& source, const std::string& target);

}  // namespace platform
