// The driver's modules as the spooler sees them: files that come, go, and tell their version.
#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>
#include <string>

#include "foundation/files/file_version.h"
#include "foundation/storage/ini_configuration.h"
#include "support/platform_test.h"

namespace {

class DriverModuleTest : public PlatformTest, public testing::WithParamInterface<const char*> {
protected:
    // The modules lie beside the test program.
    static std::u16string path() {
        const std::string name = GetParam();
        return getModuleFolder(nullptr) + std::u16string(name.begin(), name.end());
    }

    static bool isMapped() {
        // Linux lists here each file that is mapped into the process, so the module's name appears
        // only while it is loaded.
        std::ifstream maps("/proc/self/maps");
        return std::string{std::istreambuf_iterator<char>(maps), {}}.find(GetParam()) !=
               std::string::npos;
    }
};

TEST_P(DriverModuleTest, IsGoneOnceItIsFreed) {
    // Repeated, because a module that has been freed must also load again.
    for (int round = 0; round < 3; ++round) {
        HMODULE module = LoadLibraryW(path().c_str());
        ASSERT_TRUE(module);
        EXPECT_TRUE(isMapped());
        FreeLibrary(module);
        EXPECT_FALSE(isMapped());
    }
}

TEST_P(DriverModuleTest, TellsItsVersion) {
    const auto version = FileVersion::create(path());
    ASSERT_TRUE(version);
    EXPECT_EQ(version->getFileVersion(), u"1.0.0.0");
    const std::u16string file = version->queryString(u"OriginalFilename");
    // The name stored inside the module has to match its file name. Both are plain ASCII, so
    // converting character by character is enough.
    EXPECT_EQ(std::string(file.begin(), file.end()), GetParam());
}

// The test's name takes the first 8 characters, "lumbexui" of "lumbexui.dll", as a dot isn't
// allowed there. A module whose name has another length needs a different cut.
INSTANTIATE_TEST_SUITE_P(All, DriverModuleTest,
                         testing::Values("lumbexui.dll", "lumbexcd.dll", "lumbexug.dll"),
                         [](const auto& info) { return std::string(info.param, 8); });

}  // namespace
