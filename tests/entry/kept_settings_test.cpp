// What is kept outside the DEVMODE: device settings for everybody, job codes for each user.
#include <platform/control.h>

#include <algorithm>
#include <csignal>
#include <future>
#include <thread>

#include "devmode/record/brisel.h"
#include "devmode/record/personal_data.h"
#include "devmode/record/settings_streams.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/path_lock.h"
#include "printer_interface_fixture.h"
#include "support/child_process.h"
#include "support/fake_caps_db.h"
#include "support/fake_meta_data.h"

namespace {

// The two differ in length as well as in content, so a comparison tells which was stored last and
// would show leftovers of the longer one.
const Bytes first{1, 2, 3}, second{4, 5, 6, 7};
// Lies in the folder that the fixture's constructor assigns to the printer. Its path also names
// the PathLock that the test with the stopped process holds.
const std::u16string sharedFile =
    u"C:\\ProgramData\\MORVA_DRV\\Lumbex Printer Driver\\folder\\Device_Settings.dat";

// Stores device settings and job codes and reads them back under changing users, printers and
// folders. Nearly all access goes through call, which opens the printer as the present user,
// builds a translator and an environment and hands them to a piece of work; withBrisel puts a
// Brisel on top of that. As these objects are made anew for each call, what a test reads back
// comes from storage and not from memory. dataPrinter_ gives a direct view of the printer's data,
// past all of this.
class KeptSettingsTest : public PrinterInterfaceTest {
protected:
    KeptSettingsTest() {
        // The lock has to be ready before the first call, as each environment points to it. The
        // two printers start in separate folders, so they share nothing unless a test says so.
        lock_.initialize();
        setDirectory(printerName_, u"folder");
        setDirectory(otherPrinterName_, u"other");
    }
    ~KeptSettingsTest() override { lock_.destroy(); }

    // One call of the printer interface by the present user.
    template <class Work>
    auto call(Work work, const std::u16string& printerName, DWORD accessFlag = 1) {
        // The handle and the translator live until this call returns, so the work may return
        // values but nothing that refers to them. Work for users with limited rights passes 0 as
        // accessFlag.
        const auto printer = PrinterHandle::create(printerName.c_str(), accessFlag, 0);
        const auto translator = Encrypt::create(module_);
        const PrinterEnvironment environment{module_, &lock_, printer.get()};
        return work(environment, *translator);
    }
    template <class Work>
    auto withBrisel(Work work, DWORD accessFlag = 1) {
        return call(
            [&](const PrinterEnvironment& environment, Encrypt& translator) {
                Brisel brisel(environment, &translator, &settings_, &context_);
                return work(brisel);
            },
            printerName_, accessFlag);
    }
    bool save(const Bytes& settings) {
        return withBrisel([&](Brisel& brisel) { return brisel.saveDeviceSettings(settings); });
    }
    Bytes load() {
        return withBrisel([](Brisel& brisel) { return brisel.loadDeviceSettings(); });
    }
    bool saveUpgrade(const Bytes& settings) {
        return withBrisel([&](Brisel& brisel) { return brisel.saveUpgradeSettings(settings); });
    }
    // Reads the name directly from the printer's data, so that tests can compare it with the
    // settings that load returns.
    std::u16string model() {
        std::u16string name;
        data().getString(u"PrinterModelName", name, u"common_scope");
        return name;
    }
    // A code that says so.
    static Bytes codeOf(const Bytes& text) {
        // Each byte becomes one character of the item, so {1, 2, 3} turns into a text of three
        // characters. textOf goes the same way back.
        return makeStream({{u"usercode", std::u16string(text.begin(), text.end())}});
    }
    static Bytes textOf(const Bytes& code) {
        // A stream without the item gives an empty text, so a user without a code is seen as
        // Bytes().
        const std::u16string text = readStream(code)[u"usercode"];
        return {text.begin(), text.end()};
    }
    bool saveCode(const Bytes& code) {
        return withBrisel([&](Brisel& brisel) { return brisel.serializeBrisel(codeOf(code)); });
    }
    Bytes loadCode() {
        return textOf(withBrisel([](Brisel& brisel) { return brisel.deserializeBrisel(); }));
    }
    PrinterDataStore data() { return {dataPrinter_.get(), nullptr}; }

    // Leaves the module with one useless export, so that encoding and decoding fail.
    // restoreJobCodeModule passes an empty list to undo this.
    static void breakJobCodeModule() {
        platform::setModuleExports(getModuleFolder(nullptr) + u"lumbexjc.dll",
                                   {{"nothing", nullptr}});
    }
    static void restoreJobCodeModule() {
        platform::setModuleExports(getModuleFolder(nullptr) + u"lumbexjc.dll", {});
    }

    CriticalSection lock_;
    FakeCapsDB capsDB_;
    // Points to capsDB_, which therefore has to be declared before it.
    FakeMetaData settings_{&capsDB_};
    DriverContext context_{anyCall | spoolerQueryCall};
    // Opened while the fixture is built, before a test switches to a user with limited rights.
    std::unique_ptr<PrinterHandle> dataPrinter_ = PrinterHandle::create(printerName_.c_str(), 1, 0);
};

TEST_F(KeptSettingsTest, DeviceSettingsAreStoredEncodedOrNotAtAll) {
    EXPECT_EQ(load(), Bytes());
    // Empty settings are refused, so an empty result of load can only mean that there is nothing
    // to read.
    EXPECT_FALSE(save({}));
    ASSERT_TRUE(save(first));
    EXPECT_EQ(load(), first);
    Bytes stored;
    ASSERT_TRUE(data().getBinary(u"Device_Settings", stored, u"ui_scope"));
    // The plain bytes must not occur anywhere in what was stored.
    EXPECT_EQ(std::search(stored.begin(), stored.end(), first.begin(), first.end()), stored.end());

    breakJobCodeModule();
    // When the module can't encode, saving fails instead of storing plain bytes. The earlier value
    // stays where it is, unreadable for the moment, and is back once the module works.
    EXPECT_FALSE(save(second));
    EXPECT_EQ(load(), Bytes());
    restoreJobCodeModule();
    EXPECT_EQ(load(), first);
}

TEST_F(KeptSettingsTest, WhatAnUpgradeLearntWaitsForSomebodyWhoMayStoreIt) {
    const Bytes learnt = makeStream({{settingsModelKey, u"New Model"}});
    ASSERT_TRUE(save(first));
    ASSERT_TRUE(saveUpgrade(learnt));

    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    // The guest already sees what the upgrade learnt, along with its model, but can't move it to
    // its final place. The waiting value is therefore still there afterwards.
    EXPECT_EQ(withBrisel([](Brisel& brisel) { return brisel.loadDeviceSettings(); }, 0), learnt);
    EXPECT_EQ(model(), u"New Model");
    EXPECT_TRUE(data().hasValue(u"Upgrade_Bidi_Settings", u"ui_scope"));

    platform::setProcessUser(u"tester");
    // The first load by a user with rights stores the settings for good and removes the waiting
    // value. The second load shows that they now come from the ordinary place.
    EXPECT_EQ(load(), learnt);
    EXPECT_EQ(model(), u"New Model");
    EXPECT_FALSE(data().hasValue(u"Upgrade_Bidi_Settings", u"ui_scope"));
    EXPECT_EQ(load(), learnt);
}

TEST_F(KeptSettingsTest, SettingsAndTheirModelChangeTogetherOrNotAtAll) {
    const Bytes other = makeStream({{settingsModelKey, u"New Model"}});
    ASSERT_TRUE(save(first));
    const std::u16string knownModel = model();
    // An upgrade was killed before all was there.
    data().setStringValue(u"Upgrade_Bidi_ModelName", u"New Model", u"common_scope");
    // A model name without settings must not count, whatever Upgrade_Bidi_Worked says. Otherwise
    // the new model would stand beside the old settings.
    for (const DWORD worked : {0, 1}) {
        data().setDword(u"Upgrade_Bidi_Worked", worked, u"common_scope");
        EXPECT_EQ(model(), knownModel);
        EXPECT_EQ(load(), first);
    }
    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    // Takes a member pointer so that both ways of saving run under the same limited user and with
    // the same access.
    const auto saveAsGuest = [&](auto operation) {
        return withBrisel([&](Brisel& brisel) { return (brisel.*operation)(other); }, 0);
    };
    EXPECT_FALSE(saveAsGuest(&Brisel::saveUpgradeSettings));
    EXPECT_FALSE(saveAsGuest(&Brisel::saveDeviceSettings));
    platform::setProcessUser(u"tester");
    // A refused save must leave neither half behind: the model and the settings are both the old
    // ones.
    EXPECT_EQ(model(), knownModel);
    EXPECT_EQ(load(), first);
    ASSERT_TRUE(save(other));
    EXPECT_EQ(model(), u"New Model");
    EXPECT_EQ(load(), other);
}

TEST_F(KeptSettingsTest, AnUpgradeAndASheetThatStoreAtOnceBothSucceed) {
    constexpr int rounds = 30;
    const auto makeSettings = [](const char16_t* model) {
        return makeStream({{settingsModelKey, model}});
    };
    // Both threads store settings together with a model name, 30 times each and under different
    // names, so their writes can interleave.
    std::thread upgrade([&] {
        for (int round = 0; round < rounds; ++round)
            EXPECT_TRUE(saveUpgrade(makeSettings(u"Upgraded Model")));
    });
    for (int round = 0; round < rounds; ++round)
        EXPECT_TRUE(save(makeSettings(round % 2 ? u"One Model" : u"Other Model")));
    upgrade.join();
    // Either side may win, but both halves must come from the same one. A mixture, such as "One
    // Model" beside the settings of "Upgraded Model", would differ here.
    EXPECT_EQ(load(), makeSettings(model().c_str()));
}

TEST_F(KeptSettingsTest, ReadersDontWaitForAProcessThatIsStoppedWhileItStores) {
    const Bytes learnt = makeStream({{settingsModelKey, u"New Model"}});
    ASSERT_TRUE(save(first));
    ASSERT_TRUE(saveUpgrade(learnt));
    // The child takes the lock and then stops itself, so the lock stays held while nobody works on
    // the file.
    const pid_t writer = startProcess([] {
        const PathLock lock(sharedFile);
        return raise(SIGSTOP) == 0;
    });
    // WUNTRACED makes the wait return when the child stops. Without it the test would wait for an
    // end that doesn't come.
    ASSERT_EQ(waitpid(writer, nullptr, WUNTRACED), writer);
    auto settings = std::async(std::launch::async, [&] { return load(); });
    // A reader that waits for the lock shows up here after ten seconds. The child is killed before
    // settings.get(), so that the lock is freed and the test fails instead of hanging.
    EXPECT_EQ(settings.wait_for(std::chrono::seconds(10)), std::future_status::ready);
    kill(writer, SIGKILL);
    EXPECT_FALSE(succeeded(writer));
    EXPECT_EQ(settings.get(), learnt);
    EXPECT_EQ(model(), u"New Model");
}

TEST_F(KeptSettingsTest, UsersWithoutRightsShareWhatTheyLearntFromTheDevice) {
    ASSERT_TRUE(save(first));
    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    const auto saveAsGuest = [&] {
        return withBrisel([](Brisel& brisel) { return brisel.saveDeviceSettings(second); }, 0);
    };
    // Without the permission from the capabilities the guest's save is refused. With it the
    // settings go to the shared file in the printer's folder.
    EXPECT_FALSE(saveAsGuest());
    capsDB_.values[u"updatewithbidi_enableuser"] = u"on";
    EXPECT_TRUE(saveAsGuest());
    EXPECT_TRUE(fileExistsLocked(sharedFile));

    platform::setProcessUser(u"tester");
    // The shared file goes before the settings stored with the printer. Once somebody with rights
    // saves, the file is removed, since it would otherwise hide the newer settings.
    EXPECT_EQ(load(), second);
    ASSERT_TRUE(save(first));
    EXPECT_FALSE(fileExistsLocked(sharedFile));
    EXPECT_EQ(load(), first);
    // A file without settings counts for nothing.
    writeFileLocked(sharedFile, Bytes(12));
    EXPECT_EQ(load(), first);
    EXPECT_EQ(capsDB_.lent, 0);
}

TEST_F(KeptSettingsTest, EachUserHasJobCodesOfTheirOwn) {
    ASSERT_TRUE(saveCode(first));
    platform::setProcessUser(u"neighbour");
    EXPECT_EQ(loadCode(), Bytes());
    ASSERT_TRUE(saveCode(second));
    EXPECT_EQ(loadCode(), second);
    platform::setProcessUser(u"tester");
    EXPECT_EQ(loadCode(), first);

    breakJobCodeModule();
    // A save that fails must leave the user's earlier code in place.
    EXPECT_FALSE(saveCode(second));
    restoreJobCodeModule();
    EXPECT_EQ(loadCode(), first);
}

TEST_F(KeptSettingsTest, TheSystemsJobCodeServesWhoHasNone) {
    platform::setProcessUser(u"SYSTEM");
    ASSERT_TRUE(saveCode(first));
    platform::setProcessUser(u"tester");
    // The tester has no code yet and gets the system's. After a save the tester's own code goes
    // first.
    EXPECT_EQ(loadCode(), first);
    ASSERT_TRUE(saveCode(second));
    EXPECT_EQ(loadCode(), second);
    // It stays for everybody when the system's account reads it itself.
    platform::setProcessUser(u"SYSTEM");
    EXPECT_EQ(loadCode(), first);
    platform::setProcessUser(u"neighbour");
    EXPECT_EQ(loadCode(), first);
}

TEST_F(KeptSettingsTest, WhatAJobsDialogLeftGoesWithTheNextCode) {
    const auto save = [&](const ItemValues& code, const ItemValues& before) {
        return withBrisel(
            [&](Brisel& brisel) { return brisel.serializeBrisel(makeStream(code), before); });
    };
    ASSERT_TRUE(save({{u"usercode", u"1"}, {u"password", u"1234"}}, {}));
    // The code equals the one from before the dialog, so nothing seems to have changed. The
    // password of the first call must go all the same, which merging the new items into the old
    // ones would prevent.
    ASSERT_TRUE(save({{u"usercode", u"1"}}, {{u"usercode", u"1"}}));
    EXPECT_EQ(readStream(withBrisel([](Brisel& brisel) { return brisel.deserializeBrisel(); })),
              (ItemValues{{u"usercode", u"1"}}));
}

TEST_F(KeptSettingsTest, PrintersThatShareAFolderShareTheCurrentCode) {
    // Uses the registry storage directly, so that no other place a code may come from plays a part
    // in the results.
    const auto store = [&](const std::u16string& printer, const Bytes& code) {
        return call(
            [&](const PrinterEnvironment& environment, Encrypt& translator) {
                return RegistryBriselStorage(makeJobCodeOwner(environment, &translator))
                    .setCurrentJobCode(code);
            },
            printer);
    };
    const auto read = [&](const std::u16string& printer) {
        return call(
            [&](const PrinterEnvironment& environment, Encrypt& translator) {
                Bytes code;
                RegistryBriselStorage(makeJobCodeOwner(environment, &translator))
                    .getCurrentJobCode(code);
                return code;
            },
            printer);
    };
    ASSERT_TRUE(store(printerName_, first));
    // Only the folder name changes here. That the code is found shows that it belongs to the
    // folder and not to the printer's name.
    setDirectory(otherPrinterName_, u"folder");
    EXPECT_EQ(read(otherPrinterName_), first);
    // A printer that was renamed keeps its code when another gets the old name.
    setDirectory(printerName_, u"another");
    ASSERT_TRUE(store(printerName_, second));
    EXPECT_EQ(read(otherPrinterName_), first);
    setDirectory(printerName_, u"folder");
    // Both printers are in one folder again, so what one of them stores has to be what the other
    // one reads.
    ASSERT_TRUE(store(otherPrinterName_, second));
    EXPECT_EQ(read(printerName_), second);
    // With a folder of its own again, it leaves the other's code alone.
    setDirectory(printerName_, u"new folder");
    ASSERT_TRUE(store(printerName_, first));
    EXPECT_EQ(read(otherPrinterName_), second);
}

TEST_F(KeptSettingsTest, UsersAndTheSpoolerAtOnceLoseNothing) {
    constexpr BYTE rounds = 20;
    const auto withCodes = [&](const std::u16string& printer, auto work) {
        return call(
            [&](const PrinterEnvironment& environment, Encrypt& translator) {
                Brisel brisel(environment, &translator, &settings_, &context_);
                return work(brisel);
            },
            printer);
    };
    struct Application {
        std::u16string user, printer;
    };
    // Two users on two printers give four codes that must stay apart although they are written at
    // the same time.
    const Application applications[] = {{u"anna", printerName_},
                                        {u"anna", otherPrinterName_},
                                        {u"bert", printerName_},
                                        {u"bert", otherPrinterName_}};
    std::vector<std::thread> threads;
    BYTE mark = 0;
    // The names refer to elements of the array, which outlive the threads. The mark changes with
    // each round of this loop, so each thread takes a copy of it.
    for (const auto& [user, printer] : applications)
        threads.emplace_back([&, mark = ++mark] {
            // The user is set for this thread alone, as the threads act for different people at
            // once.
            platform::setThreadUser(user);
            for (BYTE round = 1; round <= rounds; ++round) {
                // The code tells who stored it and when: the third application stores {3, 5} in
                // its fifth round. Any other pair read back would be another application's code or
                // an older one.
                const Bytes code{mark, round};
                EXPECT_TRUE(withCodes(
                    printer, [&](Brisel& brisel) { return brisel.serializeBrisel(codeOf(code)); }));
                EXPECT_EQ(textOf(withCodes(
                              printer, [](Brisel& brisel) { return brisel.deserializeBrisel(); })),
                          code);
            }
        });
    // Meanwhile the spooler's side initialises both printers three times each, which must not
    // disturb the users' codes.
    for (std::u16string printer : {printerName_, otherPrinterName_})
        threads.emplace_back([this, printer]() mutable {
            for (int round = 0; round < 3; ++round)
                EXPECT_TRUE(CALL(DrvPrinterEvent)(printer.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
        });
    for (std::thread& thread : threads)
        thread.join();
    // Counts again in the same order, so the last code expected for the second application is {2,
    // 20}.
    mark = 0;
    for (const auto& [user, printer] : applications) {
        platform::setProcessUser(user);
        EXPECT_EQ(
            textOf(withCodes(printer, [](Brisel& brisel) { return brisel.deserializeBrisel(); })),
            (Bytes{++mark, rounds}));
    }
}

TEST_F(KeptSettingsTest, AJobsAnswersAreTakenOnce) {
    call(
        [&](const PrinterEnvironment& environment, Encrypt& translator) {
            // The answers are written through the storage and taken through PersonalData, so both
            // must agree on where they lie.
            const auto personal = PersonalData::create(environment, &translator, &context_);
            RegistryBriselStorage storage(makeJobCodeOwner(environment, &translator));
            EXPECT_TRUE(storage.setTemporaryData(u"job", first));
            storage.setPopupResult(u"job", false);

            Bytes value;
            EXPECT_TRUE(personal->takeTemporaryValue(value, u"job"));
            EXPECT_EQ(value, first);
            // Taking a value removes it, so a second job of the same name can't get the answers of
            // the first.
            EXPECT_FALSE(personal->takeTemporaryValue(value, u"job"));
            EXPECT_FALSE(personal->takePopupResult(u"job"));
            // The stored false was used up by the call before. With nothing stored the result is
            // true.
            EXPECT_TRUE(personal->takePopupResult(u"job"));
            return 0;
        },
        printerName_);
}

}  // namespace
