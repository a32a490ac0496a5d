/*
 * Builds the registry paths of a print server and converts between stored bytes and texts or
 * numbers. Each path with a server part starts from serverPath, so printers and ports of one
 * server stay together. The read and write functions open no transaction themselves; their callers
 * run them inside one.
 */
#include "spooler/server.h"

#include <windows.h>

#include <algorithm>

#include "security/accounts.h"

namespace platform::spooler {
namespace {

constexpr std::u16string_view controlPath = u"SYSTEM\\CurrentControlSet\\Control\\Print";

std::u16string serverPath(std::u16string_view server) {
    if (server.empty())
        return std::u16string(controlPath);
    // Drops the two leading backslashes, so "\\srv" gives the single key "srv" below serversPath.
    return std::u16string(serversPath) + u'\\' + std::u16string(server.substr(2));
}

}  // namespace

std::u16string printersPath(std::u16string_view server) {
    return serverPath(server) + u"\\Printers";
}

std::u16string localPortsPath(std::u16string_view server) {
    return serverPath(server) + u"\\Monitors\\Local Port\\Ports";
}

std::u16string tcpPortsPath(std::u16string_view server) {
    return serverPath(server) + u"\\Monitors\\Standard TCP/IP Port\\Ports";
}

// Takes no server: printers of other servers use this machine's drivers as well.
std::u16string driversPath() {
    return std::u16string(controlPath) + u"\\Environments\\Windows x64\\Drivers\\Version-3";
}

std::u16string readText(registry::KeyId key, std::u16string_view name) {
    std::u16string text;
    if (auto value = registry::findValue(key, name)) {
        // Rounds down, so an odd last byte is dropped. The value's type is not checked.
        text.resize(value->data.size() / sizeof(WCHAR));
        std::copy_n(value->data.data(), text.size() * sizeof(WCHAR),
                    reinterpret_cast<BYTE*>(text.data()));
    }
    if (text.ends_with(u'\0'))
        text.pop_back();
    return text;
}

DWORD readNumber(registry::KeyId key, std::u16string_view name) {
    DWORD number = 0;
    // A value of another size reads as 0, just like a missing one.
    if (auto value = registry::findValue(key, name); value && value->data.size() == sizeof(number))
        std::copy_n(value->data.data(), sizeof(number), reinterpret_cast<BYTE*>(&number));
    return number;
}

void writeText(registry::KeyId key, std::u16string_view name, std::u16string_view text) {
    // A view need not end in a zero, so a copy supplies it. "RAW" is stored as 8 bytes.
    std::u16string terminated(text);
    registry::setValue(key, name, REG_SZ, terminated.c_str(),
                       (terminated.size() + 1) * sizeof(WCHAR));
}

void writeNumber(registry::KeyId key, std::u16string_view name, DWORD number) {
    registry::setValue(key, name, REG_DWORD, &number, sizeof(number));
}

bool userIsAdministrator() {
    return isAdministrator(effectiveAccount());
}

BOOL report(DWORD code) {
    // Success leaves the last error as it was.
    if (code != ERROR_SUCCESS)
        SetLastError(code);
    return code == ERROR_SUCCESS;
}

}  // namespace platform::spooler
