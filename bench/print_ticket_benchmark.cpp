// What a print ticket costs beside the settings that it is made of.
#include <benchmark/benchmark.h>
#include <winddiui.h>

#include "bench_platform.h"
#include "commands.h"
#include "print_tickets.h"
#include "printer_driver.h"
#include "timing_reporter.h"

namespace {

const std::u16string printerName = u"Office";

// Opens the model, reads a DEVMODE that a program has changed, and writes it.
void ConvertDevmode(benchmark::State& state) {
    const Printer printer(printerName);
    const Module module(printer.driverModule());
    // The function is called straight from the driver's module, so no spooler call lies in
    // between.
    auto* const convert = module.get<decltype(DrvConvertDevMode)>("DrvConvertDevMode");
    Devmode settings = PrinterDriver(printerName).defaultSettings();
    // Makes the input differ from the defaults.
    settings.get()->dmCopies = 2;
    Devmode output(settings.bytes().size());
    // The driver function takes a name that is not const, so it gets a copy of its own.
    std::u16string name = printerName;
    for (auto _ : state) {
        // Set again in each round, because the driver receives a pointer to it and may write the
        // size it needs there.
        LONG size = static_cast<LONG>(settings.bytes().size());
        if (!convert(name.data(), settings.get(), output.get(), &size, CDM_CONVERT))
            state.SkipWithError("no DEVMODE");
    }
}
BENCHMARK(ConvertDevmode)->Unit(benchmark::kMillisecond);

void DevmodeToTicket(benchmark::State& state) {
    // The tickets object and the settings are made once, so the rounds time nothing but the
    // conversion to a ticket.
    const PrintTickets tickets(printerName);
    Devmode settings = PrinterDriver(printerName).defaultSettings();
    for (auto _ : state)
        tickets.ticketOf(*settings.get());
}
BENCHMARK(DevmodeToTicket)->Unit(benchmark::kMillisecond);

void Capabilities(benchmark::State& state) {
    const PrintTickets tickets(printerName);
    Devmode settings = PrinterDriver(printerName).defaultSettings();
    // One ticket serves all the rounds, so making it doesn't count. The time of this benchmark is
    // reported, but main holds it against no other.
    const XmlDocument ticket = tickets.ticketOf(*settings.get());
    for (auto _ : state)
        tickets.capabilities(*ticket);
}
BENCHMARK(Capabilities)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    // Has to exist before install, so that the printer goes into the temporary root and not into
    // one that outlasts the run.
    const BenchPlatform platform;
    Arguments arguments({printerName, u"--model", u"MORVA M 4520MF"});
    install(arguments);
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("DEVMODE to ticket / opening the model and converting the DEVMODE",
                  "DevmodeToTicket", "ConvertDevmode", 2.5);
    return times.exitStatus();
}
