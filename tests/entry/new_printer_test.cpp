// What a new printer takes over: from the package, from a set-up program and from the
// administrator.
#include <aclapi.h>
#include <fileapi.h>
#include <gmock/gmock.h>
#include <platform/control.h>
#include <winbase.h>
#include <winerror.h>
#include <winreg.h>
#include <winspool.h>

#include <thread>

#include "devmode/record/personal_data.h"
#include "driver_folder_fixture.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/registry.h"
#include "foundation/system/environment.h"
#include "foundation/text/text_conversion.h"
#include "services/job_codes/stored_bytes.h"
#include "services/record/stream_access.h"
#include "support/opened_settings.h"
#include "support/test_package.h"

namespace {

// Initialises printers from the files that a package, a set-up program or a former driver leaves,
// and checks what various users then find. Files of the package are put in place before
// loadDriver; mpdinstv.ini and the files it names only have to be there when a printer is
// initialised. Preferences reads and stores settings as a property sheet does, jobCode gives what
// a print job would take, and text and number look at the printer's data. The tests change
// printerName_ and the process user between these steps, and each helper uses what is set at the
// time of its call.
class NewPrinterTest : public DriverFolderTest {
protected:
    static void write(const std::u16string& path, std::string_view text) {
        ASSERT_TRUE(writeFileLocked(path, {text.begin(), text.end()}));
    }
    BOOL initialise() {
        return CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_INITIALIZE, 0, 0);
    }
    // As the spooler's account, whatever the process is.
    void initialise(const std::u16string& user) {
        // The user from before is put back, so a test can go on as the same person after the
        // spooler's account had its turn.
        const std::u16string before = getProcessUserName();
        platform::setProcessUser(user);
        EXPECT_TRUE(initialise());
        platform::setProcessUser(before);
    }

    // The printing preferences as the present user finds them.
    class Preferences {
    public:
        // By default it stands for the sheet that edits the user's own defaults. Tests pass 0 to
        // see the same settings as a document's sheet does.
        explicit Preferences(NewPrinterTest& test, DWORD callFlags = userDefaultCall)
            : printer_(openPrinter(test.printerName_)),
              settings_(test.module_, test.printerName_,
                        propertySheetCall | callFlags | spoolerQueryCall),
              devmode_(test.defaultDevmode(printer_)) {
            // Both streams have to be switched on before deserialize, which otherwise would not
            // take the stored settings and job codes into account.
            settings_.validation().useRegistoryStream();
            settings_.validation().useJobcodeStream();
            EXPECT_TRUE(settings_.validation().deserialize(&devmode_.dmPublic, &devmode_));
        }
        ~Preferences() { ClosePrinter(printer_); }

        // Values are joined by one space, but an empty one at the start adds none. So "off"
        // followed by an empty name gives "off ", and two empty values give an empty text.
        std::u16string values(const WideStrings& items) {
            std::u16string values;
            for (const std::u16string& item : items)
                values += (values.empty() ? u"" : u" ") + settings_.value(item.c_str());
            return values;
        }
        // As a document's sheet does it.
        void confirm() {
            // A document's sheet must not write the settings that are kept for the printer, so
            // their stream is left out.
            settings_.validation().skipRegistoryStream();
            EXPECT_TRUE(settings_.validation().serialize());
        }
        void apply(const ItemValues& values) {
            for (const auto& [item, value] : values)
                EXPECT_TRUE(settings_.set(item.c_str(), value));
            // The values have to be in devmode_ before it is handed to SetPrinterW. Level 9 stores
            // it as the default of the present user and leaves the other users alone.
            confirm();
            const PRINTER_INFO_9W info{&devmode_.dmPublic};
            EXPECT_TRUE(SetPrinterW(printer_, 9, reinterpret_cast<const BYTE*>(&info), 0));
        }

    private:
        // Has to stand before devmode_, which is made from this handle.
        HANDLE printer_;
        OpenedSettings settings_;
        DrvDevmode_S devmode_;
    };
    // As a print job of the present user takes it.
    ItemValues jobCode() {
        const auto translator = Encrypt::create(module_);
        const auto printer = PrinterHandle::create(printerName_.c_str(), 0, 0);
        const DriverContext context(anyCall | spoolerQueryCall);
        // A lock of its own stands in for the driver's. It is destroyed after the PersonalData
        // that used it is gone.
        CriticalSection lock;
        lock.initialize();
        Bytes code;
        EXPECT_TRUE(
            PersonalData::create({module_, &lock, printer.get()}, translator.get(), &context)
                ->getCurrentJobCode(code));
        lock.destroy();
        return readStream(code);
    }
    PrinterDataStore data() { return {handle_.get(), nullptr}; }
    // Gives an empty text for a missing value as well. Where the difference matters, the tests ask
    // hasValue.
    std::u16string text(const WCHAR* name, const WCHAR* scope) {
        std::u16string value;
        data().getString(name, value, scope);
        return value;
    }
    // A missing value also reads as 0, so a test that expects 0 has to have seen another number
    // before or ask hasValue.
    DWORD number(const WCHAR* name, const WCHAR* scope) {
        DWORD value = 0;
        data().getDword(name, value, scope);
        return value;
    }

    // Stays with the printer that printerName_ named at the start. A test that moves on to another
    // printer has to open this anew before it uses data, text or number.
    std::unique_ptr<PrinterHandle> handle_ = PrinterHandle::create(printerName_.c_str(), 1, 0);
};

TEST_F(NewPrinterTest, ThePackageListsValues) {
    // Entries under "root" go to the empty scope. The section with the driver's name is applied
    // over "common", so Text ends as "two".
    write(u"C:\\driver\\lumbexui.irj", R"({
        "common": {"root": {"Number": ["0x10", "REG_DWORD"]},
                   "ui.scope": {"a.b": ["0102", "REG_BINARY"], "Kept": ["new", "REG_SZ", "",
                                "disable_overwrite"], "Short": ["x"], "Text": ["one", "REG_SZ"]}},
        "Lumbex Printer Driver": {"ui.scope": {"Text": ["two", "REG_SZ"]}}})");
    // The value is there before the printer is initialised, and "disable_overwrite" in the list
    // must keep it.
    data().setStringValue(u"Kept", u"old", u"ui.scope");
    loadDriver();
    EXPECT_TRUE(initialise());
    // The text "0x10" isn't read as a hexadecimal number and gives 0. The next check tells this
    // from a value that was not written at all.
    EXPECT_EQ(number(u"Number", u""), 0u);
    EXPECT_TRUE(data().hasValue(u"Number", u""));
    Bytes bytes;
    data().getBinary(u"a.b", bytes, u"ui.scope");
    // Each character of "0102" becomes one byte, which gives 0, 1, 0, 2 and not the two bytes 1
    // and 2.
    EXPECT_EQ(bytes, (Bytes{0, 1, 0, 2}));
    EXPECT_EQ(text(u"Kept", u"ui.scope"), u"old");
    EXPECT_EQ(text(u"Text", u"ui.scope"), u"two");
    // The entry has a value but no type, so it is passed over without spoiling the others.
    EXPECT_FALSE(data().hasValue(u"Short", u"ui.scope"));

    DeleteFileW(u"C:\\driver\\lumbexui.irj");
    // Without its list of values the package is incomplete, and the event reports a failure.
    EXPECT_FALSE(initialise());
}

TEST_F(NewPrinterTest, ASetUpProgramLeavesSettings) {
    // The file begins with a byte order mark and a comment, and its section is written in
    // capitals. CustomRegistry stands in that section, so the values checked below arrive only if
    // it is matched to the printer regardless of case.
    write(u"C:\\ProgramData\\mpdinstv.ini",
          "\xEF\xBB\xBF; for the next printer\r\n[OFFICE]\r\nSetUserID = K\xC3\xB6nig\r\n"
          "setauthenticationmode=1\r\nCustomRegistry=C:\\setup.json\r\n"
          "[Lumbex Printer Driver]\r\nSetUserID=other\r\nInstallBidi=off\r\n");
    // Each entry has a value, a type and an encoding. "Flag" comes as a JSON number and "Bytes" in
    // base64, and "Ignored" is no list and must not stop the rest.
    write(u"C:\\setup.json", R"({"common": {"root": {"Flag": [1, "REG_DWORD", ""]},
        "ui_scope": {"Bytes": ["AQI=", "REG_BINARY", "base64"], "Ignored": "text"}},
        "Office": {"ui_scope": {"Name": ["B\u00fcro", "REG_SZ", ""]}}})");
    write(u"C:\\driver\\lumbexui.rdj", R"({"ini_list": [{"PrinterModelName": ["A", "B"],
        "LoadDll": "l.dll", "ResDll": "r.dll"}]})");
    loadDriver();
    EXPECT_TRUE(initialise());
    // The file is removed once its contents are taken over.
    EXPECT_FALSE(fileExistsLocked(u"C:\\ProgramData\\mpdinstv.ini"));
    EXPECT_EQ(number(u"Flag", u""), 1u);
    EXPECT_TRUE(data().hasValue(u"Bytes", u"ui_scope"));
    EXPECT_EQ(text(u"Name", u"ui_scope"), u"Büro");
    WCHAR library[MAX_PATH]{};
    // The list gives two models the same libraries, and each gets a section of its own, so the
    // second one is looked up here.
    GetPrivateProfileStringW(u"B", u"ResDll", u"", library, MAX_PATH, u"C:\\Windows\\zandb.ini");
    EXPECT_EQ(std::u16string(library), u"r.dll");
    const std::filesystem::path models = rootFolder() + "/c/Windows/zandb.ini";
    const auto written = std::filesystem::last_write_time(models);
    EXPECT_TRUE(initialise());
    // The second event finds the same models and must not write the file again, which its time of
    // change shows.
    EXPECT_EQ(std::filesystem::last_write_time(models), written);
}

TEST_F(NewPrinterTest, EverybodySeesWhatASetUpProgramSets) {
    loadDriver();
    // Writes a file for the printer Office and lets the spooler take it. That the file is gone
    // afterwards shows that all of it was stored.
    const auto setUp = [&](const std::string& keys) {
        write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\n" + keys);
        initialise(u"SYSTEM");
        EXPECT_FALSE(fileExistsLocked(u"C:\\ProgramData\\mpdinstv.ini"));
    };
    setUp("SetUserID=42\nSetOwnerID=Karl\nSetUserCode=1234\n");
    // The spooler asks, too.
    DrvDevmode_S devmode;
    LONG size = sizeof devmode;
    // The system's account asks for a default DEVMODE before any user does. This must not leave
    // anything that hides the installed values from the users below.
    platform::setProcessUser(u"SYSTEM");
    EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(), nullptr, &devmode.dmPublic, &size,
                                        CDM_DRIVER_DEFAULT));
    platform::setProcessUser(u"anna");
    EXPECT_EQ(Preferences(*this).values({u"userid", u"username", u"usercode"}), u"42 Karl 1234");

    // Anna now has a name and a code of her own. Another event keeps both, while the user ID,
    // which she never touched, still comes from the installation.
    Preferences(*this).apply({{u"username", u"Anna"}, {u"usercode", u"7"}});
    initialise(u"SYSTEM");
    EXPECT_EQ(Preferences(*this).values({u"userid", u"username", u"usercode"}), u"42 Anna 7");

    // A second set-up file comes later. Anna keeps "Anna" and "7" against it but takes over the
    // login that she never set.
    setUp(
        "SetOwnerID=Berta\nSetAuthenticationMode=1\nSetAuthenticationUserName=b\n"
        "SetAuthenticationNetworkKey=key\n");
    EXPECT_EQ(Preferences(*this).values({u"userid", u"username", u"usercode", u"userauthentication",
                                         u"loginusername", u"driverencryptionkey"}),
              u"42 Anna 7 on b key");
    EXPECT_EQ(Preferences(*this, 0).values({u"username"}), u"Anna");
    platform::setProcessUser(u"bert");
    // Bert has changed nothing, so he gets the new name. The second file has no user code, and the
    // 1234 of the first one stays in force.
    EXPECT_EQ(Preferences(*this, 0).values({u"username", u"usercode"}), u"Berta 1234");
    // The sections were for Office alone, so the other printer has no login and an empty name,
    // which leaves the space at the end.
    printerName_.swap(otherPrinterName_);
    initialise(u"SYSTEM");
    EXPECT_EQ(Preferences(*this).values({u"userauthentication", u"username"}), u"off ");
}

// The first printer that comes takes the set-up program's file along.
TEST_F(NewPrinterTest, ASetUpProgramSetsAllPrintersAtOnce) {
    loadDriver();
    // Changes printerName_ for good, and the Preferences made afterwards refer to this printer.
    const auto initialisePrinter = [&](const std::u16string& name) {
        printerName_ = name;
        initialise(u"SYSTEM");
    };
    const auto userCode = [&](const std::u16string& name) {
        printerName_ = name;
        return Preferences(*this).values({u"usercode"});
    };
    for (const auto& name : {u"Office", u"Workshop", u"Store"}) {
        // The names in the list are plain pointers, so one side has to be a string for the
        // characters to be compared.
        if (name == std::u16string(u"Store")) {
            addTestPrinter(name, u"Lumbex Printer Driver");
            setModel(name, u"MORVA M 4520MF");
        }
        initialisePrinter(name);
    }
    platform::setProcessUser(u"anna");
    printerName_ = u"Store";
    // Anna chooses a code for Store before the set-up file exists. At the end of the test it must
    // still be hers.
    Preferences(*this).apply({{u"usercode", u"7777"}});

    write(u"C:\\setup.rcf", R"(<rcf version="1.0"><featurelock>
        <item name="duplex" fixvalue="longedgeleftortop"/></featurelock></rcf>)");
    write(u"C:\\setup.json", R"({"common": {"gr_scope": {"EnablePopup": [1, "REG_DWORD", ""]},
        "common_scope": {"Customize_Enable": [1, "REG_DWORD", ""]}}})");
    // The section with the driver's name holds for each printer without one of its own. Workshop
    // and Hall override the user code, and Hall doesn't exist yet.
    write(u"C:\\ProgramData\\mpdinstv.ini",
          "[Lumbex Printer Driver]\nSetUserCode=1\ndefaultRCF=C:\\setup.rcf\n"
          "CustomRegistry=C:\\setup.json\n[Workshop]\nSetUserCode=2\n[Hall]\nSetUserCode=3\n");
    // Only Office is initialised while the files are there. The other printers have to get their
    // values from what the driver kept, as the sources are deleted right after.
    initialisePrinter(u"Office");
    DeleteFileW(u"C:\\setup.rcf");
    DeleteFileW(u"C:\\setup.json");
    platform::setProcessUser(u"bert");

    addTestPrinter(u"Hall", u"Lumbex Printer Driver");
    setModel(u"Hall", u"MORVA M 4520MF");
    // Office and Store have no section of their own and get 1, Workshop gets 2, and Hall, which is
    // added after the file is gone, gets 3.
    for (const auto& [name, code] :
         {std::pair{u"Office", u"1"}, {u"Workshop", u"2"}, {u"Hall", u"3"}, {u"Store", u"1"}}) {
        SCOPED_TRACE(wideToUtf8(name));
        initialisePrinter(name);
        // number and data have to look at this round's printer, not at the one from the round
        // before.
        handle_ = PrinterHandle::create(name, 1, 0);
        EXPECT_EQ(userCode(name), code);
        EXPECT_EQ(Preferences(*this).values({u"duplex"}), u"longedgeleftortop");
        EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 1u);
        EXPECT_EQ(number(u"Customize_Enable", u"common_scope"), 1u);
        // What an administrator changes outlives the next upgrade.
        data().setDword(u"EnablePopup", 0, u"gr_scope");
        initialisePrinter(name);
        EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 0u);
    }
    platform::setProcessUser(u"anna");
    EXPECT_EQ(userCode(u"Store"), u"7777");
}

TEST_F(NewPrinterTest, AnInstalledUserNameStaysUntilTheUserChangesIt) {
    loadDriver();
    initialise(u"SYSTEM");
    // This default was made before any name was installed and has an empty one. It must not pass
    // for somebody's choice and hide the installed name.
    DrvDevmode_S older = defaultDevmode(printer_);
    setPrinterDevmode(printerName_, older.dmPublic);
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetOwnerID=Sales\nSetUserCode=12O4\n");
    initialise(u"SYSTEM");
    platform::setProcessUser(u"anna");
    // Shows the name as a document sees it and, after the slash, as the user's own defaults have
    // it. Both have to agree.
    const auto names = [&] {
        return Preferences(*this, 0).values({u"username"}) + u"/" +
               Preferences(*this).values({u"username"});
    };
    // Confirming a sheet without a change must not turn the installed name into the user's own, or
    // a later installation could no longer replace it.
    Preferences(*this, 0).confirm();
    EXPECT_EQ(names(), u"Sales/Sales");
    // An emptied name is a choice as well. It stays empty when the next file brings "Buying".
    Preferences(*this).apply({{u"username", u""}});
    EXPECT_EQ(names(), u"/");
    // The code had a letter in it, which the model refused.
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetOwnerID=Buying\nSetUserCode=1204\n");
    initialise(u"SYSTEM");
    platform::setProcessUser(u"anna");
    EXPECT_EQ(names(), u"/");
    // Anna never chose a code, so the corrected one reaches her although she has a name of her
    // own.
    EXPECT_EQ(Preferences(*this).values({u"usercode"}), u"1204");
    platform::setProcessUser(u"bert");
    EXPECT_EQ(names(), u"Buying/Buying");
}

TEST_F(NewPrinterTest, EverybodyHasTheirOwnLoginNameWhereTheModelBeginsWithIt) {
    // The text ends inside the quotes of the default value, so what is appended becomes that
    // default.
    constexpr std::string_view userName =
        R"(<item name="username" category="feature" type="string" default=")";
    changeDescriptions(userName, std::string(userName) + "@loginname");
    loadDriver();
    initialise(u"SYSTEM");
    platform::setProcessUser(u"SYSTEM");
    DrvDevmode_S devmode;
    LONG size = sizeof devmode;
    EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(), nullptr, &devmode.dmPublic, &size,
                                        CDM_DRIVER_DEFAULT));
    // The default that everybody gets was made under the system's account. If the login name had
    // been filled in at that point, both users would find SYSTEM here.
    setPrinterDevmode(printerName_, devmode.dmPublic);
    for (const char16_t* const user : {u"anna", u"bert"}) {
        platform::setProcessUser(user);
        EXPECT_EQ(Preferences(*this, 0).values({u"username"}), user);
    }
}

TEST_F(NewPrinterTest, ASetUpProgramsFileStaysUntilAllOfItIsStored) {
    loadDriver();
    initialise(u"SYSTEM");
    const std::u16string kept =
        u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\_common\\setup_file.dat";
    // A folder stands where the driver wants to write its copy of the file, so storing fails.
    ASSERT_TRUE(CreateDirectoryW(kept.c_str(), nullptr));
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetUserCode=5\n");
    EXPECT_FALSE(initialise());
    // The file must stay after a failure, since it is the only source for the next attempt, which
    // succeeds once the obstacle is removed.
    EXPECT_TRUE(fileExistsLocked(u"C:\\ProgramData\\mpdinstv.ini"));
    RemoveDirectoryW(kept.c_str());
    EXPECT_TRUE(initialise());
    EXPECT_FALSE(fileExistsLocked(u"C:\\ProgramData\\mpdinstv.ini"));

    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetUserCode=6\ndefaultRCF=C:\\setup.rcf\n");
    // The file names a customisation that isn't there. The event fails as a whole, and the new
    // user code isn't taken over either: 5 stays in force.
    EXPECT_FALSE(initialise());
    EXPECT_EQ(Preferences(*this).values({u"usercode"}), u"5");
    write(u"C:\\setup.rcf", R"(<rcf version="1.0"><featurelock>
        <item name="duplex" fixvalue="off"/></featurelock></rcf>)");
    EXPECT_TRUE(initialise());
    EXPECT_EQ(Preferences(*this).values({u"usercode", u"duplex"}), u"6 off");
}

TEST_F(NewPrinterTest, AFaultInASetUpProgramsFileStopsNoOtherPrinter) {
    loadDriver();
    const std::u16string file = u"C:\\ProgramData\\mpdinstv.ini";
    const auto initialisePrinter = [&](const std::u16string& name) {
        printerName_ = name;
        return initialise();
    };
    const auto userCode = [&] { return Preferences(*this).values({u"usercode"}); };
    const std::string entries =
        R"({"common": {"gr_scope": {"EnablePopup": [1, "REG_DWORD", ""]}}})";
    write(u"C:\\setup.json", entries);
    write(file,
          "[Office]\nSetUserCode=1\nCustomRegistry=C:\\setup.json\n"
          "[Workshop]\nSetUserCode=2\ndefaultRCF=C:\\setup.rcf\n");
    EXPECT_TRUE(initialisePrinter(u"Office"));
    EXPECT_EQ(userCode(), u"1");
    EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 1u);
    // The fault is in Workshop's own section, so only this printer fails. It takes nothing from
    // the file, not even the code that could be read.
    EXPECT_FALSE(initialisePrinter(u"Workshop"));
    EXPECT_EQ(userCode(), u"");

    // A printer takes the file once, however long that stays and whatever becomes of the others.
    data().setDword(u"EnablePopup", 0, u"gr_scope");
    DeleteFileW(u"C:\\setup.json");
    // The file still names setup.json, which is gone. The event succeeds because Office took this
    // file before and doesn't read it a second time.
    EXPECT_TRUE(initialisePrinter(u"Office"));
    EXPECT_TRUE(fileExistsLocked(file));
    write(u"C:\\setup.json", entries);
    write(u"C:\\setup.rcf", R"(<rcf version="1.0"><featurelock>
        <item name="duplex" fixvalue="longedgeleftortop"/></featurelock></rcf>)");
    EXPECT_TRUE(initialisePrinter(u"Workshop"));
    EXPECT_EQ(Preferences(*this).values({u"usercode", u"duplex"}), u"2 longedgeleftortop");
    // Workshop was the last printer that had not taken the file, so it can go now.
    EXPECT_FALSE(fileExistsLocked(file));
    EXPECT_TRUE(initialisePrinter(u"Office"));
    // The entries that would set the value to 1 are back in place, but the 0 that was set by hand
    // stays.
    EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 0u);

    // The second round brings a file with other contents. The printers must take it although they
    // are done with the one before.
    for (const std::string code : {"3", "4"}) {
        write(file, "[Lumbex Printer Driver]\nSetUserCode=" + code);
        // The driver can't delete a file that is read-only. The events have to succeed all the
        // same and must not be held up by the file that stays.
        SetFileAttributesW(file.c_str(), FILE_ATTRIBUTE_READONLY);
        for (const char16_t* const name : {u"Office", u"Workshop", u"Office"}) {
            EXPECT_TRUE(initialisePrinter(name));
            EXPECT_EQ(userCode(), utf8ToWide(code));
        }
        EXPECT_TRUE(fileExistsLocked(file));
        // Makes the file writable again for the next round.
        SetFileAttributesW(file.c_str(), FILE_ATTRIBUTE_NORMAL);
    }
}

TEST_F(NewPrinterTest, PrintersThatAreInstalledAtOnceAllHaveTheirValues) {
    loadDriver();
    WideStrings names = {printerName_, otherPrinterName_, u"Store", u"Hall"};
    for (const std::u16string& name : {names[2], names[3]}) {
        addTestPrinter(name, u"Lumbex Printer Driver");
        setModel(name, u"MORVA M 4520MF");
    }
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Lumbex Printer Driver]\nSetUserCode=5\n");
    std::vector<std::thread> threads;
    // Each thread has its own element of names, which isn't changed until all are joined. The file
    // can go as soon as one printer has taken it, and the others must still get the code.
    for (std::u16string& name : names)
        threads.emplace_back([&] {
            EXPECT_TRUE(CALL(DrvPrinterEvent)(name.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
        });
    for (std::thread& thread : threads)
        thread.join();
    for (const std::u16string& name : names) {
        printerName_ = name;
        EXPECT_EQ(Preferences(*this).values({u"usercode"}), u"5");
    }
}

// It stored all values, and beside them what was installed then.
TEST_F(NewPrinterTest, TheFormerReleasesSettingsStayWithThoseWhoMadeThem) {
    loadDriver();
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetOwnerID=Sales\nSetUserCode=1234\n");
    initialise(u"SYSTEM");
    // Rebuilds what the former release left for the present user: a job code, beside it the
    // encoded list of what was installed at that time, and a default DEVMODE with the user's name.
    const auto store = [&](const std::u16string& name, const std::u16string& code,
                           const ItemValues& known) {
        const auto printer = PrinterHandle::create(printerName_.c_str(), 1, 0);
        const auto translator = Encrypt::create(module_);
        CriticalSection lock;
        lock.initialize();
        const JobCodeOwner owner =
            makeJobCodeOwner({module_, &lock, printer.get()}, translator.get());
        // The name "Former" in the code must show up nowhere below. The name that counts is the
        // one in the DEVMODE.
        EXPECT_TRUE(RegistryBriselStorage(owner).setCurrentJobCode(
            makeStream({{u"usercode", code}, {u"billingcode", u""}, {u"username", u"Former"}})));
        Bytes stored;
        // known is what the user had been given at that time. The driver can compare against it to
        // tell a user's own values from installed ones.
        EXPECT_TRUE(encodeStoredBytes(*translator, makeStream(known), stored));
        writeRegistryBytes(
            HKEY_CURRENT_USER,
            u"SOFTWARE\\MORVA\\JOBCODEv2\\" + owner.driverName + u"\\" + owner.printerDirectoryName,
            u"installed_settings", stored);
        lock.destroy();
        DrvDevmode_S devmode = defaultDevmode(printer_);
        Bytes stream(std::begin(devmode.core), std::end(devmode.core));
        {
            const auto settings = StreamAccess::create(stream);
            // An empty value stands for a DEVMODE with no record of what the user decided, so that
            // has to be worked out from the other data.
            settings->setValue(decidedKey, u"");
            settings->setValue(u"username", name);
        }
        // The rest after the stream is filled with zeros, so that nothing of a longer one is left
        // behind. The signature comes after this last change to the contents.
        std::ranges::fill(std::ranges::copy(stream, devmode.core).out, std::end(devmode.core), 0);
        signDevmode(devmode);
        const PRINTER_INFO_9W info{&devmode.dmPublic};
        EXPECT_TRUE(SetPrinterW(printer_, 9, reinterpret_cast<const BYTE*>(&info), 0));
    };
    const ItemValues known{{u"username", u"Sales"}, {u"usercode", u"1234"}};
    // The first person has just what was installed, which counts as no choice, and so moves on to
    // "Buying 5". The second has other values and the third emptied them, and both keep what they
    // have. The fourth is empty too, but nothing was known to be installed, so the installed
    // values apply.
    const struct {
        std::u16string user, name, code;
        ItemValues known;
        std::u16string now, later;
    } people[] = {
        {u"accepted", u"Sales", u"1234", known, u"Sales 1234", u"Buying 5"},
        {u"chose", u"Own", u"77", known, u"Own 77", u"Own 77"},
        {u"emptied", u"", u"", known, u"", u""},
        {u"earlier", u"", u"", {}, u"Sales 1234", u"Buying 5"},
    };
    for (const auto& person : people) {
        platform::setProcessUser(person.user);
        store(person.name, person.code, person.known);
    }
    // The member pointer picks the column to compare with, either now or later.
    const auto expectAll = [&](auto expected) {
        for (const auto& person : people) {
            SCOPED_TRACE(wideToUtf8(person.user));
            platform::setProcessUser(person.user);
            EXPECT_EQ(Preferences(*this).values({u"username", u"usercode"}), person.*expected);
            // Confirms a document's sheet after each look. The next round shows whether this
            // wrongly made the displayed values the user's own.
            Preferences(*this, 0).confirm();
        }
    };
    using Person = std::remove_cvref_t<decltype(people[0])>;
    expectAll(&Person::now);
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetOwnerID=Buying\nSetUserCode=5\n");
    initialise(u"SYSTEM");
    expectAll(&Person::later);
    // Repeated without a new file, to see that the confirmations of the round before changed
    // nothing.
    expectAll(&Person::later);
}

TEST_F(NewPrinterTest, TheSpoolersFormerCodeHidesNoInstalledOne) {
    loadDriver();
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetUserCode=1234\n");
    initialise(u"SYSTEM");
    const auto translator = Encrypt::create(module_);
    CriticalSection lock;
    lock.initialize();
    // This code has the user code that was installed and a billing code that was not. After the
    // next installation the user code must give way to 5, while "B1" stays.
    EXPECT_TRUE(
        FileBriselStorage(makeJobCodeOwner({module_, &lock, handle_.get()}, translator.get()))
            .setCurrentJobCode(makeStream({{u"usercode", u"1234"}, {u"billingcode", u"B1"}})));
    lock.destroy();
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nSetUserCode=5\n");
    initialise(u"SYSTEM");
    platform::setProcessUser(u"anna");
    EXPECT_EQ(Preferences(*this).values({u"usercode", u"billingcode"}), u"5 B1");
}

TEST_F(NewPrinterTest, AFormerDriversUserSettingsComeAlong) {
    loadDriver();
    Bytes block(6244);
    block[2128] = 1;  // user authentication
    const std::u16string key = u"secret";
    Bytes encodedKey;
    // The key is stored encoded, each character as one byte, in the form that encodeStoredBytes
    // makes.
    ASSERT_TRUE(encodeStoredBytes(*Encrypt::create(module_), {key.begin(), key.end()}, encodedKey));
    data().setStringValue(u"UI_SECONDARY_DLL_NAME", u"old.dll", u"");
    data().setStringValue(u"UI_PRINTER_MODEL_NAME", u"MORVA M 4520MF", u"");
    data().setBytes(u"PrinterData", block, u"");
    data().setBytes(u"JCNetworkInfo", encodedKey, u"");
    initialise(u"SYSTEM");
    // The former driver's mark goes once its settings are taken over.
    EXPECT_FALSE(data().hasValue(u"UI_SECONDARY_DLL_NAME", u""));
    EXPECT_EQ(Preferences(*this).values({u"userauthentication", u"driverencryptionkey"}),
              u"on secret");
}

TEST_F(NewPrinterTest, TheCustomisationDecidesWhetherDocumentsAskBeforePrinting) {
    write(u"C:\\driver\\lumbexui.rcf",
          "<rcf version='1.0'><popupbeforeprint type='usercode'/></rcf>");
    loadDriver();
    // Initialises the printer first, so that a changed customisation takes effect, and then asks
    // as an application does before it creates its device context. Success stands for a document
    // that asks.
    const auto asks = [&] {
        initialise(u"SYSTEM");
        return CALL(DrvDocumentEvent)(printer_, nullptr, DOCUMENTEVENT_CREATEDCPRE, 0, nullptr, 0,
                                      nullptr) == DOCUMENTEVENT_SUCCESS;
    };
    EXPECT_TRUE(asks());
    constexpr std::string_view none = "<rcf version='1.0'/>";
    // A customisation stored with the printer goes before the one in the package, so an empty one
    // switches the question off.
    data().setBytes(u"UI_Customize", {none.begin(), none.end()}, u"capsdb_scope");
    EXPECT_FALSE(asks());

    // A set-up file brings one to a printer that is there.
    data().deleteValue(u"UI_Customize", u"capsdb_scope");
    // With the package's file gone as well, the question can only come from the set-up file.
    DeleteFileW(u"C:\\driver\\lumbexui.rcf");
    write(u"C:\\setup.rcf", "<rcf version='1.0'><popupbeforeprint type='usercode'/></rcf>");
    write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\ndefaultRCF=C:\\setup.rcf\n");
    initialise(u"SYSTEM");
    EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 1u);

    // What a set-up file switches on by itself stays, whatever the next one brings.
    data().setBytes(u"UI_Customize", {none.begin(), none.end()}, u"capsdb_scope");
    initialise(u"SYSTEM");
    // The value came from a customisation and goes when that is replaced by an empty one.
    EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 0u);
    // The first file sets the value directly, so it stays 1 although the stored customisation asks
    // for nothing. The second has no entries at all and must not reset it.
    for (const char* entries :
         {R"({"common": {"gr_scope": {"EnablePopup": [1, "REG_DWORD", ""]}}})",
          R"({"common": {}})"}) {
        write(u"C:\\setup.json", entries);
        write(u"C:\\ProgramData\\mpdinstv.ini", "[Office]\nCustomRegistry=C:\\setup.json\n");
        initialise(u"SYSTEM");
        EXPECT_EQ(number(u"EnablePopup", u"gr_scope"), 1u);
    }
}

TEST_F(NewPrinterTest, LocksHoldInEveryJobsCode) {
    write(u"C:\\driver\\lumbexui.rcf", R"(<rcf version='1.0'><featurelock>
        <item name="userauthentication" fixvalue="on"/>
        <item name="loginusername" fixvalue="@loginname"/>
        <item name="billingcode" fixvalue="77"/></featurelock></rcf>)");
    loadDriver();
    initialise(u"SYSTEM");
    platform::setProcessUser(u"anna");
    // Anna has not opened or confirmed any sheet. The locked values have to be in her job's code
    // all the same, with "@loginname" replaced by her name.
    const ItemValues values = jobCode();
    EXPECT_EQ(values.at(u"billingcode"), u"77");
    EXPECT_EQ(values.at(u"loginusername"), u"anna");
}

TEST_F(NewPrinterTest, AJobHasItsLoginWhereThatDependsOnWhatIsInstalled) {
    constexpr std::string_view login = R"(<item name="userauthentication" category="feature" )"
                                       R"(type="pickone" default="off" priority="45">)";
    // The added constraint goes inside the item and holds authentication at "off" as long as
    // acc_tray3 is "off".
    changeDescriptions(login, std::string(login) + R"(<constraint fixvalue="off">)"
                                                   R"(<condition expression="acc_tray3 == off"/>)"
                                                   R"(</constraint>)");
    loadDriver();
    initialise(u"SYSTEM");
    OpenedSettings settings(module_, printerName_, anyCall | spoolerQueryCall);
    settings.validation().useRegistoryStream();
    settings.validation().useJobcodeStream();
    // The order matters: the tray has to be on before authentication can be switched on, as the
    // constraint would hold it back otherwise.
    for (const auto& [item, value] : {std::pair(u"acc_tray3", u"on"),
                                      {u"userauthentication", u"on"},
                                      {u"loginusername", u"anna"}})
        ASSERT_TRUE(settings.set(item, value));
    ASSERT_TRUE(settings.validation().serialize());
    // The job has to know the stored tray as well. If it took the tray as missing, the constraint
    // would turn the login off.
    EXPECT_EQ(jobCode().at(u"userauthentication"), u"on");
    EXPECT_EQ(jobCode().at(u"loginusername"), u"anna");
}

TEST_F(NewPrinterTest, AnUpdateFromTheDeviceThatWasCutShortLosesNothing) {
    loadDriver();
    EXPECT_TRUE(initialise());
    Bytes settings;
    ASSERT_TRUE(data().getBinary(u"Device_Settings", settings, u"ui_scope"));
    const std::u16string model = text(u"PrinterModelName", u"common_scope");
    // The mark says that an update worked, but the settings it should have brought are missing.
    // The values from before have to stay in force.
    data().setDword(u"Upgrade_Bidi_Worked", 1, u"common_scope");
    Bytes kept;
    EXPECT_TRUE(data().getBinary(u"Device_Settings", kept, u"ui_scope"));
    EXPECT_EQ(kept, settings);
    EXPECT_EQ(text(u"PrinterModelName", u"common_scope"), model);
}

TEST_F(NewPrinterTest, TheDriversFilesAreSafeFromUsers) {
    // The last entry points out of the folder that the package is unpacked to, and it must not be
    // written there.
    writeTestPackage("driver/plugins.dlz", {{"tool.dll", "tool"},
                                            {"sub/part.dll", "part"},
                                            {"help/manual.chm", "help"},
                                            {"../escaped.dll", "no"}});
    WritePrivateProfileStringW(u"common_scope", u"Plugin_Repository_Filename", u"plugins.dlz",
                               u"C:\\driver\\lumbexcl.ini");
    WritePrivateProfileStringW(u"ui_scope", u"UICore_DllName", u"core.dll",
                               u"C:\\driver\\lumbexcl.ini");
    std::u16string name = u"Lumbex Printer Driver";
    std::u16string module = u"C:\\driver\\lumbexui.dll";
    // The list of dependent files ends with an empty string, so one more zero is needed besides
    // the one that ends the text itself.
    std::u16string files = std::u16string(u"C:\\driver\\plugins.dlz") + u'\0';
    DRIVER_INFO_3W driver{};
    driver.cVersion = 3;
    driver.pName = name.data();
    driver.pDriverPath = driver.pDataFile = driver.pConfigFile = module.data();
    driver.pDependentFiles = files.data();
    ASSERT_TRUE(AddPrinterDriverExW(nullptr, 3, reinterpret_cast<BYTE*>(&driver),
                                    APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY));
    loadDriver();
    const auto tell = [&](DWORD event) {
        return CALL(DrvDriverEvent)(event, 3, reinterpret_cast<BYTE*>(&driver), 0);
    };
    EXPECT_TRUE(tell(DRIVER_EVENT_INITIALIZE));

    const std::u16string common = u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\_common\\";
    EXPECT_TRUE(fileExistsLocked(common + u"dlz\\sub\\part.dll"));
    // Help files get a new name on the way: manual.chm arrives with "core_" in front, in line with
    // the core.dll set above.
    EXPECT_TRUE(fileExistsLocked(common + u"dlz\\help\\core_manual.chm"));
    // From dlz, the path "../escaped.dll" would end up right here, beside it.
    EXPECT_FALSE(fileExistsLocked(common + u"escaped.dll"));
    PACL acl = nullptr;
    PSECURITY_DESCRIPTOR descriptor = nullptr;
    ASSERT_EQ(
        GetNamedSecurityInfoW((common + u"dlz").c_str(), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION,
                              nullptr, nullptr, &acl, nullptr, &descriptor),
        ERROR_SUCCESS);
    ASSERT_TRUE(acl);
    EXPECT_EQ(acl->AceCount, 4);
    // Each entry may give either full control or reading and executing. Anything else, such as a
    // right to write for ordinary users, fails here.
    for (DWORD i = 0; i < acl->AceCount; ++i) {
        void* entry = nullptr;
        GetAce(acl, i, &entry);
        const DWORD rights = static_cast<ACCESS_ALLOWED_ACE*>(entry)->Mask;
        EXPECT_TRUE(rights == GENERIC_ALL || rights == (GENERIC_READ | GENERIC_EXECUTE)) << rights;
    }
    // The access list lies within the descriptor, so this has to wait until the loop is done.
    LocalFree(descriptor);

    EXPECT_TRUE(tell(DRIVER_EVENT_DELETE));
    // Deleting the driver takes the common folder along with all that was unpacked into it.
    EXPECT_FALSE(directoryExistsLocked(common));
}

}  // namespace
