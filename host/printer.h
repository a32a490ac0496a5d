#pragma once

#include <errhandlingapi.h>
#include <winerror.h>
#include <winspool.h>

#include <string>
#include <vector>

#include "errors.h"

// The answer of a spooler call whose size isn't known: `call(buffer, size, &needed)`. The pointers
// in the block point into it. Throws what went wrong as "<what>: ...".
template <class Call>
std::vector<BYTE> readBlock(const std::string& what, Call call) {
    std::vector<BYTE> block;
    DWORD needed = 0;
    // Another process may make the answer longer between the question for its size and the next.
    while (!call(block.data(), static_cast<DWORD>(block.size()), &needed)) {
        if (GetLastError() != ERROR_INSUFFICIENT_BUFFER)
            throw systemError(what);
        block.resize(needed);
    }
    return block;
}

// An open printer.
class Printer {
public:
    // Throws when there is no such printer or the user lacks the right.
    explicit Printer(const std::u16string& name, DWORD access = PRINTER_ACCESS_USE);
    // Adds the printer.
    explicit Printer(const PRINTER_INFO_2W& info);
    ~Printer();
    Printer(const Printer&) = delete;
    Printer& operator=(const Printer&) = delete;

    HANDLE handle() const { return handle_; }
    // Empty when none is set.
    std::u16string modelName() const;
    void setModelName(const std::u16string& name);
    void setText(const std::u16string& valueName, const std::u16string& text);
    // Among the printer's data; empty when there is none.
    std::vector<BYTE> data(const std::u16string& valueName) const;
    void setData(const std::u16string& valueName, DWORD type, const std::vector<BYTE>& data);

    std::u16string port() const;
    void setPort(std::u16string name);
    // The user's own print settings for the printer.
    void setUserSettings(DEVMODEW& settings) const;

    // The path of the module that holds the driver's exports.
    std::u16string driverModule() const;

private:
    HANDLE handle_ = nullptr;
};

// The name of a port to the device at this address.
std::u16string addNetworkPort(const std::u16string& address);

struct InstalledPrinter {
    std::u16string name;
    std::u16string driver;
    std::u16string port;
};
// The printers of this machine and the user's connections to others.
std::vector<InstalledPrinter> installedPrinters();
