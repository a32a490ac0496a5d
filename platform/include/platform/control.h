// What a host or a test steers of the platform: who runs, in which language, on which disk.
#pragma once

#include <windef.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

#pragma GCC visibility push(default)
namespace platform {

// The folder that holds drive C: and the registry; PLATFORM_ROOT names it at start. Changing it
// drops what the process kept of the old one.
void setRoot(const std::string& folder);
std::string root();

// The account that the process runs as, and the domain it belongs to. Each has a registry hive
// of its own.
void setProcessUser(const std::u16string& name, const std::u16string& domain = u"WORKGROUP");
// The client whose token the calling thread carries, as in a spooler thread; empty for none.
void setThreadUser(const std::u16string& name);

// Accounts that may print but not administer printers; at first there is none.
void setLimitedUsers(const std::vector<std::u16string>& names);

void setUserInterfaceLanguage(LANGID language);
void setUserLocale(LCID locale);
void setSystemLocale(LCID locale);
void setSystemVersion(DWORD major, DWORD minor, BYTE productType);
// Empty for the host's own.
void setComputerName(const std::u16string& name);

struct MessageBoxCall {
    HWND owner;
    std::u16string text;
    std::u16string caption;
    UINT type;
};
// Answers every message box in the place of a person. Without a display a box goes to the standard
// error output and is answered with its default button.
void setMessageBoxHandler(std::function<int(const MessageBoxCall&)> handler);
// Receives what the process tells its debugger.
void setDebugOutputHandler(std::function<void(const std::u16string&)> handler);

// Started programs are handed to this handler, which answers whether the start succeeded,
// instead of being run.
struct StartedProgram {
    std::u16string file;
    std::u16string commandLine;
    std::u16string folder;
};
void setProgramHandler(std::function<bool(const StartedProgram&)> handler);

// Plays the rendering half of a driver, which answers the requests of ExtEscape into a buffer of
// that size; above 0 when it knows the request.
void setEscapeHandler(std::function<int(HDC context, int request, char* output, int size)> handler);

// Devices that announce themselves on the network. At first there are none, nor the component that
// finds them. A device may stand behind a local port.
struct NetworkDevice {
    std::u16string port;
    std::u16string identity;
    std::vector<std::u16string> serviceAddresses;
    std::vector<std::u16string> ipAddresses;
};
void setNetworkDevices(std::vector<NetworkDevice> devices);

// The path that the process's program answers to; empty for its real one.
void setProgramPath(const std::u16string& path);

// Puts a table of functions in the place of a library: a bare name stands in the system folder.
// Libraries that are loaded already keep theirs. An empty table removes it.
using ModuleExports = std::map<std::string, FARPROC>;
void setModuleExports(const std::u16string& path, const ModuleExports& exports);

}  // namespace platform
#pragma GCC visibility pop
