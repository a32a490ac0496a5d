// How quickly the driver answers what applications ask again and again.
#include <benchmark/benchmark.h>

#include "bench_platform.h"
#include "commands.h"
#include "driver.h"
#include "module.h"
#include "timing_reporter.h"

namespace {

const std::u16string printerName = u"Office";

// Goes through the install command itself, so the benchmarks meet a printer set up as a user would
// have it. It needs the platform's root to be set already.
void installPrinter() {
    Arguments arguments({printerName, u"--model", u"MORVA M 4520MF"});
    install(arguments);
}

// The argument tells whether the thread has asked before.
void documentProperties(benchmark::State& state) {
    const Printer printer(printerName);
    const Module module(printer.driverModule());
    auto* const ask = module.get<decltype(DrvDocumentPropertySheets)>("DrvDocumentPropertySheets");
    std::vector<BYTE> devmode(8192);
    DOCUMENTPROPERTYHEADER header{};
    header.cbSize = sizeof header;
    header.hPrinter = printer.handle();
    header.pdmOut = reinterpret_cast<DEVMODEW*>(devmode.data());
    // Asks only for output and hands in no settings, so the driver has to come up with the DEVMODE
    // by itself.
    header.fMode = DM_OUT_BUFFER;
    // Is used only to make the thread forget: the reason is a harmless request for an icon, and
    // the header travels in lParamInit as for a real sheet.
    PROPSHEETUI_INFO sheet{};
    sheet.Reason = PROPSHEETUI_REASON_GET_ICON;
    sheet.lParamInit = reinterpret_cast<LPARAM>(&header);
    for (auto _ : state) {
        if (state.range(0) == 0) {
            // A property sheet of the thread ends what it kept.
            state.PauseTiming();
            ask(&sheet, 0);
            state.ResumeTiming();
        }
        // Without a sheet the driver takes the second argument as the header itself and answers at
        // once. A negative result means failure.
        if (ask(nullptr, reinterpret_cast<LPARAM>(&header)) < 0)
            state.SkipWithError("no DEVMODE");
    }
}
BENCHMARK(documentProperties)->Arg(0)->Arg(1);

// The argument tells whether the answers were worked out before.
void namesOfPapers(benchmark::State& state) {
    const Printer printer(printerName);
    const Module module(printer.driverModule());
    auto* const ask = module.get<decltype(DrvDeviceCapabilities)>("DrvDeviceCapabilities");
    std::u16string name = printerName;
    // Tells the driver by an event that its cached answers are out of date.
    const auto forget = [&] {
        sendPrinterEvent(printer, printerName, PRINTER_EVENT_CACHE_REFRESH);
    };
    // Gives both arguments the same start, whatever ran before. With 1, nothing is forgotten after
    // this.
    forget();
    // Without a buffer the call only returns how many papers there are.
    const DWORD count = ask(printer.handle(), name.data(), DC_PAPERNAMES, nullptr, nullptr);
    // Each paper name takes a fixed field of 64 characters, so 20 papers need 1280.
    std::vector<WCHAR> names(count * 64);
    for (auto _ : state) {
        if (state.range(0) == 0) {
            state.PauseTiming();
            forget();
            state.ResumeTiming();
        }
        // A different count than before would mean that the list changed or the call failed.
        if (ask(printer.handle(), name.data(), DC_PAPERNAMES, names.data(), nullptr) != count)
            state.SkipWithError("papers are missing");
    }
}
BENCHMARK(namesOfPapers)->Arg(0)->Arg(1);

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    const BenchPlatform platform;
    // Both benchmarks open the printer by name, so it has to be installed before they run.
    installPrinter();
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("asking for a DEVMODE again / the first time", "documentProperties/1",
                  "documentProperties/0", 0.2);
    times.compare("asking for a list of capabilities again / the first time", "namesOfPapers/1",
                  "namesOfPapers/0", 0.05);
    return times.exitStatus();
}
