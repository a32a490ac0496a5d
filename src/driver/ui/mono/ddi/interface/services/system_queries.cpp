#include "services/system_queries.h"

#include <processthreadsapi.h>
#include <psapi.h>
#include <userenv.h>
#include <winerror.h>
#include <winspool.h>

#include "foundation/printer/printer_port.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/system/basic_types.h"
#include "foundation/system/dll_file.h"
#include "foundation/system/environment.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"

namespace {

std::unique_ptr<DllFile> loadSystemLibrary(std::u16string_view name) {
    const std::u16string folder = getSystemDirectory();
    if (folder.empty())
        throw std::runtime_error("SystemDirectory NULL.");
    return DllFile::create((folder + u"\\" + std::u16string(name)).c_str(), false);
}

// For whom the spooler works at present; 0 when it can't tell.
DWORD getClientProcessId() {
    const OsVersion version = getOsVersion();
    // Older spoolers don't have the function.
    if (version.major < 6 || (version.major == 6 && version.minor == 0))
        return 0;
    const auto spooler = loadSystemLibrary(u"winspool.drv");
    const auto getData =
        spooler ? spooler->function<decltype(&GetPrintExecutionData)>("GetPrintExecutionData")
                : nullptr;
    PRINT_EXECUTION_DATA data{};
    return getData && getData(&data) ? data.clientAppPID : 0;
}

}  // namespace

std::u16string getAllUsersProfileDirectory() {
    WCHAR path[MAX_PATH]{};
    DWORD size = MAX_PATH;
    return GetAllUsersProfileDirectoryW(path, &size) ? path : u"";
}

std::u16string getProcessExecutableName() {
    return getModuleNameWithExtension(nullptr);
}

std::u16string getClientApplicationName() {
    const std::u16string name = getProcessExecutableName();
    if (toLowerString(name) != u"splwow64.exe")
        return name;
    const DWORD id = getClientProcessId();
    const UniqueHandle process(
        id ? OpenProcess(PROCESS_QUERY_INFORMATION | PROCESS_VM_READ, FALSE, id) : nullptr);
    const auto library = process ? loadSystemLibrary(u"psapi.dll") : nullptr;
    if (!library)
        return {};
    const auto listModules = library->function<decltype(&EnumProcessModules)>("EnumProcessModules");
    const auto getName = library->function<decltype(&GetModuleBaseNameW)>("GetModuleBaseNameW");
    HMODULE modules[1024]{};
    DWORD needed = 0;
    WCHAR program[MAX_PATH]{};
    // The program comes first in the list.
    if (!listModules || !getName || !listModules(process.get(), modules, sizeof modules, &needed) ||
        !getName(process.get(), modules[0], program, MAX_PATH))
        return {};
    return program;
}

bool isProtectedModeBrowserProcess() {
    if (toLowerString(getProcessExecutableName()) != u"iexplore.exe")
        return false;
    const auto library = loadSystemLibrary(u"ieframe.dll");
    const auto isProtected =
        library ? library->function<HRESULT(WINAPI*)(BOOL*)>("IEIsProtectedModeProcess") : nullptr;
    BOOL answer = FALSE;
    return isProtected && isProtected(&answer) == S_OK && answer == TRUE;
}

std::u16string getAccountNameOfSid(PSID sid) {
    std::u16string name;
    std::u16string domain;
    lookUpAccount(sid, name, domain);
    return name;
}

std::u16string getWellKnownAccountName(WELL_KNOWN_SID_TYPE type) {
    DWORD size = 0;
    CreateWellKnownSid(type, nullptr, nullptr, &size);
    Bytes sid(size);
    return size && CreateWellKnownSid(type, nullptr, sid.data(), &size)
               ? getAccountNameOfSid(sid.data())
               : std::u16string();
}

std::u16string getLocalSystemAccountName() {
    return toLowerString(getWellKnownAccountName(WinLocalSystemSid));
}

bool isWebUrl(const std::u16string& printerName) {
    std::u16string port;
    std::u16string server;
    return getPrinterPort(printerName, port, server) &&
           (port.starts_with(u"http://") || port.starts_with(u"https://"));
}

LONG scaleByPercent(LONG value, SHORT percent) {
    return static_cast<LONG>(static_cast<long long>(value) * percent / 100);
}
