#include "foundation/printer/printer_handle.h"

#include <winerror.h>
#include <winreg.h>
#include <winspool.h>

#include <algorithm>
#include <string>

#include "foundation/storage/stored_values.h"
#include "foundation/system/checked_allocation.h"

namespace {

// With what a client that renders itself names its server's printers.
constexpr std::u16string_view clientRenderingPrefix = u"\\\\CSR|";

Bytes getPrinterInfo(HANDLE printer, DWORD level) {
    Bytes info;
    if (!readWholeValue(info, [&](BYTE* data, DWORD size, DWORD* needed) {
            return GetPrinterW(printer, level, data, size, needed);
        }))
        info.clear();
    return info;
}

// The name under which the printer is published.
bool readPublishedName(HANDLE printer, std::u16string& name) {
    Bytes value;
    if (!readWholeValue(value, [&](BYTE* data, DWORD size, DWORD* needed) {
            DWORD type = REG_SZ;
            return GetPrinterDataExW(printer, u"dsspooler", u"printerName", &type, data, size,
                                     needed) == ERROR_SUCCESS;
        }))
        return false;
    name = textFromBytes(value);
    return true;
}

}  // namespace

PrinterHandle::PrinterHandle(HANDLE handle, DWORD accessFlag, DWORD nameMode)
    : handle_(handle), accessFlag_(accessFlag), nameMode_(nameMode) {}

PrinterHandle::~PrinterHandle() {
    if (ownsHandle_ && handle_)
        ClosePrinter(handle_);
}

std::unique_ptr<PrinterHandle> PrinterHandle::create(const WCHAR* name, DWORD accessFlag,
                                                     DWORD nameMode) {
    if (!name)
        return nullptr;
    auto printer =
        makeUniqueChecked<PrinterHandle>("PrinterHandle.", nullptr, accessFlag, nameMode);
    if (!printer->setGivenName(name) || !printer->getHandle())
        return nullptr;
    return printer;
}

bool PrinterHandle::setGivenName(const WCHAR* name) try {
    if (name)
        givenName_.assign(name);
    return handle_ || !givenName_.empty();
} catch (const std::exception&) {
    return false;
}

HANDLE PrinterHandle::getHandle() {
    if (handle_ || givenName_.empty())
        return handle_;
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
    if (!OpenPrinterW(givenName_.data(), &handle_, isFullAccess() ? &defaults : nullptr))
        handle_ = nullptr;
    ownsHandle_ = true;
    return handle_;
}

DWORD PrinterHandle::getAccessFlag() const {
    return accessFlag_;
}

bool PrinterHandle::isFullAccess() const {
    return accessFlag_ == 1;
}

const WCHAR* PrinterHandle::getPrinterName() {
    if (!printerName_.empty())
        return printerName_.data();
    if (nameMode_ == 0) {
        const Bytes block = getPrinterInfo(getHandle(), 4);
        const auto info = reinterpret_cast<const PRINTER_INFO_4W*>(block.data());
        if (!block.empty() && info->pPrinterName)
            printerName_.assign(info->pPrinterName);
    } else {
        const std::u16string_view given = givenName_.data();
        printerName_.assign(given.substr(0, given.find(u',')));
    }
    return printerName_.data();
}

const WCHAR* PrinterHandle::getGivenName() const {
    return givenName_.data();
}

const WCHAR* PrinterHandle::getDriverName() {
    if (driverName_.empty()) {
        Bytes block;
        const bool read = readWholeValue(block, [&](BYTE* data, DWORD size, DWORD* needed) {
            return GetPrinterDriverW(getHandle(), nullptr, 2, data, size, needed);
        });
        const auto info = reinterpret_cast<const DRIVER_INFO_2W*>(block.data());
        if (read && info->pName)
            driverName_.assign(info->pName);
    }
    return driverName_.data();
}

void PrinterHandle::attachHandle(HANDLE handle) {
    if (!handle || ownsHandle_)
        return;
    handle_ = handle;
    printerName_.clear();
    getPrinterName();
    dsPrinterName_.clear();
    getDsPrinterName();
    dsPrinterNameOfShare_.clear();
    getDsPrinterNameOfShare();
}

const WCHAR* PrinterHandle::getDsPrinterName() {
    if (!dsPrinterName_.empty())
        return dsPrinterName_.data();
    const Bytes block = getPrinterInfo(getHandle(), 2);
    const auto info = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    if (block.empty() || !info->pPrinterName)
        return dsPrinterName_.data();
    std::u16string published;
    if (!std::u16string_view(info->pPrinterName).starts_with(clientRenderingPrefix)) {
        dsPrinterName_.assign(info->pPrinterName);
    } else if (info->pServerName && readPublishedName(getHandle(), published)) {
        std::u16string_view server = info->pServerName;
        server.remove_prefix(std::min(server.size(), clientRenderingPrefix.size()));
        dsPrinterName_.assign(u"\\\\" + std::u16string(server) + u"\\" + published);
    }
    return dsPrinterName_.data();
}

const WCHAR* PrinterHandle::getDsPrinterNameOfShare() {
    if (!dsPrinterNameOfShare_.empty())
        return dsPrinterNameOfShare_.data();
    const Bytes block = getPrinterInfo(getHandle(), 2);
    const auto info = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    if (block.empty() || !info->pPrinterName)
        return dsPrinterNameOfShare_.data();
    std::u16string name = info->pPrinterName;
    if (info->pServerName && info->pShareName) {
        const std::u16string server = std::u16string(info->pServerName) + u"\\";
        std::u16string published;
        if (name == server + info->pShareName && readPublishedName(getHandle(), published))
            name = server + published;
    }
    dsPrinterNameOfShare_.assign(name);
    return dsPrinterNameOfShare_.data();
}
