// Printers: opening, adding, listing and their properties.
#include <windows.h>
#include <winspool.h>

#include <cstddef>

#include "spooler/info_block.h"
#include "spooler/port.h"
#include "spooler/printer.h"
#include "spooler/printer_name.h"
#include "spooler/server.h"

namespace platform::spooler {
namespace {

// Holds a subkey for each connection, named like ",,srv,Laser", because backslashes would split
// the name into nested keys.
constexpr std::u16string_view connectionsPath = u"Printers\\Connections";
// Holds a value for each printer, named by its full name, such as "\\srv\Laser".
constexpr std::u16string_view userDevmodesPath = u"Printers\\DevModePerUser";

std::u16string text(LPCWSTR given) {
    return given ? given : u"";
}

// Answers 0 for an invalid name as well as for an unknown printer. The check keeps backslashes out
// of the path, so a name can't lead to a key further down, such as a printer's data group.
registry::KeyId findPrinter(const PrinterName& name) {
    if (!isValidPrinterName(name.printer))
        return 0;
    return registry::findKey(registry::localMachine(),
                             printersPath(name.server) + u'\\' + name.printer);
}

// Joins the parts as parsePrinterName expects them: "Laser" on this machine, "\\srv\Laser"
// elsewhere. The stored Name holds no server, so one has to be added here. The result also names
// the user's DEVMODE, so a change of its form would lose those already stored.
std::u16string fullName(std::u16string_view server, registry::KeyId printer) {
    std::u16string name = readText(printer, u"Name");
    return server.empty() ? name : std::u16string(server) + u'\\' + name;
}

DWORD attributes(std::u16string_view server, registry::KeyId printer) {
    // Whether a printer is local follows from where its key lies. That bit is added on reading, on
    // top of whatever was stored.
    return readNumber(printer, u"Attributes") |
           (server.empty() ? PRINTER_ATTRIBUTE_LOCAL : PRINTER_ATTRIBUTE_NETWORK);
}

// The user's own, else the one for all.
std::optional<registry::Value> findDevmode(std::u16string_view server, registry::KeyId printer) {
    // Without a hive for the user, or without a DEVMODE of their own for this printer, the search
    // falls through to the printer's default.
    const registry::KeyId hive = registry::currentUser();
    const registry::KeyId devmodes = hive ? registry::findKey(hive, userDevmodesPath) : 0;
    if (devmodes) {
        if (auto devmode = registry::findValue(devmodes, fullName(server, printer)))
            return devmode;
    }
    return registry::findValue(printer, u"Default DevMode");
}

// The describe overloads each add one entry to the block, and listPrinters and readPrinter pick
// among them by the type of the block. They read the registry, so they run inside the caller's
// transaction. The set calls name no entry, which is why add() has to come first.
void describe(InfoBlock<PRINTER_INFO_2W>& block, std::u16string_view server,
              registry::KeyId printer) {
    // Pairs each text member with the registry value that addPrinter writes for it. A new text
    // belongs in both places.
    constexpr std::pair<LPWSTR PRINTER_INFO_2W::*, std::u16string_view> texts[] = {
        {&PRINTER_INFO_2W::pShareName, u"Share Name"},
        {&PRINTER_INFO_2W::pPortName, u"Port"},
        {&PRINTER_INFO_2W::pDriverName, u"Printer Driver"},
        {&PRINTER_INFO_2W::pComment, u"Description"},
        {&PRINTER_INFO_2W::pLocation, u"Location"},
        {&PRINTER_INFO_2W::pSepFile, u"Separator File"},
        {&PRINTER_INFO_2W::pPrintProcessor, u"Print Processor"},
        {&PRINTER_INFO_2W::pDatatype, u"Datatype"},
        {&PRINTER_INFO_2W::pParameters, u"Parameters"},
    };
    PRINTER_INFO_2W& info = block.add();
    info.Attributes = attributes(server, printer);
    info.Priority = readNumber(printer, u"Priority");
    info.DefaultPriority = readNumber(printer, u"Default Priority");
    info.StartTime = readNumber(printer, u"StartTime");
    info.UntilTime = readNumber(printer, u"UntilTime");
    info.Status = readNumber(printer, u"Status");
    if (!server.empty())
        block.setText(&PRINTER_INFO_2W::pServerName, server);
    block.setText(&PRINTER_INFO_2W::pPrinterName, fullName(server, printer));
    for (auto [member, value] : texts)
        block.setText(member, readText(printer, value));
    // The user's own DEVMODE wins here, whereas level 8 gives the printer's default. Without
    // either, pDevMode is not set.
    if (auto devmode = findDevmode(server, printer))
        block.setData(&PRINTER_INFO_2W::pDevMode, std::move(devmode->data));
}

void describe(InfoBlock<PRINTER_INFO_4W>& block, std::u16string_view server,
              registry::KeyId printer) {
    block.add().Attributes = attributes(server, printer);
    block.setText(&PRINTER_INFO_4W::pPrinterName, fullName(server, printer));
    if (!server.empty())
        block.setText(&PRINTER_INFO_4W::pServerName, server);
}

void describe(InfoBlock<PRINTER_INFO_5W>& block, std::u16string_view server,
              registry::KeyId printer) {
    PRINTER_INFO_5W& info = block.add();
    info.Attributes = attributes(server, printer);
    // The timeouts are not stored: each printer reports the same 15 and 45 seconds, and
    // SetPrinterW takes only the port from this level.
    info.DeviceNotSelectedTimeout = 15000;
    info.TransmissionRetryTimeout = 45000;
    block.setText(&PRINTER_INFO_5W::pPrinterName, fullName(server, printer));
    block.setText(&PRINTER_INFO_5W::pPortName, readText(printer, u"Port"));
}

// The one for all.
void describe(InfoBlock<PRINTER_INFO_8W>& block, std::u16string_view, registry::KeyId printer) {
    block.add();
    if (auto devmode = registry::findValue(printer, u"Default DevMode"))
        block.setData(&PRINTER_INFO_8W::pDevMode, std::move(devmode->data));
}

// A DEVMODE of the size that it states itself.
std::vector<BYTE> wholeDevmode(const DEVMODEW* devmode) {
    auto* bytes = reinterpret_cast<const BYTE*>(devmode);
    // Reads past the public structure, as the driver's private bytes follow it directly. With a
    // dmSize of 220 and a dmDriverExtra of 100, 320 bytes are copied. Callers check the pointer
    // with isDevmode first.
    return {bytes, bytes + devmode->dmSize + devmode->dmDriverExtra};
}

bool isDevmode(const DEVMODEW* devmode) {
    // The structure must reach beyond the start of dmFields, so that dmSize and dmDriverExtra,
    // which lie before it and give the length to copy, are part of it. Older, shorter structures
    // still pass.
    return devmode && devmode->dmSize > offsetof(DEVMODEW, dmFields);
}

void writeDevmode(registry::KeyId key, std::u16string_view name, const DEVMODEW* devmode) {
    std::vector<BYTE> bytes = wholeDevmode(devmode);
    registry::setValue(key, name, REG_BINARY, bytes.data(), bytes.size());
}

// Opens the name when it has no printer part. The channel is looked up within a read transaction,
// and the handle is made only after that has succeeded; otherwise report sets the last error and
// the answer is null.
HANDLE openChannel(const PrinterName& name, DWORD access) {
    std::shared_ptr<PortChannel> channel;
    DWORD code = registry::inTransaction(registry::Access::Read, [&]() -> DWORD {
        channel = openPortChannel(name, access);
        return channel ? ERROR_SUCCESS : ERROR_INVALID_PRINTER_NAME;
    });
    return report(code) ? openHandle(std::move(channel)) : nullptr;
}

// Only the key's id outlives the transaction, so the printer can be deleted while its handle is
// open. Later calls go through Printer's read and write, which answer an error then. The name's
// suffix plays no part here.
HANDLE openPrinter(const PrinterName& name, DWORD access) {
    registry::KeyId key = 0;
    DWORD code = registry::inTransaction(registry::Access::Read, [&]() -> DWORD {
        key = findPrinter(name);
        return key ? ERROR_SUCCESS : ERROR_INVALID_PRINTER_NAME;
    });
    return report(code) ? openHandle(std::make_shared<Printer>(name.server, key, access)) : nullptr;
}

// Every printer of this machine, and those of other servers that the user connected to.
void forEachPrinter(DWORD flags,
                    const std::function<void(std::u16string_view, registry::KeyId)>& action) {
    // The two flags are independent: with both, local printers come first, and with neither,
    // nothing is listed. Local printers are passed on with an empty server, which describe takes
    // as this machine.
    if (flags & PRINTER_ENUM_LOCAL) {
        registry::forEachSubkey(registry::findKey(registry::localMachine(), printersPath({})),
                                [&](registry::KeyId printer) { action({}, printer); });
    }
    if (!(flags & PRINTER_ENUM_CONNECTIONS))
        return;
    registry::KeyId hive = registry::currentUser();
    registry::KeyId connections = hive ? registry::findKey(hive, connectionsPath) : 0;
    if (!connections)
        return;
    // Taken by value, as the name is changed in place: ",,srv,Laser" becomes "\\srv\Laser" again.
    // This is reversible because neither a valid printer's name nor a parsed server contains a
    // comma.
    for (std::u16string connection : registry::subkeyNames(connections)) {
        std::replace(connection.begin(), connection.end(), u',', u'\\');
        PrinterName name = parsePrinterName(connection);
        // A connection outlives its printer, so one that leads nowhere is skipped without failing
        // the whole list.
        if (registry::KeyId printer = findPrinter(name))
            action(name.server, printer);
    }
}

template <class Info>
DWORD listPrinters(DWORD flags, BYTE* buffer, DWORD size, DWORD* needed, DWORD* returned) {
    InfoBlock<Info> block;
    // All printers are described in one transaction, so the list shows a single state of the
    // registry. The caller's buffer is filled after it has ended, and copyTo settles the final
    // code.
    DWORD code = registry::inTransaction(registry::Access::Read, [&]() -> DWORD {
        forEachPrinter(flags, [&](std::u16string_view server, registry::KeyId printer) {
            describe(block, server, printer);
        });
        return ERROR_SUCCESS;
    });
    return code != ERROR_SUCCESS ? code : block.copyTo(buffer, size, needed, returned);
}

template <class Info>
DWORD readPrinter(const Printer& printer, BYTE* buffer, DWORD size, DWORD* needed) {
    InfoBlock<Info> block;
    DWORD code = printer.read([&](registry::KeyId key) -> DWORD {
        describe(block, printer.server(), key);
        return ERROR_SUCCESS;
    });
    return code != ERROR_SUCCESS ? code : block.copyTo(buffer, size, needed);
}

// Sets key only on success. The checks before the transaction need nothing from the printers'
// keys. Those inside it share one write transaction with the creation, so a printer, driver or
// port can't change between check and use.
DWORD addPrinter(const PrinterName& name, const PRINTER_INFO_2W& info, registry::KeyId& key) {
    if (!isValidPrinterName(name.printer))
        return ERROR_INVALID_PRINTER_NAME;
    if (!userIsAdministrator())
        return ERROR_ACCESS_DENIED;
    if (info.pDevMode && !isDevmode(info.pDevMode))
        return ERROR_INVALID_PARAMETER;
    return registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
        registry::KeyId machine = registry::localMachine();
        if (findPrinter(name))
            return ERROR_PRINTER_ALREADY_EXISTS;
        // An empty driver name has to be refused separately, since the path would then end at the
        // drivers' own key instead of at a driver.
        if (!registry::findKey(machine, driversPath() + u'\\' + text(info.pDriverName)) ||
            text(info.pDriverName).empty())
            return ERROR_UNKNOWN_PRINTER_DRIVER;
        if (!portExists(name.server, text(info.pPortName)))
            return ERROR_UNKNOWN_PORT;

        // Comes after the last check that can fail, so a refused printer leaves no key behind.
        key = registry::createKey(machine, printersPath(name.server) + u'\\' + name.printer);
        writeText(key, u"Name", name.printer);
        writeText(key, u"Share Name", text(info.pShareName));
        writeText(key, u"Port", text(info.pPortName));
        writeText(key, u"Printer Driver", text(info.pDriverName));
        writeText(key, u"Description", text(info.pComment));
        writeText(key, u"Location", text(info.pLocation));
        writeText(key, u"Separator File", text(info.pSepFile));
        // A null print processor or datatype gets a default, while an empty text is stored as
        // given. A priority of 0 becomes 1 further down, and Status starts at 0 whatever the
        // caller passed.
        writeText(key, u"Print Processor",
                  info.pPrintProcessor ? info.pPrintProcessor : u"winprint");
        writeText(key, u"Datatype", info.pDatatype ? info.pDatatype : u"RAW");
        writeText(key, u"Parameters", text(info.pParameters));
        writeNumber(key, u"Attributes", info.Attributes);
        writeNumber(key, u"Priority", info.Priority ? info.Priority : 1);
        writeNumber(key, u"Default Priority", info.DefaultPriority);
        writeNumber(key, u"StartTime", info.StartTime);
        writeNumber(key, u"UntilTime", info.UntilTime);
        writeNumber(key, u"Status", 0);
        if (info.pDevMode)
            writeDevmode(key, u"Default DevMode", info.pDevMode);
        return ERROR_SUCCESS;
    });
}

// The directory holds no more of a printer than its name, in the printer's own data.
DWORD publish(registry::KeyId printer, DWORD action) {
    DWORD flags = readNumber(printer, u"Attributes");
    switch (action) {
        case DSPRINT_PUBLISH:
        case DSPRINT_REPUBLISH:
            flags |= PRINTER_ATTRIBUTE_PUBLISHED;
            break;
        case DSPRINT_UPDATE:
            break;
        case DSPRINT_UNPUBLISH:
            flags &= ~PRINTER_ATTRIBUTE_PUBLISHED;
            break;
        default:
            return ERROR_INVALID_PARAMETER;
    }
    writeNumber(printer, u"Attributes", flags);
    if (flags & PRINTER_ATTRIBUTE_PUBLISHED)
        writeText(registry::createKey(printer, u"DsSpooler"), u"printerName",
                  readText(printer, u"Name"));
    return ERROR_SUCCESS;
}

}  // namespace
}  // namespace platform::spooler

using namespace platform;
using namespace platform::spooler;

BOOL OpenPrinterW(LPCWSTR printerName, HANDLE* printer, const PRINTER_DEFAULTSW* defaults) {
    if (!printer)
        return report(ERROR_INVALID_PARAMETER);
    *printer = nullptr;
    // A null name parses as an empty one and so opens a channel, not a printer.
    PrinterName name = parsePrinterName(text(printerName));
    DWORD access = defaults ? defaults->DesiredAccess : 0;
    // Rights are checked once, at opening. Either administer bit, for a server or for a printer,
    // needs an administrator; without defaults the access is 0 and passes.
    if ((access & (SERVER_ACCESS_ADMINISTER | PRINTER_ACCESS_ADMINISTER)) && !userIsAdministrator())
        return report(ERROR_ACCESS_DENIED);
    *printer = name.printer.empty() ? openChannel(name, access) : openPrinter(name, access);
    return *printer != nullptr;
}

BOOL ClosePrinter(HANDLE printer) {
    // OpenPrinterW gives out two kinds of handle, so the kind has to be found before closing.
    return findObject<Printer>(printer) ? closeHandle<Printer>(printer)
                                        : closeHandle<PortChannel>(printer);
}

HANDLE AddPrinterW(LPCWSTR server, DWORD level, const BYTE* info) {
    if (level != 2 || !info) {
        SetLastError(info ? ERROR_INVALID_LEVEL : ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    auto& given = *reinterpret_cast<const PRINTER_INFO_2W*>(info);
    // Only the server is parsed. The printer's name is taken whole, so one with a backslash or
    // comma fails in addPrinter instead of being split.
    PrinterName name{parsePrinterName(text(server)).server, text(given.pPrinterName), {}};
    registry::KeyId key = 0;
    if (!report(addPrinter(name, given, key)))
        return nullptr;
    // The caller has passed the administrator check in addPrinter, so the new handle gets full
    // access.
    return openHandle(std::make_shared<Printer>(name.server, key, PRINTER_ALL_ACCESS));
}

BOOL DeletePrinter(HANDLE printer) {
    auto object = findObject<Printer>(printer);
    return object && report(object->write([&](registry::KeyId key) -> DWORD {
               // The user's DEVMODE must go before the key, because fullName reads the name from
               // that key. Only the current user's is removed.
               if (auto devmodes = registry::findKey(registry::currentUser(), userDevmodesPath))
                   registry::deleteValue(devmodes, fullName(object->server(), key));
               registry::deleteKey(key);
               return ERROR_SUCCESS;
           }));
}

BOOL AddPrinterConnectionW(LPCWSTR printerName) {
    PrinterName name = parsePrinterName(text(printerName));
    return report(registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
        // A connection is made only to a printer whose key already lies below that server's path.
        // A printer of this machine has no server and is refused.
        if (name.server.empty() || !findPrinter(name))
            return ERROR_INVALID_PRINTER_NAME;
        std::u16string connection = name.server + u'\\' + name.printer;
        std::replace(connection.begin(), connection.end(), u'\\', u',');
        registry::createKey(registry::currentUser(),
                            std::u16string(connectionsPath) + u'\\' + connection);
        return ERROR_SUCCESS;
    }));
}

BOOL GetPrinterW(HANDLE printer, DWORD level, BYTE* info, DWORD size, DWORD* needed) {
    auto object = findObject<Printer>(printer);
    if (!object)
        return FALSE;
    if (!needed)
        return report(ERROR_INVALID_PARAMETER);
    // Level 8 can be read for one printer but is not offered by EnumPrintersW.
    switch (level) {
        case 2:
            return report(readPrinter<PRINTER_INFO_2W>(*object, info, size, needed));
        case 4:
            return report(readPrinter<PRINTER_INFO_4W>(*object, info, size, needed));
        case 5:
            return report(readPrinter<PRINTER_INFO_5W>(*object, info, size, needed));
        case 8:
            return report(readPrinter<PRINTER_INFO_8W>(*object, info, size, needed));
        default:
            return report(ERROR_INVALID_LEVEL);
    }
}

// Each level changes only its own part: 5 the port, 7 the publishing, 8 the default DEVMODE and 9
// the user's own. Other members of the structures are ignored, and commands such as pausing are
// refused.
BOOL SetPrinterW(HANDLE printer, DWORD level, const BYTE* info, DWORD command) {
    auto object = findObject<Printer>(printer);
    if (!object)
        return FALSE;
    if (!info || command != 0)
        return report(ERROR_INVALID_PARAMETER);
    if (level == 7) {
        DWORD action = reinterpret_cast<const PRINTER_INFO_7W*>(info)->dwAction;
        return report(object->write([&](registry::KeyId key) { return publish(key, action); }));
    }
    if (level == 5) {
        const std::u16string port = text(reinterpret_cast<const PRINTER_INFO_5W*>(info)->pPortName);
        return report(object->write([&](registry::KeyId key) -> DWORD {
            // Checked in the transaction that writes it, and against the ports of the printer's
            // own server.
            if (!portExists(object->server(), port))
                return ERROR_UNKNOWN_PORT;
            writeText(key, u"Port", port);
            return ERROR_SUCCESS;
        }));
    }
    if (level != 8 && level != 9)
        return report(ERROR_INVALID_LEVEL);
    // Both levels hold the same.
    const DEVMODEW* devmode = reinterpret_cast<const PRINTER_INFO_8W*>(info)->pDevMode;
    if (!isDevmode(devmode))
        return report(ERROR_INVALID_PARAMETER);
    if (level == 8)
        return report(object->write([&](registry::KeyId key) -> DWORD {
            writeDevmode(key, u"Default DevMode", devmode);
            return ERROR_SUCCESS;
        }));
    // Uses writeForUser, as the value goes to the user's hive and not to the printer's key. The
    // key is still needed for the full name under which findDevmode looks.
    return report(object->writeForUser([&](registry::KeyId key) -> DWORD {
        writeDevmode(registry::createKey(registry::currentUser(), userDevmodesPath),
                     fullName(object->server(), key), devmode);
        return ERROR_SUCCESS;
    }));
}

BOOL EnumPrintersW(DWORD flags, LPCWSTR, DWORD level, BYTE* info, DWORD size, DWORD* needed,
                   DWORD* returned) {
    if (!needed || !returned)
        return report(ERROR_INVALID_PARAMETER);
    *returned = 0;
    // Each level is a separate instantiation of listPrinters. The name argument is ignored, so
    // flags alone choose the printers.
    switch (level) {
        case 2:
            return report(listPrinters<PRINTER_INFO_2W>(flags, info, size, needed, returned));
        case 4:
            return report(listPrinters<PRINTER_INFO_4W>(flags, info, size, needed, returned));
        case 5:
            return report(listPrinters<PRINTER_INFO_5W>(flags, info, size, needed, returned));
        default:
            return report(ERROR_INVALID_LEVEL);
    }
}

BOOL GetPrintExecutionData(PRINT_EXECUTION_DATA* data) {
    if (!data)
        return report(ERROR_INVALID_PARAMETER);
    *data = {PRINT_EXECUTION_CONTEXT_APPLICATION, 0};
    return TRUE;
}
