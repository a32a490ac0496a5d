// Where the driver runs, and for whom. A failed query gives the empty value.
#pragma once

#include <securitybaseapi.h>
#include <windef.h>

#include <string>

struct OsVersion {
    DWORD major = 0;
    DWORD minor = 0;
    BYTE productType = 1;
};

OsVersion getOsVersion();
std::u16string getMachineName();
std::u16string getSystemDirectory();
std::u16string getCommonAppDataFolder();
std::u16string getPrinterDriverDirectory();
// The driver's folder below the printer-driver folder, with a closing backslash.
std::u16string getDriverDataFolder(const std::u16string& name);

// The user-interface language, as "0x0411".
std::u16string formatLcid();

bool lookUpAccount(PSID sid, std::u16string& name, std::u16string& domain);
bool isThreadImpersonating();
std::u16string getProcessUserName();
// The user for whom the thread works, also in a spooler thread.
std::u16string getEffectiveUserName();
std::u16string getUserName(bool direct);
