#include <commctrl.h>
#include <gmock/gmock.h>
#include <msxml6.h>
#include <platform/control.h>
#include <platform/display.h>
#include <platform/file_dialogs.h>
#include <platform/person.h>
#include <prdrvcom.h>

#include <fstream>
#include <set>

#include <filesystem>

#include "description_archive_files.h"
#include "entry/printer_interface_fixture.h"
#include "foundation/system/com_pointer.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/text_conversion.h"
#include "printschema/print_ticket_provider.h"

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
    // Also the box below a group's title of the same words.
    void tick(std::u16string_view text) {
        HWND box = control(text);
        if ((GetWindowLongPtrW(box, GWL_STYLE) & BS_TYPEMASK) == BS_GROUPBOX)
            box = field(text);
        platform::click(box);
    }
    void type(std::u16string_view label, std::u16string_view text) {
        SetFocus(field(label));
        platform::pressKey('A', {.control = true});
        platform::typeText(text);
    }
    void showPage(std::u16string_view title) {
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        EXPECT_TRUE(platform::choose(tabs, title)) << wideToUtf8(title);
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
        for (const char* name :
             {"lumbexui.dll", "lumbexcd.dll", "lumbexug.dll", "lumbexjc.dll", "zanres.dll",
              "lumbexcd.psz", "lumbexcl.ini", "lumbexui.irj", "lumbexui.dlz"})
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
    // Whether a control of the class is seen on the present page.
    bool shows(const std::u16string& windowClass) {
        std::pair search{windowClass, false};
        EnumChildWindows(
            reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0)),
            [](HWND window, LPARAM parameter) -> BOOL {
                auto& [wanted, found] = *reinterpret_cast<decltype(search)*>(parameter);
                WCHAR name[64]{};
                GetClassNameW(window, name, 64);
                found = found || (wanted == name && IsWindowVisible(window));
                return !found;
            },
            reinterpret_cast<LPARAM>(&search));
        return search.second;
    }
    std::string printTicketOf(const DrvDevmode_S& settings) {
        CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
        const ScopeGuard leave(CoUninitialize);
        const auto factory = receive<IClassFactory>([&](IClassFactory** result) {
            return CALL(DllGetClassObject)(CLSID_MonoPrintTicketProvider, IID_IClassFactory,
                                           reinterpret_cast<void**>(result));
        });
        const auto provider = receive<IPrintTicketProvider>([&](IPrintTicketProvider** result) {
            return factory->CreateInstance(nullptr, IID_IPrintTicketProvider,
                                           reinterpret_cast<void**>(result));
        });
        SHIMOPTS options{};
        DWORD flags = 0;
        INT count = 0;
        BSTR* namespaces = nullptr;
        EXPECT_EQ(provider->BindPrinter(printer_, 1, &options, &flags, &count, &namespaces), S_OK);
        SysFreeString(namespaces[0]);
        CoTaskMemFree(namespaces);
        const auto ticket = receive<IXMLDOMDocument2>([](IXMLDOMDocument2** result) {
            return CoCreateInstance(CLSID_DOMDocument60, nullptr, CLSCTX_ALL, IID_IXMLDOMDocument2,
                                    reinterpret_cast<LPVOID*>(result));
        });
        DrvDevmode_S copy = settings;
        EXPECT_EQ(provider->ConvertDevModeToPrintTicket(sizeof copy, &copy.dmPublic, ticket.get()),
                  S_OK);
        BSTR text = nullptr;
        ticket->get_xml(&text);
        const std::string xml = wideToUtf8(text);
        SysFreeString(text);
        return xml;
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
            openDialog(u"Save As…", [&](HWND) {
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
        showPage(u"Layout");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"4 Pages per Sheet");
        showPage(u"Basic");
        choose(u"Shortcuts:", u"Mine");
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        showPage(u"Layout");
        EXPECT_EQ(platform::textOf(field(u"Layout:")), u"1 Page per Sheet");
        press(IDOK);
    }));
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

TEST_F(SheetTest, AClosedSheetLeavesNothingDrawnBehind) {
    const auto countAfterSheet = [&] {
        openPreferences([&] {
            for (const char16_t* page : {u"Layout", u"Summary", u"Basic"})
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
        showPage(u"Quality");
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
        showPage(u"Paper");
        choose(u"Paper in the Trays", u"Tray 2");
        choose(u"Paper Size:", u"A4 (210 x 297 mm)");
        platform::click(control(u"Change"));
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Paper");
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
            press(IDOK);
        });
        press(IDOK);
    });
    platform::setLimitedUsers({u"guest"});
    platform::setProcessUser(u"guest");
    openPreferences([&] {
        choose(u"Shortcuts:", u"House Rules");
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        openDialog(u"Manage…", [&](HWND) {
            choose(u"Shortcuts:", u"House Rules");
            EXPECT_FALSE(IsWindowEnabled(field(u"Name:")));
            press(IDCANCEL);
        });
    });
    EXPECT_THAT(boxes_, IsEmpty());
}

// Both sheets as a person goes through them, and a job with what came of it.
TEST_F(SheetTest, WhatWasSetOnEveryPageIsPrinted) {
    openProperties([&] {
        tick(u"Tray 3");
        choose(u"Finisher:", u"Internal Finisher");
        showPage(u"Paper");
        choose(u"Paper in the Trays", u"Tray 3");
        choose(u"Paper Size:", u"A3 (297 x 420 mm)");
        platform::click(control(u"Change"));
        showPage(u"Connection");
        tick(u"Update from the Printer When Properties Open");
        showPage(u"Administration");
        tick(u"Count Paper");
        press(IDOK);
    });
    input_ = defaultDevmode(printer_);

    EXPECT_TRUE(openPreferences([&] {
        choose(u"Document Size:", u"A3 (297 x 420 mm)");
        choose(u"Input Tray:", u"Tray 3");
        type(u"Copies (1 to 999):", u"3");
        showPage(u"Layout");
        choose(u"Layout:", u"2 Pages per Sheet");
        showPage(u"Covers");
        tick(u"Front Cover");
        choose(u"Printing:", u"Both Sides");
        showPage(u"Chapters");
        tick(u"Chapter Pages");
        type(u"Page Numbers:", u"3,7");
        platform::click(control(u"Add"));
        showPage(u"Finishing");
        choose(u"Staple:", u"Top Left");
        showPage(u"Quality");
        tick(u"Toner Saving");
        showPage(u"Job and User");
        choose(u"Job Type:", u"Locked Print");
        type(u"User ID (up to 8 characters):", u"anna");
        type(u"Password:", u"1234");
        tick(u"User Authentication");
        type(u"Login User Name (up to 32 characters):", u"Anna");
        press(IDOK);
    }));
    EXPECT_THAT(boxes_, IsEmpty());
    EXPECT_EQ(output_.dmPublic.dmPaperSize, DMPAPER_A3);
    EXPECT_EQ(output_.dmPublic.dmCopies, 3);

    input_ = output_;
    EXPECT_FALSE(openPreferences([&] {
        std::vector<std::string> values;
        const auto read = [&](std::u16string_view page,
                              std::initializer_list<const char16_t*> labels) {
            showPage(page);
            for (const auto* label : labels)
                values.push_back(wideToUtf8(platform::textOf(field(label))));
        };
        read(u"Basic", {u"Document Size:", u"Input Tray:", u"Copies (1 to 999):"});
        read(u"Layout", {u"Layout:"});
        read(u"Covers", {u"Printing:"});
        read(u"Chapters", {u"Page Numbers:"});
        read(u"Finishing", {u"Staple:"});
        read(u"Job and User", {u"Job Type:", u"User ID (up to 8 characters):",
                               u"Login User Name (up to 32 characters):"});
        EXPECT_THAT(values,
                    ElementsAre("A3 (297 x 420 mm)", "Tray 3", "3", "2 Pages per Sheet",
                                "Both Sides", "3", "Top Left", "Locked Print", "anna", "Anna"));
    }));

    for (const INT event : {DOCUMENTEVENT_CREATEDCPRE, DOCUMENTEVENT_STARTDOCPRE,
                            DOCUMENTEVENT_STARTDOCPOST, DOCUMENTEVENT_ENDDOCPOST})
        EXPECT_NE(CALL(DrvDocumentEvent)(printer_, nullptr, event, 0, nullptr, 0, nullptr),
                  DOCUMENTEVENT_FAILURE);

    EXPECT_THAT(
        printTicketOf(output_),
        AllOf(HasSubstr("psk:ISOA3"), HasSubstr("psk:StapleTopLeft"), HasSubstr(">3</psf:Value>")));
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
        showPage(u"Layout");
        choose(u"Layout:", u"2 Pages per Sheet");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, NothingIsLeftOfClosedSheets) {
    const auto use = [&] {
        openPreferences([&] {
            showPage(u"Layout");
            choose(u"Layout:", u"2 Pages per Sheet");
            showPage(u"Quality");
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
    openProperties([&] { press(IDOK); });
    EXPECT_THAT(boxes_, IsEmpty());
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
        for (const std::u16string_view button : {u"Save As…", u"Manage…"})
            openDialog(button, [&](HWND) {
                walk();
                press(IDCANCEL);
            });
    });
    EXPECT_GT(stops, 250);
}

TEST_F(SheetTest, ThePictureOfTheMachineFollowsItsOptionsAndTrays) {
    const auto picture = [&] {
        const std::string path = platform::root() + "/machine.png";
        EXPECT_TRUE(platform::savePicture(control(u"machine"), path));
        std::ifstream file(path, std::ios::binary);
        return std::string(std::istreambuf_iterator(file), {});
    };
    openProperties([&] {
        const std::string before = picture();
        platform::click(control(u"Tray 3"));
        EXPECT_NE(picture(), before);
        platform::click(control(u"Tray 3"));
        EXPECT_EQ(picture(), before);
    });
    openPreferences([&] {
        showPage(u"Summary");
        const std::string before = picture();
        showPage(u"Basic");
        choose(u"Input Tray:", u"Tray 2");
        showPage(u"Summary");
        EXPECT_NE(picture(), before);
    });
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
        goTo(u"Orientation:");
        platform::pressKey(VK_END);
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

TEST_F(SheetTest, EveryKindOfControlComesUp) {
    const struct {
        std::string type, name, parameters;
        // Empty where nothing is to be seen.
        std::u16string windowClass;
    } controls[]{
        {"Gui::Text::Util", "text", R"("resource_uri": "temp:.text")", u"Edit"},
        {"Gui::Text::CurrentValue", "copies", "", u"Edit"},
        {"Gui::CheckBox::Util", "check", R"("store_uri": "temp:.check")", u"Button"},
        {"Gui::ComboBox::Util", "choice", R"("items": ["a", "b"])", u"ComboBoxEx32"},
        {"Gui::ComboBox::Util::SubScreen", "choice", R"("subscreen_names": ["sub_layout"])",
         u"ComboBoxEx32"},
        {"Gui::ListBox::Util", "choice", R"("items": ["a", "b"])", u"ListBox"},
        {"Gui::ListBox::Feature", "duplex", "", u"ListBox"},
        {"Gui::ComboBoxOverlay::Feature", "duplex", "", u"ComboBoxEx32"},
        {"Gui::EditBox::Confirm::Feature", "username", "", u"Edit"},
        // Empty ones would keep the page: this item is disabled.
        {"Gui::EditBox::Deviceaddress::Feature", "filename", "", u"Edit"},
        {"Gui::EditBox::Email::Feature", "filename", "", u"Edit"},
        {"Gui::EditBox::FoderRefer::Feature", "username", "", u"Edit"},
        {"Gui::EditBox::Range::Feature", "username", "", u"Edit"},
        {"Gui::ConfigList::Text", "list", R"("list_file_uri": "local:gui/config/summary")",
         u"Edit"},
        {"Gui::ConfigList::Tree", "list", R"("list_file_uri": "local:gui/config/summary")",
         u"SysTreeView32"},
        {"Gui::ConfigIcon", "icons", R"("icon_layout": {"horizontal": 2, "vertical": 2})",
         u"Static"},
        {"Gui::ExtensionList", "extensions", "", u"SysListView32"},
        {"Gui::Line", "line", R"("length": 100)", u"Static"},
        {"Gui::Image", "balloon", "", u"Static"},
        {"Gui::Image::Dynamic", "duplex", "", u"Static"},
        {"Gui::Image::Dynamic::XY", "copies", "", u"Static"},
        {"Gui::Meter", "meter", R"("item_name": "copies")", u"Static"},
        {"Gui::Animation", "missing", "", u""},
        {"Gui::Frame", "frame", R"("subscreen_name": "sub_layout")", u"ComboBoxEx32"},
        {"Gui::Frame::DeviceSettings", "device", "", u"ComboBoxEx32"},
        {"Gui::MenuList::Icon", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysListView32"},
        {"Gui::MenuList::Report", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysListView32"},
        {"Gui::MenuList::Tab", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysTabControl32"},
        {"Gui::PushButton::RestoreDefaults", "button", "", u"Button"},
        {"Gui::PushButton::RestoreDefaultsAll", "button", "", u"Button"},
        {"Gui::PushButton::LaunchApplication", "button", "", u"Button"},
        {"Gui::PushButton::ListViewExpander", "button", "", u"Button"},
        // There is no such tool.
        {"Gui::PushButton::PrinterDiagnosticCorrection", "button", "", u""},
        {"Gui::Unknown", "unknown", "", u""},
    };
    ArchiveEntries screens;
    std::string names;
    for (const auto& control : controls) {
        const std::string name = "page" + std::to_string(screens.size());
        names += (names.empty() ? "\"" : ", \"") + name + '"';
        screens.emplace_back(name + ".dij",
                             R"({"type": "Screen::PropertyPage", "modules": [{"name": ")" +
                                 control.name + R"(", "type": ")" + control.type +
                                 R"(", "params": {"x": 30, "y": 30, "width": 300, "height": 200)" +
                                 (control.parameters.empty() ? "" : ", ") + control.parameters +
                                 "}}]}");
    }
    for (const auto* name : {"sub_layout.dij", "sub_covers.dij"})
        screens.emplace_back(name, R"({"type": "Screen::SubScreen", "modules": [
            {"name": "duplex", "type": "Gui::ComboBox::Feature", "params": {"width": 90}}]})");
    screens.emplace_back("documentproperties.dij",
                         R"({"type": "Screen::PropertySheet", "params": {"page_names": [)" + names +
                             R"(], "page_width": 640, "page_height": 420}})");
    describe(screens);
    int count = 0;
    EXPECT_TRUE(openPreferences([&] {
        for (const auto& control : controls) {
            SCOPED_TRACE(control.type);
            EXPECT_TRUE(SendMessageW(sheet_, PSM_SETCURSEL, count++, 0));
            if (control.windowClass.empty())
                EXPECT_FALSE(shows(u"Button") || shows(u"Static"));
            else
                EXPECT_TRUE(shows(control.windowClass));
        }
        press(IDOK);
    }));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(SheetTest, ActionsAndSwitchesReachTheirTargets) {
    const auto button = [](const std::string& name, const std::string& actions) {
        static int y = 0;
        y = (y + 30) % 360;
        return R"(, {"name": ")" + name +
               R"(", "type": "Gui::PushButton::Pure", "params": {"x": 400, "y": )" +
               std::to_string(y) + R"(, "width": 100, "actions": [)" + actions + "]}}";
    };
    const std::string modules =
        R"({"name": "duplex", "type": "Gui::ComboBox::Feature", "params": {"x": 20, "y": 30, "width": 150}},
           {"name": "username", "type": "Gui::EditBox::FoderRefer::Feature", "params": {"x": 20, "y": 80, "width": 150}},
           {"name": "papersettings_list", "type": "Gui::Table::Feature", "params": {"x": 20, "y": 130, "width": 150, "height": 80}},
           {"name": "one", "type": "Gui::StaticText", "params": {"x": 20, "y": 250, "width": 90, "display_string": "One-sided"}},
           {"name": "two", "type": "Gui::StaticText", "params": {"x": 20, "y": 250, "width": 90, "display_string": "Two-sided"}},
           {"name": "sides", "type": "Control::DisplaySwitch", "params": {"target": "duplex", "members": {"off": "module::one", "@otherwise": "module::two"}}},
           {"name": "hidden", "type": "Gui::StaticText", "params": {"x": 120, "y": 250, "width": 90, "display_string": "Hidden"}},
           {"name": "hiding", "type": "Control::DisplaySwitch::Condition", "params": {"target": "duplex", "hidden": "duplex == off", "members": {"@otherwise": "module::hidden"}}})" +
        button("Set", R"("call::application.setValue", "duplex", "off")") +
        button("Run", R"("call::application.doLua", "local:script/missing.lua")") +
        button("Restore", R"("call::screen.restoreDefaults")") +
        button("Explain", R"("call::screen.help")") +
        button("Browse", R"("call::username.refer")") +
        button("Empty", R"("call::papersettings_list.deleteAll")") +
        button("Device", R"("call::application.invoke", "Command::Torvisk")") +
        R"(, {"name": "Open", "type": "Gui::PushButton::OpenDialog", "params": {"x": 510, "y": 30, "width": 90, "dialog_name": "dialog"}})";
    describe({{"dialog.dij", R"({"type": "Screen::Dialog", "modules": [
                  {"name": "Advice", "type": "Gui::PushButton::Help", "params": {"width": 60}},
                  {"name": "Overlay", "type": "Gui::PushButton::SaveOverlayPpo",
                   "params": {"y": 30, "width": 60}}]})"},
              {"page.dij", R"({"type": "Screen::PropertyPage", "modules": [)" + modules + "]}"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    platform::setFolderDialogHandler([](const auto&) { return u"C:\\Scans"; });
    std::filesystem::create_directories(rootFolder() + "/c/Scans");
    openPreferences([&] {
        const auto isShown = [&](std::u16string_view text) {
            return platform::findControl(sheet_, text) != nullptr;
        };
        EXPECT_TRUE(isShown(u"Two-sided") && isShown(u"Hidden") && !isShown(u"One-sided"));
        platform::click(control(u"Set"));
        EXPECT_TRUE(isShown(u"One-sided") && !isShown(u"Hidden") && !isShown(u"Two-sided"));
        platform::click(control(u"Restore"));
        EXPECT_TRUE(isShown(u"Two-sided"));
        platform::click(control(u"Browse"));
        EXPECT_TRUE(isShown(u"C:\\Scans"));
        EXPECT_THAT(boxes_, IsEmpty());
        platform::click(control(u"Run"));
        EXPECT_THAT(boxes_, ElementsAre(testing::HasSubstr("missing.lua")));
        platform::click(control(u"Empty"));
        EXPECT_GT(boxes_.size(), 1u);
        platform::click(control(u"Device"));
        const auto closeHelp = [] {
            const HWND help = platform::findWindow(u"Printer settings");
            EXPECT_TRUE(help);
            SendMessageW(help, WM_CLOSE, 0, 0);
        };
        platform::click(control(u"Explain"));
        closeHelp();
        openDialog(u"Open", [&](HWND dialog) {
            platform::click(control(u"Advice"));
            closeHelp();
            EXPECT_TRUE(isShown(u"Overlay"));
            SendMessageW(dialog, WM_CLOSE, 0, 0);
        });
    });
    platform::setFolderDialogHandler({});
}

}  // namespace
