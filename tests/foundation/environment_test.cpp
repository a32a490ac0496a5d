/*
 * Checks the system helpers: version, driver folders, user names, locks and libraries loaded at
 * run time. The platform calls let a test pose as another system version or user. Most helpers
 * answer a missing thing with an empty or false result instead of an error.
 */
#include "foundation/system/environment.h"

#include <sysinfoapi.h>

#include <platform/control.h>

#include "foundation/system/critical_section.h"
#include "foundation/system/dll_file.h"
#include "support/platform_test.h"

namespace {

using EnvironmentTest = PlatformTest;

TEST_F(EnvironmentTest, OnlyTheOldestVersionTellsItsEdition) {
    platform::setSystemVersion(5, 0, VER_NT_SERVER);
    EXPECT_EQ(getOsVersion().productType, VER_NT_SERVER);
    platform::setSystemVersion(10, 0, VER_NT_SERVER);
    const OsVersion version = getOsVersion();
    EXPECT_EQ(version.major, 10u);
    // The system was set to a server, yet version 10 is reported as a workstation.
    EXPECT_EQ(version.productType, VER_NT_WORKSTATION);
}

TEST_F(EnvironmentTest, TheDriversFolderIsNamedSafely) {
    const std::u16string base = getPrinterDriverDirectory() + u"\\MORVA_DRV\\";
    EXPECT_TRUE(getPrinterDriverDirectory().ends_with(u"\\3"));
    EXPECT_EQ(getDriverDataFolder(u""), base);
    // The slash turns into an underscore and its hex code, 2F, so the name can't open a second
    // folder.
    EXPECT_EQ(getDriverDataFolder(u"a/b"), base + u"a_2Fb\\");
}

TEST_F(EnvironmentTest, AskingForTheUserLeavesTheThreadItsClient) {
    EXPECT_FALSE(isThreadImpersonating());
    EXPECT_EQ(getEffectiveUserName(), u"tester");
    platform::setThreadUser(u"client");
    EXPECT_EQ(getEffectiveUserName(), u"client");
    // Asked after the name was looked up, because the lookup must not end the impersonation.
    EXPECT_TRUE(isThreadImpersonating());
    EXPECT_EQ(getUserName(false), u"client");
    platform::setThreadUser(u"");
}

TEST_F(EnvironmentTest, AMissingOrUnusedLockIsNoLock) {
    CriticalSection lock;
    CriticalSection::enter(nullptr);
    // Before initialize(), entering and leaving do nothing, just as with a null lock.
    CriticalSection::enter(&lock);
    CriticalSection::leave(&lock);
    lock.initialize();
    lock.initialize();
    {
        const CriticalSectionGuard guard(&lock);
        // The same thread may enter again while it holds the lock.
        const CriticalSectionGuard again(&lock);
    }
    lock.destroy();
    lock.destroy();
}

TEST_F(EnvironmentTest, ALibraryMayBeNamedBeforeItIsThere) {
    EXPECT_FALSE(DllFile::create(nullptr, true));
    EXPECT_FALSE(DllFile::create(u"C:\\missing.dll", false));
    // With true the object is made without the file, and the failure shows in load().
    const auto file = DllFile::create(u"C:\\missing.dll", true);
    ASSERT_TRUE(file);
    EXPECT_FALSE(file->load());
    EXPECT_FALSE(file->function<FARPROC>("anything"));
}

}  // namespace
