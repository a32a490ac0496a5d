#include <algorithm>

#include "database/device/device_information.h"
#include "foundation/text/strings.h"
#include "model/item_table.h"
#include "model/special_passes.h"
#include "model/string_list.h"

namespace {

// Models that don't report their second tray as an option: it is one of the three trays that a
// device with it has.
bool hasSilentTray2(const std::u16string& modelName) {
    const WideStrings models = splitString(LUMBEX_MODELS_WITH_SILENT_TRAY2, u",");
    return std::ranges::find(models, modelName) != models.end();
}

void setValue(const ItemTable& table, std::u16string_view itemName, const std::u16string& value) {
    if (CapsItem* item = table.find(itemName))
        item->setCurrentValue(value, SetNow);
}

void applyPaperSettingsList(const ItemTable& table, DeviceInformation& device) {
    DeviceTrayRecords trays;
    if (!device.getTrays(trays))
        return;
    const CapsItem* knownTrays = table.find(u"papersettings_inputtray");
    const CapsItem* knownSizes = table.find(u"papersettings_papersize");
    std::vector<WideStrings> rows;
    for (const DeviceTrayRecord& tray : trays) {
        if (knownTrays && knownSizes && knownTrays->hasOption(tray.trayKeyword) &&
            knownSizes->hasOption(tray.paperSize))
            rows.push_back({tray.trayKeyword, tray.paperSize});
    }
    // Before the list, which leaves out trays that aren't installed.
    if (hasSilentTray2(device.modelName()))
        setValue(table, u"acc_tray2", rows.size() == 3 ? u"on" : u"off");
    setValue(table, u"papersettings_list", writeStringList(rows));
}

void applyCopyControlInfo(const ItemTable& table, DeviceInformation& device) {
    CopyControlSettings settings;
    if (!device.getCopyControlSettings(settings))
        return;
    setValue(table, u"printer_copycontrolprint", settings.enabled ? u"on" : u"off");
    setValue(table, u"printer_copycontrolprint_mode", settings.controlMode);
    setValue(table, u"printer_copycontrolprint_type", settings.controlType);
}

void applyGenericFunctionTypes(const ItemTable& table, DeviceInformation& device) {
    WideStrings types;
    if (!device.getGenericFunctionTypes(types))
        return;
    for (std::size_t i = 0; i < types.size(); ++i)
        setValue(table, u"genericfunctiontype" + toWideNumber(i + 1), types[i]);
}

}  // namespace

void runPaperSettingsPass(ItemTable& table, DeviceInformation* device) {
    if (!device)
        return;
    applyPaperSettingsList(table, *device);
    applyCopyControlInfo(table, *device);
    applyGenericFunctionTypes(table, *device);
}
