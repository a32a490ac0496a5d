#pragma once

#include <platform/control.h>
#include <unistd.h>

#include <filesystem>
#include <string>

// A platform of the program's own, in a temporary folder that is removed at the end.
class BenchPlatform {
public:
    BenchPlatform() { platform::setRoot(folder_); }
    ~BenchPlatform() { std::filesystem::remove_all(folder_); }
    BenchPlatform(const BenchPlatform&) = delete;
    BenchPlatform& operator=(const BenchPlatform&) = delete;

private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
};
