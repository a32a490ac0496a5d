#include "printer.h"

#include "text.h"

Printer::Printer(const std::u16string& name, DWORD access) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, access};
    if (!OpenPrinterW(name.c_str(), &handle_, &defaults))
        throw systemError("can't open " + toUtf8(name));
}

Printer::Printer(const PRINTER_INFO_2W& info)
    : handle_(AddPrinterW(nullptr, 2, reinterpret_cast<const BYTE*>(&info))) {
    if (handle_)
        return;
    const std::string name = toUtf8(info.pPrinterName);
    if (GetLastError() == ERROR_INVALID_PRINTER_NAME)
        throw std::runtime_error("a printer can't have the name \"" + name + "\"");
    throw systemError("can't add " + name);
}

Printer::~Printer() {
    ClosePrinter(handle_);
}

std::u16string Printer::driverName() const {
    return reinterpret_cast<const DRIVER_INFO_2W*>(driverInfo().data())->pName;
}

std::u16string Printer::driverModule() const {
    return reinterpret_cast<const DRIVER_INFO_2W*>(driverInfo().data())->pConfigFile;
}

std::vector<BYTE> Printer::driverInfo() const {
    return readBlock("can't read the printer's driver",
                     [&](BYTE* buffer, DWORD size, DWORD* needed) {
                         return GetPrinterDriverW(handle_, nullptr, 2, buffer, size, needed);
                     });
}

std::vector<InstalledPrinter> installedPrinters() {
    DWORD count = 0;
    std::vector<BYTE> block =
        readBlock("can't list the printers", [&](BYTE* buffer, DWORD size, DWORD* needed) {
            return EnumPrintersW(PRINTER_ENUM_LOCAL | PRINTER_ENUM_CONNECTIONS, nullptr, 2, buffer,
                                 size, needed, &count);
        });
    auto* infos = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    std::vector<InstalledPrinter> printers;
    for (DWORD i = 0; i < count; ++i)
        printers.push_back({infos[i].pPrinterName, infos[i].pDriverName, infos[i].pPortName});
    return printers;
}
