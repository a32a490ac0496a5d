// Choosing a shortcut from a list of 5 and from one of 200. The last line states the ratio of the
// two.
#include <benchmark/benchmark.h>
#include <commctrl.h>

#include <map>

#include "bench_platform.h"
#include "bench_printer.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/local_storage.h"
#include "foundation/text/strings.h"
#include "gui/control_window.h"
#include "shortcut/shortcut_coordinator.h"
#include "shortcut/shortcut_model.h"
#include "support/opened_settings.h"
#include "timing_reporter.h"
#include "window/application.h"
#include "window/controls/lists/list_view_component.h"

namespace {

// The list on the sheet of a user who has this many shortcuts of his own.
class ShortcutList {
public:
    // Members are built in the order of their declarations below, not in the order of this list.
    // The driver information has its initializer there and stands before storage_, so it exists
    // when the storage asks it for the driver's name. Moving storage_ above driverInfo_ would use
    // a pointer that isn't set yet.
    ShortcutList(const std::u16string& printerName, int ownShortcuts)
        : settings_(printerInterface(), printerName, propertySheetCall),
          printer_(PrinterHandle::create(printerName.c_str(), 0, 0)),
          storage_(LocalStorage::create(
              driverInfo_->getDriverName(), printerName,
              getPackageFileName(printerInterface(), PackageKind::Archive), {}, u"cfz")) {
        // Duplex alternates so that neighbours differ: of 5 shortcuts, number 3 stores "off" and
        // number 4 "longedgeleftortop". The check at the end of the benchmark relies on the last
        // two being different.
        for (int i = 0; i < ownShortcuts; ++i) {
            application_->setValue(u"duplex", i % 2 ? u"off" : u"longedgeleftortop", false);
            model_->getShortcutSelection()->checkModified();
            const std::u16string id = model_->getShortcutSelection()->registerShortcut(
                {{u"name", u"Own " + toWideNumber(i)}, {u"comment", u""}});
            if (id.empty())
                throw std::runtime_error("a shortcut can't be stored");
        }
        coordinator_ = ShortcutCoordinator::create(u"shortcuts", application_, window_, &settings_,
                                                   model_, nullptr);
        list_ = ListViewComponent::create(
            u"shortcuts", {10, 10, 300, 200, 0, {}}, window_, coordinator_,
            std::make_shared<ControlIdPool>(), &settings_, storage_, reportView, false,
            {{u"name", 100, true, true}, {u"comment", 100, false, false}});
        window_.show(list_);
        // The list takes the coordinator when it is created, so the coordinator learns of the list
        // only afterwards.
        coordinator_->setList(list_);
        application_->initialize();
        window_.settle();
    }
    // Empties the window while the list and the coordinator still exist. The members go in reverse
    // order after this, those two before the window.
    ~ShortcutList() { window_.clear(); }

    // As a click does. The selected shortcut takes effect.
    void choose(int row) {
        LVITEMW item{};
        // The mask names the bits to change and the state gives their new values; with both alike,
        // the two bits are switched on.
        item.state = item.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
        SendMessageW(list_->getWindow(), LVM_SETITEMSTATE, row, reinterpret_cast<LPARAM>(&item));
        window_.settle();
    }
    int rowCount() const {
        return static_cast<int>(SendMessageW(list_->getWindow(), LVM_GETITEMCOUNT, 0, 0));
    }
    std::u16string duplex() { return settings_.value(u"duplex"); }

private:
    OpenedSettings settings_;
    std::unique_ptr<PrinterHandle> printer_;
    std::shared_ptr<DriverInfo> driverInfo_ =
        DriverInfo::create(nullptr, printerInterface(), printer_.get());
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<Application> application_ =
        Application::create(&settings_, driverInfo_, nullptr, nullptr);
    std::shared_ptr<ShortcutModel> model_ = ShortcutModel::create(
        application_, storage_, &settings_, driverInfo_, u"documentproperties");
    ControlWindow window_;
    // Controls don't keep theirs.
    std::shared_ptr<ShortcutCoordinator> coordinator_;
    std::shared_ptr<ListViewComponent> list_;
};

std::map<int, std::unique_ptr<ShortcutList>> lists;

// Installed and opened once for all runs.
ShortcutList& openList(int ownShortcuts) {
    // A new key gets a null pointer here. If building the list throws, the entry stays null and
    // the next call tries again.
    std::unique_ptr<ShortcutList>& list = lists[ownShortcuts];
    if (!list) {
        // The count is also the printer's name, so "5" and "200" are separate printers.
        const std::u16string name = toWideNumber(ownShortcuts);
        addBenchPrinter(name);
        const auto printer = PrinterHandle::create(name.c_str(), 1, 0);
        PrinterDataStore(printer.get(), nullptr)
            .setStringValue(u"PrinterDirectoryName", name, u"common_scope");
        list = std::make_unique<ShortcutList>(name, ownShortcuts);
    }
    return *list;
}

// The library may call this several times while it looks for a number of passes; opening the list
// and the check at the end lie outside the timed loop.
void choose(benchmark::State& state) {
    ShortcutList& list = openList(static_cast<int>(state.range(0)));
    // The last two of the list are the user's own.
    const int last = list.rowCount() - 1;
    int row = last;
    for (auto _ : state) {
        // Starts with the last but one and then alternates, so that a pass doesn't choose the row
        // that the pass before it chose.
        row = row == last ? last - 1 : last;
        list.choose(row);
    }
    const std::u16string duplex = list.duplex();
    list.choose(row == last ? last - 1 : last);
    // The other row must bring the other duplex value. An error here keeps the run out of the
    // reporter's times; the ratio then isn't a number and counts as over the limit.
    if (list.duplex() == duplex)
        state.SkipWithError("the shortcut didn't take effect");
}
BENCHMARK(choose)->Arg(5)->Arg(200)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const BenchPlatform platform;
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("choosing among 200 shortcuts / among 5", "choose/200", "choose/5", 1.5);
    // The lists are global and would otherwise outlive the platform, which is local to main.
    lists.clear();
    return times.exitStatus();
}
