// Where a print server keeps its things in the registry. Printers of other machines lie there as
// well, each server in a key of its own.
#pragma once

#include <string>
#include <string_view>

#include "registry/store.h"

namespace platform::spooler {

// Paths below HKEY_LOCAL_MACHINE. The server is written "\\name"; empty for this machine.
inline constexpr std::u16string_view serversPath =  // a key for each other machine
    u"SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Print\\Providers\\"
    u"LanMan Print Services\\Servers";
std::u16string printersPath(std::u16string_view server);
std::u16string localPortsPath(std::u16string_view server);
std::u16string tcpPortsPath(std::u16string_view server);
std::u16string driversPath();

// Texts of a key's values, without their closing zero; a missing one is empty.
std::u16string readText(registry::KeyId key, std::u16string_view name);
DWORD readNumber(registry::KeyId key, std::u16string_view name);
void writeText(registry::KeyId key, std::u16string_view name, std::u16string_view text);
void writeNumber(registry::KeyId key, std::u16string_view name, DWORD number);

// Whether the thread's user may add and change printers, drivers and ports.
bool userIsAdministrator();

// For the calls that answer through the last error.
BOOL report(DWORD code);

}  // namespace platform::spooler
