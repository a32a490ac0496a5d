/*
 * Wraps the spooler's calls for an open printer, adds network ports and lists the installed
 * printers. A Printer owns its handle from a successful constructor to the destructor, and its
 * methods pass that handle to the spooler. Answers of unknown size are read through readBlock or
 * the loop in data, and strings inside a block are copied out before the block is freed.
 */
#include "printer.h"

#include <tcpxcv.h>
#include <winreg.h>

#include <algorithm>

#include "foundation/text/text_conversion.h"

namespace {

const std::u16string modelNameValue = u"common_scope::PrinterModelName";

}  // namespace

Printer::Printer(const std::u16string& name, DWORD access) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, access};
    if (!OpenPrinterW(name.c_str(), &handle_, &defaults))
        throw systemError("can't open " + wideToUtf8(name));
}

Printer::Printer(const PRINTER_INFO_2W& info)
    : handle_(AddPrinterW(nullptr, 2, reinterpret_cast<const BYTE*>(&info))) {
    if (handle_)
        return;
    const std::string name = wideToUtf8(info.pPrinterName);
    if (GetLastError() == ERROR_INVALID_PRINTER_NAME)
        throw std::runtime_error("a printer can't have the name \"" + name + "\"");
    throw systemError("can't add " + name);
}

Printer::~Printer() {
    // A constructor that throws leaves no object to destroy, so the handle here is one that the
    // spooler gave.
    ClosePrinter(handle_);
}

std::u16string Printer::modelName() const {
    const std::vector<BYTE> bytes = data(modelNameValue);
    // The stored bytes include the terminating null: AB takes 6 bytes, hence 3 units. Returning
    // c_str() ends the name at the first null, which leaves AB; otherwise the null would count as
    // part of the name. The division drops an odd last byte.
    std::u16string name(bytes.size() / sizeof(WCHAR), u'\0');
    std::copy_n(bytes.data(), name.size() * sizeof(WCHAR), reinterpret_cast<BYTE*>(name.data()));
    return name.c_str();
}

void Printer::setModelName(const std::u16string& name) {
    setText(modelNameValue, name);
}

void Printer::setText(const std::u16string& valueName, const std::u16string& text) {
    const auto* const bytes = reinterpret_cast<const BYTE*>(text.c_str());
    // The extra unit stores the terminating null that belongs to a REG_SZ value; AB becomes 6
    // bytes.
    setData(valueName, REG_SZ, {bytes, bytes + (text.size() + 1) * sizeof(WCHAR)});
}

std::vector<BYTE> Printer::data(const std::u16string& valueName) const {
    std::vector<BYTE> data;
    DWORD type = 0;
    DWORD needed = 0;
    // Another process may store a longer value between two calls.
    while (GetPrinterDataW(handle_, valueName.c_str(), &type, data.data(),
                           static_cast<DWORD>(data.size()), &needed) == ERROR_MORE_DATA)
        data.resize(needed);
    // Trims the buffer when the value has become shorter since an earlier call gave its size.
    // needed starts at 0, so a call that fails without setting it gives an empty result.
    data.resize(needed);
    return data;
}

void Printer::setData(const std::u16string& valueName, DWORD type, const std::vector<BYTE>& data) {
    // SetPrinterDataW returns its error code, so that code is passed on instead of the last error.
    const DWORD code = SetPrinterDataW(handle_, valueName.c_str(), type, data.data(),
                                       static_cast<DWORD>(data.size()));
    if (code != ERROR_SUCCESS)
        throw systemError("can't store " + wideToUtf8(valueName), code);
}

std::u16string Printer::port() const {
    const std::vector<BYTE> block =
        readBlock("can't read the printer's port", [&](BYTE* buffer, DWORD size, DWORD* needed) {
            return GetPrinterW(handle_, 5, buffer, size, needed);
        });
    return reinterpret_cast<const PRINTER_INFO_5W*>(block.data())->pPortName;
}

void Printer::setPort(std::u16string name) {
    PRINTER_INFO_5W info{};
    info.pPortName = name.data();
    if (!SetPrinterW(handle_, 5, reinterpret_cast<const BYTE*>(&info), 0))
        throw systemError("can't use the port " + wideToUtf8(name));
}

void Printer::setUserSettings(DEVMODEW& settings) const {
    // Level 9 holds the current user's defaults, apart from the printer's shared ones.
    const PRINTER_INFO_9W info{&settings};
    if (!SetPrinterW(handle_, 9, reinterpret_cast<const BYTE*>(&info), 0))
        throw systemError("can't store the settings");
}

std::u16string Printer::driverModule() const {
    const std::vector<BYTE> block =
        readBlock("can't read the printer's driver", [&](BYTE* buffer, DWORD size, DWORD* needed) {
            return GetPrinterDriverW(handle_, nullptr, 2, buffer, size, needed);
        });
    return reinterpret_cast<const DRIVER_INFO_2W*>(block.data())->pConfigFile;
}

std::u16string addNetworkPort(const std::u16string& address) {
    PORT_DATA_1 port{};
    port.dwVersion = 1;
    const std::u16string name = u"IP_" + address;
    // The structure starts zeroed and copy writes no null, so leaving the last unit alone keeps
    // the texts terminated. A longer name is cut, which is why the result is read back from the
    // structure.
    name.copy(port.sztPortName, MAX_PORTNAME_LEN - 1);
    address.copy(port.sztHostAddress, MAX_NETWORKNAME_LEN - 1);
    std::u16string_view(u"public").copy(port.sztSNMPCommunity, MAX_SNMP_COMMUNITY_STR_LEN - 1);
    std::u16string monitorName = u",XcvMonitor Standard TCP/IP Port";
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
    HANDLE monitor = nullptr;
    if (!OpenPrinterW(monitorName.c_str(), &monitor, &defaults))
        throw systemError("can't add a port");
    DWORD needed = 0;
    DWORD status = ERROR_SUCCESS;
    // It may be there already.
    XcvDataW(monitor, u"AddPort", reinterpret_cast<const BYTE*>(&port), sizeof port, nullptr, 0,
             &needed, &status);
    ClosePrinter(monitor);
    return port.sztPortName;
}

std::vector<InstalledPrinter> installedPrinters() {
    DWORD count = 0;
    std::vector<BYTE> block =
        readBlock("can't list the printers", [&](BYTE* buffer, DWORD size, DWORD* needed) {
            return EnumPrintersW(PRINTER_ENUM_LOCAL | PRINTER_ENUM_CONNECTIONS, nullptr, 2, buffer,
                                 size, needed, &count);
        });
    // The block starts with count structures, whose strings lie in the same block; count is the
    // one from the call that succeeded.
    auto* infos = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    std::vector<InstalledPrinter> printers;
    for (DWORD i = 0; i < count; ++i)
        printers.push_back({infos[i].pPrinterName, infos[i].pDriverName, infos[i].pPortName});
    return printers;
}
