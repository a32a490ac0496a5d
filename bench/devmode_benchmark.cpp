// How long a DEVMODE takes into an open model and back, held against opening the model from its
// stored copy.
#include <benchmark/benchmark.h>

#include "bench_platform.h"
#include "bench_printer.h"
#include "support/opened_settings.h"
#include "timing_reporter.h"

namespace {

const std::u16string printerName = u"Printer";

void openStoredModel(benchmark::State& state) {
    // Stays open through all the rounds, so none of them pays for the very first opening. Asking
    // for the model's name, whose answer is dropped here, is how this benchmark makes sure that a
    // model is really open.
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
    // Filled once and then read again in each round, so all rounds convert the same settings.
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
    // Declared before everything else, so its folder is removed last, when the benchmarks are
    // over. The printer has to be added before they run, because both open it by name.
    const BenchPlatform platform;
    addBenchPrinter(printerName);
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("reading and writing a DEVMODE / opening the model", "readAndWriteDevmode",
                  "openStoredModel", 1);
    return times.exitStatus();
}
