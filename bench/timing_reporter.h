#pragma once

#include <benchmark/benchmark.h>

#include <map>
#include <string>

// Prints what Google Benchmark measures and remembers it, for the ratios that matter.
class TimingReporter : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            const benchmark::BenchmarkName& name = run.run_name;
            if (run.run_type != Run::RT_Aggregate || run.aggregate_name == "median")
                times_[name.function_name + (name.args.empty() ? "" : "/" + name.args)] =
                    run.GetAdjustedCPUTime();
        }
    }
    // Processor time, the median of several repetitions; the arguments follow the function's name:
    // "setOneValue/300/0".
    double operator[](const std::string& name) const {
        const auto time = times_.find(name);
        return time == times_.end() ? 0 : time->second;
    }

private:
    std::map<std::string, double> times_;
};
