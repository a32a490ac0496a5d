#include <platform/control.h>
#include <sysinfoapi.h>
#include <unistd.h>
#include <winerror.h>

#include <chrono>
#include <ctime>
#include <mutex>
#include <string_view>

#include "files/host_file.h"
#include "files/paths.h"
#include "system/last_error.h"
#include "text/utf.h"

namespace platform {
namespace {

struct Version {
    DWORD major = 10;
    DWORD minor = 0;
    BYTE productType = VER_NT_WORKSTATION;
};
std::mutex versionLock;
Version systemVersion;

Version currentVersion() {
    std::lock_guard lock(versionLock);
    return systemVersion;
}

std::mutex computerNameLock;
std::u16string computerName;

std::u16string hostName() {
    char name[MAX_COMPUTERNAME_LENGTH + 1]{};
    // A longer name is cut, whatever the call answers.
    gethostname(name, MAX_COMPUTERNAME_LENGTH);
    return toWide(name);
}

UINT copyFolder(std::u16string_view folder, LPWSTR path, UINT size) {
    if (folder.size() >= size)
        return static_cast<UINT>(folder.size() + 1);
    path[folder.copy(path, size)] = 0;
    return static_cast<UINT>(folder.size());
}

}  // namespace

void setSystemVersion(DWORD major, DWORD minor, BYTE productType) {
    std::lock_guard lock(versionLock);
    systemVersion = {major, minor, productType};
}

void setComputerName(const std::u16string& name) {
    std::lock_guard lock(computerNameLock);
    computerName = name;
}

}  // namespace platform

BOOL GetComputerNameW(LPWSTR name, LPDWORD size) {
    std::u16string text;
    {
        std::lock_guard lock(platform::computerNameLock);
        text = platform::computerName;
    }
    if (text.empty())
        text = platform::hostName();
    const auto length = static_cast<DWORD>(text.size());
    if (!name || *size <= length) {
        *size = length + 1;
        return platform::failWith(ERROR_BUFFER_OVERFLOW);
    }
    name[text.copy(name, length)] = 0;
    *size = length;
    return TRUE;
}

BOOL GetVersionExW(LPOSVERSIONINFOW information) {
    const DWORD size = information->dwOSVersionInfoSize;
    if (size != sizeof(OSVERSIONINFOW) && size != sizeof(OSVERSIONINFOEXW))
        return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
    platform::Version version = platform::currentVersion();
    constexpr DWORD ntPlatform = 2;
    *information = {size, version.major, version.minor, 0, ntPlatform, {}};
    if (size == sizeof(OSVERSIONINFOEXW)) {
        auto& extended = static_cast<OSVERSIONINFOEXW&>(*information);
        extended.wServicePackMajor = extended.wServicePackMinor = extended.wSuiteMask = 0;
        extended.wProductType = version.productType;
        extended.wReserved = 0;
    }
    return TRUE;
}

UINT GetSystemDirectoryW(LPWSTR path, UINT size) {
    return platform::copyFolder(platform::systemFolder, path, size);
}

UINT GetWindowsDirectoryW(LPWSTR path, UINT size) {
    return platform::copyFolder(platform::windowsFolder, path, size);
}

void GetLocalTime(SYSTEMTIME* time) {
    using namespace std::chrono;
    auto now = system_clock::now();
    std::time_t seconds = system_clock::to_time_t(floor<std::chrono::seconds>(now));
    std::tm local{};
    localtime_r(&seconds, &local);
    auto word = [](auto number) { return static_cast<WORD>(number); };
    *time = {word(local.tm_year + 1900),
             word(local.tm_mon + 1),
             word(local.tm_wday),
             word(local.tm_mday),
             word(local.tm_hour),
             word(local.tm_min),
             word(local.tm_sec),
             word(duration_cast<milliseconds>(now.time_since_epoch()).count() % 1000)};
}

void GetSystemTimeAsFileTime(FILETIME* time) {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    *time = platform::toFileTime(now);
}
