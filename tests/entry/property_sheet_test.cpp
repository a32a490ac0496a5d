// Property sheets from their begin to their end, with a stand-in for lumbexug.
#include <gmock/gmock.h>
#include <platform/control.h>
#include <winreg.h>

#include <filesystem>

#include "devmode/record/devmode_access.h"
#include "entry/sheets/gui_exports.h"
#include "entry/sheets/property_sheets.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/registry.h"
#include "printer_interface_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// One call to sheetFunction, without its handle. The defaulted comparison lets ElementsAre match
// whole calls in their order.
struct SheetCall {
    UINT function;
    LPARAM parameter1;
    LPARAM parameter2;
    bool operator==(const SheetCall&) const = default;
};

// What the stand-in was given and what it does.
struct StandIn {
    // Plain numbers in place of page handles. Nothing here dereferences them; the tests only
    // recognise them again in sheetCalls.
    std::vector<HPROPSHEETPAGE> pages{reinterpret_cast<HPROPSHEETPAGE>(11),
                                      reinterpret_cast<HPROPSHEETPAGE>(12)};
    // Counts from zero, so 1 means the second page, the one with handle 12.
    DWORD startPage = 1;
    bool fails = false;
    MetaDataIF* settings = nullptr;
    // Neither TRUE nor FALSE, so that a test can tell a value the driver passed from no call at
    // all.
    BOOL deviceSheet = -1;
    GuiCallback callback = nullptr;
    LiteDelegateIF* context = nullptr;
    // Sessions now open: createProperty adds one when it succeeds, destroyProperty takes one away.
    int sessions = 0;
    int autoConfigurations = 0;
    std::vector<SheetCall> sheetCalls;
};
// The exported functions have no parameter that leads to the fixture, so they reach it through
// this pointer. Each fixture sets it to its own gui_ before the driver can call them.
StandIn* standIn = nullptr;

HPROPSHEETPAGE* createProperty(MetaDataIF* settings, BOOL deviceSheet, PrinterHandle*,
                               CriticalSection*, GuiCallback callback, LiteDelegateIF* context,
                               DWORD* pageCount, DWORD* startPage, GuiObjects_S** session) {
    standIn->settings = settings;
    standIn->deviceSheet = deviceSheet;
    standIn->callback = callback;
    standIn->context = context;
    *session = reinterpret_cast<GuiObjects_S*>(standIn);
    // The session is already filled in here, so the driver has to judge by the null answer. If it
    // destroyed this session all the same, the count would drop to -1 and the fixture's destructor
    // would report it.
    if (standIn->fails)
        return nullptr;
    ++standIn->sessions;
    *pageCount = static_cast<DWORD>(standIn->pages.size());
    *startPage = standIn->startPage;
    // Never null, even without pages.
    standIn->pages.reserve(1);
    return standIn->pages.data();
}

void destroyProperty(GuiObjects_S* session) {
    EXPECT_EQ(session, reinterpret_cast<GuiObjects_S*>(standIn));
    --standIn->sessions;
}

void autoConfig(MetaDataIF*, GuiObjects_S*, GuiCallback, LiteDelegateIF*) {
    ++standIn->autoConfigurations;
}

// Answers handles that differ from the pages.
LONG_PTR CALLBACK sheetFunction(HANDLE, UINT function, LPARAM parameter1, LPARAM parameter2) {
    standIn->sheetCalls.push_back({function, parameter1, parameter2});
    // Page 12 becomes 112. A driver that named its start page by the page handle instead of the
    // handle answered here would show up as 12.
    return parameter1 + 100;
}

class PropertySheetTest : public PrinterInterfaceTest {
protected:
    PropertySheetTest() {
        standIn = &gui_;
        // Message boxes are answered with OK at once and their texts kept, so no test waits for a
        // user.
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& box) {
            boxes_.push_back(box.text);
            return IDOK;
        });
        // The exports are tied to the full path of the library, so a driver loaded from another
        // folder doesn't find them there.
        platform::setModuleExports(guiPath_, guiExports());
        info_.hComPropSheet = reinterpret_cast<HANDLE>(5);
        info_.pfnComPropSheet = sheetFunction;
        info_.lParamInit = reinterpret_cast<LPARAM>(&document_);
        document_.hPrinter = device_.hPrinter = printer_;
        document_.pdmOut = &output_.dmPublic;
        document_.fMode = DM_IN_PROMPT;
    }
    ~PropertySheetTest() override {
        // Each session that began must have been destroyed by the end of the test, also those of
        // sheets that failed.
        EXPECT_EQ(gui_.sessions, 0);
        platform::setModuleExports(guiPath_, {});
    }

    static platform::ModuleExports guiExports() {
        return {{"CreateProperty", reinterpret_cast<FARPROC>(createProperty)},
                {"DestroyProperty", reinterpret_cast<FARPROC>(destroyProperty)},
                {"AutoConfig", reinterpret_cast<FARPROC>(autoConfig)}};
    }
    // The same driver, installed without lumbexug. Answers its folder.
    std::filesystem::path installWithoutGui() {
        namespace fs = std::filesystem;
        // The folder that the driver sees as C:\driver.
        const fs::path folder = rootFolder() + "/c/driver";
        fs::create_directories(folder);
        // Links everything beside the test program whose name starts with lumbex, save
        // lumbexug.dll. As these are links, a test may rename them without touching the built
        // files.
        for (const auto& file :
             fs::directory_iterator(fs::read_symlink("/proc/self/exe").parent_path()))
            if (file.path().filename().string().starts_with("lumbex") &&
                file.path().filename() != "lumbexug.dll")
                fs::create_symlink(file.path(), folder / file.path().filename());
        // The driver loaded so far is released before the one from the new folder takes its place
        // in module_.
        FreeLibrary(module_);
        module_ = LoadLibraryW(u"C:\\driver\\lumbexui.dll");
        EXPECT_TRUE(module_);
        return folder;
    }

    LONG documentSheet(WORD reason) {
        info_.Reason = reason;
        // Set on each call, because document and device sheets share info_ and a test may use
        // both.
        info_.lParamInit = reinterpret_cast<LPARAM>(&document_);
        return CALL(DrvDocumentPropertySheets)(&info_, 0);
    }
    LONG deviceSheet(WORD reason) {
        info_.Reason = reason;
        info_.lParamInit = reinterpret_cast<LPARAM>(&device_);
        return CALL(DrvDevicePropertySheets)(&info_, 0);
    }
    LONG sheet(bool isDevice, WORD reason) {
        return isDevice ? deviceSheet(reason) : documentSheet(reason);
    }
    // While another one is open.
    template <class Change>
    void applyInNewerSheet(bool isDevice, Change change) {
        // The newer sheet overwrites the callback, context and settings in gui_ and the UserData
        // in info_. Without these copies the older sheet could be neither applied nor ended
        // afterwards.
        const StandIn older = gui_;
        const PROPSHEETUI_INFO olderInfo = info_;
        // The newer sheet must begin on its own, not with the UserData of the one still open.
        info_.UserData = 0;
        ASSERT_EQ(sheet(isDevice, PROPSHEETUI_REASON_INIT), 1);
        change();
        apply();
        EXPECT_EQ(sheet(isDevice, PROPSHEETUI_REASON_DESTROY), 1);
        // This also puts the session count back to that of the older sheet alone, which its own
        // end then lowers to 0.
        gui_ = older;
        info_ = olderInfo;
    }
    void setItem(const WCHAR* name, const WCHAR* value) {
        // Works on the settings that the driver gave to createProperty, as the pages of lumbexug
        // would. A sheet must have begun before, or settings is null.
        EXPECT_TRUE(gui_.settings->getCapsDB()->SetItemCurrentValue(name, value, 0));
    }
    // As when the device tells that it is another.
    void changeModel(const WCHAR* model) {
        EXPECT_TRUE(gui_.settings->getCapsDB()->ReopenForModel(model));
    }
    std::u16string storedModel() {
        std::u16string model;
        // Opens the printer anew for each question, so the answer is what is stored and not what a
        // sheet still holds.
        PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
            .getString(u"PrinterModelName", model, u"common_scope");
        return model;
    }
    // TRUE applies and FALSE cancels. Both need a sheet that has begun, as the callback is null
    // until then.
    void apply() { gui_.callback(gui_.context, TRUE); }
    void cancel() { gui_.callback(gui_.context, FALSE); }

    const std::u16string guiPath_ = getModuleFolder(nullptr) + u"lumbexug.dll";
    StandIn gui_;
    WideStrings boxes_;
    PROPSHEETUI_INFO info_{};
    DOCUMENTPROPERTYHEADER document_{};
    DEVICEPROPERTYHEADER device_{};
    // Zeroed, so a dmSize that is still 0 proves that no settings were written.
    DrvDevmode_S output_{};
};

// The call by which a sheet tells its host how it ended, for example with CPSUI_OK after a good
// apply.
constexpr SheetCall reported(LONG_PTR result) {
    return {CPSFUNC_SET_RESULT, 0, result};
}

TEST_F(PropertySheetTest, AppliedSettingsReachTheDocument) {
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    EXPECT_EQ(gui_.deviceSheet, FALSE);
    EXPECT_EQ(gui_.autoConfigurations, 0);
    // The pages are added in order and answered with 111 and 112. Start page 1 picks the second
    // answer, hence 112.
    EXPECT_THAT(gui_.sheetCalls, ElementsAre(SheetCall{CPSFUNC_ADD_HPROPSHEETPAGE, 11, 0},
                                             SheetCall{CPSFUNC_ADD_HPROPSHEETPAGE, 12, 0},
                                             SheetCall{CPSFUNC_SET_HSTARTPAGE, 112, 0}));
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_GET_ICON), 1);
    // Drops the calls from the beginning, so that the next check sees only what apply reports.
    gui_.sheetCalls.clear();

    setItem(u"copies", u"4");
    apply();
    EXPECT_TRUE(isSound(output_));
    EXPECT_EQ(output_.dmPublic.dmCopies, 4);
    EXPECT_THAT(gui_.sheetCalls, ElementsAre(reported(CPSUI_OK)));
    // A change made after an apply is lost on cancel, but the apply before it stands: the document
    // keeps 4 copies and the result stays CPSUI_OK.
    setItem(u"copies", u"5");
    cancel();
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(output_.dmPublic.dmCopies, 4);
    EXPECT_EQ(info_.Result, ULONG_PTR{CPSUI_OK});
    EXPECT_EQ(info_.UserData, 0u);
    // The first end set UserData to 0, so a second one finds no sheet and is refused.
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), -1);
}

TEST_F(PropertySheetTest, CancelledSettingsAreGone) {
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    setItem(u"copies", u"4");
    cancel();
    // Cleared after the cancel, so the CPSUI_CANCEL expected below must come from the end of the
    // sheet.
    gui_.sheetCalls.clear();
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_THAT(gui_.sheetCalls, ElementsAre(reported(CPSUI_CANCEL)));
    EXPECT_EQ(output_.dmPublic.dmSize, 0);
}

TEST_F(PropertySheetTest, ASheetThatCouldNotSaveIsNoSuccess) {
    // Without a place for the output, the apply has to fail.
    document_.pdmOut = nullptr;
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    gui_.sheetCalls.clear();
    apply();
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);
    // The first report comes from the failed apply, the second from the end of the sheet, which
    // must not turn it into a success. Only one message box appears for both.
    EXPECT_THAT(gui_.sheetCalls, ElementsAre(reported(CPSUI_CANCEL), reported(CPSUI_CANCEL)));
    EXPECT_THAT(boxes_,
                ElementsAre(u"The settings could not be saved. Perhaps you lack the rights, "
                            u"or the disk is full."));
}

TEST_F(PropertySheetTest, ADocumentSheetStartsWithTheGivenSettings) {
    DrvDevmode_S input = defaultDevmode(printer_);
    // Differs from the usual single copy, so a sheet that ignored pdmIn would be noticed.
    input.dmPublic.dmCopies = 6;
    document_.pdmIn = &input.dmPublic;
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    EXPECT_EQ(getItemCurrentValueString(gui_.settings->getCapsDB(), u"copies"), u"6");
    // Closed without a word, it keeps what is set.
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(output_.dmPublic.dmCopies, 6);
}

TEST_F(PropertySheetTest, ADeviceSheetAsksTheDevice) {
    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    EXPECT_EQ(gui_.deviceSheet, TRUE);
    // A device sheet runs AutoConfig once as it begins; the document sheet above doesn't.
    EXPECT_EQ(gui_.autoConfigurations, 1);
    apply();
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(info_.Result, ULONG_PTR{CPSUI_OK});
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_BEFORE_INIT), -1);
    // Without a PROPSHEETUI_INFO the call is refused, whether or not it brings a device header.
    EXPECT_EQ(CALL(DrvDevicePropertySheets)(nullptr, reinterpret_cast<LPARAM>(&device_)), -1);
    EXPECT_EQ(CALL(DrvDevicePropertySheets)(nullptr, 0), -1);
}

TEST_F(PropertySheetTest, ForAnotherModelTheAppliedSettingsBecomeThePrintersDefault) {
    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    setItem(u"copies", u"4");
    apply();
    // With the model unchanged, applying copies in a device sheet leaves the printer's default at
    // 1. Only after the change of model does the same step bring it to 4.
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmCopies, 1);
    changeModel(u"MORVA P 3100");
    setItem(u"copies", u"4");
    apply();
    EXPECT_EQ(storedModel(), u"MORVA P 3100");
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
    const DrvDevmode_S devmode = defaultDevmode(printer_);
    EXPECT_EQ(devmode.dmPublic.dmCopies, 4);
    EXPECT_TRUE(isSound(devmode));
}

// Pop-ups before printing begin with the login name of who prints.
TEST_F(PropertySheetTest, AnAdministratorsNameAndPoliciesAreNotEverybodys) {
    // The administrator has three things of his own here: his login name, which the pop-up puts
    // into userid, and policies for 2 copies and for toner saving. None of them may end up in the
    // printer's default when he changes the printer, since others start from it.
    setModel(printerName_, u"MORVA P 3100");
    constexpr std::string_view customisation =
        R"(<rcf version="1.0"><popupbeforeprint type="jobtype">)"
        R"(<item name="userid" defaultstring="loginname"/></popupbeforeprint></rcf>)";
    const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
    PrinterDataStore data(printer.get(), nullptr);
    data.setBytes(u"UI_Customize", {customisation.begin(), customisation.end()}, u"capsdb_scope");
    data.setDword(u"DriverType", 2, u"common_scope");
    platform::setProcessUser(u"admin");
    const std::u16string policies = u"Software\\Policies\\Morva\\MORVA_DRV";
    for (const auto& [item, value] : {std::pair(u"copies", u"2"), {u"tonersaving", u"on"}})
        writeRegistryString(HKEY_CURRENT_USER, policies + u"\\Settings", item, value);
    // This is a value named Settings in the policies key, next to the subkey of the same name that
    // holds the items.
    writeRegistryDword(HKEY_CURRENT_USER, policies, u"Settings", 1);

    // Switches to another user and leaves it so. Whoever goes on as administrator has to set the
    // process user again, as changePrinter and the loop below do.
    const auto expectOwnSettings = [&] {
        platform::setProcessUser(u"anna");
        const DrvDevmode_S document = defaultDevmode(printer_);
        const auto settings = DevmodeAccess::create(&document.dmPublic);
        EXPECT_EQ(settings->getValue(u"userid"), u"anna");
        EXPECT_EQ(settings->getValue(u"tonersaving"), u"off");
        EXPECT_EQ(document.dmPublic.dmCopies, 1);
    };
    const auto changePrinter = [&](auto change) {
        platform::setProcessUser(u"admin");
        // A new sheet must not begin with a UserData left from before.
        info_.UserData = 0;
        ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
        change();
        apply();
        EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
        expectOwnSettings();
    };
    changePrinter([&] { changeModel(u"MORVA M 4520MF"); });
    // The large tray is chosen for documents, too.
    changePrinter([&] {
        setItem(u"acc_tray3", u"on");
        setItem(u"acc_largecapacitytray", u"on");
    });
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmDefaultSource, 11);

    // The driver's own default, made by either account and set as the printer's global default
    // through level 8, must be just as free of personal values.
    for (const WCHAR* const user : {u"SYSTEM", u"admin"}) {
        platform::setProcessUser(user);
        DrvDevmode_S driverDefault{};
        // Goes in as the size of the buffer, which the conversion needs to know before it writes.
        LONG size = sizeof driverDefault;
        EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(), nullptr, &driverDefault.dmPublic,
                                            &size, CDM_DRIVER_DEFAULT));
        PRINTER_INFO_8W information{&driverDefault.dmPublic};
        EXPECT_TRUE(SetPrinterW(printer_, 8, reinterpret_cast<BYTE*>(&information), 0));
        expectOwnSettings();
    }
}

// A newer sheet opens, changes one item and closes while the older one is open. The older sheet
// still holds the former value of that item, so storing everything it holds would undo the newer
// change.
TEST_F(PropertySheetTest, AnOlderSheetStoresOnlyWhatWasChangedInIt) {
    const struct {
        bool isDevice;
        std::pair<const WCHAR*, const WCHAR*> newer, older;
    } cases[] = {
        {true, {u"acc_tray3", u"on"}, {u"memory", u"4096mb"}},
        {false, {u"usercode", u"1234"}, {u"billingcode", u"77"}},
    };
    setDirectory(printerName_, u"office");
    for (const auto& [isDevice, newer, older] : cases) {
        ASSERT_EQ(sheet(isDevice, PROPSHEETUI_REASON_INIT), 1);
        applyInNewerSheet(isDevice, [&] { setItem(newer.first, newer.second); });
        // Applied without a change of its own, the older sheet must leave the newer value alone.
        // The next apply may then add only its own item.
        apply();
        setItem(older.first, older.second);
        apply();
        EXPECT_EQ(sheet(isDevice, PROPSHEETUI_REASON_DESTROY), 1);

        // A fresh sheet reads what was stored; it must show both changes, for devices for instance
        // acc_tray3 as on and memory as 4096mb.
        ASSERT_EQ(sheet(isDevice, PROPSHEETUI_REASON_INIT), 1);
        for (const auto& [item, value] : {newer, older})
            EXPECT_EQ(getItemCurrentValueString(gui_.settings->getCapsDB(), item), value);
        cancel();
        EXPECT_EQ(sheet(isDevice, PROPSHEETUI_REASON_DESTROY), 1);
    }
}

TEST_F(PropertySheetTest, WhatAnUpgradeLearnsMeanwhileTakesNoChangeAway) {
    setDirectory(printerName_, u"office");
    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    setItem(u"memory", u"4096mb");
    apply();
    const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
    PrinterDataStore data(printer.get(), nullptr);
    // The settings stored by the first apply are put back as if an upgrade had learnt them from
    // the device. They know of the memory but not of acc_tray3, so taking them over after the
    // second apply would lose the tray.
    Bytes learnt;
    ASSERT_TRUE(data.getBinary(u"Device_Settings", learnt, u"ui_scope"));
    data.setBytes(u"Upgrade_Bidi_Settings", learnt, u"ui_scope");
    data.setStringValue(u"Upgrade_Bidi_ModelName", storedModel(), u"common_scope");
    data.setDword(u"Upgrade_Bidi_Worked", 1, u"common_scope");
    setItem(u"acc_tray3", u"on");
    apply();
    cancel();
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);

    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    EXPECT_EQ(getItemCurrentValueString(gui_.settings->getCapsDB(), u"acc_tray3"), u"on");
    cancel();
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
}

TEST_F(PropertySheetTest, AnOlderSheetLeavesTheNewModel) {
    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    // The older sheet still has the former model. Its apply, with nothing changed in it, must not
    // write that model back.
    applyInNewerSheet(true, [&] { changeModel(u"MORVA P 3100"); });
    apply();
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(storedModel(), u"MORVA P 3100");
}

TEST_F(PropertySheetTest, TheNextApplyMakesUpForOneThatFailed) {
    const auto archive = installWithoutGui() / "lumbexui.cfz";
    const std::u16string guiPath = u"C:\\driver\\lumbexug.dll";
    platform::setModuleExports(guiPath, guiExports());
    ASSERT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), 1);
    changeModel(u"MORVA P 3100");
    setItem(u"copies", u"4");
    // With the archive out of reach, the apply for the new model fails.
    rename(archive, archive.string() + ".away");
    apply();
    EXPECT_EQ(gui_.sheetCalls.back(), reported(CPSUI_CANCEL));
    rename(archive.string() + ".away", archive);
    // Nothing is changed between the two applies. The second succeeds only if the failed one
    // didn't count the changes as stored, and the 4 copies then reach the printer's default.
    apply();
    EXPECT_EQ(gui_.sheetCalls.back(), reported(CPSUI_OK));
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmCopies, 4);
    platform::setModuleExports(guiPath, {});
}

TEST_F(PropertySheetTest, ASheetWithoutPagesFails) {
    // createProperty now answers an array with a count of 0 and opens a session. The driver must
    // refuse the sheet and still destroy that session.
    gui_.pages.clear();
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), -1);
    EXPECT_EQ(gui_.sessions, 0);
    // Now the answer is null and no session is counted, so there is nothing to destroy.
    gui_.fails = true;
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), -1);
    EXPECT_EQ(deviceSheet(PROPSHEETUI_REASON_INIT), -1);
    // The device sheet must not run AutoConfig once its creation has failed.
    EXPECT_EQ(gui_.autoConfigurations, 0);
    EXPECT_THAT(gui_.sheetCalls, IsEmpty());
    EXPECT_EQ(info_.UserData, 0u);
}

TEST_F(PropertySheetTest, TheHostCanBeTold) {
    struct Host {
        int applied = 0;
    } host;
    // The host passes its hooks through UserData, and its own address as the context that the hook
    // gets back. The lambda captures nothing, so it converts to a plain function pointer.
    PresetHooks hooks{reinterpret_cast<ULONG_PTR>(&host),
                      [](ULONG_PTR context) { ++reinterpret_cast<Host*>(context)->applied; },
                      nullptr};
    info_.UserData = reinterpret_cast<ULONG_PTR>(&hooks);
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    // The beginning replaces the hooks in UserData with the sheet's own value, which later calls
    // rely on.
    EXPECT_NE(info_.UserData, reinterpret_cast<ULONG_PTR>(&hooks));
    apply();
    EXPECT_EQ(host.applied, 1);
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);

    // What the host gave is not taken for a sheet that never began.
    info_.UserData = reinterpret_cast<ULONG_PTR>(&hooks);
    gui_.fails = true;
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), -1);
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), -1);
}

TEST_F(PropertySheetTest, WithoutPagesOfItsOwnTheDriverShowsAnOptionTree) {
    installWithoutGui();
    ASSERT_EQ(documentSheet(PROPSHEETUI_REASON_INIT), 1);
    // A single call adds the whole tree, in place of one call for each page.
    ASSERT_EQ(gui_.sheetCalls.size(), 1u);
    EXPECT_EQ(gui_.sheetCalls[0].function, CPSFUNC_ADD_PCOMPROPSHEETUIW);
    // The tree is used after the beginning has returned, so the driver has to keep it alive while
    // the sheet is open.
    auto& tree = *reinterpret_cast<COMPROPSHEETUI*>(gui_.sheetCalls[0].parameter1);
    EXPECT_GT(tree.cOptItem, 0);
    CPSUICBPARAM event{};
    // The callback finds its sheet through this value, so an event has to carry the one from the
    // tree.
    event.UserData = tree.UserData;
    event.Reason = CPSUICB_REASON_APPLYNOW;
    tree.pfnCallBack(&event);
    EXPECT_TRUE(isSound(output_));
    EXPECT_EQ(documentSheet(PROPSHEETUI_REASON_DESTROY), 1);
    EXPECT_EQ(info_.Result, ULONG_PTR{CPSUI_OK});
}

}  // namespace
