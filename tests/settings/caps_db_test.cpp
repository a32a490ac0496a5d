/*
 * Checks the capability database that the settings hand out, and the callbacks that CapsDBHost
 * lends. The fixture opens the settings once for each test and puts a second store on the same
 * printer handle, through which a test plants values and sees what was written. Two tests go
 * through getCapsDB(), for a change of model and for an update from a scripted device. The other
 * two build a CapsDBHost and call its function tables directly, handing each table's own context
 * back as the first argument.
 */
#include "devmode/capabilities/caps_db.h"

#include <gmock/gmock.h>
#include <platform/control.h>

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "settings_fixture.h"
#include "support/scripted_device.h"

class CapsDBTest : public SettingsTest {
protected:
    OpenedSettings settings_ = open();
    // Has to stay below settings_: members are built in the order of declaration, and this one
    // takes its printer handle from there.
    PrinterDataStore printerData_{settings_.environment().printer, nullptr};
};

TEST_F(CapsDBTest, KeepsItsListsUntilTheModelChanges) {
    CapsDBIF* const capsDB = settings_.getCapsDB();
    const CDB_Name_S* const features = capsDB->GetFeatureNameList();
    ASSERT_TRUE(features);
    // Compares addresses, not contents: a second call has to return the very same list.
    EXPECT_EQ(capsDB->GetFeatureNameList(), features);
    EXPECT_FALSE(capsDB->GetItemCurrentValue(u"nothing"));

    EXPECT_FALSE(capsDB->ReopenForModel(u"Nobody's Model"));
    // The failed reopening must leave the former model in place.
    EXPECT_EQ(std::u16string(capsDB->GetModelName()), u"MORVA M 4520MF");
    EXPECT_TRUE(capsDB->ReopenForModel(u"MORVA P 3100"));
    EXPECT_EQ(std::u16string(capsDB->GetModelName()), u"MORVA P 3100");
}

TEST_F(CapsDBTest, AnswersOfTheDeviceReplaceWhatAnUpgradeGuessed) {
    CapsDBIF* const capsDB = settings_.getCapsDB();
    const auto guessed = [&] {
        return printerData_.hasValue(u"Upgrade_Bidi_Settings", u"ui_scope");
    };
    ASSERT_TRUE(capsDB->GetModelName());
    printerData_.setBytes(u"Upgrade_Bidi_Settings", {1}, u"ui_scope");
    printerData_.setDword(u"Upgrade_Bidi_Worked", 1, u"common_scope");
    // Without a request to the device the guess stays. With one it goes only after an answer:
    // result 6 keeps it, result 0 removes it.
    capsDB->DoUpdateNow(false);
    EXPECT_TRUE(guessed());
    // Nobody answers.
    EXPECT_EQ(capsDB->DoUpdateNow(true), 6);
    EXPECT_TRUE(guessed());

    ScriptedDevice device;
    device.hasBidiPort = true;
    device.modelName = u"MORVA M 4520MF";
    const std::u16string communicationModule = makeSiblingModulePath(module_, 6, u"cb", u"dll");
    device.offerCommunicationModule(communicationModule);
    EXPECT_EQ(capsDB->DoUpdateNow(true), 0);
    platform::setModuleExports(communicationModule, {});
    EXPECT_FALSE(guessed());
    // Starts at 1, so that a failed read can't pass for the expected 0.
    DWORD worked = 1;
    printerData_.getDword(u"Upgrade_Bidi_Worked", worked, u"common_scope");
    EXPECT_EQ(worked, 0u);
}

TEST_F(CapsDBTest, LendsThePrintersData) {
    CapsDBHost host(settings_.environment(), settings_.getDriverContext());
    const CDB_DataAccess_S data = host.dataAccess();
    // An empty value takes the place of what was there.
    EXPECT_TRUE(data.setValue(data.context, u"Emptied", "abc", 3));
    EXPECT_TRUE(data.setValue(data.context, u"Emptied", "", 0));
    // Emptying what is already gone still counts as success.
    EXPECT_TRUE(data.setValue(data.context, u"Emptied", "", 0));
    EXPECT_FALSE(printerData_.hasValue(u"Emptied", u"capsdb_scope"));
    EXPECT_TRUE(data.setValue(data.context, u"Value", "abc", 3));
    EXPECT_FALSE(data.setValue(data.context, u"Value", nullptr, 3));
    Bytes stored;
    EXPECT_TRUE(printerData_.getBinary(u"Value", stored, u"capsdb_scope"));
    EXPECT_EQ(stored, (Bytes{'a', 'b', 'c'}));

    DWORD needed = 0;
    // Asking with no buffer fails but tells the size, here 3 bytes for "abc".
    EXPECT_FALSE(data.getValue(data.context, u"Value", nullptr, 0, &needed));
    EXPECT_EQ(needed, 3u);
    WCHAR model[40];
    // The prefix before "::" picks another scope than capsdb_scope, where plain names go. The size
    // is in bytes, so 80 for 40 characters.
    EXPECT_TRUE(data.getValue(data.context, u"common_scope::PrinterModelName", model, sizeof model,
                              &needed));
    EXPECT_EQ(std::u16string(model), u"MORVA M 4520MF");

    // A handle opened with access 0 gets no setValue at all: the pointer in the table is null.
    const auto readOnly = PrinterHandle::create(printerName_.c_str(), 0, 0);
    PrinterEnvironment environment = settings_.environment();
    environment.printer = readOnly.get();
    EXPECT_FALSE(CapsDBHost(environment, settings_.getDriverContext()).dataAccess().setValue);
}

TEST_F(CapsDBTest, TellsOfThePrinterWhatTheCallMayAsk) {
    const struct {
        DWORD callFlags;
        DWORD accessMode;
        BOOL emfAllowed;
    } cases[] = {{spoolerQueryCall, 1, TRUE},
                 {0, 1, FALSE},
                 {userDefaultCall, 0, FALSE},
                 {migrationCall, 2, FALSE},
                 {userDefaultCall | migrationCall, 0, FALSE}};
    for (const auto& [callFlags, accessMode, emfAllowed] : cases) {
        const DriverContext context(callFlags);
        CapsDBHost host(settings_.environment(), &context);
        const CDB_PrinterInfoAccess_S printer = host.printerInfoAccess();
        EXPECT_EQ(printer.getAccessMode(printer.context), accessMode);
        EXPECT_EQ(printer.isEmfSpoolAllowed(printer.context), emfAllowed);
        WCHAR* const port = printer.getPortName(printer.context);
        EXPECT_EQ(port ? std::u16string(port) : u"", emfAllowed ? u"LPT1:" : u"");
        // Also called with null, in the rows where no port name is given out.
        printer.freeText(port);
    }
}
