// Printer drivers: their files in the driver directory and what the registry tells of them.
#include <windows.h>
#include <winspool.h>

#include <algorithm>
#include <filesystem>

#include "files/host_file.h"
#include "files/paths.h"
#include "spooler/info_block.h"
#include "spooler/printer.h"
#include "spooler/server.h"
#include "text/fold_name.h"

namespace platform::spooler {
namespace {

constexpr std::u16string_view environmentName = u"Windows x64";
constexpr DWORD driverVersion = 3;

std::u16string driverDirectory() {
    return std::u16string(systemFolder) + u"\\spool\\drivers\\x64";
}

std::u16string filePath(std::u16string_view file) {
    return driverDirectory() + u"\\3\\" + std::u16string(file);
}

// Drivers are kept for this machine and its kind of processor alone.
DWORD checkPlace(LPCWSTR server, LPCWSTR environment) {
    if (server && *server)
        return ERROR_INVALID_NAME;
    return !environment || !*environment || sameName(environment, environmentName)
               ? ERROR_SUCCESS
               : ERROR_INVALID_ENVIRONMENT;
}

// Each text ends with a zero, the list with another.
std::vector<std::u16string> splitList(LPCWSTR list) {
    std::vector<std::u16string> texts;
    while (list && *list)
        list += texts.emplace_back(list).size() + 1;
    return texts;
}

std::u16string_view fileName(std::u16string_view path) {
    return path.substr(path.rfind(u'\\') + 1);
}

// Puts a file into the driver directory. A process may have the older one loaded: that one is
// replaced, never written over.
DWORD copyDriverFile(const std::u16string& source) {
    namespace fs = std::filesystem;
    const std::u16string target = filePath(fileName(source));
    const fs::path to = findHostPath(target).path;
    if (fs::exists(to) && fs::equivalent(findHostPath(source).path, to))
        return ERROR_SUCCESS;
    const std::u16string incoming = target + u".new";
    std::error_code error;
    // Also a read-only one, as copies of read-only files are.
    const auto discard = [&] { fs::remove(findHostPath(incoming).path, error); };
    // What a killed installation left behind.
    discard();
    DWORD code = ERROR_SUCCESS;
    if (!CopyFileW(source.c_str(), incoming.c_str(), FALSE))
        code = GetLastError();
    else if (fs::rename(findHostPath(incoming).path, to, error); error)
        code = hostError(error.value());
    if (code != ERROR_SUCCESS)
        discard();
    return code;
}

constexpr std::pair<LPWSTR DRIVER_INFO_3W::*, std::u16string_view> fileMembers[] = {
    {&DRIVER_INFO_3W::pDriverPath, u"Driver"},
    {&DRIVER_INFO_3W::pDataFile, u"Data File"},
    {&DRIVER_INFO_3W::pConfigFile, u"Configuration File"},
    {&DRIVER_INFO_3W::pHelpFile, u"Help File"},
};
constexpr std::u16string_view dependentFiles = u"Dependent Files";

std::vector<std::u16string> filesOf(registry::KeyId driver) {
    std::vector<std::u16string> files = splitList(readText(driver, dependentFiles).c_str());
    for (auto [member, value] : fileMembers)
        files.push_back(readText(driver, value));
    std::erase(files, u"");
    return files;
}

DWORD addDriver(const DRIVER_INFO_3W& info) {
    std::u16string name = info.pName ? info.pName : u"";
    if (name.empty() || name.find(u'\\') != name.npos || !info.pDriverPath || !info.pDataFile ||
        !info.pConfigFile)
        return ERROR_INVALID_PARAMETER;
    std::vector<std::u16string> sources = splitList(info.pDependentFiles);
    std::u16string dependent;
    for (const std::u16string& file : sources)
        dependent.append(fileName(file)).push_back(u'\0');
    for (auto [member, value] : fileMembers)
        if (info.*member)
            sources.push_back(info.*member);
    for (const std::u16string& source : sources)
        if (!findHostPath(source).exists)
            return ERROR_FILE_NOT_FOUND;

    // Copying inside the transaction keeps others from deleting the files meanwhile.
    return registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
        std::filesystem::create_directories(findHostPath(driverDirectory() + u"\\3").path);
        for (const std::u16string& source : sources)
            if (const DWORD code = copyDriverFile(source))
                return code;
        registry::KeyId driver =
            registry::createKey(registry::localMachine(), driversPath() + u'\\' + name);
        for (auto [member, value] : fileMembers)
            writeText(driver, value, info.*member ? fileName(info.*member) : u"");
        registry::setValue(driver, dependentFiles, REG_MULTI_SZ, dependent.c_str(),
                           (dependent.size() + 1) * sizeof(WCHAR));
        writeText(driver, u"Name", name);
        writeText(driver, u"Monitor", info.pMonitorName ? info.pMonitorName : u"");
        writeText(driver, u"Datatype", info.pDefaultDataType ? info.pDefaultDataType : u"");
        return ERROR_SUCCESS;
    });
}

// Whether a printer, of any server, uses the driver.
bool driverIsUsed(std::u16string_view driver) {
    std::vector<std::u16string> servers{u""};
    if (auto key = registry::findKey(registry::localMachine(), serversPath))
        for (const std::u16string& name : registry::subkeyNames(key))
            servers.push_back(u"\\\\" + name);
    bool isUsed = false;
    for (const std::u16string& server : servers)
        registry::forEachSubkey(registry::findKey(registry::localMachine(), printersPath(server)),
                                [&](registry::KeyId printer) {
                                    isUsed = isUsed ||
                                             sameName(readText(printer, u"Printer Driver"), driver);
                                });
    return isUsed;
}

// Those of the files that no other driver needs.
void deleteUnusedFiles(std::vector<std::u16string> files) {
    registry::forEachSubkey(
        registry::findKey(registry::localMachine(), driversPath()), [&](registry::KeyId driver) {
            for (const std::u16string& used : filesOf(driver))
                std::erase_if(files, [&](auto& file) { return sameName(file, used); });
        });
    for (const std::u16string& file : files)
        std::filesystem::remove(findHostPath(filePath(file)).path);
}

template <class Info>
void describe(InfoBlock<Info>& block, registry::KeyId driver) {
    // A member that the driver has no file for is null.
    auto setFile = [&](LPWSTR Info::*member, std::u16string_view value) {
        if (std::u16string file = readText(driver, value); !file.empty())
            block.setText(member, filePath(file));
    };
    block.add().cVersion = driverVersion;
    block.setText(&Info::pName, readText(driver, u"Name"));
    block.setText(&Info::pEnvironment, environmentName);
    setFile(&Info::pDriverPath, u"Driver");
    setFile(&Info::pDataFile, u"Data File");
    setFile(&Info::pConfigFile, u"Configuration File");
    if constexpr (std::is_same_v<Info, DRIVER_INFO_3W>) {
        setFile(&Info::pHelpFile, u"Help File");
        std::u16string list;
        for (const std::u16string& file : splitList(readText(driver, dependentFiles).c_str()))
            list.append(filePath(file)).push_back(u'\0');
        if (!list.empty())
            block.setText(&Info::pDependentFiles, list);
        for (auto [member, value] : {std::pair(&Info::pMonitorName, u"Monitor"),
                                     std::pair(&Info::pDefaultDataType, u"Datatype")})
            if (std::u16string text = readText(driver, value); !text.empty())
                block.setText(member, text);
    }
}

template <class Info>
DWORD readDriver(const Printer& printer, BYTE* buffer, DWORD size, DWORD* needed) {
    InfoBlock<Info> block;
    DWORD code = printer.read([&](registry::KeyId key) -> DWORD {
        registry::KeyId driver = registry::findKey(
            registry::localMachine(), driversPath() + u'\\' + readText(key, u"Printer Driver"));
        if (!driver)
            return ERROR_UNKNOWN_PRINTER_DRIVER;
        describe(block, driver);
        return ERROR_SUCCESS;
    });
    return code != ERROR_SUCCESS ? code : block.copyTo(buffer, size, needed);
}

template <class Info>
DWORD listDrivers(BYTE* buffer, DWORD size, DWORD* needed, DWORD* returned) {
    InfoBlock<Info> block;
    DWORD code = registry::inTransaction(registry::Access::Read, [&]() -> DWORD {
        registry::forEachSubkey(registry::findKey(registry::localMachine(), driversPath()),
                                [&](registry::KeyId driver) { describe(block, driver); });
        return ERROR_SUCCESS;
    });
    return code != ERROR_SUCCESS ? code : block.copyTo(buffer, size, needed, returned);
}

}  // namespace
}  // namespace platform::spooler

using namespace platform;
using namespace platform::spooler;

BOOL AddPrinterDriverExW(LPCWSTR server, DWORD level, const BYTE* info, DWORD flags) {
    if (DWORD code = checkPlace(server, nullptr))
        return report(code);
    if (level != 3)
        return report(ERROR_INVALID_LEVEL);
    if (!info || flags != (APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY))
        return report(ERROR_INVALID_PARAMETER);
    if (!userIsAdministrator())
        return report(ERROR_ACCESS_DENIED);
    try {
        return report(addDriver(*reinterpret_cast<const DRIVER_INFO_3W*>(info)));
    } catch (const std::filesystem::filesystem_error& error) {
        return report(hostError(error.code().value()));
    }
}

BOOL DeletePrinterDriverExW(LPCWSTR server, LPCWSTR environment, LPCWSTR driver, DWORD flags,
                            DWORD version) {
    if (DWORD code = checkPlace(server, environment))
        return report(code);
    if (!driver || !*driver || (flags & ~DPD_DELETE_UNUSED_FILES) || version != driverVersion)
        return report(ERROR_INVALID_PARAMETER);
    if (!userIsAdministrator())
        return report(ERROR_ACCESS_DENIED);
    std::vector<std::u16string> files;
    DWORD code = registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
        registry::KeyId key =
            registry::findKey(registry::localMachine(), driversPath() + u'\\' + driver);
        if (!key)
            return ERROR_UNKNOWN_PRINTER_DRIVER;
        if (driverIsUsed(driver))
            return ERROR_PRINTER_DRIVER_IN_USE;
        files = filesOf(key);
        registry::deleteKey(key);
        return ERROR_SUCCESS;
    });
    if (code != ERROR_SUCCESS || !(flags & DPD_DELETE_UNUSED_FILES))
        return report(code);
    // Once the driver is gone for good; the new transaction keeps others from adding one meanwhile.
    // A file that can't be deleted is only a left-over.
    try {
        registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
            deleteUnusedFiles(std::move(files));
            return ERROR_SUCCESS;
        });
    } catch (const std::filesystem::filesystem_error&) {
    }
    return TRUE;
}

BOOL GetPrinterDriverW(HANDLE printer, LPCWSTR environment, DWORD level, BYTE* info, DWORD size,
                       DWORD* needed) {
    auto object = findObject<Printer>(printer);
    if (!object)
        return FALSE;
    if (!needed)
        return report(ERROR_INVALID_PARAMETER);
    if (DWORD code = checkPlace(nullptr, environment))
        return report(code);
    switch (level) {
        case 2:
            return report(readDriver<DRIVER_INFO_2W>(*object, info, size, needed));
        case 3:
            return report(readDriver<DRIVER_INFO_3W>(*object, info, size, needed));
        default:
            return report(ERROR_INVALID_LEVEL);
    }
}

BOOL EnumPrinterDriversW(LPCWSTR server, LPCWSTR environment, DWORD level, BYTE* info, DWORD size,
                         DWORD* needed, DWORD* returned) {
    if (!needed || !returned)
        return report(ERROR_INVALID_PARAMETER);
    *returned = 0;
    if (DWORD code = checkPlace(server, environment))
        return report(code);
    switch (level) {
        case 2:
            return report(listDrivers<DRIVER_INFO_2W>(info, size, needed, returned));
        case 3:
            return report(listDrivers<DRIVER_INFO_3W>(info, size, needed, returned));
        default:
            return report(ERROR_INVALID_LEVEL);
    }
}

BOOL GetPrinterDriverDirectoryW(LPCWSTR server, LPCWSTR environment, DWORD level, BYTE* directory,
                                DWORD size, DWORD* needed) {
    if (!needed)
        return report(ERROR_INVALID_PARAMETER);
    if (DWORD code = checkPlace(server, environment))
        return report(code);
    if (level != 1)
        return report(ERROR_INVALID_LEVEL);
    std::u16string path = driverDirectory();
    *needed = static_cast<DWORD>((path.size() + 1) * sizeof(WCHAR));
    if (!directory || size < *needed)
        return report(ERROR_INSUFFICIENT_BUFFER);
    // Drivers keep folders of their own below it and rely on its being there.
    std::error_code error;
    std::filesystem::create_directories(findHostPath(path + u"\\3").path, error);
    std::memcpy(directory, path.c_str(), *needed);
    return TRUE;
}
