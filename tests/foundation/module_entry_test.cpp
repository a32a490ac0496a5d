/*
 * Takes files out of a package and checks where they land and when they are written again. ship()
 * has to run before extract(), since it makes the package and stores its path in package_. The
 * package's file time drives the rest: it names the folder for modules and decides whether a file
 * already on disk is still current.
 */
#include "foundation/storage/module_entry.h"

#include <libloaderapi.h>

#include <platform/control.h>

#include "foundation/files/file_version.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/environment.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "support/test_printer.h"

namespace {

class ModuleEntryTest : public PlatformTest {
protected:
    ModuleEntryTest() {
        platform::setProgramPath(u"C:\\lumbexug.dll");
        constexpr std::string_view ini = "[common_scope]\r\nPlugin_Repository_Filename=p.dlz\r\n";
        writeFileLocked(u"C:\\lumbexcl.ini", Bytes(ini.begin(), ini.end()));
        addTestPrinter(u"Office", u"Driver");
        printer_ = PrinterHandle::create(u"Office", 0, 0);
        lock_.initialize();
    }
    ~ModuleEntryTest() override { lock_.destroy(); }

    // The time is set after writing because extraction goes by it: a later time is how a test
    // ships a new package.
    void ship(const std::string& contents, const DateTime& time) {
        package_ = writeTestPackage(
            "p.dlz", {{"x.dll", contents}, {"help/manual.chm", contents}, {"lib/sub/a.dll", "a"}});
        ASSERT_TRUE(setFileTimeLocked(package_, time));
    }
    std::u16string extract(const std::u16string& folder, const std::u16string& name,
                           const std::u16string& target = u"") {
        // A new ModuleEntry for each call means that no object remembers earlier extractions; what
        // carries over lies on disk.
        return ModuleEntry(&lock_, GetModuleHandleW(nullptr), printer_.get(), package_, u"dlz")
            .extract(folder, name, target);
    }
    static std::string read(const std::u16string& path) {
        Bytes bytes;
        EXPECT_TRUE(readFileLocked(path, bytes));
        return {bytes.begin(), bytes.end()};
    }

    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
    std::u16string package_;
};

TEST_F(ModuleEntryTest, TakesFilesOutToTheirPlaces) {
    ship("1", {2024, 1, 5, 9, 7, 3});
    // The package time 2024-01-05 09:07:03 becomes the folder dlz20240105090703.
    const std::u16string modules = getDriverDataFolder(u"Driver") + u"dlz20240105090703\\";
    const std::u16string data = makePrinterDataFolderPath(u"Driver", u"_common", true) + u"dlz\\";
    EXPECT_EQ(extract(u"", u"x.dll"), modules + u"x.dll");
    EXPECT_EQ(read(modules + u"x.dll"), "1");
    // A target name replaces the file's own, so a.dll arrives as b.dll, still below lib\sub.
    EXPECT_EQ(extract(u"lib/sub", u"a.dll", u"b.dll"), modules + u"lib\\sub\\b.dll");
    EXPECT_EQ(read(modules + u"lib\\sub\\b.dll"), "a");
    // The help file goes to the shared data folder, whose path carries no time.
    EXPECT_EQ(extract(u"help", u"manual.chm"), data + u"help\\manual.chm");
    EXPECT_EQ(extract(u"", u"missing.dll"), u"");
    // x.dll is in the package, but without a module handle and a printer the result is an empty
    // path.
    EXPECT_EQ(ModuleEntry(&lock_, nullptr, nullptr, package_, u"dlz").extract(u"", u"x.dll", u""),
              u"");
}

TEST_F(ModuleEntryTest, WritesAFileAgainForAChangedPackageOnly) {
    const DateTime shipped{2024, 1, 5, 9, 7, 3};
    ship("1", shipped);
    const std::u16string help = extract(u"help", u"manual.chm");
    // The edited file gets the package's time, so it counts as current and keeps "my".
    ASSERT_TRUE(writeFileLocked(help, {'m', 'y'}));
    ASSERT_TRUE(setFileTimeLocked(help, shipped));
    EXPECT_EQ(extract(u"help", u"manual.chm"), help);
    EXPECT_EQ(read(help), "my");

    // A new package time outdates the help file, which is overwritten at the same path, edit
    // included. x.dll is also delivered anew.
    ship("2", {2024, 2, 1, 0, 0, 0});
    EXPECT_EQ(extract(u"help", u"manual.chm"), help);
    EXPECT_EQ(read(help), "2");
    EXPECT_EQ(read(extract(u"", u"x.dll")), "2");
}

TEST_F(ModuleEntryTest, AFileWithoutVersionDataHasNoVersion) {
    // The first file exists but holds plain text, the second doesn't exist; both give null.
    EXPECT_FALSE(FileVersion::create(u"C:\\lumbexcl.ini"));
    EXPECT_FALSE(FileVersion::create(u"C:\\missing.dll"));
}

}  // namespace
