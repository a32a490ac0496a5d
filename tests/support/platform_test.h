#pragma once

#include <gtest/gtest.h>

#include <string>

// A test with a platform of its own: an empty disk and registry in a temporary folder, English,
// and the user "tester". What a test leaves there is removed.
class PlatformTest : public ::testing::Test {
protected:
    PlatformTest();
    ~PlatformTest() override;

    const std::string& rootFolder() const { return root_; }

private:
    std::string root_;
};
