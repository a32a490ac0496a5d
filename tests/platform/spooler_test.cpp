/*
 * Exercises the print spooler calls: opening and listing printers, their settings and data,
 * drivers and their files, TCP ports, and writers in several processes. Test printers and drivers
 * come from the support functions, and what the tests then do goes mostly through handles whose
 * access was fixed at opening. Answers of variable size arrive as one block, with a structure in
 * front and its strings behind, so a block must be kept as long as its pointers are used. The
 * control functions change users, to separate what belongs to one user from what belongs to the
 * printer.
 */
#include <gmock/gmock.h>
#include <platform/control.h>
#include <tcpxcv.h>
#include <windows.h>
#include <winspool.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <vector>

#include "support/child_process.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

using ::testing::ElementsAre;

namespace {

class SpoolerTest : public PlatformTest {};

// Gives null when the printer can't be opened, with the reason in the last error. As the handle
// starts as INVALID_HANDLE_VALUE, a null shows that the call itself wrote it. Without an access no
// defaults are passed, which gives a handle that may read but not change.
HANDLE open(const std::u16string& name, DWORD access = 0) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, access};
    HANDLE printer = INVALID_HANDLE_VALUE;
    OpenPrinterW(name.c_str(), &printer, access ? &defaults : nullptr);
    return printer;
}

// The two calls of every question whose answer has no fixed size.
template <class Call>
std::vector<BYTE> ask(Call call) {
    // Tries three sizes. If 40 bytes are needed, it offers 0, then 39, then 40, and only the last
    // may succeed. The middle call must leave needed at the full size, since the last one uses it.
    // The answer must take at least one byte, or tooSmall would wrap around.
    DWORD needed = 0;
    EXPECT_FALSE(call(nullptr, 0, &needed));
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    std::vector<BYTE> block(needed);
    DWORD tooSmall = needed - 1;
    EXPECT_FALSE(call(block.data(), tooSmall, &needed));
    EXPECT_TRUE(call(block.data(), needed, &needed));
    EXPECT_EQ(needed, block.size());
    return block;
}

// The pointers in the block stay valid after the return, because the vector hands over its memory
// without copying it.
std::vector<BYTE> printerInfo(HANDLE printer, DWORD level) {
    return ask([&](BYTE* buffer, DWORD size, DWORD* needed) {
        return GetPrinterW(printer, level, buffer, size, needed);
    });
}

std::vector<std::u16string> printerNames(DWORD flags) {
    DWORD needed = 0, count = 0;
    // The result goes unchecked, because an empty list succeeds at once while a filled one fails
    // for want of a buffer. That is also why ask() does not fit here.
    EnumPrintersW(flags, nullptr, 4, nullptr, 0, &needed, &count);
    std::vector<BYTE> block(needed);
    EXPECT_TRUE(EnumPrintersW(flags, nullptr, 4, block.data(), needed, &needed, &count));
    auto* infos = reinterpret_cast<const PRINTER_INFO_4W*>(block.data());
    std::vector<std::u16string> names;
    for (DWORD i = 0; i < count; ++i)
        names.push_back(infos[i].pPrinterName);
    // These are copies, so they outlive the block.
    return names;
}

DWORD setText(HANDLE printer, LPCWSTR name, const std::u16string& text) {
    // The size is in bytes and includes the terminator: "abc" takes 4 characters, so 8 bytes.
    return SetPrinterDataW(printer, name, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                           static_cast<DWORD>((text.size() + 1) * sizeof(WCHAR)));
}

TEST_F(SpoolerTest, OpensPrintersByEveryFormOfTheirName) {
    addTestPrinter(u"Büro Süd");
    addTestPrinter(u"\\\\srv\\Office");
    // Letter case and a ",LocalOnly" suffix don't matter, but a server does: "Office" alone does
    // not find the one on srv. The fifth case gets the server back as the caller spelled it, and
    // the printer as it is stored.
    const struct {
        std::u16string name;
        std::u16string found;  // empty when there is no such printer
    } cases[] = {
        {u"Büro Süd", u"Büro Süd"},
        {u"BÜRO SÜD", u"Büro Süd"},
        {u"Büro Süd,LocalOnly", u"Büro Süd"},
        {u"\\\\srv\\Office", u"\\\\srv\\Office"},
        {u"\\\\SRV\\office,LocalOnly", u"\\\\SRV\\Office"},
        {u"Office", u""},
        {u"\\\\srv\\Büro Süd", u""},
        {u"\\\\srv", u""},
        {u"\\\\\\Büro Süd", u""},
        {u"Büro Süd\\PrinterDriverData", u""},
        {u"", u""},
    };
    for (const auto& [name, found] : cases) {
        HANDLE printer = open(name);
        EXPECT_EQ(printer != nullptr, !found.empty());
        if (!printer) {
            // Has to come right after the failed opening, as a later call may change the last
            // error.
            EXPECT_EQ(GetLastError(), ERROR_INVALID_PRINTER_NAME);
            continue;
        }
        std::vector<BYTE> info = printerInfo(printer, 4);
        EXPECT_EQ(reinterpret_cast<PRINTER_INFO_4W*>(info.data())->pPrinterName, found);
        EXPECT_TRUE(ClosePrinter(printer));
        // The first call ended the handle, so closing it again must fail.
        EXPECT_FALSE(ClosePrinter(printer));
    }
}

TEST_F(SpoolerTest, DescribesAPrinterInOneBlock) {
    addTestPrinter(u"\\\\srv\\Office", u"Sample Driver", u"Copier", u"FILE:");
    HANDLE printer = open(u"\\\\srv\\Office");
    std::vector<BYTE> block = printerInfo(printer, 2);
    auto& info = *reinterpret_cast<PRINTER_INFO_2W*>(block.data());
    // The server is split off the full name and given without a trailing backslash.
    EXPECT_EQ(info.pServerName, std::u16string(u"\\\\srv"));
    EXPECT_EQ(info.pDriverName, std::u16string(u"Sample Driver"));
    EXPECT_EQ(info.pShareName, std::u16string(u"Copier"));
    EXPECT_EQ(info.pPortName, std::u16string(u"FILE:"));
    // A text that was not set is an empty string, while a missing devmode is a null pointer.
    EXPECT_EQ(info.pComment, std::u16string());
    EXPECT_EQ(info.pDevMode, nullptr);
    // Compares the whole field, so any further attribute would fail here.
    EXPECT_EQ(info.Attributes, PRINTER_ATTRIBUTE_NETWORK);
    // Even an empty string has to lie within the block, behind the structure, because the caller
    // frees nothing else.
    auto* text = reinterpret_cast<BYTE*>(info.pParameters);
    EXPECT_TRUE(text > block.data() && text < block.data() + block.size());
    ClosePrinter(printer);
}

TEST_F(SpoolerTest, KeepsTheWholeDefaultDevmode) {
    addTestPrinter(u"Office");
    // The pattern makes lost or changed bytes visible, including the 1000 behind the public
    // structure.
    std::vector<BYTE> devmode(sizeof(DEVMODEW) + 1000, 0x5A);
    auto* fields = reinterpret_cast<DEVMODEW*>(devmode.data());
    // The two sizes tell the spooler how long the block is. They replace the pattern, which would
    // otherwise be read as lengths.
    fields->dmSize = sizeof(DEVMODEW);
    fields->dmDriverExtra = 1000;
    // Holds just the pointer, so later changes through fields reach the next SetPrinterW without
    // rebuilding this. Level 9 takes the same layout.
    PRINTER_INFO_8W change{fields};
    auto* bytes = reinterpret_cast<const BYTE*>(&change);

    HANDLE user = open(u"Office");
    EXPECT_FALSE(SetPrinterW(user, 8, bytes, 0));
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    HANDLE administrator = open(u"Office", PRINTER_ALL_ACCESS);
    EXPECT_TRUE(SetPrinterW(administrator, 8, bytes, 0));

    // Read through the handle that was opened before the change, which must see it nonetheless.
    std::vector<BYTE> block = printerInfo(user, 2);
    auto* stored =
        reinterpret_cast<BYTE*>(reinterpret_cast<PRINTER_INFO_2W*>(block.data())->pDevMode);
    EXPECT_EQ(std::vector<BYTE>(stored, stored + devmode.size()), devmode);

    // A user's own goes before it, for that user alone, until the printer is deleted.
    const auto copies = [&] {
        std::vector<BYTE> info = printerInfo(user, 2);
        const DEVMODEW* devmode = reinterpret_cast<PRINTER_INFO_2W*>(info.data())->pDevMode;
        return devmode ? devmode->dmCopies : 0;
    };
    fields->dmCopies = 7;
    // Level 9 sets the user's own devmode, which needs no administrator's handle.
    EXPECT_TRUE(SetPrinterW(user, 9, bytes, 0));
    EXPECT_EQ(copies(), 7);
    platform::setThreadUser(u"other");
    // The other user still gets the default, whose two bytes of dmCopies are both 0x5A.
    EXPECT_EQ(copies(), 0x5A5A);
    platform::setThreadUser(u"");
    EXPECT_TRUE(DeletePrinter(administrator));
    ClosePrinter(user);
    ClosePrinter(administrator);
    // The same name again: neither the default nor the user's devmode may pass to the new printer.
    addTestPrinter(u"Office");
    user = open(u"Office");
    EXPECT_EQ(copies(), 0);
    ClosePrinter(user);
}

TEST_F(SpoolerTest, PrinterDataFollowTheSizeProtocol) {
    addTestPrinter(u"Office");
    HANDLE printer = open(u"Office", PRINTER_ALL_ACCESS);
    // Neither number is a likely answer, so the 0 expected below must have been written by the
    // call.
    DWORD type = 99, needed = 99;
    EXPECT_EQ(GetPrinterDataW(printer, u"ui::Text", &type, nullptr, 0, &needed),
              ERROR_FILE_NOT_FOUND);
    EXPECT_EQ(needed, 0u);

    ASSERT_EQ(setText(printer, u"ui::Text", u"abc"), ERROR_SUCCESS);
    // Asking without a buffer is an error here, whereas RegQueryValueExW answers the same question
    // with success.
    EXPECT_EQ(GetPrinterDataW(printer, u"UI::text", &type, nullptr, 0, &needed), ERROR_MORE_DATA);
    EXPECT_EQ(needed, 8u);
    EXPECT_EQ(type, REG_SZ);
    WCHAR text[5] = {1, 1, 1, 1, 1};
    auto* buffer = reinterpret_cast<BYTE*>(text);
    // One byte short of 8: nothing may be written, so the first character stays 1.
    EXPECT_EQ(GetPrinterDataW(printer, u"ui::Text", &type, buffer, 7, &needed), ERROR_MORE_DATA);
    EXPECT_EQ(text[0], 1);
    // Without a group of its own a value belongs to the driver's.
    EXPECT_EQ(GetPrinterDataExW(printer, u"PrinterDriverData", u"ui::Text", &type, buffer,
                                sizeof(text), &needed),
              ERROR_SUCCESS);
    EXPECT_EQ(std::u16string(text), u"abc");
    // The buffer has room for 10 bytes, and those behind the 8 of the value must stay untouched.
    EXPECT_EQ(text[4], 1);
    // The same name in another group is another value.
    EXPECT_EQ(GetPrinterDataExW(printer, u"Device", u"ui::Text", &type, buffer, 8, &needed),
              ERROR_FILE_NOT_FOUND);

    EXPECT_EQ(DeletePrinterDataExW(printer, u"PrinterDriverData", u"ui::Text"), ERROR_SUCCESS);
    // The second attempt proves that the first really removed the value.
    EXPECT_EQ(DeletePrinterDataExW(printer, u"PrinterDriverData", u"ui::Text"),
              ERROR_FILE_NOT_FOUND);
    ClosePrinter(printer);
}

TEST_F(SpoolerTest, OnlyAdministratorsChangePrinters) {
    addTestPrinter(u"Office");
    HANDLE reading = open(u"Office");
    EXPECT_EQ(setText(reading, u"a", u"b"), ERROR_ACCESS_DENIED);
    // There is no such value, yet the answer is about access: rights are checked before the value
    // is looked for.
    EXPECT_EQ(DeletePrinterDataExW(reading, u"PrinterDriverData", u"a"), ERROR_ACCESS_DENIED);
    EXPECT_FALSE(DeletePrinter(reading));

    platform::setLimitedUsers({u"guest"});
    platform::setThreadUser(u"guest");
    // A limited user is turned away at opening, before any change is tried.
    EXPECT_EQ(open(u"Office", PRINTER_ALL_ACCESS), nullptr);
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    platform::setThreadUser(u"");
    HANDLE writing = open(u"Office", PRINTER_ALL_ACCESS);
    EXPECT_EQ(setText(writing, u"a", u"b"), ERROR_SUCCESS);
    ClosePrinter(reading);
    ClosePrinter(writing);
}

TEST_F(SpoolerTest, AHandleOutlivesItsPrinter) {
    addTestPrinter(u"Office");
    HANDLE printer = open(u"Office", PRINTER_ALL_ACCESS);
    ASSERT_TRUE(DeletePrinter(printer));
    addTestPrinter(u"Office");
    // The new printer has the same name, but the old handle must neither reach it nor write to it.
    EXPECT_EQ(setText(printer, u"a", u"b"), ERROR_PRINTER_DELETED);
    // A handle of a deleted printer still has to be closed, and after that it is invalid rather
    // than deleted.
    EXPECT_TRUE(ClosePrinter(printer));
    DWORD type, needed;
    EXPECT_EQ(GetPrinterDataW(printer, u"a", &type, nullptr, 0, &needed), ERROR_INVALID_HANDLE);
}

TEST_F(SpoolerTest, ListsPrintersAndTheUsersConnections) {
    constexpr DWORD all = PRINTER_ENUM_LOCAL | PRINTER_ENUM_CONNECTIONS;
    // Both must be overwritten with 0. With nothing to list, even a missing buffer is a success.
    DWORD needed = 99, count = 99;
    EXPECT_TRUE(EnumPrintersW(all, nullptr, 2, nullptr, 0, &needed, &count));
    EXPECT_EQ(needed, 0u);
    EXPECT_EQ(count, 0u);

    addTestPrinter(u"Office");
    addTestPrinter(u"\\\\srv\\Plotter");
    // A printer on a server is not listed until the user connects to it.
    EXPECT_THAT(printerNames(all), ElementsAre(u"Office"));
    ASSERT_TRUE(AddPrinterConnectionW(u"\\\\srv\\Plotter"));
    EXPECT_FALSE(AddPrinterConnectionW(u"\\\\srv\\Nothing"));
    EXPECT_THAT(printerNames(all), ElementsAre(u"Office", u"\\\\srv\\Plotter"));
    EXPECT_THAT(printerNames(PRINTER_ENUM_LOCAL), ElementsAre(u"Office"));
    // Connections belong to the user who made them, while the local printer stays visible to the
    // next one.
    platform::setProcessUser(u"other");
    EXPECT_THAT(printerNames(all), ElementsAre(u"Office"));
}

TEST_F(SpoolerTest, RefusesPrintersItCannotServe) {
    addTestDriver(u"Sample Driver");
    // The order matters. The refused attempts for "A" must leave nothing behind, or the sixth row
    // could not succeed, and the last row needs the printer made by the sixth to clash with it in
    // spite of the letter case.
    const struct {
        const char16_t* name;
        const char16_t* driver;
        const char16_t* port;
        DWORD error;
    } cases[] = {
        {u"A\\B", u"Sample Driver", u"LPT1:", ERROR_INVALID_PRINTER_NAME},
        {u"A,B", u"Sample Driver", u"LPT1:", ERROR_INVALID_PRINTER_NAME},
        {u"A", u"No Driver", u"LPT1:", ERROR_UNKNOWN_PRINTER_DRIVER},
        {u"A", nullptr, u"LPT1:", ERROR_UNKNOWN_PRINTER_DRIVER},
        {u"A", u"Sample Driver", u"IP_1", ERROR_UNKNOWN_PORT},
        {u"A", u"Sample Driver", u"LPT1:", ERROR_SUCCESS},
        {u"a", u"Sample Driver", u"LPT1:", ERROR_PRINTER_ALREADY_EXISTS},
    };
    for (const auto& one : cases) {
        PRINTER_INFO_2W info{};
        info.pPrinterName = const_cast<LPWSTR>(one.name);
        info.pDriverName = const_cast<LPWSTR>(one.driver);
        info.pPortName = const_cast<LPWSTR>(one.port);
        // A successful call need not reset the last error, so without this the sixth row could see
        // the error of the fifth.
        SetLastError(ERROR_SUCCESS);
        HANDLE printer = AddPrinterW(nullptr, 2, reinterpret_cast<const BYTE*>(&info));
        EXPECT_EQ(GetLastError(), one.error);
        EXPECT_EQ(printer != nullptr, one.error == ERROR_SUCCESS);
        if (printer)
            ClosePrinter(printer);
    }
}

TEST_F(SpoolerTest, DriverFilesAreReplacedWhileInUseAndDeletedWithTheirLastDriver) {
    addTestPrinter(u"Office", u"First");
    addTestDriver(u"Second");
    HANDLE printer = open(u"Office", PRINTER_ALL_ACCESS);
    // The lambda fits the driver query to the signature that ask() expects: buffer, size and
    // needed.
    std::vector<BYTE> block = ask([&](BYTE* buffer, DWORD size, DWORD* needed) {
        return GetPrinterDriverW(printer, nullptr, 3, buffer, size, needed);
    });
    auto& info = *reinterpret_cast<DRIVER_INFO_3W*>(block.data());
    EXPECT_EQ(info.pName, std::u16string(u"First"));
    // Files the driver doesn't have are null pointers, not empty strings.
    EXPECT_EQ(info.pHelpFile, nullptr);
    EXPECT_EQ(info.pDependentFiles, nullptr);

    WCHAR directory[260];
    DWORD needed = 0;
    ASSERT_TRUE(GetPrinterDriverDirectoryW(nullptr, nullptr, 1, reinterpret_cast<BYTE*>(directory),
                                           sizeof(directory), &needed));
    EXPECT_EQ(info.pConfigFile, std::u16string(directory) + u"\\3\\sample.dll");

    // The same file as seen by the host, which can be opened without the platform's calls.
    std::filesystem::path file =
        rootFolder() + "/c/Windows/System32/spool/drivers/x64/3/sample.dll";
    // Opened before the replacement and read after it. The old text must still be there, so the
    // new file has to take the name over instead of being written into the old one.
    std::ifstream loaded(file);
    // The capital letter must not create a second file beside the first.
    addTestDriver(u"Second", "Sample.dll", "newer");
    std::string before, after;
    loaded >> before;
    std::ifstream(file) >> after;
    EXPECT_EQ(before, "driver");
    EXPECT_EQ(after, "newer");

    // Refused because Office still uses the driver.
    EXPECT_FALSE(DeletePrinterDriverExW(nullptr, nullptr, u"First", DPD_DELETE_UNUSED_FILES, 3));
    EXPECT_EQ(GetLastError(), ERROR_PRINTER_DRIVER_IN_USE);
    ASSERT_TRUE(DeletePrinter(printer));
    // Works although the handle is still open: the deleted printer no longer counts as a user of
    // the driver.
    EXPECT_TRUE(DeletePrinterDriverExW(nullptr, nullptr, u"First", DPD_DELETE_UNUSED_FILES, 3));
    // Second still needs the shared file, so it goes with that driver and not with First.
    EXPECT_TRUE(std::filesystem::exists(file));
    EXPECT_TRUE(DeletePrinterDriverExW(nullptr, nullptr, u"Second", DPD_DELETE_UNUSED_FILES, 3));
    EXPECT_FALSE(std::filesystem::exists(file));
    ClosePrinter(printer);
}

TEST_F(SpoolerTest, AnInstallationThatFailedIsNotInTheWayOfTheNext) {
    const std::filesystem::path folder = rootFolder() + "/c/Windows/System32/spool/drivers/x64/3";
    addTestDriver(u"First");
    SetFileAttributesW(u"C:\\drivers\\sample.dll", FILE_ATTRIBUTE_READONLY);
    std::filesystem::remove(folder / "sample.dll");
    // A folder under the target's name can't be replaced by a file, so the installation has to
    // fail at that point.
    std::filesystem::create_directory(folder / "sample.dll");
    EXPECT_ANY_THROW(addTestDriver(u"First"));
    // A failed installation must take its temporary copy away again.
    EXPECT_FALSE(std::filesystem::exists(folder / "sample.dll.new"));

    // Clears the obstacle, so that the leftover copy made next is the one thing that could stop
    // the installation.
    std::filesystem::remove(folder / "sample.dll");
    // As a killed one leaves it.
    std::filesystem::copy_file(rootFolder() + "/c/drivers/sample.dll", folder / "sample.dll.new");
    EXPECT_NO_THROW(addTestDriver(u"First"));
    EXPECT_FALSE(std::filesystem::exists(folder / "sample.dll.new"));
}

TEST_F(SpoolerTest, TheMonitorOfATcpPortTellsWhereItLeads) {
    PORT_DATA_1 port{};
    port.dwVersion = 1;
    // copy() writes no terminator. The zeros from the initialisation end the text, and the limit
    // leaves room for one.
    std::u16string(u"IP_192.168.0.10").copy(port.sztPortName, MAX_PORTNAME_LEN);
    std::u16string(u"192.168.0.10").copy(port.sztHostAddress, MAX_NETWORKNAME_LEN);
    std::u16string(u"private").copy(port.sztSNMPCommunity, MAX_SNMP_COMMUNITY_STR_LEN);
    HANDLE monitor = open(u",XcvMonitor Standard TCP/IP Port", SERVER_ACCESS_ADMINISTER);
    DWORD needed = 0, status = 99;
    auto* input = reinterpret_cast<const BYTE*>(&port);
    // The return value says that the request was carried to the monitor. Whether the port was
    // added is told by status.
    ASSERT_TRUE(XcvDataW(monitor, u"AddPort", input, sizeof(port), nullptr, 0, &needed, &status));
    EXPECT_EQ(status, ERROR_SUCCESS);
    XcvDataW(monitor, u"AddPort", input, sizeof(port), nullptr, 0, &needed, &status);
    EXPECT_EQ(status, ERROR_INVALID_NAME) << "a port can't be added twice";
    ClosePrinter(monitor);
    // Has to come after the port was added, since a printer on an unknown port is refused.
    addTestPrinter(u"Office", u"Sample Driver", u"", u"IP_192.168.0.10");

    CONFIG_INFO_DATA_1 question{};
    question.dwVersion = 1;
    PORT_DATA_1 answer{};
    // Opens a channel for one question and closes it again. The result is the status, while answer
    // and needed are left in the variables outside. The call itself must succeed even when the
    // monitor reports an error.
    auto ask = [&](const std::u16string& name, DWORD size) {
        HANDLE channel = open(name, 0x20000);
        EXPECT_TRUE(XcvDataW(channel, u"GetConfigInfo", reinterpret_cast<const BYTE*>(&question),
                             sizeof(question), reinterpret_cast<BYTE*>(&answer), size, &needed,
                             &status));
        ClosePrinter(channel);
        return status;
    };
    // One byte too few: the full size must be reported, so that the caller can try again.
    EXPECT_EQ(ask(u",XcvPort IP_192.168.0.10", sizeof(answer) - 1), ERROR_INSUFFICIENT_BUFFER);
    EXPECT_EQ(needed, sizeof(answer));
    EXPECT_EQ(ask(u",XcvPort IP_192.168.0.10", sizeof(answer)), ERROR_SUCCESS);
    EXPECT_EQ(std::u16string(answer.sztHostAddress), u"192.168.0.10");
    EXPECT_EQ(std::u16string(answer.sztSNMPCommunity), u"private");
    // This port can be opened, but it has no TCP settings to tell. Which error comes is left open.
    EXPECT_NE(ask(u",XcvPort LPT1:", sizeof(answer)), ERROR_SUCCESS);
    // An unknown port fails at opening, before a question can be asked.
    EXPECT_EQ(open(u",XcvPort IP_1", 0x20000), nullptr);
    EXPECT_EQ(open(u"\\\\srv\\,XcvPort IP_192.168.0.10", 0x20000), nullptr);
}

TEST_F(SpoolerTest, ProcessesThatWriteAtOnceLoseNothing) {
    addTestPrinter(u"Office");
    constexpr DWORD writers = 4;
    constexpr DWORD count = 25;
    std::vector<pid_t> children;
    // Every child opens a handle of its own, so the writers share nothing but the spooler's store.
    for (DWORD writer = 0; writer < writers; ++writer)
        children.push_back(startProcess([&] {
            bool good = true;
            HANDLE printer = open(u"Office", PRINTER_ALL_ACCESS);
            for (DWORD i = 0; i < count; ++i) {
                // Two letters name the writer and the value: writer 1 stores its value 2 as "bc".
                // The text equals the name, so a mixed-up value would show.
                std::u16string name{static_cast<WCHAR>(u'a' + writer),
                                    static_cast<WCHAR>(u'a' + i)};
                // After the first failure nothing more is written, and the child reports it
                // through its result.
                good = good && setText(printer, name.c_str(), name) == ERROR_SUCCESS;
            }
            return good;
        }));
    // All children must be done before the reading starts, or values still to come would look
    // lost.
    for (pid_t child : children)
        EXPECT_TRUE(succeeded(child));
    HANDLE printer = open(u"Office");
    for (DWORD writer = 0; writer < writers; ++writer)
        for (DWORD i = 0; i < count; ++i) {
            std::u16string name{static_cast<WCHAR>(u'a' + writer), static_cast<WCHAR>(u'a' + i)};
            // Two letters and the terminator. Starting from zeros, a value that can't be read
            // stays empty and fails the comparison.
            WCHAR text[3]{};
            DWORD type, needed;
            GetPrinterDataW(printer, name.c_str(), &type, reinterpret_cast<BYTE*>(text),
                            sizeof(text), &needed);
            EXPECT_EQ(text, name);
        }
    ClosePrinter(printer);
}

}  // namespace
