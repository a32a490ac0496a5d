#include "foundation/system/environment.h"

#include <shlobj.h>
#include <shlwapi.h>
#include <windows.h>
#include <winspool.h>

#include <cstdio>
#include <iterator>

#include "foundation/files/paths.h"

OsVersion getOsVersion() {
    OSVERSIONINFOW basic{};
    basic.dwOSVersionInfoSize = sizeof(basic);
    GetVersionExW(&basic);
    OsVersion version{basic.dwMajorVersion, basic.dwMinorVersion, VER_NT_WORKSTATION};
    if (version.major == 5 && version.minor == 0) {
        OSVERSIONINFOEXW extended{};
        extended.dwOSVersionInfoSize = sizeof(extended);
        if (GetVersionExW(&extended))
            version.productType = extended.wProductType;
    }
    return version;
}

std::u16string getMachineName() {
    WCHAR name[MAX_COMPUTERNAME_LENGTH + 1]{};
    DWORD size = static_cast<DWORD>(std::size(name));
    return GetComputerNameW(name, &size) ? name : u"";
}

std::u16string getSystemDirectory() {
    WCHAR path[MAX_PATH]{};
    const UINT length = GetSystemDirectoryW(path, MAX_PATH);
    return length < MAX_PATH ? std::u16string(path, length) : std::u16string();
}

std::u16string getCommonAppDataFolder() {
    WCHAR path[MAX_PATH]{};
    return SHGetSpecialFolderPathW(nullptr, path, CSIDL_COMMON_APPDATA, TRUE) ? path : u"";
}

std::u16string getPrinterDriverDirectory() {
    WCHAR path[MAX_PATH + 3]{};
    DWORD needed = 0;
    if (!GetPrinterDriverDirectoryW(nullptr, nullptr, 1, reinterpret_cast<BYTE*>(path),
                                    sizeof(path), &needed))
        return {};
    // The drivers of version 3.
    PathAppendW(path, u"3");
    return path;
}

std::u16string getDriverDataFolder(const std::u16string& name) {
    std::u16string folder = getPrinterDriverDirectory() + u"\\MORVA_DRV\\";
    if (!name.empty())
        folder += escapeFileName(name) + u"\\";
    return folder;
}

std::u16string formatLcid() {
    char text[16];
    const int length = std::snprintf(text, sizeof text, "0x%04x", GetUserDefaultUILanguage());
    return {text, text + length};
}

bool lookUpAccount(PSID sid, std::u16string& name, std::u16string& domain) {
    DWORD nameSize = 0;
    DWORD domainSize = 0;
    SID_NAME_USE use{};
    LookupAccountSidW(nullptr, sid, nullptr, &nameSize, nullptr, &domainSize, &use);
    if (nameSize == 0 || domainSize == 0)
        return false;
    name.resize(nameSize);
    domain.resize(domainSize);
    const BOOL found =
        LookupAccountSidW(nullptr, sid, name.data(), &nameSize, domain.data(), &domainSize, &use);
    name.resize(found ? nameSize : 0);
    domain.resize(found ? domainSize : 0);
    return found != FALSE;
}

bool isThreadImpersonating() {
    HANDLE token = nullptr;
    if (!OpenThreadToken(GetCurrentThread(), TOKEN_DUPLICATE | TOKEN_IMPERSONATE | TOKEN_QUERY,
                         FALSE, &token))
        return false;
    TOKEN_TYPE type = TokenImpersonation;
    DWORD size = 0;
    const bool known = GetTokenInformation(token, TokenType, &type, sizeof(type), &size);
    CloseHandle(token);
    return !known || type == TokenImpersonation;
}

std::u16string getProcessUserName() {
    WCHAR name[257]{};
    DWORD size = static_cast<DWORD>(std::size(name));
    return GetUserNameW(name, &size) ? name : u"";
}

std::u16string getEffectiveUserName() {
    // A thread that carries a client's token is answered with the client's name already. Taking the
    // token on once more would end in a revert, and the thread would go on as the spooler.
    return getProcessUserName();
}

std::u16string getUserName(bool direct) {
    return direct ? getProcessUserName() : getEffectiveUserName();
}
