#include <commctrl.h>
#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/display.h>
#include <platform/person.h>

#include <filesystem>

#include "description_archive_files.h"
#include "entry/printer_interface_fixture.h"
#include "foundation/text/text_conversion.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

constexpr int firstControl = 1000;

// The sheets of a printer, worked as a person does, through the driver's exports.
class SheetTest : public PrinterInterfaceTest {
protected:
    SheetTest() {
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes_.push_back(wideToUtf8(call.text));
            return (call.type & 0xF) == MB_YESNO ? IDYES : IDOK;
        });
        // The printer gets its folders.
        EXPECT_TRUE(CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
        document_.hPrinter = device_.hPrinter = printer_;
        document_.pdmIn = &input_.dmPublic;
        document_.pdmOut = &output_.dmPublic;
        document_.fMode = DM_IN_BUFFER | DM_IN_PROMPT | DM_OUT_BUFFER;
        input_ = defaultDevmode(printer_);
    }

    // Both answer whether the settings were taken over.
    bool openPreferences(std::function<void()> work) {
        return open(CALL(DrvDocumentPropertySheets), reinterpret_cast<LPARAM>(&document_),
                    std::move(work));
    }
    bool openProperties(std::function<void()> work) {
        return open(CALL(DrvDevicePropertySheets), reinterpret_cast<LPARAM>(&device_),
                    std::move(work));
    }

    HWND control(std::u16string_view text) {
        const HWND found = platform::findControl(sheet_, text);
        EXPECT_TRUE(found) << wideToUtf8(text);
        return found;
    }
    // The control that a label stands for.
    HWND field(std::u16string_view label) {
        HWND next = control(label);
        do
            next = GetWindow(next, GW_HWNDNEXT);
        while (next && !(GetWindowLongPtrW(next, GWL_STYLE) & WS_TABSTOP));
        return next;
    }
    void choose(std::u16string_view label, std::u16string_view entry) {
        EXPECT_TRUE(platform::choose(field(label), entry)) << wideToUtf8(entry);
    }
    void showPage(std::u16string_view title) {
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        EXPECT_TRUE(platform::choose(tabs, title)) << wideToUtf8(title);
    }
    // One of the screens that share a page.
    void showSettings(std::u16string_view group) {
        showPage(u"All Settings");
        choose(u"Settings for:", group);
    }
    // The work runs in the dialog that the button opens.
    void openDialog(std::u16string_view button, std::function<void(HWND dialog)> work) {
        bool opened = false;
        platform::whenDialogOpens([&](HWND dialog) {
            opened = true;
            const HWND sheet = std::exchange(sheet_, dialog);
            work(dialog);
            sheet_ = sheet;
        });
        platform::click(control(button));
        EXPECT_TRUE(opened) << wideToUtf8(button);
    }
    // Goes on with a driver whose package has these descriptions of screens in place of its own.
    void describe(const ArchiveEntries& screens) {
        const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        const std::filesystem::path folder = rootFolder() + "/c/driver";
        std::filesystem::create_directories(folder);
        for (const char* name : {"lumbexui.dll", "lumbexcd.dll", "lumbexug.dll", "lumbexjc.dll",
                                 "zanres.dll", "lumbexcd.psz", "lumbexcl.ini", "lumbexui.irj"})
            std::filesystem::copy(built / name, folder / name);
        ArchiveEntries package = readArchive(built / "lumbexui.cfz");
        std::erase_if(package,
                      [](const auto& entry) { return entry.first.starts_with("gui/layout/"); });
        for (const auto& [name, text] : screens)
            package.emplace_back("gui/layout/" + name, text);
        writeArchive(folder / "lumbexui.cfz", package);
        FreeLibrary(module_);
        module_ = LoadLibraryW(u"C:\\driver\\lumbexui.dll");
    }
    void press(int button) { platform::click(platform::findControl(sheet_, button)); }

    HWND sheet_ = nullptr;
    std::vector<std::string> boxes_;
    DrvDevmode_S input_{};
    DrvDevmode_S output_{};
    DOCUMENTPROPERTYHEADER document_{};
    DEVICEPROPERTYHEADER device_{};

private:
    bool open(PFNPROPSHEETUI maker, LPARAM parameter, std::function<void()> work) {
        platform::whenDialogOpens([&](HWND sheet) {
            sheet_ = sheet;
            work();
            if (IsWindow(sheet))
                press(IDCANCEL);
        });
        DWORD result = CPSUI_CANCEL;
        EXPECT_GT(CommonPropertySheetUIW(nullptr, maker, parameter, &result), 0);
        return result == CPSUI_OK;
    }
};

TEST_F(SheetTest, WhatIsAppliedGoesToTheDocumentAndComesUpAgain) {
    EXPECT_TRUE(openPreferences([&] {
        EXPECT_FALSE(IsWindowEnabled(control(u"Apply")));
        choose(u"Duplex:", u"Off");
        EXPECT_TRUE(IsWindowEnabled(control(u"Apply")));
        platform::click(control(u"Landscape"));
        showSettings(u"Quality");
        platform::click(control(u"Toner Saving"));
        press(IDOK);
    }));
    EXPECT_TRUE(isSound(output_));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(output_.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
    // The printer's own stay as they were.
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmDuplex, input_.dmPublic.dmDuplex);

    input_ = output_;
    EXPECT_FALSE(openPreferences([&] {
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        EXPECT_EQ(SendMessageW(control(u"Landscape"), BM_GETCHECK, 0, 0), BST_CHECKED);
        choose(u"Duplex:", u"Short Edge");
        showSettings(u"Quality");
        EXPECT_EQ(SendMessageW(control(u"Toner Saving"), BM_GETCHECK, 0, 0), BST_CHECKED);
    }));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ARuleChangesWhatIsInSight) {
    EXPECT_FALSE(openPreferences([&] {
        showSettings(u"Quality");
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
    openProperties(
        [&] { EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED); });
    EXPECT_FALSE(openPreferences([&] { choose(u"Input Tray:", u"Tray 3"); }));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ARefusedEntryIsToldOnceAndKeepsThePage) {
    openProperties([&] {
        showPage(u"Connection");
        platform::click(control(u"Use SNMPv3"));
        SetFocus(field(u"Authentication Password (8 to 32 characters):"));
        platform::typeText(u"short");
        press(IDOK);
        EXPECT_THAT(boxes_, ElementsAre("An entry isn't valid. Please correct it.\n"));
        // Another control shows everything anew, but not over what isn't finished.
        choose(u"Encryption Algorithm:", u"AES-128");
        SetFocus(field(u"Authentication Password (8 to 32 characters):"));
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

TEST_F(SheetTest, ShortcutsAreSavedChosenAndManaged) {
    EXPECT_TRUE(openPreferences([&] {
        std::set<int> pictures;
        for (const auto& [side, name] : {std::pair{u"Short Edge", u"Other"}, {u"Off", u"Mine"}}) {
            choose(u"Duplex:", side);
            openDialog(u"Save as Shortcut…", [&](HWND) {
                SetFocus(field(u"Name:"));
                platform::typeText(name);
                press(IDOK);
            });
            LVITEMW row{};
            row.mask = LVIF_IMAGE;
            const HWND list = field(u"Shortcuts:");
            row.iItem = static_cast<int>(SendMessageW(list, LVM_GETITEMCOUNT, 0, 0)) - 1;
            SendMessageW(list, LVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&row));
            pictures.insert(row.iImage);
        }
        // Each shows its own page.
        EXPECT_EQ(pictures.size(), 2u);
        choose(u"Shortcuts:", u"Save Paper");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"4 Pages per Sheet");
        choose(u"Shortcuts:", u"Mine");
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"1 Page per Sheet");
        press(IDOK);
    }));
    EXPECT_FALSE(openPreferences([&] {
        openDialog(u"Manage Shortcuts…", [&](HWND) {
            choose(u"Your Shortcuts:", u"Mine");
            platform::click(control(u"Delete"));
            press(IDOK);
        });
        EXPECT_EQ(GetFocus(), control(u"Manage Shortcuts…"));
        EXPECT_FALSE(platform::choose(field(u"Shortcuts:"), u"Mine"));
    }));
    EXPECT_THAT(boxes_, ElementsAre("Delete this shortcut?"));
}

TEST_F(SheetTest, AClosedSheetLeavesNothingDrawnBehind) {
    const auto countAfterSheet = [&] {
        openPreferences([&] {
            for (const char16_t* page : {u"All Settings", u"Summary", u"Basic"})
                showPage(page);
            choose(u"Shortcuts:", u"Save Paper");
        });
        return platform::countDrawingObjects();
    };
    const int first = countAfterSheet();
    EXPECT_EQ(countAfterSheet(), first);
}

TEST_F(SheetTest, HelpShowsThePageOfWhatIsInSight) {
    openPreferences([&] {
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Paper, copies and duplex"));
        showSettings(u"Quality");
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Colour and quality"));
        showPage(u"Summary");
        platform::click(control(u"Help"));
        EXPECT_TRUE(platform::findWindow(u"Printer settings"));
    });
}

TEST_F(SheetTest, ADisabledSettingTellsWhy) {
    openPreferences([&] {
        const HWND staple = field(u"Staple:");
        ASSERT_FALSE(IsWindowEnabled(staple));
        HWND icon = staple;
        while (icon && (IsWindowEnabled(icon) == FALSE || !IsWindowVisible(icon)))
            icon = GetWindow(icon, GW_HWNDNEXT);
        bool opened = false;
        platform::whenDialogOpens([&](HWND dialog) {
            opened = true;
            EXPECT_THAT(wideToUtf8(platform::textOf(platform::findControl(dialog, firstControl))),
                        StartsWith("Staple is limited by other settings:\r\n"
                                   "- [Printer Properties]-[Options]-[Finisher] is set to"));
            platform::click(platform::findControl(dialog, IDOK));
        });
        platform::click(icon);
        EXPECT_TRUE(opened);
    });
}

TEST_F(SheetTest, RowsOfATableAreChanged) {
    openProperties([&] {
        showPage(u"Trays");
        choose(u"Paper in the Trays", u"Tray 2");
        choose(u"Paper Size:", u"A4 (210 x 297 mm)");
        platform::click(control(u"Change"));
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Trays");
        choose(u"Paper in the Trays", u"Tray 1");
        EXPECT_EQ(platform::textOf(field(u"Paper Size:")), u"Not Specified");
        choose(u"Paper in the Trays", u"Tray 2");
        EXPECT_EQ(platform::textOf(field(u"Paper Size:")), u"A4 (210 x 297 mm)");
    });
    EXPECT_THAT(boxes_, IsEmpty());
}

// Windows opens a printer's sheets beside each other.
TEST_F(SheetTest, SheetsAreOpenTogether) {
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        const HWND preferences = sheet_;
        openProperties([&] {
            platform::click(control(u"Tray 3"));
            press(IDOK);
        });
        sheet_ = preferences;
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        choose(u"Layout:", u"2 Pages per Sheet");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, NothingIsLeftOfClosedSheets) {
    const auto use = [&] {
        openPreferences([&] {
            choose(u"Layout:", u"2 Pages per Sheet");
            showSettings(u"Quality");
            showPage(u"Summary");
            press(IDOK);
        });
        return platform::countDrawingObjects();
    };
    const int objects = use();
    const char* count = getenv("SHEETS_TO_OPEN");
    for (int i = count ? std::atoi(count) : 5; i > 0; --i)
        EXPECT_EQ(use(), objects);
}

TEST_F(SheetTest, WhoMayNotChangeThePrinterSeesItsPropertiesGreyed) {
    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    ClosePrinter(printer_);
    ASSERT_TRUE(OpenPrinterW(printerName_.c_str(), &printer_, nullptr));
    device_.hPrinter = document_.hPrinter = printer_;
    openProperties([&] {
        EXPECT_FALSE(IsWindowEnabled(control(u"Tray 3")));
        EXPECT_FALSE(IsWindowEnabled(field(u"Choose Model:")));
    });
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
}

// Round every page by Tab. What hears a name knows what the keyboard is on.
TEST_F(SheetTest, EveryControlThatTabReachesHasAName) {
    int stops = 0;
    std::string lastName;
    const auto walk = [&] {
        const HWND start = GetFocus();
        const int limit = stops + 100;
        do {
            EXPECT_NE(platform::readNameAloud(), u"") << "after " << lastName;
            lastName = wideToUtf8(platform::readNameAloud());
            platform::pressKey(VK_TAB);
        } while (GetFocus() != start && ++stops < limit);
        EXPECT_LT(stops, limit);
    };
    const auto walkPages = [&] {
        const auto shownPage = [&] { return SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0); };
        const LRESULT first = shownPage();
        do {
            walk();
            // A menu brings up one screen after the other.
            WCHAR kind[32];
            GetClassNameW(GetFocus(), kind, std::size(kind));
            for (int i = 0; i < 4 && std::u16string_view(kind) == WC_TREEVIEWW; ++i) {
                platform::pressKey(VK_DOWN);
                walk();
            }
            platform::pressKey(VK_NEXT, {.control = true});
        } while (shownPage() != first);
    };
    for (const LANGID language : {0x409, 0x401}) {
        platform::setUserInterfaceLanguage(language);
        openPreferences(walkPages);
        openProperties(walkPages);
    }
    platform::setUserInterfaceLanguage(0x409);
    openPreferences([&] {
        choose(u"Duplex:", u"Off");
        for (const std::u16string_view button : {u"Save as Shortcut…", u"Manage Shortcuts…"})
            openDialog(button, [&](HWND) {
                walk();
                press(IDCANCEL);
            });
    });
    EXPECT_GT(stops, 250);
}

TEST_F(SheetTest, TheKeyboardAloneIsEnough) {
    const auto goTo = [](std::u16string_view name) {
        for (int i = 0; i < 100 && platform::readNameAloud() != name; ++i)
            platform::pressKey(VK_TAB);
        EXPECT_EQ(platform::readNameAloud(), name);
    };
    EXPECT_TRUE(openPreferences([&] {
        goTo(u"Shortcuts:");
        platform::pressKey(VK_DOWN);
        goTo(u"Portrait");
        platform::pressKey(VK_DOWN);
        goTo(u"Duplex:");
        platform::pressKey(VK_HOME);
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        platform::pressKey(VK_RETURN);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(output_.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
}

TEST_F(SheetTest, WhatIsWrongInADescriptionLeavesTheRest) {
    describe({{"deviceproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page_missing", "page_broken", "page_odd", "page_lua"],
                  "page_width": 300, "page_height": 200}})"},
              {"page_broken.dij", R"({"type": "Screen::PropertyPage", "modules": [)"},
              {"page_odd.dij", R"({"type": "Screen::PropertyPage", "modules": [
                  {"name": "hologram", "type": "Gui::Hologram"},
                  {"name": "unknown_feature", "type": "Gui::ComboBox::Feature"},
                  {"name": "picture", "type": "Gui::Image",
                   "params": {"image": "missing.bmp", "width": "wide"}},
                  {"name": "acc_tray3", "type": "Gui::CheckBox::Feature",
                   "params": {"width": 200}}]})"},
              {"page_lua.dil", R"(Tamo.require("Tamo.DIContainer")
                  Tamo.DIContainer.setup{type = "Screen::PropertyPage", modules = {
                      {name = "harddisk", type = "Gui::CheckBox::Feature",
                       params = {width = 200}}}})"}});
    std::vector<std::string> texts;
    openProperties([&] {
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        const LRESULT count = SendMessageW(tabs, TCM_GETITEMCOUNT, 0, 0);
        for (LRESULT page = 0; page < count; ++page) {
            SendMessageW(sheet_, PSM_SETCURSEL, page, 0);
            for (const auto* text : {u"Tray 3", u"Hard Disk"}) {
                if (platform::findControl(sheet_, text))
                    texts.push_back(wideToUtf8(text));
            }
        }
    });
    EXPECT_THAT(texts, ElementsAre("Tray 3", "Hard Disk"));
    EXPECT_THAT(boxes_, ElementsAre(AllOf(HasSubstr("page_broken.dij"), HasSubstr("Line 1"))));
}

}  // namespace
