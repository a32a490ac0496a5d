#include "window/property_page.h"

#include <libloaderapi.h>

#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/person.h>

#include "foundation/printer/driver_info.h"
#include "foundation/storage/user_registory_storage.h"
#include "script/di/bound_action.h"
#include "support/test_printer.h"
#include "window/screen_fixture.h"
#include "window/user_setting_repository.h"

namespace {

using platform::click;
using platform::findControl;
using testing::Each;
using testing::ElementsAre;

constexpr int fieldId = 1000;

class PropertyPageTest : public ScreenTest {
protected:
    PropertyPageTest() : resources(LoadLibraryW(u"Z:" RESOURCE_MODULE)) {
        device.addText(u"name", u"old");
        device.addText(u"other", u"1");
        storage->setMainKeys(u"gui/main", u"documentproperties_defaults");
        storage->writeString(u"gui/main", u"documentproperties_defaults", u".kept", u"yes");
        for (const auto* page : {u"first", u"second", u"third"}) {
            describe(page, R"({"name": "name", "type": "Test::Field"},
                              {"name": "other", "type": "Test::Field", "params": {"y": 40}})");
        }
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& box) {
            boxes.push_back(box.text);
            return IDOK;
        });
    }
    ~PropertyPageTest() override {
        platform::setMessageBoxHandler(nullptr);
        FreeLibrary(resources);
    }

    // Runs a sheet of three pages while a person works it.
    void run(const std::function<void(HWND sheet)>& person) {
        const auto repository = std::make_shared<UserSettingRepository>(
            &settings, storage, sheetKind, [this](bool applied) { told.push_back(applied); },
            userValues);
        waiting = [repository](const std::shared_ptr<Updatable>& action) {
            repository->setPendingAction(action);
        };
        std::vector<std::shared_ptr<Screen::PropertyPage>> pages;
        std::vector<HPROPSHEETPAGE> handles;
        for (const auto* name : {u"first", u"second", u"third"}) {
            pages.push_back(std::make_shared<Screen::PropertyPage>(name, environment(), resources,
                                                                   repository, false));
            handles.push_back(pages.back()->createPage(INVALID_HANDLE_VALUE, true));
            EXPECT_EQ(pages.back()->createPage(INVALID_HANDLE_VALUE, true), handles.back());
        }
        PROPSHEETHEADERW header{};
        header.dwSize = sizeof header;
        header.pszCaption = u"Sheet";
        header.nPages = static_cast<UINT>(handles.size());
        header.phpage = handles.data();
        platform::whenDialogOpens([&](HWND sheet) {
            platform::letWindowsWork();
            person(sheet);
        });
        PropertySheetW(&header);
    }

    static void type(HWND sheet, const std::u16string& text, int field = fieldId) {
        SetWindowTextW(findControl(sheet, field), text.c_str());
    }
    static bool turnTo(HWND sheet, std::u16string_view page) {
        return platform::choose(
            reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETTABCONTROL, 0, 0)), page);
    }
    static HWND pageOf(HWND sheet) {
        return reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETCURRENTPAGEHWND, 0, 0));
    }

    std::u16string sheetKind = u"documentproperties";
    HMODULE resources;
    std::shared_ptr<UserRegistoryStorage> userValues =
        UserRegistoryStorage::create(u"Driver", u"Printer", u"printer:1");
    std::vector<bool> told;
    // Sets what runs once the sheet was applied.
    std::function<void(const std::shared_ptr<Updatable>&)> waiting;
    WideStrings boxes;
};

TEST_F(PropertyPageTest, AppliesOnceWhatWasTypedOnAllOpenedPages) {
    run([&](HWND sheet) {
        const HWND apply = findControl(sheet, u"Apply");
        EXPECT_FALSE(IsWindowEnabled(apply));
        type(sheet, u"new");
        EXPECT_TRUE(IsWindowEnabled(apply));
        ASSERT_TRUE(turnTo(sheet, u"second"));
        EXPECT_EQ(platform::textOf(findControl(sheet, fieldId)), u"new");
        type(sheet, u"newer");
        turnTo(sheet, u"first");
        EXPECT_EQ(platform::textOf(findControl(sheet, fieldId)), u"newer");
        EXPECT_THAT(told, ElementsAre());
        click(apply);
        EXPECT_THAT(told, ElementsAre(true));
        EXPECT_FALSE(IsWindowEnabled(apply));
        click(findControl(sheet, u"OK"));
    });
    EXPECT_THAT(told, ElementsAre(true, true));
    EXPECT_THAT(boxes, ElementsAre());
    Bytes stored;
    EXPECT_TRUE(
        storage->readData(stored, u"gui/main", u"documentproperties_defaults", StorageLayer::User));
}

TEST_F(PropertyPageTest, AWrongEntryKeepsThePageAndTheSheet) {
    run([&](HWND sheet) {
        const HWND page = pageOf(sheet);
        type(sheet, u"wrong");
        bool hasWaited = false;
        waiting(std::make_shared<BoundAction>(
            [&hasWaited](const ActionArguments&) { return hasWaited = true; }));
        SendMessageW(sheet, PSM_APPLY, 0, 0);
        EXPECT_TRUE(hasWaited);
        EXPECT_EQ(pageOf(sheet), page);
        click(findControl(sheet, u"OK"));
        EXPECT_TRUE(IsWindow(sheet));
        EXPECT_THAT(told, ElementsAre());
        type(sheet, u"right");
        turnTo(sheet, u"second");
        EXPECT_NE(pageOf(sheet), page);
        click(findControl(sheet, u"Cancel"));
    });
    EXPECT_THAT(told, Each(false));
    EXPECT_THAT(boxes, ElementsAre(u"warning_invalid_name\n"));
}

// A rule made a page wrong that was left long ago.
TEST_F(PropertyPageTest, ARefusalOfAHiddenPageKeepsTheSheetOpen) {
    run([&](HWND sheet) {
        const HWND first = pageOf(sheet);
        turnTo(sheet, u"second");
        SetWindowTextW(GetDlgItem(first, fieldId), u"wrong");
        SetWindowTextW(findControl(sheet, fieldId), u"fine");
        SetWindowTextW(GetDlgItem(first, fieldId), u"wrong");
        click(findControl(sheet, u"OK"));
        EXPECT_TRUE(IsWindow(sheet));
        EXPECT_THAT(told, ElementsAre());
        click(findControl(sheet, u"Cancel"));
    });
    EXPECT_THAT(told, Each(false));
    EXPECT_EQ(boxes.size(), 1u);
}

TEST_F(PropertyPageTest, WhoMayNotChangeThePrinterSeesItsPropertiesOnly) {
    addTestPrinter(u"Printer");
    platform::setLimitedUsers({u"tester"});
    const auto printer = PrinterHandle::create(u"Printer", 0, 0);
    driverInfo = DriverInfo::create(nullptr, nullptr, printer.get());
    // What somebody else left wrong doesn't keep them on the page.
    value(u"name") = u"wrong";
    for (const auto* kind : {u"documentproperties", u"deviceproperties"}) {
        sheetKind = kind;
        run([&](HWND sheet) {
            const bool isChangeable = sheetKind == u"documentproperties";
            const HWND page = pageOf(sheet);
            EXPECT_EQ(IsWindowEnabled(findControl(sheet, fieldId)), isChangeable);
            turnTo(sheet, u"second");
            EXPECT_EQ(pageOf(sheet) != page, !isChangeable);
            EXPECT_EQ(IsWindowEnabled(findControl(sheet, fieldId)), isChangeable);
            click(findControl(sheet, u"Cancel"));
        });
    }
    platform::setLimitedUsers({});
}

TEST_F(PropertyPageTest, KeepsTheMainDocumentWhereTheSettingsSay) {
    const auto press = [](HWND sheet) { click(findControl(sheet, u"OK")); };
    Bytes stored;
    value(u"usersetting_repository") = u"currentuser";
    run(press);
    EXPECT_TRUE(userValues->getValue(u"gui", u"documentproperties_defaults", stored, u"", u""));
    EXPECT_EQ(std::string(stored.begin(), stored.end()), "{\"kept\":\"yes\"}\n");

    value(u"usersetting_repository") = u"localfile";
    run(press);
    EXPECT_FALSE(userValues->getValue(u"gui", u"documentproperties_defaults", stored, u"", u""));
    EXPECT_TRUE(storage->exists(u"gui/main", u"documentproperties_defaults", StorageLayer::User));
}

}  // namespace
