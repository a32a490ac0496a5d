// How quickly the capabilities database opens and changes a large model, held against libxml2
// merely parsing its description.
#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <unistd.h>

#include <iostream>

#include "capabilities.h"
#include "description_archive_files.h"
#include "generated_model.h"
#include "platform/control.h"
#include "timing_reporter.h"

namespace {

namespace fs = std::filesystem;

constexpr int usualItemCount = 300;
const std::string description = generateDescription(usualItemCount);
const fs::path folder = fs::temp_directory_path() / ("bench-" + std::to_string(getpid()));
const std::u16string modelName = u"Generated";

// The module finds its descriptions beside itself.
std::u16string installModel(int itemCount = usualItemCount, bool withFilters = false) {
    const std::string description = generateDescription(itemCount);
    fs::create_directories(folder);
    platform::setRoot(folder / "root");
    const fs::path module = folder / "lumbexcd.dll";
    fs::copy_file(fs::read_symlink("/proc/self/exe").parent_path() / "lumbexcd.dll", module,
                  fs::copy_options::overwrite_existing);
    writeArchive(
        folder / "descriptions.zip",
        {{"generated.chk", makeCheckFile(description)},
         {"generated.psd", description},
         {"innerdata.psd", "<innerpsd/>"},
         {"actiondata.psd", withFilters ? generateActionDescription(itemCount) : "<actionpsd/>"}});
    addModels(module, folder / "descriptions.zip", folder / "lumbexcd.psz");
    return driverPath(module);
}

void parseDescription(benchmark::State& state) {
    for (auto _ : state)
        xmlFreeDoc(xmlReadMemory(description.data(), static_cast<int>(description.size()), "",
                                 nullptr, 0));
}
BENCHMARK(parseDescription);

void openStoredCopy(benchmark::State& state) {
    const std::u16string module = installModel();
    StoredValues storedValues;
    const Capabilities keepsModuleLoaded(module, modelName, storedValues);
    for (auto _ : state)
        Capabilities(module, modelName, storedValues);
}
BENCHMARK(openStoredCopy);

// Arguments: how many items the model has, and whether they have filters.
void setOneValue(benchmark::State& state) {
    StoredValues storedValues;
    const int itemCount = static_cast<int>(state.range(0));
    Capabilities model(installModel(itemCount, state.range(1) != 0), modelName, storedValues);
    bool on = false;
    for (auto _ : state) {
        on = !on;
        if (!model.setCurrentValue(u"item0", on ? u"option1" : u"option0"))
            state.SkipWithError("the value was refused");
    }
}
BENCHMARK(setOneValue)->ArgsProduct({{usualItemCount, 10 * usualItemCount}, {false, true}});

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    const double parse = times["parseDescription"];
    std::cout << "of the time that libxml2 takes to parse the description ("
              << description.size() / 1024 << " KB):\n"
              << "  opening the stored copy: " << times["openStoredCopy"] / parse << "\n"
              << "  setting one value with all rules: " << times["setOneValue/300/0"] / parse
              << "\nsetting one value with all filters takes "
              << times["setOneValue/300/1"] / times["setOneValue/300/0"]
              << " times as long as without them, and "
              << times["setOneValue/3000/1"] / times["setOneValue/300/1"]
              << " times as long with ten times the items\n";
    fs::remove_all(folder);
}
