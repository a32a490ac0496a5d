// A 1 MB document read through an open storage, beside the least that reading it can cost:
// unzipping the entry and parsing it. Freeing the document counts in neither. The last line states
// the ratio of the two.
#include <benchmark/benchmark.h>
#include <json/json.h>
#include <minizip/unzip.h>

#include <filesystem>
#include <iostream>
#include <memory>

#include "bench_platform.h"
#include "description_archive_files.h"
#include "foundation/storage/local_storage.h"
#include "timing_reporter.h"

namespace {

constexpr char entryName[] = "gui/main/settings.json";

// The package lies on the platform's drive C:.
std::string packagePath() {
    // The same file as C:\package.cfz, the path under which the storage opens it. The root is read
    // at each call, so the platform has to be set up before.
    return platform::root() + "/c/package.cfz";
}

// Makes 7000 shortcuts that mix strings, booleans, whole numbers, fractions and small arrays, so
// that the parser meets all of these kinds.
std::string makeDocument() {
    Json::Value document;
    Json::Value& shortcuts = document["shortcuts"];
    for (int i = 0; i < 7000; ++i) {
        Json::Value shortcut;
        // 10007 is a prime larger than 7000, so no name comes twice, and the order looks random:
        // 0, 7919, 5831 and so on.
        shortcut["name"] = "shortcut " + std::to_string(i * 7919 % 10007);
        shortcut["duplex"] = i % 3 == 0;
        shortcut["copies"] = i % 99;
        shortcut["size"] = Json::Value(Json::arrayValue);
        shortcut["size"].append(2100 + i % 17);
        shortcut["size"].append(29.7 + i % 5);
        shortcuts.append(std::move(shortcut));
    }
    return Json::StyledWriter().write(document);
}

void writePackage(const std::string& contents) {
    ArchiveEntries entries;
    // Small entries that go in before the document, so that finding it means getting past 500
    // others.
    for (int i = 0; i < 500; ++i)
        entries.emplace_back("gui/layout/screen" + std::to_string(i) + ".dij", "{}");
    entries.emplace_back(entryName, contents);
    std::filesystem::create_directories(platform::root() + "/c");
    writeArchive(packagePath(), entries);
}

void unzipAndParse(benchmark::State& state) {
    for (auto _ : state) {
        const unzFile zip = unzOpen64(packagePath().c_str());
        // The 2 asks for a comparison that ignores case.
        unzLocateFile(zip, entryName, 2);
        unz_file_info64 info;
        unzGetCurrentFileInfo64(zip, &info, nullptr, 0, nullptr, 0, nullptr, 0);
        // The string gets the full unpacked size beforehand, so a single read can take the whole
        // entry.
        std::string text(info.uncompressed_size, '\0');
        unzOpenCurrentFile(zip);
        unzReadCurrentFile(zip, text.data(), static_cast<unsigned>(text.size()));
        unzCloseCurrentFile(zip);
        unzClose(zip);
        // Kept on the heap so that it can be freed while the clock stands still. A local value
        // would be destroyed at the end of the round, inside the timed part.
        auto document = std::make_unique<Json::Value>();
        if (!Json::Reader().parse(text, *document))
            state.SkipWithError("the document can't be parsed");
        state.PauseTiming();
        document.reset();
        state.ResumeTiming();
    }
}

void readThroughStorage(benchmark::State& state) {
    for (auto _ : state) {
        // A storage reads a document once: each round opens one, and only reading counts.
        state.PauseTiming();
        auto storage = LocalStorage::create(u"Driver", u"printer", u"C:\\package.cfz", {}, u"cfz");
        // The answer is not needed. The question is put while the clock is stopped, so whatever
        // work it causes stays out of the reading.
        storage->exists(u"gui/main", u"settings", StorageLayer::Package);
        state.ResumeTiming();
        // The document holds 7000 shortcuts, so a size of zero means that it was not read.
        if (storage->getSize(u"gui/main", u"settings", u".shortcuts") == 0)
            state.SkipWithError("the document can't be read");
        state.PauseTiming();
        // Frees the storage, and what it holds, outside the timed part, to match the other
        // benchmark.
        storage.reset();
        state.ResumeTiming();
    }
}

BENCHMARK(unzipAndParse)->Unit(benchmark::kMillisecond);
BENCHMARK(readThroughStorage)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    // Comes before writePackage, which asks for the platform's root, and is destroyed after the
    // benchmarks have read the package.
    const BenchPlatform platform;
    const std::string document = makeDocument();
    std::cout << "document: " << document.size() << " bytes\n";
    writePackage(document);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("reading a document through the storage / unzipping and parsing it",
                  "readThroughStorage", "unzipAndParse", 2);
    return times.exitStatus();
}
