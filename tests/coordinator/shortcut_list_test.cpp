/*
 * Drives the shortcut list, the manager with its buttons and the registration as a user would,
 * with controls in a test window. ShortcutListTest registers two shortcuts through a Sheet and
 * then opens a second Application, screen, over the same settings and listener set. Typing is
 * imitated by writing to the temporary document and updating the screen; choosing goes through the
 * list control. Results are read from the settings and the Sheet, or from a new Sheet where it
 * matters what was really stored. Coordinators get their list and buttons before start()
 * initialises the screen.
 */
#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/file_dialogs.h>
#include <platform/person.h>

#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/text/text_conversion.h"
#include "gui/control_window.h"
#include "gui/shortcuts_fixture.h"
#include "script/di/bound_action.h"
#include "shortcut/shortcut_coordinator.h"
#include "shortcut/shortcut_manager.h"
#include "shortcut/shortcut_register.h"
#include "window/command_invoker.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/listener_set.h"

namespace {

using testing::ElementsAre;

class ShortcutListTest : public ShortcutsTest {
protected:
    ShortcutListTest() {
        set(u"duplex", u"on");
        sheet.emplace(*this);
        first = sheet->registerAs(u"First");
        set(u"copies", u"2");
        // First holds duplex on with one copy, Second the same with two. The application is
        // invalidated in between so that it takes in the new number of copies before registering.
        sheet->application->invalidate();
        second = sheet->registerAs(u"Second");
        screen = Application::create(&settings, sheet->driverInfo, nullptr, listeners);
        sheet->application->setListenerSet(listeners);
    }
    ~ShortcutListTest() override {
        // The controls go first, since they were created with coordinators of the screen and with
        // the sheet's storage; the sheet goes last.
        window.clear();
        screen.reset();
        sheet.reset();
    }

    std::shared_ptr<ListViewComponent> addList(const std::shared_ptr<Coordinator>& coordinator) {
        const auto list = ListViewComponent::create(
            coordinator->getName(), {10, 10, 300, 200, 0, std::nullopt}, window, coordinator,
            idPool, &settings, sheet->storage, reportView, false,
            {{u"name", 100, true, true},
             {u"comment", 100, false, false},
             {u"type", 80, false, false}});
        window.show(list);
        return list;
    }
    void start() {
        screen->initialize();
        window.settle();
    }
    // Does what an edit field would: puts the text in the temporary document, then updates the
    // screen so that it takes notice.
    void type(std::u16string_view path, const std::u16string& text) {
        setJsonString(sheet->storage->tempDocument(), path, text);
        screen->update(true, false);
    }
    std::u16string typed(std::u16string_view path) {
        return getJsonString(sheet->storage->tempDocument(), path);
    }

    std::optional<Sheet> sheet;
    std::u16string first;
    std::u16string second;
    std::shared_ptr<ListenerSet> listeners = std::make_shared<ListenerSet>();
    std::shared_ptr<Application> screen;
    std::shared_ptr<ControlIdPool> idPool = std::make_shared<ControlIdPool>();
    ControlWindow window;
};

TEST_F(ShortcutListTest, ChoosingAShortcutPutsItIntoEffect) {
    const auto coordinator =
        ShortcutCoordinator::create(u"shortcuts", screen, window, &settings, sheet->model, nullptr);
    const auto list = addList(coordinator);
    coordinator->setList(list);
    int registered = 0;
    const auto count =
        std::make_shared<BoundAction>([&](const ActionArguments&) { return ++registered > 0; });
    coordinator->setRegisterInvoker(CommandInvoker::create(u"register", screen, count));
    sheet->storage->setMainKeys(u"gui/main", u"defaults");
    // Written before start(), so that the list view is already asked for when the screen
    // initialises.
    sheet->storage->writeString(u"gui/main", u"defaults", u".shortcut_view", u"list");
    start();
    EXPECT_EQ(list->getValue(), second);

    EXPECT_TRUE(platform::choose(list->getWindow(), u"First"));
    EXPECT_EQ(value(u"copies"), u"1");
    EXPECT_EQ(value(u"shortcut_current"), first);
    EXPECT_EQ(typed(u".shortcut_current_name"), u"First");
    EXPECT_EQ(list->itemCount(), 4);

    // A changed setting belongs to no shortcut any more.
    screen->setValue(u"copies", u"5", true);
    window.settle();
    // The fifth row is untitled. It is there while the settings belong to no shortcut: 4 rows
    // before the change, 5 after it, and 4 again once Second is chosen.
    EXPECT_EQ(list->itemCount(), 5);
    EXPECT_EQ(list->getValue(), u"untitled");
    EXPECT_EQ(value(u"shortcut_current"), u"untitled");
    platform::doubleClick(list->getWindow());
    EXPECT_TRUE(platform::choose(list->getWindow(), u"Second"));
    EXPECT_EQ(value(u"copies"), u"2");
    EXPECT_EQ(list->itemCount(), 4);
}

class ShortcutManagerTest : public ShortcutListTest {
protected:
    ShortcutManagerTest() {
        manager =
            ShortcutManager::create(u"manager", screen, window, &settings, sheet->model, true);
        list = addList(manager);
        manager->attachList(list);
        for (const std::u16string name :
             {u"up", u"down", u"delete", u"name", u"share", u"export"}) {
            buttons[name] =
                PushButtonComponent::create(name, {320, 20 * ++count, 60, 18, 0, {}}, window,
                                            nullptr, idPool, &settings, noControlId);
            manager->addMember(name, buttons[name]);
            window.show(buttons[name]);
        }
        // The texts are kept for the tests to compare. Questions are answered with yes, so that a
        // deletion goes ahead after it has been asked about.
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes.push_back(call.text);
            return call.type & MB_YESNO ? IDYES : IDOK;
        });
        start();
    }
    void choose(const std::u16string& name) {
        EXPECT_TRUE(platform::choose(list->getWindow(), name));
        window.settle();
    }
    WideStrings usable() {
        // The map sorts by name, so expected lists are alphabetical and not in the order in which
        // the buttons were created.
        WideStrings names;
        for (const auto& [name, button] : buttons)
            if (button->isEnabled())
                names.push_back(name);
        return names;
    }

    std::shared_ptr<ShortcutManager> manager;
    std::shared_ptr<ListViewComponent> list;
    std::map<std::u16string, std::shared_ptr<PushButtonComponent>> buttons;
    WideStrings boxes;
    int count = 0;
};

TEST_F(ShortcutManagerTest, ChangesAreKeptOnlyWhenTheyAreStored) {
    choose(u"First");
    // up is missing, because First already comes right after the shipped eco.
    EXPECT_THAT(usable(), ElementsAre(u"delete", u"down", u"export", u"name", u"share"));
    EXPECT_EQ(typed(u".shortcut_changed_name"), u"First");
    type(u".shortcut_changed_name", u"Renamed");
    // Moving must not lose the typed name: Renamed goes down together with its shortcut.
    // rollBack() then undoes both, the name and the order.
    manager->down();
    EXPECT_THAT(sheet->names(), ElementsAre(u"eco", u"Second", u"Renamed"));
    manager->rollBack();
    EXPECT_THAT(sheet->names(), ElementsAre(u"eco", u"First", u"Second"));

    choose(u"Second");
    manager->up();
    type(u".shortcut_shared", u"on");
    EXPECT_THAT(sheet->names(sharedShortcuts), ElementsAre(u"eco", u"Second"));
    manager->store();
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"Second", u"First"));
    // What follows is another edit.
    manager->deleteShortcut();
    // store() has set a new point to return to. The deletion is undone, while the order stored
    // just before it stays.
    manager->rollBack();
    EXPECT_THAT(sheet->names(), ElementsAre(u"eco", u"Second", u"First"));
    EXPECT_THAT(boxes, ElementsAre(u"ask_shortcut_delete"));
}

// eco has no name property of its own, just a text that is shown for it. Choosing it and going on
// to another shortcut must not write that text into the shortcut.
TEST_F(ShortcutManagerTest, LookingAtAShortcutDoesntNameIt) {
    choose(u"eco");
    choose(u"First");
    EXPECT_EQ(sheet->shortcuts().find(u"f_eco")->property(u"name"), u"");
}

TEST_F(ShortcutManagerTest, FailuresAreTold) {
    choose(u"First");
    type(u".shortcut_changed_name", u"Renamed");
    const std::u16string folder = shortcutFolder();
    Bytes document;
    // Proves that the document was at this path, so the folder put there really stands in the way
    // of the write in store().
    ASSERT_TRUE(readFileLocked(folder + first + u".json", document));
    // A folder in the file's place.
    ASSERT_TRUE(deleteFileLocked(folder + first + u".json"));
    ASSERT_TRUE(createDirectoryLocked(folder + first + u".json\\"));
    manager->store();
    EXPECT_THAT(boxes, ElementsAre(u"warning_shortcut_notstored"));
}

TEST_F(ShortcutManagerTest, ShortcutsTravelAsFiles) {
    const std::u16string path = u"C:\\exported.json";
    platform::setFileDialogHandler([&](const platform::FileDialogCall&) { return path; });
    choose(u"Second");
    manager->exportShortcut();
    // Second still exists here, so its name is taken and the import ends with a box. After the
    // deletion the same file is accepted, and the new shortcut comes last in the list.
    manager->importShortcut();
    manager->deleteShortcut();
    manager->importShortcut();
    manager->store();
    const std::u16string id = sheet->shortcuts().ids().back();
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"First", u"Second"));
    EXPECT_EQ(sheet->shortcuts().find(id)->settings(),
              (ShortcutSettings{{u"copies", u"2"}, {u"duplex", u"on"}}));
    // An empty file, a list instead of an object, members of the wrong types and 5000 open
    // brackets: each gives a box and adds no shortcut. The last one would exhaust the stack of a
    // parser that recurses without a limit.
    for (const std::string& text :
         {std::string(), std::string("[1]"), std::string(R"({"name":7,"settings":[]})"),
          std::string(R"({"name":"Deep","settings":)") + std::string(5000, '[')}) {
        writeFileLocked(path, Bytes(text.begin(), text.end()));
        manager->importShortcut();
    }
    // The name that was taken, the question before deleting, and each of these files.
    EXPECT_EQ(boxes.size(), 6u);
    EXPECT_EQ(sheet->shortcuts().ids().size(), 3u);
    // The handler refers to path, which ends with this test, so it must not stay installed.
    platform::setFileDialogHandler(nullptr);
}

TEST_F(ShortcutListTest, ARefusedNameStaysTyped) {
    const auto registration = ShortcutRegister::create(u"register", screen, sheet->model, window);
    type(u".shortcut_new_name", u"First");
    // First is in use, so update() refuses it and leaves the text in the field to be corrected. A
    // successful registration empties the field, as Third shows below.
    registration->update();
    EXPECT_EQ(typed(u".shortcut_new_name"), u"First");
    set(u"copies", u"9");
    screen->invalidate();
    type(u".shortcut_new_name", u"Third");
    type(u".shortcut_new_comment", u"Nine");
    registration->update();
    EXPECT_EQ(typed(u".shortcut_new_name"), u"");
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"First", u"Second", u"Third"));

    // Who may not register is told so, and nobody closes the sheet meanwhile.
    device.addText(u"shortcut_prohibitusersregistering", u"on");
    platform::setProcessUser(u"guest");
    platform::setLimitedUsers({u"guest"});
    // Loaded again after the rule and the user have changed, so that the model works with the new
    // rights.
    ASSERT_TRUE(sheet->model->load());
    HWND owner = nullptr;
    platform::setMessageBoxHandler([&](const platform::MessageBoxCall& call) {
        owner = call.owner;
        return IDOK;
    });
    type(u".shortcut_new_name", u"Fourth");
    registration->update();
    EXPECT_EQ(owner, HWND{window});
    EXPECT_EQ(typed(u".shortcut_new_name"), u"Fourth");
}

}  // namespace
