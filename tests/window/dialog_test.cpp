#include <wingdi.h>

#include <platform/control.h>
#include <platform/display.h>
#include <platform/file_dialogs.h>
#include <platform/person.h>

#include "coordinator/commands/bidi_communicator.h"
#include "window/application.h"
#include "window/dialog_screen.h"
#include "window/screen_fixture.h"

namespace {

using platform::click;
using platform::findControl;
using platform::pressKey;
using platform::typeText;

class DialogTest : public ScreenTest {
protected:
    DialogTest() {
        value(u"name") = u"old";
        describe(u"details", R"({"name": "name", "type": "Test::Field"},
                                {"name": "ok", "type": "Test::Button", "params": {"y": 40}})");
        presses[u"ok"] = [](Screen& screen) { screen.ok(); };
    }

    // Runs the dialog while a person works it.
    bool run(const std::function<void(HWND)>& person) {
        const auto dialog = std::make_shared<Screen::Dialog>(u"details", environment(), nullptr);
        platform::whenDialogOpens(person);
        dialog->doModal();
        return dialog->isAccepted();
    }
    static HWND field(HWND dialog) { return findControl(dialog, 1000); }
    static HWND ok(HWND dialog) { return findControl(dialog, u"ok"); }
    static void retype(HWND dialog, std::u16string_view text) {
        platform::letWindowsWork();
        SetFocus(field(dialog));
        SendMessageW(field(dialog), EM_SETSEL, 0, -1);
        typeText(text);
    }
};

TEST_F(DialogTest, OkKeepsWhatWasTypedAndCancelTakesItBack) {
    EXPECT_TRUE(run([&](HWND dialog) {
        EXPECT_EQ(platform::textOf(field(dialog)), u"old");
        retype(dialog, u"new");
        click(ok(dialog));
        // It still has its window, but is decided.
        SendMessageW(dialog, WM_CLOSE, 0, 0);
    }));
    EXPECT_EQ(value(u"name"), u"new");
    for (const int way : {0, 1}) {
        SCOPED_TRACE(way);
        EXPECT_FALSE(run([&](HWND dialog) {
            storage->writeString(u"gui", u"notes", u".text", u"changed");
            retype(dialog, u"other");
            EXPECT_EQ(value(u"name"), u"other");
            if (way == 0)
                pressKey(VK_ESCAPE);
            else
                SendMessageW(dialog, WM_CLOSE, 0, 0);
        }));
        EXPECT_EQ(value(u"name"), u"new");
        EXPECT_EQ(getDocumentString(*storage, u"gui", u"notes", u".text"), u"");
    }
}

TEST_F(DialogTest, StaysOpenOnAWrongEntryAndTellsItOnce) {
    std::vector<std::u16string> boxes;
    platform::setMessageBoxHandler([&](const platform::MessageBoxCall& box) {
        boxes.push_back(box.text);
        return IDOK;
    });
    EXPECT_FALSE(run([&](HWND dialog) {
        retype(dialog, u"wrong");
        click(ok(dialog));
        EXPECT_TRUE(IsWindow(dialog));
        EXPECT_EQ(GetFocus(), field(dialog));
        // A second box right after the first would only be a nuisance.
        click(ok(dialog));
        pressKey(VK_ESCAPE);
    }));
    platform::setMessageBoxHandler(nullptr);
    EXPECT_EQ(boxes, (std::vector<std::u16string>{u"warning_invalid_name\n"}));
    EXPECT_EQ(value(u"name"), u"old");
}

TEST_F(DialogTest, MayOpenAnotherAndBeClosedFromItsOwnButton) {
    describe(u"outer", R"({"name": "open", "type": "Test::Button"})");
    presses[u"open"] = [&](Screen& screen) {
        storage->writeString(u"gui", u"notes", u".text", u"changed");
        platform::whenDialogOpens([&](HWND dialog) {
            retype(dialog, u"inner");
            click(ok(dialog));
        });
        screen.openDialog(u"details");
        screen.cancel();
    };
    const auto outer = std::make_shared<Screen::Dialog>(u"outer", environment(), nullptr);
    platform::whenDialogOpens([&](HWND dialog) { click(findControl(dialog, u"open")); });
    outer->doModal();
    EXPECT_FALSE(outer->isAccepted());
    EXPECT_EQ(value(u"name"), u"old");
    EXPECT_EQ(getDocumentString(*storage, u"gui", u"notes", u".text"), u"");
}

TEST_F(DialogTest, GivesItsOwnColoursUpForWhoNeedsContrast) {
    container->forget(u"details");
    describe(u"details", R"({"name": "name", "type": "Test::Field",
                             "params": {"background": 65280}},
                            {"name": "ok", "type": "Test::Button", "params": {"y": 40}})");
    constexpr COLORREF green = RGB(0, 255, 0);
    const auto colourIn = [&](HWND dialog) {
        // An edit box shows a colour where nobody can type.
        SendMessageW(field(dialog), EM_SETREADONLY, TRUE, 0);
        InvalidateRect(field(dialog), nullptr, TRUE);
        platform::letWindowsWork();
        return platform::pixelOf(field(dialog), {70, 10});
    };
    platform::setHighContrast(true);
    run([&](HWND dialog) {
        EXPECT_NE(colourIn(dialog), green);
        click(ok(dialog));
    });
    platform::setHighContrast(false);
    run([&](HWND dialog) {
        EXPECT_EQ(colourIn(dialog), green);
        platform::setHighContrast(true);
        SendMessageW(dialog, WM_SYSCOLORCHANGE, 0, 0);
        EXPECT_NE(colourIn(dialog), green);
        click(ok(dialog));
    });
    platform::setHighContrast(false);
}

TEST_F(DialogTest, AsksWhereOverlayDataGo) {
    platform::FileDialogCall asked;
    std::u16string chosen;
    platform::setFileDialogHandler([&](const platform::FileDialogCall& call) {
        asked = call;
        return chosen;
    });
    run([&](HWND dialog) {
        Screen::Dialog& screen = dynamic_cast<Screen::Dialog&>(*getScreenOfWindow(dialog));
        screen.chooseOverlayDataPath();
        EXPECT_EQ(asked.name, u"");

        device.addText(u"saveoverlaydata_filepath", u"C:\\forms\\my.job.ppo");
        screen.chooseOverlayDataPath();
        EXPECT_EQ(asked.folder, u"C:\\forms");
        EXPECT_EQ(asked.name, u"my.job.ppo");
        EXPECT_EQ(value(u"saveoverlaydata_filepath"), u"C:\\forms\\my.job.ppo");
        chosen = u"C:\\other.ppo";
        screen.chooseOverlayDataPath();
        EXPECT_EQ(value(u"saveoverlaydata_filepath"), chosen);
        screen.close();
    });
    platform::setFileDialogHandler(nullptr);
}

TEST_F(DialogTest, AMissingDescriptionLeavesAnEmptyDialog) {
    const auto dialog = std::make_shared<Screen::Dialog>(u"nowhere", environment(), nullptr);
    platform::whenDialogOpens([](HWND) {
        platform::letWindowsWork();
        pressKey(VK_ESCAPE);
    });
    dialog->doModal();
    EXPECT_FALSE(dialog->isAccepted());

    const HWND window = dialog->createModeless();
    EXPECT_TRUE(IsWindow(window));
    dialog->destroyWindow();
    EXPECT_FALSE(IsWindow(window));
}

TEST_F(DialogTest, TellsWhatIsBeingWaitedFor) {
    HWND shown = nullptr;
    device.query = [&shown] {
        shown = platform::findWindow(u"details");
        return 5;
    };
    const auto application = Application::create(&settings, nullptr, nullptr, sheet);
    BidiCommunicator::create(u"bidi", application, nullptr,
                             std::make_shared<Screen::Dialog>(u"details", environment(), nullptr))
        ->update();
    EXPECT_TRUE(shown);
    EXPECT_FALSE(IsWindow(shown));
}

}  // namespace
