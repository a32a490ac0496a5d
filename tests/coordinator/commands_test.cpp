#include <gmock/gmock.h>
#include <platform/control.h>
#include <windows.h>

#include "coordinator/commands/application_launcher.h"
#include "coordinator/commands/bidi_communicator.h"
#include "coordinator/commands/bidi_connection_checker.h"
#include "coordinator/commands/command_switcher.h"
#include "coordinator/commands/printer_diagnostic_correction.h"
#include "coordinator/commands/torvisk.h"
#include "foundation/files/locked_files.h"
#include "script/di/bound_action.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "window/application.h"
#include "window/module_instance.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CommandsTest : public PlatformTest {
protected:
    CommandsTest() {
        platform::setProgramHandler([this](const platform::StartedProgram& program) {
            started.push_back(program.commandLine.empty() ? program.file : program.commandLine);
            return true;
        });
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes.push_back(call.text);
            return IDOK;
        });
    }
    ~CommandsTest() override {
        platform::setProgramHandler({});
        application.reset();
        EXPECT_EQ(device.lent, 0);
    }

    std::shared_ptr<Action> note(const std::u16string& text) {
        return std::make_shared<BoundAction>([this, text](const ActionArguments&) {
            notes.push_back(text);
            return true;
        });
    }

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    std::shared_ptr<Application> application =
        Application::create(&settings, nullptr, nullptr, nullptr);
    // Command lines, or what was opened.
    WideStrings started;
    WideStrings boxes;
    WideStrings notes;
};

TEST_F(CommandsTest, AValueRunsItsOwnCommandsInTheirOrder) {
    device.addPickOne(u"mode", {u"a", u"b", u"c"});
    const auto commands = CommandSwitcher::create(u"mode", application);
    commands->addCase(u"a", note(u"first"));
    commands->addCase(u"a", note(u"second"));
    commands->addCase(u"@otherwise", note(u"other"));
    EXPECT_THROW(commands->addCase(u"b", nullptr), std::invalid_argument);
    commands->update();
    application->setValue(u"mode", u"b", true);
    commands->update();
    EXPECT_THAT(notes, ElementsAre(u"first", u"second", u"other"));
}

class DeviceQueryTest : public CommandsTest {
protected:
    DeviceQueryTest() {
        device.addText(u"snmpv3_authentication_account", u"admin");
        device.addText(u"snmpv3_authentication_password", u"secret");
        device.addText(u"snmpv3_encryption_password", u"");
        device.addPickOne(u"connection_test", {u"off", u"on"});
        device.query = [this] {
            notes.push_back(u"query " + device.items[u"connection_test"].value);
            return answer;
        };
    }

    INT answer = 0;
};

TEST_F(DeviceQueryTest, WhatIsInstalledIsAskedBetweenTheHandlers) {
    const auto communicator = BidiCommunicator::create(u"update", application, nullptr, nullptr);
    communicator->addHandler(BidiCommunicator::AfterQuery, note(u"after"));
    communicator->addHandler(BidiCommunicator::BeforeQuery, note(u"before"));
    communicator->addHandler(BidiCommunicator::AfterQuery, note(u"last"));
    communicator->update();
    EXPECT_THAT(notes, ElementsAre(u"before", u"query off", u"after", u"last"));
    notes.clear();
    answer = notUpdated;
    communicator->update();
    EXPECT_THAT(notes, ElementsAre(u"before", u"query off"));
}

TEST_F(DeviceQueryTest, ATestOfTheConnectionLeavesNothingBehind) {
    const auto checker = BidiConnectionChecker::create(u"test", application, nullptr, &settings);
    for (const auto& [key, text] : {std::pair(u"snmpv3_connection_ok_message", u"works"),
                                    std::pair(u"snmpv3_connection_ng_message", u"fails")})
        wordings.texts[key] = text;
    checker->update();
    answer = 5;
    checker->update();
    EXPECT_THAT(notes, ElementsAre(u"query on", u"query on"));
    EXPECT_THAT(boxes, ElementsAre(u"works", u"fails"));
    device.query = []() -> INT { throw std::runtime_error("the device broke off"); };
    checker->update();
    EXPECT_EQ(device.items[u"connection_test"].value, u"off");
    EXPECT_EQ(device.items[u"snmpv3_authentication_password"].value, u"secret");
}

class ProgramsTest : public CommandsTest {
protected:
    ProgramsTest() {
        platform::setModuleExports(driver, {{"DllMain", nullptr}});
        module = LoadLibraryW(driver);
        setModuleInstance(module);
    }
    ~ProgramsTest() override {
        setModuleInstance(nullptr);
        FreeLibrary(module);
        platform::setModuleExports(driver, {});
    }
    void install(const std::u16string& program) {
        createDirectoryLocked(program.substr(0, program.rfind(u'\\') + 1));
        ASSERT_TRUE(writeFileLocked(program, {'M', 'Z'}));
    }
    void press(const std::u16string& button) {
        ApplicationLauncher::create(button, application, nullptr, &settings, nullptr, false)
            ->update();
    }

    static constexpr const WCHAR* driver = u"C:\\driver\\lumbexug.dll";
    HMODULE module;
};

TEST_F(ProgramsTest, ButtonsStartThoseThatAreInstalled) {
    press(u"btn_ostrale");
    press(u"btn_sendresult_display");
    EXPECT_THAT(started, IsEmpty());
    const std::u16string fax = u"C:\\Program Files\\MORVA\\KDNFAX\\Ostrale\\kelbro10.exe";
    install(fax);
    install(u"C:\\driver\\lumbexth.exe");
    press(u"btn_ostrale");
    press(u"btn_sendresult_display");
    press(u"btn_other");
    wordings.language = u"japanese";
    press(u"btn_ostrale");
    // {"command":"showui","printername":"","version":"1.0"}
    EXPECT_THAT(started, ElementsAre(u"\"" + fax + u"\"",
                                     u"\"C:\\driver\\lumbexth.exe\" -b "
                                     u"\"eyJjb21tYW5kIjoic2hvd3VpIiwicHJpbnRlcm5hbWUiOiIiLCJ2ZXJz"
                                     u"aW9uIjoiMS4wIn0=\""));
}

TEST_F(ProgramsTest, TheDiagnosticToolIsAskedFirst) {
    const auto open = [&] {
        auto tool = PrinterDiagnosticCorrection::create(u"diagnose", application, nullptr,
                                                        &settings, nullptr);
        tool->initialize();
        return tool;
    };
    open()->update();
    EXPECT_THAT(started, IsEmpty());
    install(u"C:\\driver\\tool.exe");
    const std::string configuration = "[common_scope]\r\nPrinterDiagnostic_Filename=tool.exe\r\n";
    writeFileLocked(u"C:\\driver\\lumbexcl.ini", {configuration.begin(), configuration.end()});
    open()->update();
    EXPECT_THAT(started, ElementsAre(u"\"C:\\driver\\tool.exe\" c",
                                     u"\"C:\\driver\\tool.exe\" r \"\" english"));
}

TEST_F(ProgramsTest, TheDevicesPageOpensAtItsAddress) {
    const auto page = Torvisk::create(u"page", application);
    page->update();
    device.addText(u"torviskportname", u"10.0.0.1");
    application->invalidate();
    page->update();
    application->setValue(u"torviskportname", u"fe80::1", true);
    page->update();
    application->setValue(u"torviskportname", u"[fe80::1]:631", true);
    page->update();
    EXPECT_THAT(started,
                ElementsAre(u"http://10.0.0.1", u"http://[fe80::1]", u"http://[fe80::1]:631"));
}

}  // namespace
