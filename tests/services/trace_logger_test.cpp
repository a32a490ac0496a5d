/*
 * Checks the logs of the driver's calls and errors, from the switch on disk to the text in the
 * file. Setting files turn the trace and detail logs on, initialize() reads them, and each call
 * then appends a record whose shape follows from the phase and the level. Errors go to the
 * printer's own folder instead. Since times and ids change from run to run, the tests replace them
 * before comparing. Special care goes to secrets, to outputs not yet filled, and to several
 * processes sharing one file.
 */
#include "services/log/trace_logger.h"

#include <compstui.h>
#include <errhandlingapi.h>
#include <gmock/gmock.h>
#include <libloaderapi.h>
#include <oleauto.h>
#include <platform/control.h>
#include <sysinfoapi.h>
#include <winddiui.h>

#include <boost/xpressive/xpressive_dynamic.hpp>
#include <thread>

#include "foundation/storage/compressed_blob.h"
#include "foundation/text/text_conversion.h"
#include "printer_fixture.h"
#include "services/record/drv_devmode.h"
#include "support/child_process.h"

namespace {

using boost::xpressive::regex_replace;
using boost::xpressive::sregex;
using testing::HasSubstr;
using testing::Not;

// What must never be read in a log.
constexpr std::string_view settings = R"({
    "password": "s3cret0", "loginpassword": "s3cret1", "snmpv3_encryption_password": "s3cret2",
    "usercode": "s3cret3", "billingcode": "s3cret4", "driverencryptionkey": "s3cret5",
    "username": "s3cret", "filename": "s3cret\\file", "copies": "2", "duplex": "on"})";
// Begins the value of each secret, user name and file name above, so one search finds any of them.
constexpr std::string_view secretMark = "s3cret";
// Passwords and codes vanish together with their names. The user and file names keep their length:
// s3cret\file, with its one backslash, gives 11 stars.
constexpr std::string_view loggedSettings =
    R"(#JSON{"copies":"2","duplex":"on","filename":"***********","username":"******"})";

// Puts the packed settings at the start of the area; what follows keeps its zeros. The area must
// be large enough for the stream, as its size is not known here.
void setArea(BYTE* area, std::string_view json) {
    Bytes stream;
    ASSERT_TRUE(compressBuffer({json.begin(), json.end()}, stream));
    std::copy(stream.begin(), stream.end(), area);
}

DrvDevmode_S makeDevmode() {
    DrvDevmode_S devmode{};
    std::u16string(u"Printer").copy(devmode.dmPublic.dmDeviceName, CCHDEVICENAME);
    std::u16string(u"A4").copy(devmode.dmPublic.dmFormName, CCHFORMNAME);
    devmode.dmPublic.dmSize = sizeof(DEVMODEW);
    devmode.dmPublic.dmDriverExtra = drvDevmodeExtra;
    devmode.dmPublic.dmPrintQuality = -4;
    setArea(devmode.core, settings);
    // Signed at the end, since the dumps show no private part of a record without a signature.
    signDevmode(devmode);
    return devmode;
}

class TraceLoggerTest : public PrinterTest {
protected:
    TraceLoggerTest() {
        // The program's name shows up in the detail log, and the tests expect trace_lumbex as the
        // name of the trace log.
        platform::setProgramPath(u"C:\\lumbexui.dll");
        createDirectoryLocked(logFolder_);
    }

    // The logger looks at the setting files in initialize(), so a changed file takes effect only
    // through the second step. The contents may be empty: the file's existence is the switch.
    void switchOn(const std::u16string& setting, std::string_view contents = "") {
        ASSERT_TRUE(writeFileLocked(u"C:\\ProgramData\\" + setting,
                                    Bytes(contents.begin(), contents.end())));
        logger_.initialize(module_);
    }
    void switchOff(const std::u16string& setting) {
        ASSERT_TRUE(deleteFileLocked(u"C:\\ProgramData\\" + setting));
        logger_.initialize(module_);
    }

    // The log of that name, without what differs from run to run.
    std::string log(const std::string& name) const {
        SYSTEMTIME now;
        GetLocalTime(&now);
        // The first eight characters are the day, which is part of the log's file name.
        const std::string date =
            wideToUtf8(DateTime::fromSystemTime(now).formatDateTimeCompact().substr(0, 8));
        return plain(readText(logFolder_ + utf8ToWide(name + "_" + date + ".log")));
    }
    // Replaces only heads of the expected form. The thread id must be hexadecimal without a
    // leading zero, so tid=1f becomes part of [now], while tid=01f would stay and fail the
    // comparison.
    static std::string plain(const std::string& text) {
        static const sregex origin =
            sregex::compile(R"(\[\d{8}_\d{6}_\d{3}: pid=\d+ tid=[1-9a-f][0-9a-f]*\])");
        return regex_replace(text, origin, std::string("[now]"));
    }

    HMODULE module_ = GetModuleHandleW(nullptr);
    const std::u16string logFolder_ = u"C:\\ProgramData\\MORVA_DRV\\";
    TraceLogger logger_;
};

TEST_F(TraceLoggerTest, LogsAreSwitchedByTheirSettingFiles) {
    // The bare phase shows neither arguments nor a result, so the 1 must not appear.
    const auto logCall = [&] { logger_.logApi(ApiKind::DrvDriverEvent, LogPhase::OutBare, 1); };
    const std::string line = "[UI][OUT][now]DrvDriverEvent()\n";
    logger_.initialize(module_);
    logCall();
    // While both logs are off, not even an empty file is created.
    EXPECT_TRUE(listFilesLocked(logFolder_).empty());

    switchOn(u"lsetting.json");
    logCall();
    EXPECT_EQ(log("trace_lumbex"), line);
    EXPECT_EQ(log("detail"), "");
    switchOn(u"detaillsetting.json");
    // The detail log stays on alone: the trace log must not grow, and the detail log gets the same
    // line followed by the program's name.
    switchOff(u"lsetting.json");
    logCall();
    EXPECT_EQ(log("trace_lumbex"), line);
    EXPECT_EQ(log("detail"), line + "-ProcessName=lumbexui.dll\n\n");
    switchOn(u"lsetting.json");
    logCall();
    EXPECT_EQ(log("trace_lumbex"), line + line);
}

TEST_F(TraceLoggerTest, ARecordShowsArgumentsAndResultUnlessTheLevelIsTrace) {
    // In the phase with arguments and result, the last value is the result: 1, 2 and 3 belong to
    // the arguments and -1 is returned. A null name is told in words. DWORD(-1) shows as
    // 4294967295, because the type of the value decides about the sign.
    const auto logCall = [](TraceLogger& logger) {
        logger.logApi(ApiKind::DrvPrinterEvent, LogPhase::In, u"Office", -3, DWORD{7}, LPARAM{-1});
        logger.logApi(ApiKind::DrvPrinterEvent, LogPhase::OutWithArgumentsAndResult, nullptr, 1, 2,
                      3, BOOL{-1});
        logger.logApi(ApiKind::DrvDeviceCapabilities, LogPhase::OutWithResult, DWORD(-1));
        // A kind or phase outside the known ones leaves no record; the expected text has nothing
        // for these two calls.
        logger.logApi(static_cast<ApiKind>(10), LogPhase::In, 1);
        logger.logApi(ApiKind::DrvPrinterEvent, static_cast<LogPhase>(6), 1);
    };
    // Contents that are not JSON still switch the log on, with full records.
    switchOn(u"lsetting.json", "no JSON");
    logCall(logger_);
    EXPECT_EQ(log("trace_lumbex"),
              "[UI][IN][now]DrvPrinterEvent()\n"
              "[Argument]\n"
              "-pPrinterName=\"******\"\n-DriverEvent=-3\n-Flags=7\n-lParam=-1\n"
              "[UI][OUT][now]DrvPrinterEvent()\n"
              "[Argument]\n"
              "-pPrinterName=\"NULL Pointer.\"\n-DriverEvent=1\n-Flags=2\n-lParam=3\n"
              "[Return]\n-ReturnValue=-1\n"
              "[UI][OUT][now]DrvDeviceCapabilities()\n"
              "[Return]\n-ReturnValue=4294967295\n");

    switchOn(u"lsetting.json", R"({"loglevel": "trace"})");
    // The level "trace" is read by a logger that has not been initialised before. It writes to the
    // same file, behind the full records, so only the end is compared.
    TraceLogger logger;
    logger.initialize(module_);
    logCall(logger);
    EXPECT_THAT(log("trace_lumbex"), testing::EndsWith("-ReturnValue=4294967295\n"
                                                       "[UI][IN][now]DrvPrinterEvent()\n"
                                                       "[UI][OUT][now]DrvPrinterEvent()\n"
                                                       "[UI][OUT][now]DrvDeviceCapabilities()\n"));
}

TEST_F(TraceLoggerTest, NoRecordTellsASecret) {
    switchOn(u"lsetting.json");
    switchOn(u"detaillsetting.json");
    DrvDevmode_S input = makeDevmode();
    DrvDevmode_S output = makeDevmode();
    // The flag makes the dump show the plugin area; without it, as in the input, the dump says
    // "Unable". Filling the area after signing leaves the signature valid.
    output.pluginFlag = 1;
    setArea(output.plugin, settings);
    DEVMODEW* const in = &input.dmPublic;
    DEVMODEW* const out = &output.dmPublic;
    const HANDLE printer = printer_->getHandle();
    std::u16string name = u"Printer";
    DOCUMENTPROPERTYHEADER document{sizeof document,
                                    0,
                                    printer,
                                    name.data(),
                                    in,
                                    out,
                                    drvDevmodeSize,
                                    DM_IN_BUFFER | DM_OUT_BUFFER};
    PROPSHEETUI_INFO sheet{};
    // The settings hang behind this pointer, so the dump of the sheet reaches both records through
    // the header.
    sheet.lParamInit = reinterpret_cast<LPARAM>(&document);

    // Inputs are dumped on the way in and outputs on the way out, so both phases are needed to
    // bring every record into the logs.
    for (const LogPhase phase : {LogPhase::In, LogPhase::OutWithArguments}) {
        LONG size = drvDevmodeSize;
        logger_.logApi(ApiKind::DrvConvertDevMode, phase, name.c_str(), in, out, &size, 1);
        logger_.logApi(ApiKind::DrvDeviceCapabilities, phase, printer, name.c_str(), WORD{2},
                       nullptr, in);
        logger_.logApi(ApiKind::DrvDocumentPropertySheets, phase, &sheet, LPARAM{0});
        // Here the header comes as the second argument and there is no sheet.
        logger_.logApi(ApiKind::DrvDocumentPropertySheets, phase, nullptr, &document);
        logger_.logApi(ApiKind::DrvQueryJobAttributes, phase, printer, in, 3, nullptr);
        logger_.logPrintTicketApi(1, phase, drvDevmodeSize, in, nullptr);
        logger_.logVariable(phase, u"function", u"pDevmode", in);
    }
    for (const std::string name : {"trace_lumbex", "detail"}) {
        const std::string text = log(name);
        EXPECT_THAT(text, Not(HasSubstr(std::string(secretMark))));
        // Searched with its quotes, because field names such as pPrinterName contain the bare
        // word.
        EXPECT_THAT(text, Not(HasSubstr("\"Printer\"")));
        // The name of the user who runs the tests, which the property sheet records must show as
        // stars.
        EXPECT_THAT(text, Not(HasSubstr("tester")));
        // The first line comes from the input without the flag, the second from the output with
        // it.
        EXPECT_THAT(text, HasSubstr("-Core=" + std::string(loggedSettings) + "\n-Plugin=Unable\n"));
        EXPECT_THAT(text, HasSubstr("-Plugin=" + std::string(loggedSettings) + "\n"));
    }
}

TEST_F(TraceLoggerTest, OutputsOfTheProviderAreFollowedOnTheWayOut) {
    switchOn(u"detaillsetting.json");
    switchOn(u"lsetting.json");
    LONG options = -1;
    DWORD flags = 0xAB;
    DWORD count = 1;
    std::u16string space = u"http://space";
    BSTR spaces[] = {space.data()};
    BSTR* list = spaces;
    DrvDevmode_S devmode = makeDevmode();
    DEVMODEW* output = &devmode.dmPublic;
    // The numbers choose the function: 4 is logged as BindPrinter and 41 as KdqUserCode. The call
    // with 0 passes a pointer to the output settings.
    const auto logCalls = [&](LogPhase phase) {
        logger_.logPrintTicketApi(4, phase, nullptr, 0x1A, &options, &flags, &count, &list);
        logger_.logPrintTicketApi(0, phase, nullptr, 0, nullptr, nullptr, &output);
        logger_.logPrintTicketApi(41, phase, 0x1A, "123456");
    };
    logCalls(LogPhase::In);
    const std::string before = log("detail");
    // On the way in, the variables behind the pointers may hold anything, so only the bare
    // prefixes are written, although all of them are filled here.
    EXPECT_THAT(before, HasSubstr("[PTPC][IN][now]BindPrinter()\n[Argument]\n-hPrinter=0x00000000\n"
                                  "-version=0x1a\n-pOptions=\n-pDevModeFlags=0x\n"
                                  "-cNamespaces=0x\n-ProcessName="));
    // A user code is hidden even as a plain argument: six characters, six stars.
    EXPECT_THAT(before, HasSubstr("KdqUserCode()\n[Argument]\n-hKdq=0x1a\n-szUserCode=******\n"));
    EXPECT_THAT(before, Not(HasSubstr("DEVMODE:")));
    logCalls(LogPhase::OutWithArguments);
    // Cuts off what the first phase wrote, so that only the records of the way out are searched.
    const std::string after = log("detail").substr(before.size());
    // The count tells how many namespaces are read from the list: 0x1 gives one line between the
    // marks.
    EXPECT_THAT(after, HasSubstr("-pOptions=-1\n-pDevModeFlags=0xab\n-cNamespaces=0x1\n"
                                 "[ppNamespaces_START]\nhttp://space\n[ppNamespaces_END]\n"));
    EXPECT_THAT(after, HasSubstr(">>DEVMODE:Private\n"));
    // These calls leave nothing in this trace log, although it is switched on.
    EXPECT_EQ(log("trace_lumbex"), "");
}

TEST_F(TraceLoggerTest, PropertySheetsShowTheirHeader) {
    switchOn(u"lsetting.json");
    std::u16string name = u"Printer";
    // On a 64-bit system the size is 24: two WORDs, four bytes of padding and two pointers.
    DEVICEPROPERTYHEADER device{sizeof device, 1, nullptr, name.data()};
    PROPSHEETUI_INFO sheet{};
    sheet.Reason = 2;
    sheet.UserData = 0xABC;
    sheet.lParamInit = reinterpret_cast<LPARAM>(&device);
    // The second argument is 0, so the header can only be found through lParamInit.
    logger_.logApi(ApiKind::DrvDevicePropertySheets, LogPhase::In, &sheet, 0);
    // Without a sheet there is nothing to follow: the record says "(NoPrompt)" and has no blocks,
    // but still the user line.
    logger_.logApi(ApiKind::DrvDocumentPropertySheets, LogPhase::In, nullptr, 0);
    // Addresses differ from run to run; the other numbers are fixed and stay.
    const std::string text =
        regex_replace(log("trace_lumbex"), sregex::compile("(pPSUIINFO|lParamInit)=0x[0-9A-Fa-f]+"),
                      std::string("$1=0x..."));
    EXPECT_EQ(text,
              "[UI][IN][now]DrvDevicePropertySheets()\n[Argument]\n-pPSUIINFO=0x...\n"
              ">>PPROPSHEETUI_INFO\n{\n-cbSize=0\n-Version=0\n-Flags=0\n-Reason=2\n"
              "-hComPropSheet=0x00000000\n-pfnComPropSheet=0x00000000\n-lParamInit=0x...\n"
              "-UserData=0xabc\n-Result=0\n}\n"
              ">>DEVICEPROPERTYHEADER\n{\n-cbSize=24\n-Flags=1\n-hPrinter=0x00000000\n"
              "-pszPrinterName=\"*******\"\n}\n"
              "[System]\n-loginusername=\"******\"\n"
              "[UI][IN][now]DrvDocumentPropertySheets()\n[Argument]\n"
              "-pPSUIINFO=0x...(NoPrompt)\n-lParam=0x0\n"
              "[System]\n-loginusername=\"******\"\n");
}

// Two rules keep the logger from reading too much: an output is followed only after the call that
// fills it, and only if its block has room for the whole record.
TEST_F(TraceLoggerTest, AnOutputIsReadOnceItIsFilledAndNoFurtherThanItReaches) {
    switchOn(u"lsetting.json");
    const DrvDevmode_S devmode = makeDevmode();
    const auto isDumped = [&](LogPhase phase, std::size_t size) {
        // Whatever lies behind the block is caught by the tests' checks.
        const auto block = std::make_unique<BYTE[]>(size);
        std::copy_n(reinterpret_cast<const BYTE*>(&devmode), size, block.get());
        // The log grows with each call, so the search starts where this call's record begins.
        const std::size_t before = log("trace_lumbex").size();
        // The buffer carries its own size, as the pointer to the size is null here.
        logger_.logApi(ApiKind::DrvConvertDevMode, phase, nullptr, nullptr,
                       LogBuffer{block.get(), size}, nullptr, 1);
        const std::string text = log("trace_lumbex").substr(before);
        return text.find("DEVMODE:Private") != text.npos;
    };
    EXPECT_FALSE(isDumped(LogPhase::In, drvDevmodeSize));
    // Ten bytes do not even hold the public part, so the dump must give up by the size alone.
    EXPECT_FALSE(isDumped(LogPhase::OutWithArguments, 10));
    EXPECT_TRUE(isDumped(LogPhase::OutWithArguments, drvDevmodeSize));
}

TEST_F(TraceLoggerTest, FailuresOfALogDisturbNobody) {
    removeDirectoryTreeLocked(logFolder_);
    switchOn(u"lsetting.json");
    switchOn(u"detaillsetting.json");
    // Set after the helpers, whose work on files could change it. The driver's callers may read
    // the last error after a logged call, so logging has to leave it as it was, even when the
    // log's folder is gone.
    SetLastError(1234);
    logger_.initialize(module_);
    logger_.logApi(ApiKind::DrvDriverEvent, LogPhase::OutBare, 1);
    // Missing names, values and texts, and a handle that is no printer, must be borne as well.
    logger_.logVariable(LogPhase::In, nullptr, nullptr, nullptr);
    logger_.logError(printer_->getHandle(), &lock_, u"function", nullptr);
    logger_.logError(INVALID_HANDLE_VALUE, &lock_, u"function", "text");
    EXPECT_EQ(GetLastError(), 1234u);
    EXPECT_FALSE(fileExistsLocked(logFolder_ + u"detail"));
}

TEST_F(TraceLoggerTest, ErrorsGoToThePrintersFolder) {
    const std::string line = "[ERROR][now]Drv() what\n";
    const std::u16string record = printerFolder_ + u"error_record.log";
    // Without a stored folder name there is no place for the error, and without a lock, as in the
    // second call, nothing is written either. Neither call may create the folder.
    data().deleteValue(u"PrinterDirectoryName", scope_);
    logger_.logError(printer_->getHandle(), &lock_, u"Drv", "what");
    data().setStringValue(u"PrinterDirectoryName", u"folder", scope_);
    logger_.logError(printer_->getHandle(), nullptr, u"Drv", "what");
    EXPECT_FALSE(directoryExistsLocked(printerFolder_));

    // The record file needs no switch, whereas error.log waits for a setting file in the printer's
    // own folder.
    logger_.logError(printer_->getHandle(), &lock_, u"Drv", "what");
    EXPECT_EQ(plain(readText(record)), line);
    EXPECT_FALSE(fileExistsLocked(printerFolder_ + u"error.log"));
    // This switch works without initialize(): the very next error finds it.
    writeFileLocked(printerFolder_ + u"errorlogsetting.json", {});
    logger_.logError(printer_->getHandle(), &lock_, u"Drv", "what");
    EXPECT_EQ(plain(readText(printerFolder_ + u"error.log")), line);
}

TEST_F(TraceLoggerTest, ALongErrorRecordBecomesTheBackup) {
    const std::u16string record = printerFolder_ + u"error_record.log";
    const std::u16string backup = printerFolder_ + u"error_record_bak.log";
    // Exactly 1,048,576 bytes, the longest record that is still appended to. The first error takes
    // it beyond the limit, and the second moves it to the backup and begins a new file.
    const Bytes longest(0x100000, 'x');
    writeFileLocked(record, longest);
    logger_.logError(printer_->getHandle(), &lock_, u"Drv", "what");
    EXPECT_FALSE(fileExistsLocked(backup));
    // Taken between the two errors, to show that the backup has the full old record, the first
    // error included.
    const std::string before = readText(record);
    EXPECT_GT(before.size(), longest.size());
    logger_.logError(printer_->getHandle(), &lock_, u"Drv", "again");
    EXPECT_EQ(readText(backup), before);
    EXPECT_EQ(plain(readText(record)), "[ERROR][now]Drv() again\n");
}

// Four processes with two threads each write 50 records to both logs, 400 in each. All records of
// a log are equal, so their order does not matter, but a lost, torn or mixed one changes the text.
TEST_F(TraceLoggerTest, ManyProcessesWriteOneLog) {
    constexpr int processes = 4;
    constexpr int records = 50;
    switchOn(u"lsetting.json");
    const auto writeRecords = [&] {
        for (int i = 0; i < records; ++i) {
            // Initialising in each round sets it against the other thread, which may be writing
            // through the same logger.
            logger_.initialize(module_);
            logger_.logApi(ApiKind::DrvUpgradePrinter, LogPhase::In, 1, nullptr);
            logger_.logError(printer_->getHandle(), &lock_, u"Drv", "what");
        }
        return true;
    };
    std::vector<pid_t> children;
    for (int i = 0; i < processes; ++i)
        children.push_back(startProcess([&] {
            // Both threads of a process share one logger and one lock object, while the processes
            // meet only at the files.
            std::thread second(writeRecords);
            writeRecords();
            second.join();
            return true;
        }));
    // The logs may be compared only after every child has ended its work.
    for (const pid_t child : children)
        EXPECT_TRUE(succeeded(child));

    std::string expected;
    std::string expectedErrors;
    for (int i = 0; i < 2 * processes * records; ++i) {
        expected +=
            "[UI][IN][now]DrvUpgradePrinter()\n[Argument]\n-Level=1\n"
            "-hDriverUpgradeInfo=0x00000000\n";
        expectedErrors += "[ERROR][now]Drv() what\n";
    }
    // Compared as a truth value, so a failure does not print two texts of 400 records.
    EXPECT_TRUE(log("trace_lumbex") == expected);
    EXPECT_TRUE(plain(readText(printerFolder_ + u"error_record.log")) == expectedErrors);
}

}  // namespace
