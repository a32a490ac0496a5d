/*
 * Checks on two models that the tray options reported by the device have a counterpart among the
 * machine parts loaded from the image package. For each model the test opens the settings, loads
 * the parts, then walks the device's feature names and looks up the options of the tray items in
 * the parts' tray lists.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "foundation/capabilities/feature_values.h"
#include "foundation/storage/ini_configuration.h"
#include "settings/settings_fixture.h"
#include "shortcut/pictures/machine_image/machine_parts.h"

namespace {

using SampleMachinesTest = SettingsTest;

// The picture shows where the paper comes from and where it goes.
TEST_F(SampleMachinesTest, EveryTrayHasItsPlace) {
    for (const std::u16string model : {u"MORVA M 4520MF", u"MORVA P 3100"}) {
        setModel(printerName_, model);
        OpenedSettings settings(module_, printerName_, propertySheetCall | spoolerQueryCall);
        const auto pictures = LocalStorage::create(
            u"Driver", u"printer", getPackageFileName(module_, PackageKind::MachineImage), {},
            u"miz");
        const std::vector<MachinePart> parts = loadMachineParts(*pictures, model);
        // The name alone isn't enough: an output tray needs an arrow and an input tray a square,
        // so a tray that has only the other mark counts as not shown.
        const auto isShown = [&](const std::u16string& tray, bool isOutput) {
            return std::ranges::any_of(parts, [&](const MachinePart& part) {
                return std::ranges::any_of(part.trays, [&](const MachineTray& shown) {
                    return shown.name == tray &&
                           (isOutput ? shown.outputArrow.has_value() : shown.square.has_value());
                });
            });
        };
        CapsDBIF* const capsDB = settings.getCapsDB();
        // The loop checks just what the feature list names, so a device without this item would
        // otherwise pass unnoticed.
        EXPECT_TRUE(getCapsItem(capsDB, u"outputtray"));
        for (const CDB_Name_S* name = capsDB->GetFeatureNameList(); name; name = name->next) {
            const std::u16string item = name->name;
            const bool isOutput = item == u"outputtray";
            if (!isOutput && !item.ends_with(u"_inputtray"))
                continue;
            for (const std::u16string& tray :
                 getPickOneElementNames(getCapsItem(capsDB, name->name).get(), false)) {
                EXPECT_TRUE(tray == u"autotrayselect" || isShown(tray, isOutput))
                    << testing::PrintToString(item) << testing::PrintToString(tray);
            }
        }
    }
}

}  // namespace
