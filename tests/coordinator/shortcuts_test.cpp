/*
 * Tests how shortcuts are registered, chosen, arranged, shared, merged and stored. A Sheet has its
 * own selection and its own shortcuts in memory. registerAs() stores at once unless a snapshot is
 * open, other changes wait for store(), and so the tests open another Sheet to see what reached
 * the storage. Several sheets at once show that what one stores is joined with what others have
 * stored since. Users, rules, device features and files are changed in between to provoke refusals
 * and failures. When a setting changes behind an open sheet, its application is invalidated before
 * registering.
 */
#include <gmock/gmock.h>
#include <platform/control.h>

#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/text/text_conversion.h"
#include "gui/shortcuts_fixture.h"
#include "shortcut/writable_shortcut_storage.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Bad text fails the test but doesn't stop it; the caller then gets whatever the parser left.
Json::Value jsonOf(const char* text) {
    Json::Value document;
    std::u16string messages;
    EXPECT_TRUE(parseJsonText(text, document, messages)) << text;
    return document;
}

TEST_F(ShortcutsTest, AStoredShortcutBringsItsSettingsBack) {
    std::u16string id;
    {
        Sheet sheet(*this);
        EXPECT_THAT(sheet.names(), ElementsAre(u"eco"));
        // The settings are still at their defaults, which isn't enough to register.
        EXPECT_FALSE(sheet.selection().canRegister());
        set(u"duplex", u"on");
        sheet.application->invalidate();
        id = sheet.registerAs(u"Reports");
        EXPECT_EQ(sheet.selection().current(), id);
    }
    set(u"duplex", u"off");
    set(u"copies", u"7");

    Sheet sheet(*this);
    // With copies at 7 the settings fit no stored shortcut, so a new sheet starts as untitled.
    EXPECT_EQ(sheet.selection().current(), u"untitled");
    EXPECT_THAT(sheet.names(), ElementsAre(u"eco", u"Reports"));
    // select() returns the features that didn't take their value, so empty means complete success.
    // copies was 1 at registration and goes back from 7 as well.
    EXPECT_THAT(sheet.selection().select(id), IsEmpty());
    EXPECT_EQ(value(u"duplex"), u"on");
    EXPECT_EQ(value(u"copies"), u"1");
    EXPECT_FALSE(sheet.selection().checkModified());

    EXPECT_THAT(sheet.selection().select(u"f_eco"), IsEmpty());
    EXPECT_EQ(value(u"colour"), u"grey");
    // A rule may hold against a shortcut.
    device.items[u"duplex"].constrained = true;
    device.items[u"duplex"].value = u"off";
    // The constraint keeps duplex from becoming on, so it is reported. The selection still counts
    // as unmodified, or a shortcut held back by a rule would turn into untitled at once.
    EXPECT_THAT(sheet.selection().select(id), ElementsAre(u"duplex"));
    EXPECT_FALSE(sheet.selection().checkModified());
}

TEST_F(ShortcutsTest, TwoSheetsKeepEachOthersShortcuts) {
    Sheet first(*this);
    Sheet second(*this);
    set(u"duplex", u"on");
    first.application->invalidate();
    second.application->invalidate();
    const std::u16string firstId = first.registerAs(u"A");
    const std::u16string secondId = second.registerAs(u"B");
    // first has not seen B, yet storing C must not drop it: the change is joined with the list as
    // it is in storage by then.
    first.registerAs(u"C");
    EXPECT_THAT(Sheet(*this).names(), UnorderedElementsAre(u"eco", u"A", u"B", u"C"));

    // The second sheet still shows what the first one deletes.
    ASSERT_TRUE(first.shortcuts().change(
        allShortcuts, [&](ShortcutGroup& group) { return group.remove(firstId); }));
    ASSERT_TRUE(first.shortcuts().store());
    // second still has A in memory. Storing its own rename must not bring A back.
    second.shortcuts().find(secondId)->setProperty(u"name", u"B2");
    ASSERT_TRUE(second.shortcuts().store());
    second.registerAs(u"D");
    EXPECT_THAT(Sheet(*this).names(), UnorderedElementsAre(u"eco", u"B2", u"C", u"D"));
    // What isn't there any more can't be renamed, and isn't shown as if it were.
    Sheet third(*this);
    ASSERT_TRUE(third.shortcuts().change(
        allShortcuts, [&](ShortcutGroup& group) { return group.remove(secondId); }));
    ASSERT_TRUE(third.shortcuts().store());
    second.shortcuts().find(secondId)->setProperty(u"name", u"B3");
    // The document to be renamed was deleted by third. Writing it anew would revive a deleted
    // shortcut, so store() fails and no file appears.
    EXPECT_FALSE(second.shortcuts().store());
    EXPECT_FALSE(fileExistsLocked(shortcutFolder() + secondId + u".json"));
}

// What outlives a process, which may end at any write.
struct Disk {
    std::map<std::u16string, Bytes> files;
    // How many writes and removals still succeed. Once it is used up the rest fail, as if the
    // process had ended there.
    int writesLeft = 0;
};

// Keeps the documents in a Disk that several collections share, so a test can cut off a store
// after a given number of writes and then open what is left. Reading costs nothing. The Disk is
// held by reference and has to outlive the storage.
class DiskStorage : public WritableShortcutStorage {
public:
    DiskStorage(ShortcutKind kind, const std::shared_ptr<ShortcutAuth>& auth, Disk& disk)
        : WritableShortcutStorage(kind, auth), disk_(disk) {}
    bool exists(const std::u16string& name) override { return disk_.files.contains(key(name)); }

protected:
    bool readBytes(const std::u16string& name, Bytes& bytes) override {
        const auto file = disk_.files.find(key(name));
        if (file != disk_.files.end())
            bytes = file->second;
        return file != disk_.files.end();
    }
    bool writeBytes(const std::u16string& name, const Bytes& bytes) override {
        // The counter goes on below zero, so after one failed write the later ones fail as well
        // until the test sets it again.
        if (disk_.writesLeft-- <= 0)
            return false;
        disk_.files[key(name)] = bytes;
        return true;
    }
    bool removeBytes(const std::u16string& name) override {
        // A removal uses up a write even if there is nothing to remove, in which case it returns
        // false too.
        return disk_.writesLeft-- > 0 && disk_.files.erase(key(name));
    }
    std::u16string location() const override { return key(u""); }

private:
    // idList() keeps the kinds apart, so each group can hold a document of the same name on one
    // Disk. The index of the shipped shortcuts, for example, is
    // factory_shortcuts/shortcut_settings.
    std::u16string key(const std::u16string& name) const { return idList() + u"/" + name; }
    Disk& disk_;
};

TEST_F(ShortcutsTest, AProcessThatEndsAnywhereLosesNoShortcut) {
    Sheet sheet(*this);
    const auto open = [&](Disk& disk) {
        const auto auth = std::make_shared<ShortcutAuth>(false, true);
        const auto storage = [&](ShortcutKind kind) {
            return std::make_shared<DiskStorage>(kind, auth, disk);
        };
        return ShortcutCollection(std::make_shared<ShortcutContext>(
            auth, sheet.application,
            ShortcutStorages{storage(ShortcutKind::Factory), storage(ShortcutKind::Shared),
                             storage(ShortcutKind::Personal)},
            u"deviceproperties", false));
    };
    const auto namesIn = [](const ShortcutCollection& shortcuts) {
        // A set, because an interrupted move may leave the shortcut in both groups. Being there
        // twice is tolerated; being lost is not.
        std::set<std::u16string> names;
        for (const std::u16string& id : shortcuts.ids())
            names.insert(shortcuts.find(id)->property(u"name"));
        return names;
    };
    const std::string index = R"({"features":["duplex"]})";
    constexpr int plenty = 1000;
    bool isStored = false;
    // Repeats the same edit on a fresh Disk with 0, 1, 2 and more writes allowed until store()
    // succeeds, so the process ends once at each write. plenty also bounds the loop, in case
    // store() should not succeed at all.
    for (int writes = 0; !isStored; ++writes) {
        ASSERT_LT(writes, plenty);
        Disk disk{{{u"factory_shortcuts/shortcut_settings", Bytes(index.begin(), index.end())}},
                  plenty};
        ShortcutCollection first = open(disk);
        const std::u16string moved = first.importShortcut({}, {{u"name", u"moved"}});
        const std::u16string renamed = first.importShortcut({}, {{u"name", u"old"}});
        ASSERT_TRUE(first.store());

        ShortcutCollection second = open(disk);
        // Set after second has been opened and before its first change, so that the edit is cut
        // short while everything first stored is whole.
        disk.writesLeft = writes;
        ASSERT_EQ(second.moveToOtherGroup(moved), moved);
        second.find(renamed)->setProperty(u"name", u"new");
        second.importShortcut({}, {{u"name", u"added"}});
        isStored = second.store();
        disk.writesLeft = plenty;
        const std::set<std::u16string> names = namesIn(open(disk));
        EXPECT_TRUE(names.contains(u"moved")) << writes;
        // After an interrupted rename either name will do, as long as the shortcut is there. added
        // may be missing until store() reports success; from then on the exact names count.
        EXPECT_TRUE(names.contains(u"old") || names.contains(u"new")) << writes;
        if (isStored) {
            EXPECT_THAT(names, ElementsAre(u"added", u"moved", u"new"));
        }
    }
}

TEST_F(ShortcutsTest, ShortcutsMoveBetweenTheirGroupsAndOrders) {
    set(u"duplex", u"on");
    Sheet sheet(*this, u"deviceproperties");
    const std::u16string a = sheet.registerAs(u"A");
    sheet.registerAs(u"B");
    sheet.shortcuts().snapshot();
    // The identifier survives the move to the shared group, so a can be used further on.
    EXPECT_EQ(sheet.shortcuts().moveToOtherGroup(a), a);
    EXPECT_THAT(sheet.names(sharedShortcuts), ElementsAre(u"eco", u"A"));
    // Nothing is registered in between.
    EXPECT_EQ(sheet.registerAs(u"C"), u"");
    // A was added behind eco in the shared group; moving it up puts it in front. The store() that
    // follows ends the edit begun by snapshot().
    ASSERT_TRUE(sheet.shortcuts().change(allShortcuts,
                                         [&](ShortcutGroup& group) { return group.moveUp(a); }));
    ASSERT_TRUE(sheet.shortcuts().store());
    Sheet reopened(*this, u"deviceproperties");
    EXPECT_THAT(reopened.names(sharedShortcuts), ElementsAre(u"A", u"eco"));
    EXPECT_THAT(reopened.names(personalShortcuts), ElementsAre(u"B"));
    EXPECT_EQ(reopened.shortcuts().find(a)->settings(), (ShortcutSettings{{u"duplex", u"on"}}));

    const auto removeEco = [](ShortcutGroup& group) { return group.remove(u"f_eco"); };
    reopened.shortcuts().snapshot();
    ASSERT_TRUE(reopened.shortcuts().change(allShortcuts, removeEco));
    reopened.shortcuts().rollBack();
    // The first call has undone the removal. The second has nothing left to undo and must change
    // nothing.
    reopened.shortcuts().rollBack();
    EXPECT_THAT(reopened.names(), ElementsAre(u"A", u"eco", u"B"));
    ASSERT_TRUE(reopened.shortcuts().change(allShortcuts, removeEco));
    ASSERT_TRUE(reopened.shortcuts().store());
    Sheet withoutEco(*this);
    EXPECT_THAT(withoutEco.names(), ElementsAre(u"A", u"B"));
    // Shipped shortcuts come back at the front: A, B becomes eco, A, B.
    ASSERT_TRUE(withoutEco.shortcuts().change(allShortcuts, &ShortcutGroup::restoreFactory));
    ASSERT_TRUE(withoutEco.shortcuts().store());
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A", u"B"));

    Sheet last(*this, u"deviceproperties");
    PrinterDataStore shared(last.printer.get(), nullptr);
    // A shared shortcut has a value in the printer's data under its identifier. Once it is removed
    // and stored, that value must be gone too, or it would stay behind with no shortcut belonging
    // to it.
    EXPECT_TRUE(shared.hasValue(a, u"shared_shortcut"));
    ASSERT_TRUE(last.shortcuts().change(allShortcuts,
                                        [&](ShortcutGroup& group) { return group.remove(a); }));
    ASSERT_TRUE(last.shortcuts().store());
    EXPECT_FALSE(shared.hasValue(a, u"shared_shortcut"));
}

TEST_F(ShortcutsTest, UsersMayArrangeAllShortcutsForThemselves) {
    set(u"duplex", u"on");
    Sheet administrator(*this, u"deviceproperties");
    administrator.shortcuts().moveToOtherGroup(administrator.registerAs(u"Shared"));
    ASSERT_TRUE(administrator.shortcuts().store());

    device.addText(u"shortcut_prohibitdisplayorderchanging", u"off");
    platform::setProcessUser(u"guest");
    platform::setLimitedUsers({u"guest"});
    {
        Sheet sheet(*this);
        const std::u16string own = sheet.registerAs(u"Own");
        EXPECT_THAT(sheet.names(), ElementsAre(u"eco", u"Shared", u"Own"));
        const auto moveOwnUp = [&](ShortcutGroup& group) { return group.moveUp(own); };
        ASSERT_TRUE(sheet.shortcuts().change(allShortcuts, moveOwnUp));
        // From eco, Shared, Own the first call makes eco, Own, Shared and this one Own, eco,
        // Shared. A personal shortcut can thus pass the shared ones.
        ASSERT_TRUE(sheet.shortcuts().change(allShortcuts, moveOwnUp));
        // The right to arrange is no right to delete: a limited user still can't remove a shipped
        // shortcut.
        EXPECT_FALSE(sheet.shortcuts().change(
            allShortcuts, [](ShortcutGroup& group) { return group.remove(u"f_eco"); }));
        ASSERT_TRUE(sheet.shortcuts().store());
    }
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"Own", u"eco", u"Shared"));
    // What a device doesn't show keeps its place.
    device.items.erase(u"colour");
    {
        Sheet sheet(*this);
        ASSERT_THAT(sheet.names(), ElementsAre(u"Own", u"Shared"));
        ASSERT_TRUE(sheet.shortcuts().change(allShortcuts, [&](ShortcutGroup& group) {
            // The last visible shortcut is Shared, and eco is hidden. Exchanging the two visible
            // ones turns Own, eco, Shared into Shared, eco, Own, with eco still in the middle.
            return group.moveUp(sheet.shortcuts().ids().back());
        }));
        ASSERT_TRUE(sheet.shortcuts().store());
    }
    device.addPickOne(u"colour", {u"full", u"grey"});
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"Shared", u"eco", u"Own"));
    platform::setProcessUser(u"tester");
    // Another user sees neither the guest's shortcut nor the guest's order. Once the rule forbids
    // arranging, the guest gets the common order as well, with Own behind the shared ones.
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"Shared"));
    platform::setProcessUser(u"guest");
    set(u"shortcut_prohibitdisplayorderchanging", u"on");
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"Shared", u"Own"));
}

TEST_F(ShortcutsTest, ShippedOnesAreForDevicesThatHaveTheirSettings) {
    set(u"duplex", u"on");
    device.items.erase(u"colour");
    {
        Sheet sheet(*this, u"deviceproperties");
        EXPECT_THAT(sheet.names(), IsEmpty());
        EXPECT_FALSE(sheet.shortcuts().moveToOtherGroup(sheet.registerAs(u"A")).empty());
        // eco sets colour, which this device lacks, so it stays hidden even after it has been
        // restored. The sheet may show A alone, but what it stores must not leave eco out.
        sheet.shortcuts().change(allShortcuts, &ShortcutGroup::restoreFactory);
        EXPECT_THAT(sheet.names(), ElementsAre(u"A"));
        ASSERT_TRUE(sheet.shortcuts().store());
    }
    // Arranged for everybody, it is still there once the printer tells that it is another device.
    device.addPickOne(u"colour", {u"full", u"grey"});
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A"));
}

TEST_F(ShortcutsTest, WhoMayNotChangeSharedShortcutsKeepsThemWhole) {
    set(u"duplex", u"on");
    Sheet administrator(*this, u"deviceproperties");
    const std::u16string id = administrator.registerAs(u"A");
    administrator.shortcuts().moveToOtherGroup(id);
    ASSERT_TRUE(administrator.shortcuts().store());

    platform::setProcessUser(u"guest");
    platform::setLimitedUsers({u"guest"});
    Sheet sheet(*this, u"deviceproperties");
    EXPECT_FALSE(sheet.shortcuts().find(id)->setProperty(u"name", u"mine"));
    // Here a refusal is an empty identifier, whereas setProperty() and change() return false.
    EXPECT_EQ(sheet.shortcuts().moveToOtherGroup(id), u"");
    EXPECT_FALSE(sheet.shortcuts().change(allShortcuts,
                                          [&](ShortcutGroup& group) { return group.remove(id); }));
    const std::u16string own = sheet.registerAs(u"Own");
    EXPECT_EQ(sheet.shortcuts().moveToOtherGroup(own), u"");
    // The refused changes have left nothing behind that this user may not write, so store()
    // succeeds.
    EXPECT_TRUE(sheet.shortcuts().store());
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A", u"Own"));

    device.addText(u"shortcut_prohibitusersregistering", u"on");
    Sheet prohibited(*this);
    EXPECT_EQ(prohibited.registerAs(u"More"), u"");
    // The rule stops new shortcuts; a personal one that exists already can still be edited.
    EXPECT_TRUE(prohibited.shortcuts().find(own)->setProperty(u"comment", u"still mine"));
}

TEST_F(ShortcutsTest, DamagedAndLockedDocumentsAreKept) {
    set(u"duplex", u"on");
    const std::u16string folder = shortcutFolder();
    const std::u16string id = Sheet(*this).registerAs(u"A");
    const std::u16string document = folder + id + u".json";
    Bytes whole;
    ASSERT_TRUE(readFileLocked(document, whole));
    // Without its last 5 bytes the document is no longer complete JSON.
    const Bytes damaged(whole.begin(), whole.end() - 5);
    writeFileLocked(document, damaged);

    // Registering B changes the index, but it must leave the unreadable document and its entry
    // alone. Otherwise the repair below would not bring A back.
    EXPECT_NE(Sheet(*this).registerAs(u"B"), u"");
    Bytes kept;
    ASSERT_TRUE(readFileLocked(document, kept));
    EXPECT_EQ(kept, damaged);
    // Somebody repairs it.
    writeFileLocked(document, whole);
    EXPECT_THAT(Sheet(*this).names(), UnorderedElementsAre(u"eco", u"A", u"B"));

    const std::u16string index = folder + u"shortcut_settings.json";
    ASSERT_TRUE(readFileLocked(index, whole));
    // The index gets the cut-off text of A's document; it just has to be unreadable. Registering C
    // must still work and find A and B again, although no index names them any more. The
    // unreadable text is kept under another name.
    writeFileLocked(index, damaged);
    EXPECT_NE(Sheet(*this).registerAs(u"C"), u"");
    EXPECT_THAT(Sheet(*this).names(), UnorderedElementsAre(u"eco", u"A", u"B", u"C"));
    ASSERT_TRUE(readFileLocked(folder + u"shortcut_settings_damaged.json", kept));
    EXPECT_EQ(kept, damaged);
}

TEST_F(ShortcutsTest, WhatCantBeStoredIsNotShownAsStored) {
    set(u"duplex", u"on");
    Sheet sheet(*this);
    // A file in the folder's place: nothing can be written below.
    std::u16string folder = shortcutFolder();
    // shortcutFolder() ends with a separator, which has to go before the path can name a file.
    folder.pop_back();
    ASSERT_TRUE(writeFileLocked(folder, {1}));
    EXPECT_EQ(sheet.registerAs(u"A"), u"");
    // A shortcut that could not be written has to leave the list again, or the sheet would show
    // something that no other sheet can find. The same sheet can register once the obstacle is
    // gone.
    EXPECT_THAT(sheet.names(), ElementsAre(u"eco"));
    ASSERT_TRUE(deleteFileLocked(folder));
    EXPECT_NE(sheet.registerAs(u"A"), u"");
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A"));
}

TEST_F(ShortcutsTest, PersonalShortcutsFollowTheRepository) {
    set(u"duplex", u"on");
    device.addText(u"usersetting_repository", u"currentuser");
    const std::u16string id = Sheet(*this).registerAs(u"A");
    const std::u16string file = shortcutFolder() + id + u".json";
    EXPECT_FALSE(fileExistsLocked(file));
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A"));

    set(u"usersetting_repository", u"localfile");
    Sheet sheet(*this);
    ASSERT_THAT(sheet.names(), ElementsAre(u"eco", u"A"));
    // A was stored under the other repository and is still found. Storing a change writes it to
    // the file, and from then on the file counts: A2 appears once, without the old A beside it.
    sheet.shortcuts().find(id)->setProperty(u"name", u"A2");
    ASSERT_TRUE(sheet.shortcuts().store());
    EXPECT_TRUE(fileExistsLocked(file));
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A2"));
}

TEST_F(ShortcutsTest, IdentifiersInUseTwiceAreToldApart) {
    const std::u16string folder = shortcutFolder();
    const auto write = [&](const std::u16string& name, const std::string& text) {
        ASSERT_TRUE(writeFileLocked(folder + name + u".json", Bytes(text.begin(), text.end())));
    };
    // a is listed twice but shown once, and gone has no document and is passed over. The personal
    // f_eco has the identifier of the shipped one, so the two must be told apart for both to be
    // shown.
    write(u"shortcut_settings",
          R"({"order":["a","f_eco"],"personal_shortcuts":["f_eco","a","a","gone"]})");
    write(u"f_eco", R"({"name":"Mine","settings":{"copies":"3"}})");
    write(u"a", R"({"name":"A","settings":{}})");
    // The second round checks that a new sheet comes to the same result after the first has dealt
    // with the index. The last identifier has to lead to Mine, whose copies are 3, and not to the
    // shipped eco.
    for (int i = 0; i < 2; ++i) {
        Sheet sheet(*this);
        EXPECT_THAT(sheet.names(), ElementsAre(u"eco", u"A", u"Mine"));
        sheet.selection().select(sheet.shortcuts().ids().back());
        EXPECT_EQ(value(u"copies"), u"3");
    }
}

TEST_F(ShortcutsTest, NamesOfShortcutsAreTheirOwn) {
    set(u"duplex", u"on");
    Sheet sheet(*this);
    const std::u16string first = sheet.registerAs(u"A");
    sheet.registerAs(u"B");
    sheet.model->markUpdated();
    EXPECT_THAT(getJsonStringArray(sheet.storage->tempDocument(), u".shortcut_prohibited_names"),
                ElementsAre(u"default_name", u"untitled_name", u"A", u"B"));
    // Case counts, so a is free beside A. Once overwriting is allowed, A is in use just for the
    // strict question, while default_name stays taken even for the other one.
    const auto isInUse = [&](const std::u16string& name, bool strict) {
        return sheet.model->isNameInUse(name, ShortcutKind::Personal, strict);
    };
    EXPECT_TRUE(isInUse(u"A", false));
    EXPECT_FALSE(isInUse(u"a", true));
    device.addText(u"shortcut_overwrite", u"on");
    sheet.application->invalidate();
    EXPECT_FALSE(isInUse(u"A", false));
    EXPECT_TRUE(isInUse(u"A", true));
    EXPECT_TRUE(isInUse(u"default_name", false));

    // The new A gets an identifier of its own but takes the old one's place before B, and the old
    // document is removed.
    const std::u16string replacement = sheet.registerAs(u"A");
    EXPECT_NE(replacement, first);
    EXPECT_THAT(Sheet(*this).names(), ElementsAre(u"eco", u"A", u"B"));
    EXPECT_FALSE(fileExistsLocked(shortcutFolder() + first + u".json"));
}

TEST(ShortcutDocuments, ChangesOfBothSidesCount) {
    const Json::Value base = jsonOf(R"({"order":["a","b","c"],"name":"old","comment":"old"})");
    const Json::Value changed = jsonOf(R"({"order":["d","c","b"],"name":"new","comment":"old"})");
    const Json::Value stored =
        jsonOf(R"({"order":["a","b","e"],"name":"old","comment":"theirs","more":1})");
    // Compared with base, changed has dropped a and added d, while stored has dropped c and added
    // e. So d, c, b loses c and gains e. name differs on one side and comment on the other, and
    // each keeps its new text; more is new in stored and stays.
    EXPECT_EQ(mergeShortcutDocument(base, changed, stored),
              jsonOf(R"({"order":["d","b","e"],"name":"new","comment":"theirs","more":1})"));
    // With nothing stored there is nothing to join, and the changed document is taken as it is.
    EXPECT_EQ(mergeShortcutDocument(base, changed, {}), changed);
    // Without a base no entry can count as removed. The order of changed comes first, followed by
    // what is found in stored alone, a and e.
    EXPECT_EQ(mergeShortcutDocument({}, changed, stored)["order"],
              jsonOf(R"(["d","c","b","a","e"])"));
}

}  // namespace
