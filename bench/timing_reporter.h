#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <iostream>
#include <limits>
#include <map>
#include <string>

// Prints what Google Benchmark measures and holds the ratios that matter against their limits.
class TimingReporter : public benchmark::ConsoleReporter {
public:
    TimingReporter() : ConsoleReporter(OO_Tabular) {}

    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            const benchmark::BenchmarkName& name = run.run_name;
            if (run.error_occurred || run.run_type == Run::RT_Aggregate)
                continue;
            const std::string key = name.function_name + (name.args.empty() ? "" : "/" + name.args);
            const double time = run.GetAdjustedCPUTime();
            const auto least = times_.emplace(key, time).first;
            least->second = std::min(least->second, time);
        }
    }
    // Takes names of benchmarks; the arguments follow the function's name: "setOneValue/300/0".
    // What wasn't measured counts as over the limit.
    void compare(const char* text, const char* measured, const char* base, double limit) {
        hold(text, time(measured) / time(base), limit);
    }
    void hold(const char* text, double ratio, double limit) {
        const bool holds = ratio <= limit;
        std::cout << text << ": " << ratio << " (at most " << limit << ")"
                  << (holds ? "\n" : " OVER\n");
        if (!holds)
            exitStatus_ = 1;
    }
    int exitStatus() const { return exitStatus_; }

private:
    // Processor time of the quickest repetition, the one that other programs disturbed least.
    double time(const std::string& name) const {
        const auto time = times_.find(name);
        return time == times_.end() ? std::numeric_limits<double>::quiet_NaN() : time->second;
    }

    std::map<std::string, double> times_;
    int exitStatus_ = 0;
};
