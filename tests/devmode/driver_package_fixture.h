#pragma once

#include <libloaderapi.h>

#include <platform/control.h>

#include "foundation/files/locked_files.h"
#include "foundation/text/text_conversion.h"
#include "services/printer_environment.h"
#include "support/fake_caps_db.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "support/test_printer.h"

// A printer whose driver has an archive that the test writes.
class DriverPackageTest : public PlatformTest {
protected:
    DriverPackageTest() {
        addTestPrinter(u"Printer", u"Driver");
        platform::setProgramPath(u"C:\\lumbexui.dll");
        writeFile(u"C:\\lumbexcl.ini", "[common_scope]\r\nArchive_FileName=package.cfz\r\n");
        lock_.initialize();
        printer_ = PrinterHandle::create(u"Printer", 1, 0);
        environment_ = {GetModuleHandleW(nullptr), &lock_, printer_.get()};
    }
    ~DriverPackageTest() override {
        EXPECT_EQ(capsDB_.lent, 0);
        lock_.destroy();
    }

    static void writeFile(const std::u16string& path, std::string_view text) {
        ASSERT_TRUE(writeFileLocked(path, Bytes(text.begin(), text.end())));
    }
    // Every package is a minute younger than the last one, unless it is to look unchanged.
    void writePackage(const std::vector<TestPackageEntry>& entries, bool newer = true) {
        writeTestPackage("package.cfz", entries);
        packageTime_.minute += newer;
        ASSERT_TRUE(setFileTimeLocked(u"C:\\package.cfz", packageTime_));
    }

    const std::u16string commonFolder_ = u"C:\\ProgramData\\MORVA_DRV\\Driver\\_common\\";
    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
    PrinterEnvironment environment_;
    FakeCapsDB capsDB_;
    DateTime packageTime_{2024, 5, 6, 7, 0, 9};
};
