// How fast a window with the controls of a sheet opens, through the platform and with the toolkit
// alone: build, show, draw, destroy.
#include <benchmark/benchmark.h>
#include <platform/person.h>
#include <winuser.h>

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QFont>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <cstdlib>

#include "support/dialog_description.h"
#include "timing_reporter.h"

namespace {

// Five controls in each row make 100 controls a window, the same number in both benchmarks.
constexpr int rows = 20;

// FALSE leaves each message to the dialog's default handling.
INT_PTR CALLBACK ignore(HWND, UINT, WPARAM, LPARAM) {
    return FALSE;
}

void platformWindow(benchmark::State& state) {
    // The template names no items of its own; the loop below creates the controls one by one, as
    // the toolkit's benchmark does.
    const DialogDescription dialogTemplate{
        {WS_POPUP | WS_CAPTION | DS_SETFONT, WS_EX_CONTROLPARENT, 0, 0, 0, 400, 320}};
    for (auto _ : state) {
        const HWND dialog =
            CreateDialogIndirectParamW(nullptr, &dialogTemplate.header, nullptr, ignore, 0);
        // Controls made with CreateWindowExW don't take over the dialog's font, so each is sent
        // it.
        const auto font = static_cast<WPARAM>(SendMessageW(dialog, WM_GETFONT, 0, 0));
        const auto add = [&](LPCWSTR name, LPCWSTR text, DWORD style, int column, int row) {
            // The same grid as in the toolkit's window: column 4 of row 19 starts at 450, 466 and
            // ends at 550, 488.
            const HWND control = CreateWindowExW(
                WS_EX_NOPARENTNOTIFY, name, text, WS_CHILD | WS_VISIBLE | style, 10 + column * 110,
                10 + row * 24, 100, 22, dialog, nullptr, nullptr, nullptr);
            SendMessageW(control, WM_SETFONT, font, TRUE);
            return control;
        };
        for (int row = 0; row < rows; ++row) {
            add(u"Static", u"Label", 0, 0, row);
            add(u"Edit", u"Text", WS_TABSTOP | ES_AUTOHSCROLL, 1, row);
            add(u"Button", u"Check", WS_TABSTOP | BS_AUTOCHECKBOX, 2, row);
            const HWND box = add(u"ComboBox", u"", WS_TABSTOP | CBS_DROPDOWNLIST, 3, row);
            for (LPCWSTR text : {u"One", u"Two", u"Three"})
                SendMessageW(box, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
            SendMessageW(box, CB_SETCURSEL, 0, 0);
            add(u"Button", u"Push", WS_TABSTOP, 4, row);
        }
        ShowWindow(dialog, SW_SHOWNORMAL);
        platform::letWindowsWork();
        // Takes the child controls along, and as part of the pass it is measured too.
        DestroyWindow(dialog);
    }
}

void toolkitWindow(benchmark::State& state) {
    for (auto _ : state) {
        // Lives for one pass. Its destructor deletes the children that were given it as their
        // parent, so destroying is measured here as well.
        QWidget window;
        window.setWindowFlags(Qt::Dialog);
        QFont font("DejaVu Sans Condensed");
        font.setPixelSize(11);
        // Children inherit this font, so no control needs a call of its own.
        window.setFont(font);
        window.resize(600, 520);
        const auto place = [](QWidget* widget, int column, int row) {
            widget->setGeometry(10 + column * 110, 10 + row * 24, 100, 22);
        };
        for (int row = 0; row < rows; ++row) {
            place(new QLabel("Label", &window), 0, row);
            place(new QLineEdit("Text", &window), 1, row);
            place(new QCheckBox("Check", &window), 2, row);
            auto* box = new QComboBox(&window);
            box->addItems({"One", "Two", "Three"});
            place(box, 3, row);
            place(new QPushButton("Push", &window), 4, row);
        }
        window.show();
        // Showing only asks for painting; the events handled here do it. Without this call the
        // drawing would be missing from the time.
        QCoreApplication::processEvents();
    }
}

}  // namespace

// The functions' names are the keys by which main compares the times; renaming one means changing
// it there too.
BENCHMARK(toolkitWindow)->Unit(benchmark::kMillisecond);
BENCHMARK(platformWindow)->Unit(benchmark::kMillisecond);

// The platform uses the program's toolkit, so that starting it isn't measured.
int main(int argc, char** argv) {
    // Must come before the application object, which picks its display plugin when it is built.
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    QApplication application(argc, argv);
    QApplication::setStyle("Fusion");
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    // A platform window of 30 ms against 15 ms for the toolkit gives 2 and still passes. If a
    // filter on the command line leaves out either benchmark, the ratio isn't a number and the
    // exit status is 1.
    times.compare("opening a window of the platform / one of the toolkit", "platformWindow",
                  "toolkitWindow", 2);
    return times.exitStatus();
}
