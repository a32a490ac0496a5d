#include <winreg.h>

#include <chrono>
#include <csignal>
#include <future>
#include <iostream>
#include <map>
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

const std::u16string upgradePolicy = u"ui_scope::Upgrade_Bidi";
const std::u16string upgradeAnswer = u"ui_scope::Upgrade_Bidi_Answered";

void forgetQuestion(const Printer& printer) {
    for (const std::u16string& value : {upgradePolicy, upgradeAnswer})
        DeletePrinterDataExW(printer.handle(), u"PrinterDriverData", value.c_str());
}

bool hasAnswered(const Printer& printer) {
    return printer.data(upgradeAnswer) == numberData(1);
}

volatile std::sig_atomic_t endingSignal = 0;

// While it lives, signals that end the program only leave a note.
class NotedSignals {
public:
    NotedSignals() {
        for (auto& [signal, handler] : former_) {
            handler = std::signal(signal, [](int number) { endingSignal = number; });
            if (handler == SIG_IGN)
                std::signal(signal, SIG_IGN);
        }
    }
    ~NotedSignals() {
        for (const auto& [signal, handler] : former_)
            std::signal(signal, handler);
    }
    NotedSignals(const NotedSignals&) = delete;
    NotedSignals& operator=(const NotedSignals&) = delete;

private:
    std::map<int, void (*)(int)> former_{{SIGINT, SIG_DFL}, {SIGTERM, SIG_DFL}, {SIGHUP, SIG_DFL}};
};

// An upgraded driver asks the device anew when it is told to. Whether it answered. Throws when the
// driver can't store what it learnt. Without an answer this takes seconds: whoever ends the program
// meanwhile gets the known port back.
bool askDevice(Printer& printer, const std::u16string& name, const std::u16string& knownPort) {
    const ScopeGuard forget([&] { forgetQuestion(printer); });
    constexpr DWORD always = 2;
    printer.setData(upgradePolicy, REG_DWORD, numberData(always));
    printer.setData(upgradeAnswer, REG_DWORD, numberData(0));
    auto upgrade = std::async(std::launch::async,
                              [&] { sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE); });
    while (upgrade.wait_for(std::chrono::milliseconds(50)) != std::future_status::ready) {
        // An answer is stored in a moment, and belongs to the new port.
        if (!endingSignal || hasAnswered(printer))
            continue;
        printer.setPort(knownPort);
        forgetQuestion(printer);
        std::signal(endingSignal, SIG_DFL);
        std::raise(endingSignal);
    }
    upgrade.get();
    return hasAnswered(printer);
}

// Throws, with the port as it was, unless the printer answers there.
void movePrinter(Printer& printer, const std::u16string& name, const std::u16string& address) {
    const std::u16string knownPort = printer.port();
    try {
        // One that answers although its port leads nowhere is asked at an address of its own.
        printer.setPort(u"LPT1:");
        if (askDevice(printer, name, knownPort))
            throw std::runtime_error(wideToUtf8(name) +
                                     " is asked at the address that was entered in its properties; "
                                     "its port wasn't changed");
        printer.setPort(addNetworkPort(address));
        if (!askDevice(printer, name, knownPort))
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
    {
        const NotedSignals signals;
        if (address)
            movePrinter(printer, name, *address);
        else if (!askDevice(printer, name, printer.port()))
            throw std::runtime_error(
                wideToUtf8(name) +
                " doesn't answer at its port; nothing was changed (--address asks elsewhere)");
    }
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
