#include <algorithm>

#include "database/device/device_information.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/text/strings.h"
#include "model/item_table.h"
#include "model/special_passes.h"
#include "model/string_list.h"

namespace {

// Models that don't report their second tray as an option, only as a tray.
bool hasSilentTray2(const std::u16string& modelName) {
    const WideStrings models = splitString(LUMBEX_MODELS_WITH_SILENT_TRAY2, u",");
    return std::ranges::find(models, modelName) != models.end();
}

void setValue(const ItemTable& table, std::u16string_view itemName, const std::u16string& value) {
    if (CapsItem* item = table.find(itemName))
        item->setCurrentValue(value, SetNow);
}

// An option that the device reports as such is in its place already.
void applyTrayOptions(const ItemTable& table, DeviceInformation& device,
                      const DeviceTrayRecords& trays) {
    std::u16string kind;
    std::vector<DWORD> codes;
    const bool tellsOptions = device.getDeviceOptionIds(kind, codes);
    const bool isTray2Silent = hasSilentTray2(device.modelName());
    if (isTray2Silent && !tellsOptions)
        setValue(table, u"acc_tray2", u"off");
    for (const DeviceTrayRecord& tray : trays) {
        CapsItem* const option = table.find(u"acc_" + tray.trayKeyword);
        // It may need another one that follows here.
        if (option && (!tellsOptions || (isTray2Silent && tray.trayKeyword == u"tray2")))
            option->setCurrentValue(u"on", SetDeferred);
    }
}

void applyPaperSettingsList(const ItemTable& table, DeviceInformation& device) {
    DeviceTrayRecords trays;
    if (!device.getTrays(trays) || trays.empty())
        return;
    // Before the list, which leaves out trays that aren't installed.
    applyTrayOptions(table, device, trays);
    const CapsItem* const list = table.find(u"papersettings_list");
    if (!list)
        return;
    const CapsItem* knownTrays = table.find(u"papersettings_inputtray");
    const CapsItem* knownSizes = table.find(u"papersettings_papersize");
    std::vector<WideStrings> rows;
    for (const DeviceTrayRecord& tray : trays) {
        if (knownTrays && knownSizes && knownTrays->hasOption(tray.trayKeyword) &&
            knownSizes->hasOption(tray.paperSize))
            rows.push_back({tray.trayKeyword, tray.paperSize});
    }
    // Of several rows for a tray the first one counts: the others are what the device doesn't know.
    std::ranges::copy(parseTableValue(list->currentValue()), std::back_inserter(rows));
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
