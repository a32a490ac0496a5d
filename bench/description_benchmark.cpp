// A description of 300 components read into its graph, beside the bare parse of the same text. The
// last line states the ratio of the two.
#include <benchmark/benchmark.h>
#include <json/json.h>

#include "script/di/di_container.h"
#include "timing_reporter.h"

namespace {

// Builds one sheet of 300 combo boxes as indented JSON. Both benchmarks read this same text, so
// their ratio shows what the graph costs on top of the parse.
std::string makeDescription() {
    Json::Value sheet;
    sheet["type"] = "Screen::PropertyPage";
    for (int i = 0; i < 300; ++i) {
        Json::Value component;
        component["name"] = "feature" + std::to_string(i);
        component["type"] = "Gui::ComboBox::Feature";
        Json::Value& parameters = component["params"];
        parameters["x"] = i % 200;
        parameters["y"] = i * 14;
        parameters["width"] = 100;
        parameters["height"] = 14;
        // 7919 and 300 have no common factor, so the labels are the 300 numbers in scrambled
        // order, with none repeated: 0, 119, 238, 57 and so on.
        parameters["label"]["text"] = "feature" + std::to_string(i * 7919 % 300);
        parameters["actions"].append("call::application.setValue");
        parameters["actions"].append("duplex");
        sheet["modules"].append(std::move(component));
    }
    return Json::StyledWriter().write(sheet);
}

const std::string description = makeDescription();

// Stands in for the real builders of both registered types, so that making controls adds nothing
// to the cost of the graph.
std::shared_ptr<ComponentBuilder> makeNothing(const std::u16string&, const DI::Set::Hash&) {
    return nullptr;
}

void parse(benchmark::State& state) {
    for (auto _ : state) {
        // Made anew in each round, so freeing the tree counts in the time.
        Json::Value document;
        benchmark::DoNotOptimize(Json::Reader().parse(description, document));
    }
}

void load(benchmark::State& state) {
    // The container and its factories are set up once, outside the timed rounds.
    DIContainer container(nullptr, u"gui/layout");
    container.registerFactory(u"Screen::PropertyPage", makeNothing);
    container.registerFactory(u"Gui::ComboBox::Feature", makeNothing);
    for (auto _ : state) {
        benchmark::DoNotOptimize(container.getFrom(u"page", description));
        // Lies in the timed part as well, so that dropping the page counts here just as freeing
        // the document counts in parse.
        container.forget(u"page");
    }
}

BENCHMARK(parse)->Unit(benchmark::kMicrosecond);
BENCHMARK(load)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("loading a description / parsing it", "load", "parse", 3);
    return times.exitStatus();
}
