// What the module asks about its surroundings. A failed query gives the empty value.
#pragma once

#include <securitybaseapi.h>

#include <string>

std::u16string getAllUsersProfileDirectory();

std::u16string getProcessExecutableName();
// The program that prints, also when a host process prints for it.
std::u16string getClientApplicationName();
// A browser that may write next to nothing.
bool isProtectedModeBrowserProcess();

std::u16string getAccountNameOfSid(PSID sid);
std::u16string getWellKnownAccountName(WELL_KNOWN_SID_TYPE type);
// In lower case.
std::u16string getLocalSystemAccountName();

// Whether the printer of that name is reached by a web address.
bool isWebUrl(const std::u16string& printerName);

LONG scaleByPercent(LONG value, SHORT percent);
