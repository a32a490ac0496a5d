#pragma once

#include <string>
#include <vector>

struct TestPackageEntry {
    // With a closing "/" for a folder.
    std::string name;
    std::string contents;
};

// Writes a zip package into drive C: of the test's platform and answers its path there.
std::u16string writeTestPackage(const std::string& fileName,
                                const std::vector<TestPackageEntry>& entries);
