// What is done with whole files and folders.
#pragma once

#include <minwinbase.h>
#include <windef.h>

#include <string>

namespace platform {

// Puts one host file in another's place in one step, unless that one is read-only or open. The
// caller holds the FolderLock of the target.
BOOL replaceEntry(const std::string& source, const std::string& target);

// Gives a new file or folder the access list of the descriptor that it was to be made with.
void applySecurity(LPCWSTR name, const SECURITY_ATTRIBUTES* security);

}  // namespace platform
