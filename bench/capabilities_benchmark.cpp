// How quickly the capabilities database opens and changes a large model, held against libxml2
// merely parsing its description, and what memory it takes.
#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <malloc.h>
#include <unistd.h>

#include "capabilities.h"
#include "description_archive_files.h"
#include "generated_model.h"
#include "platform/control.h"
#include "timing_reporter.h"

namespace {

namespace fs = std::filesystem;

constexpr int usualItemCount = 300;
// Built once before main runs. The bare parse reads this text, and main divides the memory of an
// open model by its size, so it has to match what installModel packs by default: both come from
// the same generator with 300 items.
const std::string description = generateDescription(usualItemCount);
// The process number in the name keeps two runs at the same time out of each other's files.
const fs::path folder = fs::temp_directory_path() / ("bench-" + std::to_string(getpid()));
const std::u16string modelName = u"Generated";

// The module finds its descriptions beside itself.
std::u16string installModel(int itemCount = usualItemCount, bool withFilters = false) {
    // Hides the text of the same name above, because a model of 3000 items needs a description of
    // its own.
    const std::string description = generateDescription(itemCount);
    fs::create_directories(folder);
    platform::setRoot(folder / "root");
    const fs::path module = folder / "lumbexcd.dll";
    // The copy is taken from beside the running program. Overwriting is needed because several
    // benchmarks, and the memory measurement after them, install into the same folder.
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

// An instance that outlives the loop is opened first, so no timed round is the first to open the
// model or the last to close it.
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
    // The generated item0 starts at option0, so the first round already sets something new, and
    // from then on the two options take turns. Setting the same value twice would time a change
    // that changes nothing. With filters, option1 also sets off the chain from item0 to item1.
    bool on = false;
    for (auto _ : state) {
        on = !on;
        if (!model.setCurrentValue(u"item0", on ? u"option1" : u"option0"))
            state.SkipWithError("the value was refused");
    }
}
// The product registers four runs, such as setOneValue/300/0 and setOneValue/3000/1. main looks
// the times up by these names, so other arguments here need other names there.
BENCHMARK(setOneValue)->ArgsProduct({{usualItemCount, 10 * usualItemCount}, {false, true}});

// The bytes that each further open model takes.
double measureOpenModel() {
    // What is allocated once for all models is already there when two are open, so it drops out of
    // the difference. If 2 models hold 5 MB and 12 hold 10 MB, a further one takes (10 - 5) / 10 =
    // 0.5 MB.
    const std::u16string module = installModel();
    StoredValues storedValues;
    std::vector<std::unique_ptr<Capabilities>> models;
    const auto allocatedWith = [&](std::size_t count) {
        while (models.size() < count)
            models.push_back(std::make_unique<Capabilities>(module, modelName, storedValues));
        return static_cast<double>(mallinfo2().uordblks);
    };
    const double few = allocatedWith(2);
    return (allocatedWith(12) - few) / 10;
}

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("opening the stored copy / parsing the description", "openStoredCopy",
                  "parseDescription", 1);
    times.compare("setting a value with all rules / parsing the description", "setOneValue/300/0",
                  "parseDescription", 0.2);
    times.compare("setting a value with all filters / without them", "setOneValue/300/1",
                  "setOneValue/300/0", 3);
    times.compare("setting a value among ten times the items / among 300", "setOneValue/3000/1",
                  "setOneValue/300/1", 13);
    times.hold("memory of a further open model / its description",
               measureOpenModel() / static_cast<double>(description.size()), 2.5);
    // Has to come after the memory measurement, which installs the model into this folder once
    // more.
    fs::remove_all(folder);
    return times.exitStatus();
}
