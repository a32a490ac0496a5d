/*
 * Checks questions to the system and the spooler: which program prints, whether it is a protected
 * browser, what a port says and which printers exist. The tests set the program's path, register
 * functions as exports of system libraries, and add ports and printers, then compare the answers.
 * They also cover the fallbacks for a missing function, process, port or printer.
 */
#include "services/system_queries.h"

#include <errhandlingapi.h>
#include <platform/control.h>
#include <processthreadsapi.h>
#include <winerror.h>
#include <winspool.h>

#include "foundation/printer/win_spool.h"
#include "services/spooler_queries.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using SystemQueriesTest = PlatformTest;

TEST_F(SystemQueriesTest, ThePrintingProgramStandsBehindItsHost) {
    platform::setProgramPath(u"C:\\Office\\Excel.exe");
    EXPECT_EQ(getClientApplicationName(), u"Excel.exe");

    platform::setProgramPath(u"C:\\Windows\\SplWow64.EXE");
    // Static, because the function below may not capture anything: only then does the plus sign
    // turn it into a plain pointer.
    static DWORD client;
    // The printing program is this very process, so its name is again that of the host set above.
    client = GetCurrentProcessId();
    const std::u16string spooler = u"C:\\Windows\\System32\\winspool.drv";
    platform::setModuleExports(spooler,
                               {{"GetPrintExecutionData",
                                 reinterpret_cast<FARPROC>(+[](PRINT_EXECUTION_DATA* data) -> BOOL {
                                     data->clientAppPID = client;
                                     return TRUE;
                                 })}});
    EXPECT_EQ(getClientApplicationName(), u"SplWow64.EXE");
    // No process has this id as a client, so the name is empty and not that of the host.
    client = 0;
    EXPECT_EQ(getClientApplicationName(), u"");
    platform::setModuleExports(spooler, {});
}

TEST_F(SystemQueriesTest, OnlyABrowserIsProtected) {
    const std::u16string library = u"C:\\Windows\\System32\\ieframe.dll";
    platform::setModuleExports(
        library, {{"IEIsProtectedModeProcess", reinterpret_cast<FARPROC>(+[](BOOL* answer) {
                       *answer = TRUE;
                       return HRESULT(S_OK);
                   })}});
    // The library says yes, but the program is not the browser. Its name counts first, and without
    // regard to case.
    EXPECT_FALSE(isProtectedModeBrowserProcess());
    platform::setProgramPath(u"C:\\IExplore.exe");
    EXPECT_TRUE(isProtectedModeBrowserProcess());
    // Without the function in the library the answer is no, even for the browser.
    platform::setModuleExports(library, {});
    EXPECT_FALSE(isProtectedModeBrowserProcess());
}

TEST_F(SystemQueriesTest, KnowsAccountsAndPorts) {
    EXPECT_EQ(getLocalSystemAccountName(), u"system");
    // 199 * 50 / 100 is 99.5; the fraction is cut towards zero, so the negative value gives -99
    // and not -100.
    EXPECT_EQ(scaleByPercent(199, 50), 99);
    EXPECT_EQ(scaleByPercent(-199, 50), -99);

    for (const char16_t* port : {u"https://printer/ipp", u"HTTP://printer"})
        addNetworkPort(u"", port, u"printer");
    addTestPrinter(u"Web", u"Driver", u"", u"https://printer/ipp");
    addTestPrinter(u"Capital", u"Driver", u"", u"HTTP://printer");
    EXPECT_TRUE(isWebUrl(u"Web"));
    EXPECT_FALSE(isWebUrl(u"Capital"));
    EXPECT_FALSE(isWebUrl(u"Missing"));
}

TEST_F(SystemQueriesTest, ThePortTellsTheCommunity) {
    addNetworkPort(u"", u"IP_1", u"192.168.0.10", u"office");
    addTestPrinter(u"Network", u"Driver", u"", u"IP_1");
    addTestPrinter(u"Local", u"Driver");
    const auto network = PrinterHandle::create(u"Network", 0, 0);
    const auto local = PrinterHandle::create(u"Local", 0, 0);
    EXPECT_EQ(getPortSnmpCommunity(network.get(), nullptr), u"office");
    // A local port has no community of its own, and a null handle has no port; both fall back to
    // "public".
    EXPECT_EQ(getPortSnmpCommunity(local.get(), nullptr), u"public");
    EXPECT_EQ(getPortSnmpCommunity(nullptr, nullptr), u"public");
}

TEST_F(SystemQueriesTest, NoPrinterIsNoError) {
    Bytes bytes;
    // Starts at 7 to show that the count is set even when the call returns false.
    DWORD count = 7;
    EXPECT_FALSE(enumPrinters(PRINTER_ENUM_LOCAL, nullptr, 2, bytes, &count));
    EXPECT_EQ(count, 0u);
    // Both an empty list and a failure return false; the last error tells them apart, as the
    // unknown level 99 shows.
    EXPECT_EQ(GetLastError(), DWORD(ERROR_SUCCESS));
    addTestPrinter(u"Printer");
    EXPECT_FALSE(enumPrinters(PRINTER_ENUM_LOCAL, nullptr, 99, bytes, &count));
    EXPECT_NE(GetLastError(), DWORD(ERROR_SUCCESS));
    ASSERT_TRUE(enumPrinters(PRINTER_ENUM_LOCAL, nullptr, 2, bytes, &count));
    ASSERT_EQ(count, 1u);
    // The name lies in the same buffer as the structure, so bytes must live as long as it is read.
    EXPECT_EQ(reinterpret_cast<const PRINTER_INFO_2W*>(bytes.data())->pPrinterName,
              std::u16string(u"Printer"));
}

}  // namespace
