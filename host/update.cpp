#include <winreg.h>

#include <iostream>
#include <set>
#include <sstream>

#include "commands.h"
#include "driver.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/text_conversion.h"
#include "printer_capabilities.h"

namespace {

std::vector<BYTE> numberData(DWORD number) {
    const auto* const bytes = reinterpret_cast<const BYTE*>(&number);
    return {bytes, bytes + sizeof number};
}

std::vector<std::string> describeLines(const std::u16string& printer) {
    std::stringstream text;
    describeCapabilities(PrinterDriver(printer), text);
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);)
        lines.push_back(line);
    return lines;
}

void printNewLines(const std::vector<std::string>& before, const std::vector<std::string>& after) {
    const std::set<std::string> known(before.begin(), before.end());
    int changes = 0;
    for (const std::string& line : after)
        if (!known.contains(line)) {
            std::cout << "    " << line << "\n";
            ++changes;
        }
    if (changes == 0)
        std::cout << "    programs are told the same as before\n";
}

// An upgraded driver asks the device anew when it is told to. Whether it answered. Throws when the
// driver can't store what it learnt.
bool askDevice(Printer& printer, const std::u16string& name) {
    const std::u16string policy = u"ui_scope::Upgrade_Bidi";
    const ScopeGuard forget(
        [&] { DeletePrinterDataExW(printer.handle(), u"PrinterDriverData", policy.c_str()); });
    constexpr DWORD always = 2;
    printer.setData(policy, REG_DWORD, numberData(always));
    sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE);
    return printer.data(u"common_scope::Upgrade_Bidi_Worked") == numberData(1);
}

// Throws, with the port as it was, unless the printer answers there.
void movePrinter(Printer& printer, const std::u16string& name, const std::u16string& address) {
    const std::u16string knownPort = printer.port();
    try {
        // One that answers although its port leads nowhere is asked at an address of its own.
        printer.setPort(u"LPT1:");
        if (askDevice(printer, name))
            throw std::runtime_error(wideToUtf8(name) +
                                     " is asked at the address that was entered in its properties; "
                                     "its port wasn't changed");
        printer.setPort(addNetworkPort(address));
        if (!askDevice(printer, name))
            throw std::runtime_error(wideToUtf8(name) + " doesn't answer at " +
                                     wideToUtf8(address) + "; nothing was changed");
    } catch (const std::exception&) {
        printer.setPort(knownPort);
        throw;
    }
}

}  // namespace

void updatePrinter(Arguments& arguments) {
    const auto address = arguments.takeOption("address");
    const std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    Printer printer(name, PRINTER_ALL_ACCESS);
    const std::u16string knownModel = printer.modelName();
    const std::vector<std::string> before = describeLines(name);
    if (address)
        movePrinter(printer, name, *address);
    else if (!askDevice(printer, name))
        throw std::runtime_error(
            wideToUtf8(name) +
            " doesn't answer at its port; nothing was changed (--address asks elsewhere)");
    // What the device told is taken over for the first who may change the printer.
    PrinterDriver(name, PRINTER_ALL_ACCESS).defaultSettings();
    sendPrinterEvent(printer, name, PRINTER_EVENT_CACHE_REFRESH);
    const std::u16string model = printer.modelName();
    std::cout << wideToUtf8(name) << " is a " << wideToUtf8(model);
    if (model != knownModel) {
        std::cout << ", not a " << wideToUtf8(knownModel) << ".\n";
        return;
    }
    std::cout << ".\n";
    printNewLines(before, describeLines(name));
}
