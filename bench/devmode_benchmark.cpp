// How long a DEVMODE takes into an open model and back, held against opening the model from its
// stored copy.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "platform/control.h"
#include "support/opened_settings.h"
#include "support/test_printer.h"
#include "timing_reporter.h"

namespace {

namespace fs = std::filesystem;

const fs::path folder = fs::temp_directory_path() / ("bench-" + std::to_string(getpid()));
const std::u16string printerName = u"Printer";

void installPrinter() {
    platform::setRoot(folder);
    addTestPrinter(printerName, u"Lumbex Printer Driver");
    PrinterDataStore(PrinterHandle::create(printerName.c_str(), 1, 0).get(), nullptr)
        .setStringValue(u"PrinterModelName", u"MORVA M 4520MF", u"common_scope");
}

// The module stays loaded between the runs, as in an application.
HMODULE printerInterface() {
    static const HMODULE module =
        LoadLibraryW((getModuleFolder(nullptr) + u"lumbexui.dll").c_str());
    return module;
}

void openStoredModel(benchmark::State& state) {
    OpenedSettings keepsDatabaseLoaded(printerInterface(), printerName, conversionCall);
    keepsDatabaseLoaded.getCapsDB()->GetModelName();
    for (auto _ : state) {
        OpenedSettings settings(printerInterface(), printerName, conversionCall);
        if (!settings.getCapsDB()->GetModelName())
            state.SkipWithError("the model can't be opened");
    }
}
BENCHMARK(openStoredModel);

void readAndWriteDevmode(benchmark::State& state) {
    OpenedSettings settings(printerInterface(), printerName, conversionCall);
    DrvDevmode_S input;
    DrvDevmode_S output;
    if (!settings.validation().resetToDefault(&input))
        state.SkipWithError("there are no factory settings");
    for (auto _ : state) {
        if (!settings.validation().convert(&input.dmPublic, &output))
            state.SkipWithError("the DEVMODE was refused");
    }
}
BENCHMARK(readAndWriteDevmode);

}  // namespace

int main(int argc, char** argv) {
    installPrinter();
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("reading and writing a DEVMODE / opening the model", "readAndWriteDevmode",
                  "openStoredModel", 1);
    fs::remove_all(folder);
    return times.exitStatus();
}
