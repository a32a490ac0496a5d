/*
 * Works both sheets of a printer and checks what comes up, what is stored and what is told in
 * message boxes. A typical test opens a sheet, changes something and leaves with OK or by the
 * fixture's cancelling, then opens another to see what stayed. Settings of a document travel only
 * when a test copies output_ to input_, while the printer's options and the shortcuts are kept
 * with no such copy. After a change of the model, input_ has to be read again.
 */
#include <commctrl.h>
#include <gmock/gmock.h>
#include <platform/display.h>

#include <fstream>

#include "sheets/sheet_fixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

constexpr int firstControl = 1000;

// Explains why the control is disabled.
HWND signBeside(HWND control) {
    // Begins with the control itself, which is returned at once if it is enabled and visible.
    // Otherwise the first later sibling that is both counts as the sign, so it has to come right
    // after its setting; null means that none follows.
    while (control && (!IsWindowEnabled(control) || !IsWindowVisible(control)))
        control = GetWindow(control, GW_HWNDNEXT);
    return control;
}

std::string pictureOf(HWND control) {
    // One path serves every picture and is written over each time, so the bytes are handed back
    // for comparing rather than the name.
    const std::string path = platform::root() + "/control.png";
    EXPECT_TRUE(platform::savePicture(control, path));
    std::ifstream file(path, std::ios::binary);
    return std::string(std::istreambuf_iterator(file), {});
}

TEST_F(SheetTest, WhatIsAppliedGoesToTheDocumentAndComesUpAgain) {
    EXPECT_TRUE(openPreferences([&] {
        EXPECT_FALSE(IsWindowEnabled(control(u"Apply")));
        choose(u"Duplex:", u"Off");
        EXPECT_TRUE(IsWindowEnabled(control(u"Apply")));
        choose(u"Orientation:", u"Landscape");
        showPage(u"Quality");
        platform::click(control(u"Toner Saving"));
        press(IDOK);
    }));
    EXPECT_TRUE(isSound(output_));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(output_.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
    // The printer's own stay as they were.
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmDuplex, input_.dmPublic.dmDuplex);

    // What was accepted is now what the next sheet starts from. Without this it would show the
    // printer's defaults again.
    input_ = output_;
    EXPECT_FALSE(openPreferences([&] {
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        EXPECT_EQ(platform::textOf(field(u"Orientation:")), u"Landscape");
        choose(u"Duplex:", u"Short Edge");
        showPage(u"Quality");
        EXPECT_EQ(SendMessageW(control(u"Toner Saving"), BM_GETCHECK, 0, 0), BST_CHECKED);
    }));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ARuleChangesWhatIsInSight) {
    EXPECT_FALSE(openPreferences([&] {
        showPage(u"Quality");
        // The lookup passes over a control only for lacking a tab stop, so the disabled one is
        // found as well. Choosing Manual is the sole step between the two checks.
        EXPECT_FALSE(IsWindowEnabled(field(u"Dithering:")));
        choose(u"Print Quality:", u"Manual");
        EXPECT_TRUE(IsWindowEnabled(field(u"Dithering:")));
    }));
}

TEST_F(SheetTest, PropertiesOfThePrinterAreKeptForEverybody) {
    openProperties([&] {
        platform::click(control(u"Tray 3"));
        press(IDOK);
    });
    // A sheet opened anew shows what was stored, not what the first one held. This one is
    // cancelled.
    openProperties(
        [&] { EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED); });
    // input_ dates from before the tray was installed, yet the tray is offered: the options come
    // from the printer and not from the document's settings.
    EXPECT_FALSE(openPreferences([&] { choose(u"Input Tray:", u"Tray 3"); }));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, AnInstalledTrayBecomesTheUsualOne) {
    const auto storeDefault = [this](DrvDevmode_S devmode) {
        // Level 8 sets the defaults for all who use the printer. The structure holds only a
        // pointer, so the copy in the parameter has to outlive the call.
        PRINTER_INFO_8W information{&devmode.dmPublic};
        EXPECT_TRUE(SetPrinterW(printer_, 8, reinterpret_cast<BYTE*>(&information), 0));
    };
    // The administrator's own defaults stay.
    openPreferences([&] {
        type(u"Copies (1 to 999):", u"3");
        press(IDOK);
    });
    storeDefault(output_);
    openProperties([&] {
        tick(u"Tray 3");
        tick(u"Large Capacity Tray");
        press(IDOK);
    });
    // Checks the tray that comes up, then makes Tray 1 the stored default. The first call finds
    // the large tray and leaves Tray 1; the second, after Tray 4 is installed, has to find Tray 1
    // still.
    const auto expectTray = [&](std::u16string_view tray) {
        input_ = defaultDevmode(printer_);
        EXPECT_EQ(input_.dmPublic.dmCopies, 3);
        openPreferences([&] {
            EXPECT_EQ(platform::textOf(field(u"Input Tray:")), tray);
            choose(u"Input Tray:", u"Tray 1");
            press(IDOK);
        });
        storeDefault(output_);
    };
    expectTray(u"Large Capacity Tray");
    // Once only: another choice isn't changed by other options.
    openProperties([&] {
        tick(u"Tray 4");
        press(IDOK);
    });
    expectTray(u"Tray 1");
}

TEST_F(SheetTest, AChosenModelStaysAndTakesTheAdministratorsSwitchesOver) {
    const auto isTicked = [&](std::u16string_view text) {
        return SendMessageW(control(text), BM_GETCHECK, 0, 0) == BST_CHECKED;
    };
    // Installed for the former model, so that the last sheet can show that it isn't carried over.
    openProperties([&] {
        tick(u"Tray 3");
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Administration");
        // Set before the model is chosen and in the same sheet, so the choice has to carry
        // switches that aren't stored yet.
        for (const char16_t* text : {u"Shortcuts May Be Overwritten", u"EMF Spooling"})
            platform::click(control(text));
        showPage(u"Options");
        choose(u"Choose Model:", u"MORVA M 4520MF PS");
        tick(u"Hard Disk");
        press(IDOK);
    });
    openProperties([&] {
        EXPECT_EQ(platform::textOf(field(u"Choose Model:")), u"MORVA M 4520MF PS");
        // What was installed with the model stays, but not what the former one had.
        EXPECT_FALSE(isTicked(u"Hard Disk"));
        EXPECT_FALSE(isTicked(u"Tray 3"));
        showPage(u"Administration");
        EXPECT_FALSE(isTicked(u"Shortcuts May Be Overwritten"));
        EXPECT_FALSE(isTicked(u"EMF Spooling"));
    });
}

TEST_F(SheetTest, ARefusedEntryIsToldOnceAndKeepsThePage) {
    openProperties([&] {
        showPage(u"Connection");
        platform::click(control(u"Use SNMPv3"));
        SetFocus(field(u"Authentication Password (8 to 32 characters):"));
        // Five characters where at least 8 are needed, so OK is refused and the sheet stays open
        // for the rest of the work.
        platform::typeText(u"short");
        press(IDOK);
        EXPECT_THAT(boxes_, ElementsAre("An entry isn't valid. Please correct it.\n"));
        // Another control shows everything anew, but not over what isn't finished.
        choose(u"Encryption Algorithm:", u"AES-128");
        SetFocus(field(u"Authentication Password (8 to 32 characters):"));
        // Puts the caret behind what is there, so that the words are added: "short" and "er is
        // longer" make 17 characters, within 8 to 32.
        platform::pressKey(VK_END);
        platform::typeText(u"er is longer");
        press(IDOK);
    });
    EXPECT_EQ(boxes_.size(), 1u);
    openProperties([&] {
        showPage(u"Connection");
        EXPECT_EQ(platform::textOf(field(u"Authentication Password (8 to 32 characters):")),
                  u"shorter is longer");
    });
}

TEST_F(SheetTest, ALockedPrintNeedsAPassword) {
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Job and User");
        choose(u"Job Type:", u"Locked Print");
        // No password is typed yet. The refusal leaves the sheet open, so the box can be checked
        // and the entry made in the same work.
        press(IDOK);
        EXPECT_THAT(boxes_, ElementsAre("The password of a locked print has 4 to 8 digits.\n"));
        type(u"Password:", u"1234");
        press(IDOK);
    }));
    EXPECT_EQ(boxes_.size(), 1u);
}

// Only a locked print needs four digits.
TEST_F(SheetTest, WhatWasTooShortIsTakenOnceItIsLongEnough) {
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Job and User");
        choose(u"Job Type:", u"Locked Print");
        type(u"Password:", u"12");
        // The type is changed while the two digits stand, so OK judges them by the new type and
        // takes them.
        choose(u"Job Type:", u"Stored Print");
        press(IDOK);
    }));
    input_ = output_;
    openPreferences([&] {
        showPage(u"Job and User");
        EXPECT_EQ(platform::textOf(field(u"Password:")), u"12");
    });
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ShortcutsAreSavedChosenAndManaged) {
    EXPECT_TRUE(openPreferences([&] {
        std::set<int> pictures;
        for (const auto& [side, name] : {std::pair{u"Short Edge", u"Other"}, {u"Off", u"Mine"}}) {
            choose(u"Duplex:", side);
            openDialog(u"Save As…", [&](HWND) {
                SetFocus(field(u"Name:"));
                platform::typeText(name);
                press(IDOK);
            });
            LVITEMW row{};
            row.mask = LVIF_IMAGE;
            const HWND list = field(u"Shortcuts:");
            // A new shortcut is expected at the end of the list, so its row is the count less one.
            row.iItem = static_cast<int>(SendMessageW(list, LVM_GETITEMCOUNT, 0, 0)) - 1;
            SendMessageW(list, LVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&row));
            pictures.insert(row.iImage);
        }
        // Each shows its own page.
        EXPECT_EQ(pictures.size(), 2u);
        // Goes to four pages per sheet first, so that one page after choosing Mine shows that the
        // shortcut sets the layout too and not just the duplex it was saved for.
        choose(u"Shortcuts:", u"Save Paper");
        showPage(u"Layout");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"4 Pages per Sheet");
        showPage(u"Basic");
        choose(u"Shortcuts:", u"Mine");
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        showPage(u"Layout");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"1 Page per Sheet");
        press(IDOK);
    }));
    // Mine is found though input_ is still the same as at first: shortcuts are kept apart from a
    // document's settings.
    EXPECT_FALSE(openPreferences([&] {
        openDialog(u"Manage…", [&](HWND) {
            choose(u"Shortcuts:", u"Mine");
            platform::click(control(u"Delete"));
            press(IDOK);
        });
        EXPECT_EQ(GetFocus(), control(u"Manage…"));
        EXPECT_FALSE(platform::choose(field(u"Shortcuts:"), u"Mine"));
    }));
    EXPECT_THAT(boxes_, ElementsAre("Delete this shortcut?"));
}

TEST_F(SheetTest, WhatAModelLacksOfAShortcutIsNamed) {
    openPreferences([&] {
        choose(u"Document Size:", u"Custom Size");
        showPage(u"Layout");
        const auto saveAs = [&](const char16_t* name) {
            showPage(u"Basic");
            openDialog(u"Save As…", [&](HWND) {
                type(u"Name:", name);
                press(IDOK);
            });
            showPage(u"Layout");
        };
        type(u"Width (3.54 to 12.60 inches):", u"10");
        saveAs(u"Tickets");
        // That model knows lengths in millimetres alone.
        choose(u"Unit:", u"mm");
        type(u"Width (90.0 to 320.0 mm):", u"150");
        type(u"Length (148.0 to 600.0 mm):", u"200");
        saveAs(u"Cards");
    });
    setModel(printerName_, u"MORVA P 3100");
    // The settings read earlier belong to the former model, so the new one's defaults take their
    // place.
    input_ = defaultDevmode(printer_);
    openPreferences([&] {
        choose(u"Shortcuts:", u"Default Settings");
        // Saved in inches, unlike Cards. 10 inches are 254 mm, which the former model would have
        // taken within its 90.0 to 320.0 mm.
        choose(u"Shortcuts:", u"Tickets");
        choose(u"Shortcuts:", u"Cards");
    });
    EXPECT_THAT(boxes_,
                ElementsAre("These settings of the shortcut can't be made now:\n- Width\n"));
}

TEST_F(SheetTest, ThePreviewShowsTheWatermarkInTheUsersWords) {
    openPreferences([&] {
        showPage(u"Quality");
        choose(u"Watermark:", u"Confidential");
        press(IDOK);
    });
    input_ = output_;
    const auto preview = [&](LANGID language, std::u16string_view name) {
        // Has to be set before the sheet opens, which takes its words from it; the name is the
        // control's text in that language.
        platform::setUserInterfaceLanguage(language);
        std::string picture;
        openPreferences([&] { picture = pictureOf(control(name)); });
        return picture;
    };
    const std::string english = preview(0x0409, u"The page as it is printed");
    EXPECT_NE(preview(0x0407, u"Die Seite, wie sie gedruckt wird"), english);
    platform::setUserInterfaceLanguage(0x0409);
}

TEST_F(SheetTest, DefaultsReachWhatIsSwitchedOff) {
    // Also checks what came before: page 3 may not be in the list when it starts. It then adds the
    // page and ticks the box a second time, which switches the chapter pages off again.
    const auto addPageAndSwitchOff = [&] {
        showPage(u"Chapters");
        tick(u"Chapter Pages");
        EXPECT_FALSE(platform::choose(field(u"Chapter Page Settings"), u"3"));
        type(u"Page or Range:", u"3");
        platform::click(control(u"Add"));
        tick(u"Chapter Pages");
    };
    const auto chosenShortcut = [&] {
        const HWND list = field(u"Shortcuts:");
        const auto row = static_cast<WPARAM>(
            SendMessageW(list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
        WCHAR text[64]{};
        LVITEMW item{};
        item.pszText = text;
        item.cchTextMax = 64;
        SendMessageW(list, LVM_GETITEMTEXTW, row, reinterpret_cast<LPARAM>(&item));
        return wideToUtf8(text);
    };
    openPreferences([&] {
        addPageAndSwitchOff();
        // Chapter Pages is off at this moment. The next call finds out whether page 3 went all the
        // same.
        platform::click(control(u"Reset This Page"));
        addPageAndSwitchOff();
        showPage(u"Basic");
        choose(u"Shortcuts:", u"Default Settings");
        EXPECT_EQ(chosenShortcut(), "Default Settings");
        // A setting changed by hand no longer matches the chosen shortcut, so the mark moves to
        // the present settings.
        choose(u"Duplex:", u"Short Edge");
        EXPECT_EQ(chosenShortcut(), "Present Settings");
        addPageAndSwitchOff();
    });
}

TEST_F(SheetTest, HelpShowsThePageOfWhatIsInSight) {
    openPreferences([&] {
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Paper, copies and duplex"));
        showPage(u"Quality");
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Colour and quality"));
        showPage(u"Summary");
        // The three titles differ, so a window left by an earlier click can't pass for this one.
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Printer settings"));
    });
}

TEST_F(SheetTest, ADisabledSettingTellsWhy) {
    openPreferences([&] {
        const HWND staple = field(u"Staple:");
        ASSERT_FALSE(IsWindowEnabled(staple));
        // The handler is set before the dialog is opened, since the click or key may not return
        // until the dialog is closed.
        const auto expectExplanation = [&](const std::function<void()>& open) {
            bool opened = false;
            platform::whenDialogOpens([&](HWND dialog) {
                opened = true;
                EXPECT_THAT(
                    wideToUtf8(platform::textOf(platform::findControl(dialog, firstControl))),
                    StartsWith("Staple is limited by other settings:\r\n"
                               "- [Printer Properties]-[Options]-[Finisher] is set to"));
                platform::click(platform::findControl(dialog, IDOK));
            });
            open();
            EXPECT_TRUE(opened);
        };
        expectExplanation([&] { platform::click(signBeside(staple)); });
        SetFocus(signBeside(staple));
        expectExplanation([] { platform::pressKey(VK_RETURN); });
        // Return belongs to the sign here; it may not press the sheet's own button and close it.
        EXPECT_TRUE(IsWindowVisible(sheet_));
    });
}

TEST_F(SheetTest, EveryExplanationIsInPeoplesWords) {
    const auto explanationsOfPage = [&] {
        std::vector<HWND> signs;
        // The function can't capture, as it is passed as a plain pointer, so the vector travels in
        // the last parameter. The signs are gathered before any is clicked, which keeps their
        // dialogs out of the walk.
        EnumChildWindows(
            reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0)),
            [](HWND window, LPARAM found) -> BOOL {
                RECT area{};
                GetClientRect(window, &area);
                WCHAR name[64]{};
                GetClassNameW(window, name, 64);
                // Signs are known by their size: wider than 8 pixels and at most 20 each way. The
                // arrows beside number fields can be as small and are left out by their class.
                if (IsWindowVisible(window) && IsWindowEnabled(window) && area.right > 8 &&
                    area.right <= 20 && area.bottom <= 20 && name != std::u16string(UPDOWN_CLASSW))
                    reinterpret_cast<std::vector<HWND>*>(found)->push_back(window);
                return TRUE;
            },
            reinterpret_cast<LPARAM>(&signs));
        for (const HWND sign : signs) {
            std::string text;
            platform::whenDialogOpens([&](HWND dialog) {
                text = wideToUtf8(platform::textOf(platform::findControl(dialog, firstControl)));
                platform::click(platform::findControl(dialog, IDOK));
            });
            platform::click(sign);
            // Also fails if no dialog came up, as the text is then still empty.
            EXPECT_THAT(text, testing::Not(IsEmpty()));
            // Neither places for numbers nor the names that the driver uses within.
            EXPECT_THAT(text, testing::Not(testing::ContainsRegex("\\$|@|\\[[a-z]")));
        }
        return signs.size();
    };
    const auto explanationsOfSheet = [&](std::initializer_list<const char16_t*> pages) {
        std::size_t count = 0;
        for (const char16_t* page : pages) {
            showPage(page);
            count += explanationsOfPage();
        }
        return count;
    };
    openPreferences([&] {
        choose(u"Document Size:", u"Custom Size");
        // A lower bound, so that the test can't pass by finding no signs at all.
        EXPECT_GT(explanationsOfSheet({u"Basic", u"Layout", u"Covers", u"Chapters", u"Finishing",
                                       u"Quality", u"Job and User"}),
                  40u);
    });
    openProperties([&] {
        EXPECT_GT(explanationsOfSheet({u"Options", u"Paper", u"Connection", u"Administration"}),
                  10u);
    });
    setModel(printerName_, u"MORVA P 3100");
    input_ = defaultDevmode(printer_);
    openPreferences([&] { EXPECT_GT(explanationsOfSheet({u"Basic", u"More Settings"}), 5u); });
}

TEST_F(SheetTest, WhatEveryModelCanHaveIsInPeoplesWords) {
    for (const char16_t* model : {u"Generic Model", u"MORVA Sample", u"MORVA M 4520MF PS"}) {
        setModel(printerName_, model);
        openProperties([&] {
            EnumChildWindows(
                sheet_,
                [](HWND window, LPARAM) -> BOOL {
                    // Hidden windows count as empty text and so pass.
                    const std::string text =
                        IsWindowVisible(window) ? wideToUtf8(platform::textOf(window)) : "";
                    EXPECT_THAT(text, testing::Not(testing::HasSubstr("_")));
                    return TRUE;
                },
                0);
        });
    }
}

TEST_F(SheetTest, APrinterWithoutADescriptionPrintsOnBothSidesInColour) {
    setModel(printerName_, u"Generic Model");
    openProperties([&] {
        choose(u"Prints In:", u"Color");
        // It has no papers of its own to tell.
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        // The platform is asked directly, as showPage would fail the test for a missing page.
        EXPECT_FALSE(platform::choose(tabs, u"Paper"));
        press(IDOK);
    });
    input_ = defaultDevmode(printer_);
    openPreferences([&] {
        choose(u"Duplex:", u"Open to Left");
        showPage(u"More Settings");
        choose(u"Color/Black and White:", u"Color");
        press(IDOK);
    });
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_VERTICAL);
    EXPECT_EQ(output_.dmPublic.dmColor, DMCOLOR_COLOR);
}

TEST_F(SheetTest, TheSummaryTellsOfABooklet) {
    openPreferences([&] {
        showPage(u"Layout");
        tick(u"Booklet");
        showPage(u"Summary");
        const HWND settings = field(u"Present Settings:");
        // Choosing stands for looking: it succeeds only if the row is there.
        EXPECT_TRUE(platform::choose(settings, u"Booklet"));
        // They would read as if it were off.
        EXPECT_FALSE(platform::choose(settings, u"Duplex"));
    });
}

TEST_F(SheetTest, RowsOfATableAreChanged) {
    openProperties([&] {
        showPage(u"Paper");
        choose(u"Paper in the Trays", u"Tray 2");
        choose(u"Paper Size:", u"A4 (210 x 297 mm)");
        platform::click(control(u"Change"));
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Paper");
        // Tray 1 comes first so that its Not Specified replaces the field's text. Tray 2 then has
        // to bring its own A4 back, which shows that each row keeps its size.
        choose(u"Paper in the Trays", u"Tray 1");
        EXPECT_EQ(platform::textOf(field(u"Paper Size:")), u"Not Specified");
        choose(u"Paper in the Trays", u"Tray 2");
        EXPECT_EQ(platform::textOf(field(u"Paper Size:")), u"A4 (210 x 297 mm)");
    });
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ASharedShortcutIsThereForOthersWhoCantChangeIt) {
    openPreferences([&] {
        choose(u"Duplex:", u"Off");
        openDialog(u"Save As…", [&](HWND) {
            type(u"Name:", u"House Rules");
            press(IDOK);
        });
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Administration");
        openDialog(u"Shortcuts for Everybody…", [&](HWND) {
            choose(u"Shortcuts:", u"House Rules");
            platform::click(control(u"For everybody who prints here"));
            // What is supplied can be brought back.
            choose(u"Shortcuts:", u"Draft");
            platform::click(control(u"Delete"));
            EXPECT_FALSE(platform::choose(field(u"Shortcuts:"), u"Draft"));
            press(IDOK);
        });
        openDialog(u"Shortcuts for Everybody…", [&](HWND) {
            // Asks before it restores, which gives the second of the two boxes expected at the
            // end.
            platform::click(control(u"Restore…"));
            press(IDOK);
        });
        press(IDOK);
    });
    platform::setLimitedUsers({u"guest"});
    // Only the user changes; printer_ stays the handle opened before, unlike with actAs.
    platform::setProcessUser(u"guest");
    openPreferences([&] {
        choose(u"Shortcuts:", u"Draft");
        choose(u"Shortcuts:", u"House Rules");
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        openDialog(u"Manage…", [&](HWND) {
            choose(u"Shortcuts:", u"House Rules");
            EXPECT_FALSE(IsWindowEnabled(field(u"Name:")));
            press(IDCANCEL);
        });
    });
    EXPECT_THAT(boxes_, ElementsAre("Delete this shortcut?", "Bring all supplied shortcuts back?"));
}

// Windows opens a printer's sheets beside each other.
TEST_F(SheetTest, SheetsAreOpenTogether) {
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        // Opening the inner sheet points sheet_ at it, and it isn't set back when that sheet
        // closes. Without the saved window, the lookups below would go to a sheet that is gone.
        const HWND preferences = sheet_;
        openProperties([&] {
            platform::click(control(u"Tray 3"));
            press(IDOK);
        });
        sheet_ = preferences;
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        showPage(u"Layout");
        choose(u"Layout:", u"2 Pages per Sheet");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, NothingIsLeftOfClosedSheets) {
    const auto use = [&] {
        for (const int button : {IDOK, IDCANCEL}) {
            openPreferences([&] {
                showPage(u"Layout");
                choose(u"Layout:", u"2 Pages per Sheet");
                for (const char16_t* page : {u"Quality", u"Summary", u"Basic"})
                    showPage(page);
                choose(u"Shortcuts:", u"Save Paper");
                press(button);
            });
        }
        return platform::countDrawingObjects();
    };
    // The first round's count is the measure, so whatever is made once and kept doesn't count as
    // left over.
    const int objects = use();
    const char* count = getenv("SHEETS_TO_OPEN");
    // Each round opens two sheets, so the number given is halved: 100 makes 50 rounds, and 1 makes
    // none. Without it there are 3.
    for (int i = count ? std::atoi(count) / 2 : 3; i > 0; --i)
        EXPECT_EQ(use(), objects);
}

TEST_F(SheetTest, WhoMayNotChangeThePrinterSeesItsPropertiesGreyed) {
    // The limit comes before actAs, which asks for full access when it opens the printer and takes
    // less if that is refused.
    platform::setLimitedUsers({u"guest"});
    actAs(u"guest");
    openProperties([&] {
        EXPECT_FALSE(IsWindowEnabled(control(u"Tray 3")));
        EXPECT_FALSE(IsWindowEnabled(field(u"Choose Model:")));
        std::string reason;
        platform::whenDialogOpens([&](HWND dialog) {
            reason = wideToUtf8(platform::textOf(platform::findControl(dialog, firstControl)));
            platform::click(platform::findControl(dialog, IDOK));
        });
        showPage(u"Paper");
        platform::click(signBeside(field(u"Name:")));
        EXPECT_THAT(reason, StartsWith("You may not change this printer's settings."));
    });
    openProperties([&] { press(IDOK); });
    EXPECT_THAT(boxes_, IsEmpty());
    // Only the printer's properties are closed to a guest; settings for their own document are
    // still taken over.
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
}

TEST_F(SheetTest, WhatTheAdministratorSetsCountsMoreThanWhatUsersLeft) {
    platform::setLimitedUsers({u"guest"});
    const auto trayCount = [&] {
        // With no buffer to fill, the answer is the number of trays.
        return CALL(DrvDeviceCapabilities)(printer_, printerName_.data(), DC_BINS, nullptr,
                                           nullptr);
    };
    const auto isTicked = [&](std::u16string_view text) {
        return SendMessageW(control(text), BM_GETCHECK, 0, 0) == BST_CHECKED;
    };
    const DWORD knownTrays = trayCount();
    openProperties([&] {
        showPage(u"Connection");
        platform::click(control(u"Update from the Printer When Properties Open"));
        press(IDOK);
    });
    // Leaves printer_ open as guest, so the administrator has to be set by actAs again before the
    // next step.
    const auto pressOkAsGuest = [&] {
        actAs(u"guest");
        openProperties([&] { press(IDOK); });
    };
    pressOkAsGuest();
    actAs(u"tester");
    openProperties([&] {
        platform::click(control(u"Tray 3"));
        showPage(u"Connection");
        platform::click(control(u"Let Users Update from the Printer"));
        press(IDOK);
    });
    // The first round looks at what stood after the administrator's OK, and ends with one as
    // guest. The second then shows that the guest's OK changed neither the tray nor the switch.
    for (int i = 0; i < 2; ++i) {
        openProperties([&] {
            EXPECT_TRUE(isTicked(u"Tray 3"));
            showPage(u"Connection");
            EXPECT_FALSE(isTicked(u"Let Users Update from the Printer"));
        });
        EXPECT_EQ(trayCount(), knownTrays + 1);
        pressOkAsGuest();
        actAs(u"tester");
    }
}

TEST_F(SheetTest, APolicyForUpdatesReachesPrintersThatWereThereBefore) {
    // Stores the properties before the policy exists, so that the printer is one that was there
    // before.
    openProperties([&] { press(IDOK); });
    constexpr std::string_view policy =
        "<rcf version='1.0'><updatewithbidi timing='devprop' value='off'/></rcf>";
    // The handle is a temporary that lives until the whole statement ends, which covers the
    // writing.
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setBytes(u"UI_Customize", {policy.begin(), policy.end()}, u"capsdb_scope");
    openProperties([&] {
        showPage(u"Connection");
        const HWND box = control(u"Update from the Printer When Properties Open");
        EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), BST_UNCHECKED);
        // The policy holds the box: a click mustn't tick it.
        platform::click(box);
        EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), BST_UNCHECKED);
    });
}

TEST_F(SheetTest, ThePictureOfTheMachineFollowsItsOptionsAndTrays) {
    const auto picture = [&] { return pictureOf(control(u"The printer with its options")); };
    openProperties([&] {
        const std::string before = picture();
        platform::click(control(u"Tray 3"));
        EXPECT_NE(picture(), before);
        platform::click(control(u"Tray 3"));
        EXPECT_EQ(picture(), before);
    });
    openProperties([&] {
        tick(u"Tray 3");
        tick(u"Tray 4");
        press(IDOK);
    });
    openPreferences([&] {
        // All of it is in sight, down to the floor.
        const HWND machine = control(u"The printer with its options");
        RECT area{};
        GetClientRect(machine, &area);
        // Compares the middle of the lowest row with its left corner. The same colour means bare
        // ground; a machine cut off at the bottom would show its own colour in the middle.
        EXPECT_EQ(platform::pixelOf(machine, {area.right / 2, area.bottom - 1}),
                  platform::pixelOf(machine, {0, area.bottom - 1}));
        showPage(u"Summary");
        // Both pictures are taken on Summary, so the tray alone can make them differ, not the
        // page.
        const std::string before = picture();
        showPage(u"Basic");
        choose(u"Input Tray:", u"Tray 2");
        showPage(u"Summary");
        EXPECT_NE(picture(), before);
    });
}

}  // namespace
