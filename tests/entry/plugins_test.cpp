// Plug-ins of the driver package, from the installation of the driver to the end of a document.
#include <dbghelp.h>
#include <fileapi.h>
#include <platform/control.h>
#include <winbase.h>
#include <winreg.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>
#include <sstream>

#include "driver_folder_fixture.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/registry.h"
#include "services/job_codes/brisel_storage.h"
#include "services/plugins/hook_settings.h"
#include "support/test_package.h"

namespace {

// The driver with a package of plug-ins.
class PluginsTest : public DriverFolderTest {
protected:
    PluginsTest() {
        std::ifstream plugin(builtFolder() / "jobplugin.dll", std::ios::binary);
        writeTestPackage("driver/plugins.dlz",
                         {{"jobplugin.dll", {std::istreambuf_iterator<char>(plugin), {}}}});
        WritePrivateProfileStringW(u"common_scope", u"Plugin_Repository_Filename", u"plugins.dlz",
                                   u"C:\\driver\\lumbexcl.ini");
        loadDriver();
        setList(R"({"hooks":[{"hookname":"job","filename":"jobplugin.dll","support":["uievent"]},
                             {"hookname":"lost","filename":"lost.dll","support":["uievent"],
                              "required":true}]})");
        setSpooling(false);
        platform::setEscapeHandler([this](HDC, int request, char* output, int) {
            if (request != 0x20003)
                return 0;
            const DWORD id = jobId_;
            std::memcpy(output, &id, sizeof id);
            return 1;
        });
    }
    ~PluginsTest() override { platform::setEscapeHandler({}); }

    // In the user's folder, which goes before the package.
    void setList(std::string_view text,
                 const WideStrings& folders = {u"folder\\tester", u"folder\\refuse",
                                               u"folder\\silent", u"folder\\throw"}) {
        setDirectory(printerName_, u"folder");
        for (const std::u16string& folder : folders)
            writeFileLocked(u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\" + folder +
                                u"\\metadata\\config\\hookmodules.json",
                            {text.begin(), text.end()});
    }

    void setSpooling(bool on) {
        const std::string customisation =
            std::string(R"(<rcf version="1.0"><devicesettings independent="yes">)") +
            R"(<item name="emfspool" value=")" + (on ? "on" : "off") +
            R"("/></devicesettings></rcf>)";
        const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
        PrinterDataStore(printer.get(), nullptr)
            .setBytes(u"UI_Customize", {customisation.begin(), customisation.end()},
                      u"capsdb_scope");
    }

    INT documentEvent(INT event, const void* input = nullptr, ULONG size = 0) {
        return CALL(DrvDocumentEvent)(printer_, deviceContext_, event, size,
                                      const_cast<void*>(input), 0, nullptr);
    }
    void startDocument() {
        EXPECT_EQ(documentEvent(DOCUMENTEVENT_STARTDOCPRE), DOCUMENTEVENT_SUCCESS);
        EXPECT_EQ(documentEvent(DOCUMENTEVENT_STARTDOCPOST, &jobId_, sizeof jobId_),
                  DOCUMENTEVENT_SUCCESS);
    }
    void endDocument() {
        EXPECT_EQ(documentEvent(DOCUMENTEVENT_ENDDOCPRE), DOCUMENTEVENT_SUCCESS);
        EXPECT_EQ(documentEvent(DOCUMENTEVENT_ENDDOCPOST), DOCUMENTEVENT_SUCCESS);
    }
    // What the plug-in was called for since the last question.
    static std::string log() {
        Bytes bytes;
        readFileLocked(u"C:\\plugin.log", bytes);
        DeleteFileW(u"C:\\plugin.log");
        return {bytes.begin(), bytes.end()};
    }
    void setJobSettings(const std::u16string& job, std::string_view text) {
        const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
        const auto translator = Encrypt::create(module_);
        CriticalSection lock;
        lock.initialize();
        Bytes stream;
        compressBuffer({text.begin(), text.end()}, stream);
        EXPECT_TRUE(RegistryBriselStorage(
                        makeJobCodeOwner({module_, &lock, printer.get()}, translator.get()))
                        .setTemporaryData(job + u"_ui", stream));
        lock.destroy();
    }
    static std::size_t storedValues() {
        WideStrings names;
        listRegistryValueNames(HKEY_CURRENT_USER,
                               u"SOFTWARE\\MORVA\\JOBCODEv2\\Lumbex Printer Driver", names);
        return names.size();
    }

    DWORD jobId_ = 12;
    HDC deviceContext_ = reinterpret_cast<HDC>(0x1234);
};

TEST_F(PluginsTest, KnowWhenTheDriverComesAndGoes) {
    // The driver's own folder: there is no printer yet.
    setList(R"({"hooks":[{"hookname":"job","filename":"jobplugin.dll","support":["uievent"]}]})",
            {u""});
    std::u16string name = u"Lumbex Printer Driver";
    DRIVER_INFO_1W info{name.data()};
    for (const auto& [event, told] : {std::pair{DRIVER_EVENT_INITIALIZE, "driverinstall"},
                                      std::pair{DRIVER_EVENT_DELETE, "driveruninstall"}}) {
        EXPECT_TRUE(CALL(DrvDriverEvent)(event, 1, reinterpret_cast<BYTE*>(&info), 0));
        EXPECT_EQ(log(), std::string("begin\n") + told + "\nend\n");
    }
}

TEST_F(PluginsTest, ForceSettingsOfOneJob) {
    startDocument();
    EXPECT_EQ(log(), "begin\nstartdocpre copies=1\nstartdocpost copies=1\nend\n");
    EXPECT_NE(storedValues(), 0u);
    endDocument();
    EXPECT_EQ(log(), "begin\nenddocpre copies=7\nend\nbegin\nenddocpost copies=7\nend\n");
    EXPECT_EQ(storedValues(), 0u);
}

TEST_F(PluginsTest, LeaveTheirDataToTheRendererOfASpooledDocument) {
    setSpooling(true);
    startDocument();
    endDocument();
    EXPECT_EQ(log(),
              "begin\nstartdocpre copies=1\nstartdocpost copies=1\nend\n"
              "begin\nenddocpre copies=1\nend\nbegin\nenddocpost copies=1\nend\n");
    EXPECT_EQ(storedValues(), 2u);
}

TEST_F(PluginsTest, AnAbortedJobLeavesNothingForTheNext) {
    // With and without a word about its end.
    for (const bool told : {true, false}) {
        startDocument();
        if (told) {
            EXPECT_EQ(documentEvent(DOCUMENTEVENT_ABORTDOC), DOCUMENTEVENT_SUCCESS);
            EXPECT_EQ(storedValues(), 0u);
        }
        log();
        ++jobId_;
        startDocument();
        EXPECT_EQ(log(), "begin\nstartdocpre copies=1\nstartdocpost copies=1\nend\n");
        endDocument();
        log();
        EXPECT_EQ(storedValues(), 0u);
    }
    // The next one's beginning wasn't told.
    startDocument();
    log();
    ++jobId_;
    documentEvent(DOCUMENTEVENT_STARTDOCPOST, &jobId_, sizeof jobId_);
    EXPECT_EQ(log(), "begin\nstartdocpost copies=1\nend\n");
    endDocument();
    log();
    EXPECT_EQ(storedValues(), 0u);
    // A start that came to nothing.
    documentEvent(DOCUMENTEVENT_STARTDOCPRE);
    startDocument();
    endDocument();
    EXPECT_EQ(storedValues(), 0u);
}

TEST_F(PluginsTest, StartsThatCameToNothingAreNotKept) {
    const auto count = [](const std::string& text, std::string_view line) {
        std::istringstream lines(text);
        return std::count(std::istream_iterator<std::string>(lines), {}, line);
    };
    const auto start = [&](ULONG_PTR deviceContext) {
        deviceContext_ = reinterpret_cast<HDC>(deviceContext);
        documentEvent(DOCUMENTEVENT_STARTDOCPRE);
    };
    start(1);
    EXPECT_EQ(count(log(), "end"), 0);
    documentEvent(DOCUMENTEVENT_DELETEDC);
    EXPECT_EQ(log(), "end\n");
    // Nor when the end of the device context isn't told.
    constexpr int starts = 40;
    for (int i = 1; i <= starts; ++i)
        start(i);
    const std::string calls = log();
    EXPECT_EQ(count(calls, "begin"), starts);
    EXPECT_GE(count(calls, "end"), starts / 2);
    // The last one still has its turn.
    documentEvent(DOCUMENTEVENT_STARTDOCPOST, &jobId_, sizeof jobId_);
    EXPECT_EQ(log(), "startdocpost copies=1\nend\n");
}

TEST_F(PluginsTest, AJobThatNeverEndedLeavesNothingForOneOfItsNumber) {
    platform::setProcessUser(u"silent");
    setJobSettings(u"12", R"({"copies":"7"})");
    startDocument();
    endDocument();
    EXPECT_EQ(log(),
              "begin\nstartdocpre copies=1\nstartdocpost copies=1\nend\n"
              "begin\nenddocpre copies=1\nend\nbegin\nenddocpost copies=1\nend\n");
}

TEST_F(PluginsTest, MessageBoxesOfPagesAreTheSheetsOwn) {
    std::filesystem::copy(builtFolder() / "jobplugin.dll", rootFolder() + "/c/driver/gui.dll");
    WritePrivateProfileStringW(u"ui_scope", u"GUI_DllName", u"gui.dll",
                               u"C:\\driver\\lumbexcl.ini");
    const auto sheets = DllFile::create(u"C:\\driver\\gui.dll", false);
    ULONG size;
    static_cast<ImportSlot*>(
        ImageDirectoryEntryToData(sheets->module(), TRUE, IMAGE_DIRECTORY_ENTRY_IMPORT, &size))
        ->function =
        reinterpret_cast<FARPROC>(+[](HWND, LPCWSTR, LPCWSTR, UINT) -> int { return IDYES; });
    platform::setMessageBoxHandler([](const auto&) { return IDNO; });

    const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
    CriticalSection lock;
    lock.initialize();
    {
        const DriverContext context(anyCall);
        const auto modules = HookModuleList::create({module_, &lock, printer.get()}, &context);
        ASSERT_TRUE(modules);
        GuiHookSetting(*modules).callFunction302(u"job", u"", nullptr, nullptr, false);
        EXPECT_EQ(log(), "begin\nyes\n");
        // Beside a sheet, the plug-in asks as everybody does.
        modules->find(u"job")->call(302, u"", HWND{}, static_cast<MetaDataIF*>(nullptr),
                                    static_cast<DWORD*>(nullptr), DWORD{});
        EXPECT_EQ(log(), "no\n");
    }
    lock.destroy();
    log();
}

TEST_F(PluginsTest, OneThatFailsIsNotAskedAgain) {
    platform::setProcessUser(u"refuse");
    startDocument();
    EXPECT_EQ(log(), "begin\nstartdocpre copies=1\nend\n");
    endDocument();
    EXPECT_EQ(log(), "begin\nenddocpre copies=1\nend\nbegin\nenddocpost copies=1\nend\n");
}

TEST_F(PluginsTest, OneThatThrowsAtItsEndLeavesTheHostAlone) {
    platform::setProcessUser(u"throw");
    startDocument();
    EXPECT_EQ(log(), "begin\nstartdocpre copies=1\nstartdocpost copies=1\nend\n");
}

TEST_F(PluginsTest, AListOfRubbishHasNoPlugins) {
    for (const char* list : {"", "{}", "[]", "no JSON", R"({"hooks":[{}, 3, {"hookname":"x"}]})"}) {
        setList(list);
        startDocument();
        endDocument();
        EXPECT_EQ(log(), "") << list;
    }
}

TEST_F(PluginsTest, DocumentsAskOnlyWhereTheUserIsAsked) {
    EXPECT_EQ(documentEvent(DOCUMENTEVENT_CREATEDCPRE), DOCUMENTEVENT_UNSUPPORTED);
    const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
    PrinterDataStore(printer.get(), nullptr).setDword(u"EnableUiPopup", 1, u"common_scope");
    EXPECT_EQ(documentEvent(DOCUMENTEVENT_CREATEDCPRE), DOCUMENTEVENT_SUCCESS);

    struct {
        DOCEVENT_FILTER filter;
        DWORD more[3];
    } events{};
    const auto query = [&](UINT room) {
        events = {};
        events.filter.cElementsAllocated = room;
        CALL(DrvDocumentEvent)
        (printer_, deviceContext_, DOCUMENTEVENT_QUERYFILTER, 0, nullptr, sizeof events, &events);
    };
    query(3);
    EXPECT_EQ(events.filter.cElementsNeeded, 4u);
    EXPECT_EQ(events.filter.cElementsReturned, 0u);
    query(4);
    EXPECT_EQ(events.filter.cElementsReturned, 4u);
    EXPECT_EQ(events.filter.aDocEventCall[0], DWORD{DOCUMENTEVENT_CREATEDCPRE});
}

}  // namespace
