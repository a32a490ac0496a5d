// A screen with a control for every item that can be chosen. Opening it is measured against opening
// the model and making the same windows directly; changing a value, against the change and the
// questions about the items alone. The last lines state the ratios.
#include <benchmark/benchmark.h>
#include <commctrl.h>
#include <platform/person.h>

#include "bench_platform.h"
#include "bench_printer.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/printer/driver_info.h"
#include "foundation/text/text_conversion.h"
#include "script/di/di_container.h"
#include "session/gui_types.h"
#include "support/dialog_description.h"
#include "support/opened_settings.h"
#include "timing_reporter.h"
#include "window/application.h"
#include "window/dialog_screen.h"
#include "window/listener_set.h"

namespace {

const std::u16string printerName = u"Printer";

// Walks the database's linked list and keeps its order. Hidden items, and names for which no item
// comes back, are left out.
WideStrings findPickOneItems(CapsDBIF* capabilities) {
    WideStrings names;
    for (const CDB_Name_S* name = capabilities->GetFeatureNameList(); name; name = name->next) {
        const CapsItem item = getCapsItem(capabilities, name->name);
        if (item && !item->hidden && isItemKind(item->kind, u"pickone"))
            names.emplace_back(name->name);
    }
    return names;
}

// Lays the controls out in rows of eight. Control 10 stands in column 2 of row 1, at x = 2 * 130 +
// 20 = 280 and y = 1 * 40 + 20 = 60. Each control bears the name of its item.
std::string describe(const WideStrings& names) {
    Json::Value screen;
    screen["type"] = "Screen::Dialog";
    for (std::size_t i = 0; i < names.size(); ++i) {
        Json::Value control;
        control["name"] = wideToUtf8(names[i]);
        control["type"] = "Gui::ComboBox::Feature";
        control["params"]["x"] = int(i % 8) * 130 + 20;
        control["params"]["y"] = int(i / 8) * 40 + 20;
        control["params"]["width"] = 100;
        screen["modules"].append(control);
    }
    return Json::FastWriter().write(screen);
}

// Holds everything that a screen needs for as long as the object lives. Members with initializers
// are made in the order of their declaration, before the body of the constructor: the printer,
// then the driver information from it, then the storage from that. Changing the order would use a
// member before it exists.
class OpenScreen {
public:
    OpenScreen() {
        container_ = std::make_shared<DIContainer>(storage_, u"gui/layout");
        // The types have to be known before the description that names them is loaded.
        registerGuiTypes(*container_);
        items = findPickOneItems(settings.getCapsDB());
        // Loads the description under the name bench, which the dialog below is given too, so this
        // has to come first.
        container_->getFrom(u"bench", describe(items));
        dialog_ = std::make_shared<Screen::Dialog>(
            u"bench",
            GuiEnvironment(printer_.get(), &settings, nullptr, driverInfo_, container_, nullptr,
                           listeners_, storage_, nullptr, false),
            nullptr);
        window = dialog_->createModeless();
        // Lets the windows handle what is waiting for them, so that this counts as part of the
        // opening. The benchmark with copied windows does the same.
        platform::letWindowsWork();
    }
    // Runs before any member is destroyed, so the window goes while the settings and listeners
    // that the dialog was given still exist.
    ~OpenScreen() { dialog_->destroyWindow(); }

    Application& application() { return *dialog_->getApplication(); }

    // The dialog keeps getting at this object through a pointer. Declared first, it is destroyed
    // last.
    OpenedSettings settings{printerInterface(), printerName, propertySheetCall};
    WideStrings items;
    HWND window = nullptr;

private:
    std::unique_ptr<PrinterHandle> printer_ = PrinterHandle::create(printerName.c_str(), 0, 0);
    std::shared_ptr<DriverInfo> driverInfo_ =
        DriverInfo::create(nullptr, printerInterface(), printer_.get());
    std::shared_ptr<LocalStorage> storage_ = LocalStorage::create(
        driverInfo_->getDriverName(), u"printer",
        getPackageFileName(printerInterface(), PackageKind::Archive), {}, u"cfz");
    std::shared_ptr<ListenerSet> listeners_ = std::make_shared<ListenerSet>();
    std::shared_ptr<DIContainer> container_;
    std::shared_ptr<Screen::Dialog> dialog_;
};

// What it takes to make a window once more.
struct WindowCopy {
    std::u16string windowClass;
    std::u16string text;
    DWORD style;
    DWORD extendedStyle;
    // Relative to the client area of the dialog, as CreateWindowExW wants it for a child.
    RECT place;
    // Filled only for the extended combo boxes and empty for all other controls.
    WideStrings entries;
    // Has a meaning only if there are entries, and makeControls uses it only then.
    LRESULT selected;
};

// Takes the direct children of the dialog. The windows inside a combo box are not listed, since
// creating the combo box makes them again.
std::vector<WindowCopy> copyControls(HWND dialog) {
    std::vector<WindowCopy> copies;
    for (HWND control = GetWindow(dialog, GW_CHILD); control;
         control = GetWindow(control, GW_HWNDNEXT)) {
        WCHAR name[64];
        GetClassNameW(control, name, 64);
        WindowCopy copy{name,
                        platform::textOf(control),
                        static_cast<DWORD>(GetWindowLongPtrW(control, GWL_STYLE)),
                        static_cast<DWORD>(GetWindowLongPtrW(control, GWL_EXSTYLE)),
                        {},
                        {},
                        SendMessageW(control, CB_GETCURSEL, 0, 0)};
        GetWindowRect(control, &copy.place);
        // Turns the two corners from screen to client coordinates. With the client area starting
        // at (100, 50), a corner at (120, 70) becomes (20, 20).
        MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&copy.place), 2);
        if (copy.windowClass == WC_COMBOBOXEXW) {
            const LRESULT count = SendMessageW(control, CB_GETCOUNT, 0, 0);
            for (LRESULT i = 0; i < count; ++i) {
                WCHAR text[260] = u"";
                SendMessageW(control, CB_GETLBTEXT, i, reinterpret_cast<LPARAM>(text));
                copy.entries.emplace_back(text);
            }
        }
        copies.push_back(std::move(copy));
    }
    return copies;
}

void makeControls(HWND dialog, const std::vector<WindowCopy>& copies) {
    // A new control doesn't take over the font of its parent, so it has to be sent to each one.
    const auto font = static_cast<WPARAM>(SendMessageW(dialog, WM_GETFONT, 0, 0));
    for (const WindowCopy& copy : copies) {
        // The style was read from a living control and so already says that the window is a child.
        const HWND control = CreateWindowExW(
            copy.extendedStyle, copy.windowClass.c_str(), copy.text.c_str(), copy.style,
            copy.place.left, copy.place.top, copy.place.right - copy.place.left,
            copy.place.bottom - copy.place.top, dialog, nullptr, nullptr, nullptr);
        SendMessageW(control, WM_SETFONT, font, TRUE);
        for (const std::u16string& entry : copy.entries) {
            COMBOBOXEXITEMW item{};
            item.mask = CBEIF_TEXT;
            // An index of -1 appends, which keeps the entries in their copied order.
            item.iItem = -1;
            item.pszText = const_cast<WCHAR*>(entry.c_str());
            SendMessageW(control, CBEM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item));
        }
        // Comes after the entries, because a selection needs an entry to point to.
        if (!copy.entries.empty())
            SendMessageW(control, CB_SETCURSEL, copy.selected, 0);
    }
}

// Opens a real screen once, copies its controls and closes it again before the clock starts. Each
// round then pays for the model and for plain windows, without any of the screen's own work.
void openModelAndWindows(benchmark::State& state) {
    std::vector<WindowCopy> copies;
    {
        const OpenScreen screen;
        copies = copyControls(screen.window);
    }
    state.counters["windows"] = static_cast<double>(copies.size());
    for (auto _ : state) {
        OpenedSettings settings(printerInterface(), printerName, propertySheetCall);
        // Asking for the name makes the opening of the model part of the round.
        benchmark::DoNotOptimize(settings.getCapsDB()->GetModelName());
        // The template has no controls, because makeControls adds them.
        const DialogDescription dialogTemplate{
            {WS_POPUP | WS_CAPTION | DS_SETFONT, 0, 0, 0, 0, 400, 320}};
        const HWND dialog = CreateDialogIndirectParamW(
            nullptr, &dialogTemplate.header, nullptr,
            [](HWND, UINT, WPARAM, LPARAM) -> INT_PTR { return FALSE; }, 0);
        makeControls(dialog, copies);
        ShowWindow(dialog, SW_SHOWNORMAL);
        platform::letWindowsWork();
        // Closing counts here, just as the destructor of OpenScreen counts in openScreen.
        DestroyWindow(dialog);
    }
}

void openScreen(benchmark::State& state) {
    for (auto _ : state) {
        const OpenScreen screen;
        benchmark::DoNotOptimize(&screen);
    }
}

// Turns an item on which others depend to and fro.
const WCHAR* turn(int round) {
    // Odd rounds turn the item on and even ones off, so two rounds in a row never set the same
    // value.
    return round % 2 ? u"longedgeleftortop" : u"off";
}

void changeInDatabase(benchmark::State& state) {
    OpenScreen screen;
    CapsDBIF* capabilities = screen.settings.getCapsDB();
    int round = 0;
    for (auto _ : state) {
        capabilities->SetItemCurrentValue(u"duplex", turn(++round), 0);
        // Asks about the same items that the screen shows, so the comparison leaves over what the
        // screen itself adds.
        for (const std::u16string& name : screen.items)
            benchmark::DoNotOptimize(getCapsItem(capabilities, name.c_str()));
    }
}

void changeOnScreen(benchmark::State& state) {
    OpenScreen screen;
    int round = 0;
    for (auto _ : state)
        screen.application().setValue(u"duplex", turn(++round), true);
}

BENCHMARK(openModelAndWindows)->Unit(benchmark::kMillisecond);
BENCHMARK(openScreen)->Unit(benchmark::kMillisecond);
BENCHMARK(changeInDatabase)->Unit(benchmark::kMillisecond);
BENCHMARK(changeOnScreen)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    // Qt reads this variable when its application object is made, so it has to be set before any
    // window. The windows then need no display.
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const BenchPlatform platform;
    addBenchPrinter(printerName);
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("opening a screen / the model and the same windows", "openScreen",
                  "openModelAndWindows", 3);
    times.compare("changing a value on a screen / in the database", "changeOnScreen",
                  "changeInDatabase", 3);
    return times.exitStatus();
}
