#include "support/platform_test.h"

#include <platform/control.h>

#include <filesystem>

namespace {

constexpr LANGID english = 0x0409;

std::string makeTemporaryFolder() {
    std::string path = std::filesystem::temp_directory_path() / "lumbex-test-XXXXXX";
    if (!mkdtemp(path.data()))
        throw std::runtime_error("no temporary folder: " + path);
    return path;
}

}  // namespace

PlatformTest::PlatformTest() : root_(makeTemporaryFolder()) {
    platform::setRoot(root_);
    platform::setProcessUser(u"tester");
    platform::setThreadUser(u"");
    platform::setLimitedUsers({});
    platform::setSystemVersion(10, 0, 1);
    platform::setComputerName(u"");
    platform::setProgramPath(u"");
    platform::setUserInterfaceLanguage(english);
    platform::setUserLocale(english);
    platform::setSystemLocale(english);
    platform::setMessageBoxHandler({});
    platform::setDebugOutputHandler({});
    platform::setProgramHandler({});
}

PlatformTest::~PlatformTest() {
    std::error_code ignored;
    std::filesystem::remove_all(root_, ignored);
}
