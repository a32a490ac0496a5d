// What a person set stays as it was set.
#include <commctrl.h>
#include <gmock/gmock.h>
#include <winreg.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/registry.h"
#include "sheets/sheet_fixture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Checks that settings come back as they were left, over repeated openings of the sheets. A test
// changes something and accepts it, then hands output_ back as input_ or stores it with the
// printer, and opens the sheet again to read the fields. The helpers here read and press controls
// by their labels; the derived class further down adds set-up files, locks and defaults, which
// actAs() lets a test see as different users.
class KeptSettingsTest : public SheetTest {
protected:
    std::u16string textOf(std::u16string_view label) { return platform::textOf(field(label)); }
    // The row that the list has selected.
    std::u16string selectedRow(std::u16string_view label) {
        const HWND list = field(label);
        WCHAR text[256]{};
        // The column stays 0, so the text is that of the first column. With no row selected
        // nothing is written to the buffer, and the result is empty.
        LVITEMW cell{};
        cell.pszText = text;
        cell.cchTextMax = 256;
        const LRESULT row =
            SendMessageW(list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED);
        SendMessageW(list, LVM_GETITEMTEXTW, row, reinterpret_cast<LPARAM>(&cell));
        return text;
    }
    // The first button with that text behind a field.
    void clickBehind(std::u16string_view label, std::u16string_view button) {
        // Several buttons on a page may have the same text, so the search starts at the field and
        // goes on through the windows behind it. The text has to match exactly, and the walk ends
        // with null if no such button follows.
        HWND next = field(label);
        while (next && platform::textOf(next) != button)
            next = GetWindow(next, GW_HWNDNEXT);
        platform::click(next);
    }
    bool isApplyEnabled() { return IsWindowEnabled(control(u"Apply")); }
};

constexpr std::u16string_view passwordLabel = u"Encryption Password (4 to 32 characters):";

// An emptied password must not be filled in again from an older value, neither at once nor after
// its field was away.
TEST_F(KeptSettingsTest, ADeletedPasswordIsGone) {
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Job and User");
        tick(u"Encrypt Print Data");
        type(passwordLabel, u"abcdef");
        // One key press for each of the six letters.
        for (int i = 0; i < 6; ++i)
            platform::pressKey(VK_BACK);
        EXPECT_EQ(textOf(passwordLabel), u"");
        press(IDOK);
        EXPECT_THAT(boxes_, ElementsAre("The password for encryption has 4 to 32 characters.\n"));
        // Not even when the field comes up again.
        tick(u"Encrypt Print Data");
        tick(u"Encrypt Print Data");
        EXPECT_EQ(textOf(passwordLabel), u"");
        // Four letters are the shortest password that is accepted.
        type(passwordLabel, u"zzzz");
        EXPECT_EQ(textOf(passwordLabel), u"zzzz");
        press(IDOK);
    }));
    // The accepted document is opened again, as a program would do it.
    input_ = output_;
    openPreferences([&] {
        showPage(u"Job and User");
        EXPECT_EQ(textOf(passwordLabel), u"zzzz");
    });
    // The one message is from the empty password; the second OK went through without any.
    EXPECT_EQ(boxes_.size(), 1u);
}

TEST_F(KeptSettingsTest, OnlyTheSelectedRowOfNamedSizesIsChanged) {
    // Reading a width also selects the row, and that is the row the next "Change" works on. The
    // order of the calls below therefore matters.
    const auto widthOf = [&](std::u16string_view size) {
        choose(u"Registered Custom Sizes", size);
        return textOf(u"Width (3.54 to 12.60 inches):");
    };
    openProperties([&] {
        showPage(u"Paper");
        choose(u"Registered Custom Sizes", u"Custom Size 3");
        type(u"Width (3.54 to 12.60 inches):", u"5");
        clickBehind(u"Name:", u"Change");
        // This moves the selection to the first size. The attempt to give it the name of the third
        // is then refused, and neither width may change.
        const std::u16string other = widthOf(u"Custom Size 1");
        type(u"Name:", u"Custom Size 3");
        clickBehind(u"Name:", u"Change");
        EXPECT_THAT(boxes_, ElementsAre(HasSubstr("Its first entry may be empty or in use")));
        EXPECT_EQ(widthOf(u"Custom Size 3"), u"5.00");
        // Leaves the first size selected, so this is the one that becomes "Tickets" below.
        EXPECT_EQ(widthOf(u"Custom Size 1"), other);
        type(u"Name:", u"Tickets");
        clickBehind(u"Name:", u"Change");
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Paper");
        EXPECT_EQ(widthOf(u"Custom Size 3"), u"5.00");
        // The widths don't matter here. The rows just have to be there: the new name and a size
        // that wasn't touched.
        widthOf(u"Tickets");
        widthOf(u"Custom Size 2");
    });
    EXPECT_EQ(boxes_.size(), 1u);
}

TEST_F(KeptSettingsTest, ChapterPagesAreAddedAndDeletedWhereTheUserIs) {
    constexpr std::u16string_view pages = u"Page or Range:";
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Chapters");
        tick(u"Chapter Pages");
        // Such a chapter takes its paper from where the others do.
        EXPECT_FALSE(IsWindowEnabled(field(u"Input Tray:")));
        choose(u"Printing:", u"One Side");
        EXPECT_TRUE(IsWindowEnabled(field(u"Input Tray:")));
        // Applied here so that Apply is disabled and a later change can be seen by it.
        platform::click(control(u"Apply"));
        EXPECT_FALSE(isApplyEnabled());

        type(pages, u"3");
        platform::click(control(u"Add"));
        type(pages, u"10-12");
        platform::click(control(u"Add"));
        // A range is listed with its first page in the first column, so 10-12 is found as 10. The
        // row added last is the selected one, and that is what "Delete" takes below.
        EXPECT_EQ(selectedRow(u"Chapter Page Settings"), u"10");
        platform::click(control(u"Apply"));
        EXPECT_FALSE(isApplyEnabled());
        platform::click(control(u"Delete"));
        EXPECT_TRUE(isApplyEnabled());
        // The chapter that wasn't selected is still there, the deleted one isn't.
        EXPECT_TRUE(platform::choose(field(u"Chapter Page Settings"), u"3"));
        EXPECT_FALSE(platform::choose(field(u"Chapter Page Settings"), u"10"));
        press(IDOK);
    }));
}

// The shortcut is made from the present settings and deleted again while it is the current one.
// The list falls back to "Present Settings", but the values that were set stay.
TEST_F(KeptSettingsTest, DeletingTheCurrentShortcutLeavesTheSettings) {
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        type(u"Copies (1 to 999):", u"5");
        openDialog(u"Save As…", [&](HWND) {
            type(u"Name:", u"Other");
            press(IDOK);
        });
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Other");
        openDialog(u"Manage…", [&](HWND) {
            choose(u"Shortcuts:", u"Other");
            platform::click(control(u"Delete"));
            press(IDOK);
        });
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Present Settings");
        EXPECT_EQ(textOf(u"Duplex:"), u"Off");
        EXPECT_EQ(textOf(u"Copies (1 to 999):"), u"5");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmCopies, 5);
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
}

// A document doesn't have to name its shortcut for this: the sheet is opened with nothing but the
// accepted settings and has to select the right row.
TEST_F(KeptSettingsTest, AShortcutIsKnownAgainByWhatItLeadsTo) {
    for (const char16_t* shortcut : {u"Save Paper", u"Two Pages", u"Draft"}) {
        EXPECT_TRUE(openPreferences([&] {
            choose(u"Shortcuts:", shortcut);
            press(IDOK);
        }));
        // Each round starts from the document of the round before, so a shortcut is also chosen
        // over the settings of another.
        input_ = output_;
        openPreferences([&] { EXPECT_EQ(selectedRow(u"Shortcuts:"), shortcut); });
    }
    // A program changed the document meanwhile.
    input_.dmPublic.dmCopies = 7;
    // The bit says that dmCopies holds a value; without it the number needn't be looked at.
    input_.dmPublic.dmFields |= DM_COPIES;
    input_.dmPublic.dmDuplex = DMDUP_SIMPLEX;
    EXPECT_TRUE(openPreferences([&] {
        // The changed values fit none of the shortcuts, and OK must hand them on unchanged.
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Present Settings");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmCopies, 7);
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_THAT(boxes_, IsEmpty());
}

// Follows settings from where they are stored to the documents of different users. Printer
// defaults, a user's own defaults, set-up files and locks can each bring a value, and the tests
// change one while another is in force.
class EverybodysSettingsTest : public KeptSettingsTest {
protected:
    static constexpr std::u16string_view name = u"User Name (up to 20 characters):";
    static constexpr std::u16string_view code = u"User Code (up to 8 characters):";

    // Writes the set-up file and then tells the driver that the printer was installed, which is
    // when the file is read. The keys come as whole lines: "SetOwnerID=Sales\n" ends up below the
    // [Office] line.
    void install(std::string_view keys) {
        const std::string text = "[Office]\n" + std::string(keys);
        ASSERT_TRUE(writeFileLocked(u"C:\\ProgramData\\mpdinstv.ini", {text.begin(), text.end()}));
        EXPECT_TRUE(CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
    }
    // Stores the locks with the printer. An empty text gives a customisation without locks, which
    // is how the tests lift one.
    void customise(std::string_view locks) {
        const std::string text = "<rcf version='1.0'>" + std::string(locks) + "</rcf>";
        // The handle lives until the end of this statement, so it is still open when the bytes are
        // set.
        PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
            .setBytes(u"UI_Customize", {text.begin(), text.end()}, u"capsdb_scope");
    }
    // As the printers folder does it.
    void changePreferences(std::function<void()> work) {
        // The flag is there while the sheet is open and gone afterwards, so that later calls of
        // openDocument() open a document and not the user's defaults. The work doesn't press OK,
        // as this method does.
        document_.fMode |= DM_USER_DEFAULT;
        openDocument([&] {
            work();
            press(IDOK);
        });
        document_.fMode &= ~DM_USER_DEFAULT;
        // Level 9 is the default of the user who calls, so actAs() decides whose preferences are
        // stored. The structure just points to output_, which must stay in place during the call.
        const PRINTER_INFO_9W info{&output_.dmPublic};
        EXPECT_TRUE(SetPrinterW(printer_, 9, reinterpret_cast<const BYTE*>(&info), 0));
    }
    void openDocument(std::function<void()> work) {
        // Reads the default anew for the present user, so whatever a test had in input_ is
        // replaced.
        input_ = defaultDevmode(printer_);
        openPreferences(std::move(work));
    }
    void addTrays() {
        openProperties([&] {
            tick(u"Tray 3");
            tick(u"Large Capacity Tray");
            press(IDOK);
        });
    }
    std::u16string userOfDocument() {
        std::u16string user;
        openDocument([&] {
            showPage(u"Job and User");
            // The two are joined by a space: "Sales " is a name without a code, " 42" a code
            // without a name, and " " means that both are empty.
            user = textOf(name) + u" " + textOf(code);
        });
        return user;
    }
};

// Duplex is the administrator's own choice and stays with them, while the trays belong to the
// printer and show up in everybody's documents.
TEST_F(EverybodysSettingsTest, AnAdministratorsOwnPreferencesReachNobodyElse) {
    setPrinterDevmode(printerName_, input_.dmPublic);
    changePreferences([&] { choose(u"Duplex:", u"Off"); });
    addTrays();
    openDocument([&] { EXPECT_EQ(textOf(u"Duplex:"), u"Off"); });
    actAs(u"anna");
    openDocument([&] {
        EXPECT_EQ(textOf(u"Duplex:"), u"Long Edge");
        EXPECT_EQ(textOf(u"Input Tray:"), u"Large Capacity Tray");
    });
}

TEST_F(EverybodysSettingsTest, AnInstalledNameReachesDocumentsUntilTheNextOne) {
    setPrinterDevmode(printerName_, input_.dmPublic);
    install("SetOwnerID=Sales\n");
    actAs(u"anna");
    // Without a document to start from, the driver has to use its own defaults. The pointer is put
    // back before openDocument() is used, as that hands its document over through input_.
    document_.pdmIn = nullptr;
    openPreferences([&] { press(IDOK); });
    document_.pdmIn = &input_.dmPublic;
    EXPECT_EQ(userOfDocument(), u"Sales ");
    actAs(u"tester");
    addTrays();
    install("SetOwnerID=Buying\n");
    // The new name has to reach the administrator, a user who had the old one and a user who
    // hasn't opened anything yet.
    for (const char16_t* const user : {u"tester", u"anna", u"bert"}) {
        actAs(user);
        EXPECT_EQ(userOfDocument(), u"Buying ");
    }
}

TEST_F(EverybodysSettingsTest, AnInstalledNameOutlastsAnotherModel) {
    setPrinterDevmode(printerName_, input_.dmPublic);
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setDword(u"DriverType", 2, u"common_scope");
    install("SetOwnerID=Sales\n");
    // The model is changed between two installations. The name from the first has to outlast the
    // change, and the second must still be able to replace it.
    openProperties([&] {
        choose(u"Choose Model:", u"MORVA M 4520MF PS");
        press(IDOK);
    });
    actAs(u"anna");
    EXPECT_EQ(userOfDocument(), u"Sales ");
    actAs(u"tester");
    install("SetOwnerID=Buying\n");
    actAs(u"anna");
    EXPECT_EQ(userOfDocument(), u"Buying ");
}

TEST_F(EverybodysSettingsTest, ASetUpFileLeavesNoLockInThePrintersDefault) {
    setPrinterDevmode(printerName_, input_.dmPublic);
    install("SetOwnerID=Sales\n");
    // A program stores the default with the name in it.
    setPrinterDevmode(printerName_, defaultDevmode(printer_).dmPublic);
    // The lock holds while the second file is installed. If the installation stored the settings
    // as they look under the lock, Off would stay in the default after the lock is lifted.
    customise(R"(<featurelock><item name="duplex" fixvalue="off"/></featurelock>)");
    install("SetOwnerID=Buying\n");
    customise("");
    actAs(u"anna");
    openDocument([&] { EXPECT_EQ(textOf(u"Duplex:"), u"Long Edge"); });
    EXPECT_EQ(userOfDocument(), u"Buying ");
}

TEST_F(EverybodysSettingsTest, ALockedCodeGoesWithItsLock) {
    customise(R"(<featurelock><item name="usercode" fixvalue="42"/></featurelock>)");
    actAs(u"anna");
    // Saves the user's preferences while the lock shows 42. The code must not become her own by
    // that, which shows when the lock is lifted: the result goes from " 42" to " ".
    changePreferences([&] { type(u"Copies (1 to 999):", u"2"); });
    EXPECT_EQ(userOfDocument(), u" 42");
    customise("");
    EXPECT_EQ(userOfDocument(), u" ");
    install("SetUserCode=7\n");
    EXPECT_EQ(userOfDocument(), u" 7");
}

// The counterpart of the test above: the user typed 42 before the lock came with the same number.
// Saving under the lock must not lose it, so it is still there when the lock is gone.
TEST_F(EverybodysSettingsTest, AUsersOwnCodeOutlastsALockOfTheSameValue) {
    changePreferences([&] {
        showPage(u"Job and User");
        type(code, u"42");
    });
    customise(R"(<featurelock><item name="usercode" fixvalue="42"/></featurelock>)");
    changePreferences([&] { type(u"Copies (1 to 999):", u"2"); });
    customise("");
    EXPECT_EQ(userOfDocument(), u" 42");
}

TEST_F(EverybodysSettingsTest, AnAdministratorsPolicyStaysTheirOwnWithAnotherModel) {
    platform::setLimitedUsers({u"anna"});
    const std::u16string policies = u"Software\\Policies\\Morva\\MORVA_DRV";
    // Written for the user who is acting now, the administrator. The printer is then changed by
    // this user and used by another, whom the policy must not reach.
    writeRegistryString(HKEY_CURRENT_USER, policies + u"\\Settings",
                        u"shortcut_prohibitusersregistering", u"on");
    writeRegistryDword(HKEY_CURRENT_USER, policies, u"Settings", 1);
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setDword(u"DriverType", 2, u"common_scope");
    const auto maySave = [&] {
        bool isEnabled = false;
        openDocument([&] {
            // Changes a setting first, so that there is something to save as a shortcut.
            type(u"Copies (1 to 999):", u"2");
            isEnabled = IsWindowEnabled(control(u"Save As…"));
        });
        return isEnabled;
    };
    // Two models in turn make sure that each round really changes the model.
    for (const char16_t* const model : {u"MORVA M 4520MF PS", u"MORVA M 4520MF"}) {
        actAs(u"tester");
        openProperties([&] {
            choose(u"Choose Model:", model);
            press(IDOK);
        });
        actAs(u"anna");
        EXPECT_TRUE(maySave());
    }
}

}  // namespace
