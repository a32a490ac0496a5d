// What the spooler and documents report, and what they ask of a job.
#include <gmock/gmock.h>
#include <platform/control.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>

#include "foundation/files/locked_files.h"
#include "foundation/text/text_conversion.h"
#include "printer_interface_fixture.h"

using testing::_;
using testing::Each;
using testing::Pair;

namespace {

// Calls the driver's entry points the way the spooler and applications do, then checks the results
// and what is left in folders, files and logs. printerEvent sends one event to DrvPrinterEvent,
// and storageFolder reads the folder name that the fixture's printer has at that moment. The tests
// on removal share a pattern: setDirectory ties a printer to a folder name, files are put below
// that folder, an event is sent, and the test looks at which files remain. Other tests pass null,
// unknown names or odd levels to see which of these count as failures.
class EventsTest : public PrinterInterfaceTest {
protected:
    // The entry point takes a name that isn't const, so the cast holds only as long as nothing
    // writes through it: several tests pass literals, and one passes null.
    BOOL printerEvent(const WCHAR* name, INT event) {
        return CALL(DrvPrinterEvent)(const_cast<WCHAR*>(name), event, 0, 0);
    }
    // Wraps the handle that the fixture already has open. An empty result means that the printer
    // has no folder yet.
    std::u16string storageFolder() {
        PrinterHandle printer(printer_, 0, 0);
        return getPrinterDirectoryName(&printer, nullptr);
    }
};

TEST_F(EventsTest, ANewPrinterGetsAStorageFolderThatItKeeps) {
    // Nothing is assigned before the first event. Without this check, a folder left by the fixture
    // would pass for one that the event made.
    EXPECT_EQ(storageFolder(), u"");
    EXPECT_TRUE(printerEvent(printerName_.c_str(), PRINTER_EVENT_INITIALIZE));
    const std::u16string folder = storageFolder();
    EXPECT_NE(folder, u"");
    DRIVER_UPGRADE_INFO_2W upgrade{};
    upgrade.pPrinterName = printerName_.data();
    // An upgrade has to find the folder by its old name. A new one would cut users off from the
    // files they have there.
    EXPECT_TRUE(CALL(DrvUpgradePrinter)(2, reinterpret_cast<BYTE*>(&upgrade)));
    EXPECT_EQ(storageFolder(), folder);
}

// "Gone" is a printer that exists no more.
TEST_F(EventsTest, ARemovedPrinterTakesNothingOfOthersAlong) {
    const std::u16string driver = u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\";
    const std::u16string folder = driver + u"folder\\";
    const auto write = [](const std::u16string& path, std::string_view text) {
        writeFileLocked(path, {text.begin(), text.end()});
    };
    // Both printers use the same folder, so the removal of one has to weigh what belongs to the
    // other. This is done once, before the loop: the folder name must outlive each delete event
    // for the later rounds to work.
    for (const std::u16string& name : {printerName_, otherPrinterName_})
        setDirectory(name, u"folder");
    // Entries at the same place in the two lists belong together. In the first row anna came
    // through Office, which is removed, and bert through Workshop, so only bert's file stays. In
    // the second row anna has Workshop as well and keeps her file, and bert, who isn't listed,
    // isn't touched. The names ".." and "" would lead to the folder above and to the folder
    // itself, so nothing may be removed for them. In the last three rows no printer that still
    // exists is listed besides Office, and everybody's files go.
    const struct {
        const char* printers;
        const char* users;
        bool annaStays, bertStays;
    } cases[] = {
        {R"("Office", "Workshop")", R"("anna", "bert")", false, true},
        {R"("Office", "Workshop")", R"("anna", "anna")", true, true},
        {R"("Workshop")", R"("anna")", true, true},
        {R"("Office", "Workshop")", R"("..", "bert")", true, true},
        {R"("Office", "Workshop")", R"("", "bert")", true, true},
        {R"("Office", "Gone")", R"("anna", "bert")", false, false},
        {R"("Office")", R"("anna")", false, false},
        {"", "", false, false},
    };
    for (const auto& [printers, users, annaStays, bertStays] : cases) {
        SCOPED_TRACE(std::string(printers) + " of " + users);
        // This file lies beside the printer's folder. If the user name ".." were simply appended
        // to the folder, the removal would reach the driver's folder and take this file along.
        write(driver + u"other\\anna\\file", "x");
        write(folder + u"anna\\file", "x");
        write(folder + u"bert\\file", "x");
        // The first row gives {"printericonname": ["Office", "Workshop"], "username": ["anna",
        // "bert"]}. Each round writes all files again, since the one before may have removed them.
        write(folder + u"printer_user_list.json", std::string(R"({"printericonname": [)") +
                                                      printers + R"(], "username": [)" + users +
                                                      "]}");
        EXPECT_TRUE(printerEvent(printerName_.c_str(), PRINTER_EVENT_DELETE));
        EXPECT_EQ(fileExistsLocked(folder + u"anna\\file"), annaStays);
        EXPECT_EQ(fileExistsLocked(folder + u"bert\\file"), bertStays);
        EXPECT_TRUE(fileExistsLocked(driver + u"other\\anna\\file"));
        // Stays empty when the list went with its folder, and then the search finds no "Office"
        // either.
        Bytes list;
        readFileLocked(folder + u"printer_user_list.json", list);
        EXPECT_EQ(std::string(list.begin(), list.end()).find("Office"), std::string::npos);
    }
}

TEST_F(EventsTest, APrintersFormerNameDoesntKeepItsFolder) {
    const std::u16string folder = u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\folder\\";
    constexpr std::string_view list = R"({"printericonname": ["Workshop"], "username": ["anna"]})";
    setDirectory(printerName_, u"folder");
    // The list still names Workshop, but that printer now keeps its data in another folder. Its
    // entry here must not hold the folder back.
    setDirectory(otherPrinterName_, u"other");
    writeFileLocked(folder + u"printer_user_list.json", {list.begin(), list.end()});
    EXPECT_TRUE(printerEvent(printerName_.c_str(), PRINTER_EVENT_DELETE));
    EXPECT_FALSE(directoryExistsLocked(folder));
}

TEST_F(EventsTest, CallsForARemovedPrinterLeaveNothing) {
    // The printer is deleted through a second handle, so the fixture's printer_ is still open and
    // now refers to a printer that is gone.
    const HANDLE removed = openPrinter(printerName_);
    EXPECT_TRUE(DeletePrinter(removed));
    ClosePrinter(removed);
    DrvDevmode_S devmode{};
    // The results of both calls are left unchecked. What counts is that neither creates a folder
    // or a file for the removed printer.
    documentProperties(printer_, nullptr, &devmode, DM_OUT_BUFFER);
    CALL(DrvDeviceCapabilities)(printer_, printerName_.data(), DC_COPIES, nullptr, nullptr);
    EXPECT_THAT(listFilesLocked(u"C:\\ProgramData\\MORVA_DRV\\"), testing::IsEmpty());
}

// Everybody may write the list, and the spooler has nobody who would close a box.
TEST_F(EventsTest, ADamagedListOfUsersHoldsNobodyUp) {
    // A box that comes up becomes a test failure with its text, and the answer IDOK lets the
    // driver go on instead of waiting.
    platform::setMessageBoxHandler([](const platform::MessageBoxCall& box) {
        ADD_FAILURE() << wideToUtf8(box.text);
        return IDOK;
    });
    const std::u16string folder = u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\folder\\";
    setDirectory(printerName_, u"folder");
    // The first text breaks off, the next two are valid JSON but no object, and the last has an
    // object where a list belongs. All must count as a list that names no other printer, so the
    // folder goes as a whole.
    for (const std::string_view damage : {"{", "[1]", "7", R"({"printericonname": {"a": 1}})"}) {
        writeFileLocked(folder + u"printer_user_list.json", {damage.begin(), damage.end()});
        writeFileLocked(folder + u"anna\\file", {1});
        EXPECT_TRUE(printerEvent(printerName_.c_str(), PRINTER_EVENT_DELETE));
        EXPECT_FALSE(directoryExistsLocked(folder)) << damage;
    }
}

TEST_F(EventsTest, OrdinaryUsersAddConnections) {
    std::u16string name = u"\\\\srv\\Plotter";
    addTestPrinter(name, u"Lumbex Printer Driver");
    // The connection is made under an account with limited rights, and the event must still
    // succeed for it.
    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    ASSERT_TRUE(AddPrinterConnectionW(name.c_str()));
    EXPECT_TRUE(printerEvent(name.c_str(), PRINTER_EVENT_ADD_CONNECTION));
}

TEST_F(EventsTest, AConnectionGoesWithItsUsersDataAlone) {
    std::u16string name = u"\\\\srv\\Plotter";
    addTestPrinter(name, u"Lumbex Printer Driver");
    ASSERT_TRUE(AddPrinterConnectionW(name.c_str()));
    // Nothing is kept for it yet.
    EXPECT_TRUE(printerEvent(name.c_str(), PRINTER_EVENT_CACHE_REFRESH));
    EXPECT_TRUE(printerEvent(name.c_str(), PRINTER_EVENT_DELETE_CONNECTION));

    const std::u16string folder = u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\folder\\";
    setDirectory(name, u"folder");
    // In the first round a neighbour has data in the folder, so only the tester's file goes. In
    // the second the neighbour's folder is removed beforehand, and the whole folder has to go.
    for (const bool shared : {true, false}) {
        writeFileLocked(folder + u"tester\\file", {1});
        // This folder belongs to no user. In the second round it is all that is left beside the
        // tester's data, and it must not keep the printer's folder alive.
        writeFileLocked(folder + u"FileCache@x\\file", {1});
        if (shared)
            writeFileLocked(folder + u"neighbour\\file", {1});
        else
            removeDirectoryTreeLocked(folder + u"neighbour");
        EXPECT_TRUE(printerEvent(name.c_str(), PRINTER_EVENT_DELETE_CONNECTION));
        EXPECT_FALSE(fileExistsLocked(folder + u"tester\\file"));
        EXPECT_EQ(directoryExistsLocked(folder), shared);
    }
}

TEST_F(EventsTest, PrintersThatCantBeOpenedAreFailures) {
    // Shows first that these events succeed for a printer that exists, so that the failures below
    // can only come from the name.
    for (const INT event : {PRINTER_EVENT_ADD_CONNECTION, PRINTER_EVENT_DELETE_CONNECTION,
                            PRINTER_EVENT_DELETE, PRINTER_EVENT_CACHE_REFRESH})
        EXPECT_TRUE(printerEvent(printerName_.c_str(), event)) << event;
    EXPECT_FALSE(printerEvent(u"Unknown", PRINTER_EVENT_INITIALIZE));
    EXPECT_FALSE(printerEvent(nullptr, PRINTER_EVENT_DELETE));
    // Nothing has to be opened for these.
    for (const INT event : {PRINTER_EVENT_CACHE_DELETE, PRINTER_EVENT_ATTRIBUTES_CHANGED, 0, -1})
        EXPECT_TRUE(printerEvent(u"Unknown", event)) << event;
}

TEST_F(EventsTest, AnUpgradeNeedsAPrinter) {
    DRIVER_UPGRADE_INFO_1W upgrade{};
    auto* const info = reinterpret_cast<BYTE*>(&upgrade);
    EXPECT_FALSE(CALL(DrvUpgradePrinter)(1, info));
    EXPECT_FALSE(CALL(DrvUpgradePrinter)(1, nullptr));
    // From here on the name is valid, and the two refusals below come from the level alone.
    upgrade.pPrinterName = printerName_.data();
    EXPECT_FALSE(CALL(DrvUpgradePrinter)(0, info));
    EXPECT_FALSE(CALL(DrvUpgradePrinter)(3, info));
}

TEST_F(EventsTest, EventsWithoutAPrinterSucceed) {
    // The range goes past the defined events at both ends. Without a printer there is nothing to
    // do, and success lets the application go on.
    for (INT event = -1; event <= 15; ++event)
        EXPECT_EQ(CALL(DrvDocumentEvent)(nullptr, nullptr, event, 0, nullptr, 0, nullptr),
                  DOCUMENTEVENT_SUCCESS)
            << event;
    EXPECT_TRUE(CALL(DrvDriverEvent)(DRIVER_EVENT_INITIALIZE, 3, nullptr, 0));
    EXPECT_TRUE(CALL(DrvDriverEvent)(99, 99, nullptr, 0));
}

TEST_F(EventsTest, TheDeviceDoesTheWholeJob) {
    // The bytes 0xCD that query fills in, read as one DWORD. A field that still has this value was
    // not written.
    constexpr DWORD untouched = 0xCDCDCDCD;
    // The fields before dwColorOptimization are the seven of ATTRIBUTE_INFO_1, which is why one
    // and three can be compared with the start of the larger structure.
    constexpr std::size_t commonSize = offsetof(ATTRIBUTE_INFO_4, dwColorOptimization);
    // Fills the structure before the call so that untouched fields can be told from zeros. It also
    // expects success each time, even for levels that don't exist.
    const auto query = [&](HANDLE printer, DEVMODEW* devmode, DWORD level) {
        ATTRIBUTE_INFO_4 info;
        std::memset(&info, 0xCD, sizeof info);
        EXPECT_TRUE(
            CALL(DrvQueryJobAttributes)(printer, devmode, level, reinterpret_cast<BYTE*>(&info)));
        return info;
    };
    DEVMODEW devmode{};
    devmode.dmSize = sizeof devmode;
    devmode.dmCopies = 3;
    const ATTRIBUTE_INFO_1 one{1, 1, 1, 0, 0, 1, 1};
    // The copies of the job and those of the driver are equal, three and three, which leaves the
    // print processor none to make itself.
    const ATTRIBUTE_INFO_1 three{1, 1, 1, 0, 0, 3, 3};
    for (DWORD level = 1; level <= 4; ++level) {
        SCOPED_TRACE(level);
        // dmCopies is 3 from the start but counts only when dmFields says so. Without DM_COPIES
        // the answer is 1.
        devmode.dmFields = 0;
        ATTRIBUTE_INFO_4 info = query(printer_, &devmode, level);
        EXPECT_EQ(std::memcmp(&info, &one, commonSize), 0);
        devmode.dmFields = DM_COPIES;
        info = query(printer_, &devmode, level);
        EXPECT_EQ(std::memcmp(&info, &three, commonSize), 0);
        EXPECT_EQ(info.dwColorOptimization, level >= 3 ? 0 : untouched);
        EXPECT_EQ(info.dwDuplexFlags, level == 4 ? 0 : untouched);
        EXPECT_EQ(info.dwScalingPercentY, level == 4 ? 100 : untouched);
    }
    // Without a printer or a DEVMODE, and for the levels 0 and 5, the call reports success and
    // writes nothing.
    for (const ATTRIBUTE_INFO_4& info :
         {query(nullptr, &devmode, 4), query(printer_, nullptr, 4), query(printer_, &devmode, 0),
          query(printer_, &devmode, 5)})
        EXPECT_EQ(info.dwJobNumberOfCopies, untouched);
    EXPECT_TRUE(CALL(DrvQueryJobAttributes)(printer_, &devmode, 1, nullptr));

    // One that ends before its fields tells none.
    constexpr WORD shortSize = offsetof(DEVMODEW, dmFields);
    // The block ends exactly where dmFields would begin, so a read of that field would leave the
    // allocation. The size is copied in by bytes because no whole DEVMODEW is there.
    const auto bytes = std::make_unique<BYTE[]>(shortSize);
    auto* const shortDevmode = reinterpret_cast<DEVMODEW*>(bytes.get());
    std::memcpy(bytes.get() + offsetof(DEVMODEW, dmSize), &shortSize, sizeof shortSize);
    EXPECT_EQ(query(printer_, shortDevmode, 1).dwJobNumberOfCopies, 1u);
}

// On every way out, those of failures included.
TEST_F(EventsTest, EachCallIsLoggedAsItComesAndGoes) {
    const std::string data = rootFolder() + "/c/ProgramData/";
    std::filesystem::create_directories(data + "MORVA_DRV");
    // The level has to be set before callAll runs, since the counts at the end need a line from
    // each call.
    std::ofstream(data + "lsetting.json") << R"({"loglevel":"trace"})";

    // Calls nine entry points once each and ignores their results. The second run passes null for
    // printer and name, which leads through the early ways out.
    const auto callAll = [&](HANDLE printer, WCHAR* name) {
        DEVMODEW devmode{};
        DOCUMENTPROPERTYHEADER header{};
        header.hPrinter = printer;
        // The header asks for output without a prompt, so the two calls for property sheets open
        // no dialog.
        header.fMode = DM_OUT_BUFFER;
        LONG size = 0;
        CALL(DrvPrinterEvent)(name, PRINTER_EVENT_ADD_CONNECTION, 0, 0);
        CALL(DrvConvertDevMode)(name, &devmode, nullptr, &size, CDM_CONVERT);
        CALL(DrvDeviceCapabilities)(printer, name, DC_COPIES, nullptr, nullptr);
        CALL(DrvDevicePropertySheets)(nullptr, reinterpret_cast<LPARAM>(&header));
        CALL(DrvDocumentPropertySheets)(nullptr, reinterpret_cast<LPARAM>(&header));
        CALL(DrvDocumentEvent)(printer, nullptr, DOCUMENTEVENT_ABORTDOC, 0, nullptr, 0, nullptr);
        CALL(DrvDriverEvent)(DRIVER_EVENT_INITIALIZE, 1, nullptr, 0);
        CALL(DrvQueryJobAttributes)(printer, &devmode, 1, nullptr);
        CALL(DrvUpgradePrinter)(1, nullptr);
    };
    callAll(printer_, printerName_.data());
    callAll(nullptr, nullptr);

    std::map<std::string, int> entries, exits;
    for (const auto& file : std::filesystem::directory_iterator(data + "MORVA_DRV")) {
        std::ifstream log(file.path());
        for (std::string line; std::getline(log, line);) {
            // The function's name is what follows the last bracket of the line, whatever other
            // fields stand before it.
            const std::string name = line.substr(line.rfind(']') + 1);
            if (line.starts_with("[UI][IN]"))
                ++entries[name];
            else if (line.starts_with("[UI][OUT]"))
                ++exits[name];
        }
    }
    EXPECT_EQ(entries.size(), 9u);
    // Two runs give two entries for each of the nine names. Equal maps then mean that each call
    // that came in was also logged on its way out.
    EXPECT_THAT(entries, Each(Pair(_, 2)));
    EXPECT_EQ(exits, entries);
}

}  // namespace
