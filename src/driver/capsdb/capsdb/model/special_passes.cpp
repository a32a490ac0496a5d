/*
 * Fills a model's item table with the items that the driver supplies itself. The switches added
 * while a description is read give way to items of the same name that are already there. The later
 * adjustments add most of their items without looking, from printer data, stored settings and the
 * lists of models; only those for driver type 2 are checked first. Several steps depend on items
 * added just before them, so their order matters.
 */
#include "model/special_passes.h"

#include "foundation/text/strings.h"
#include "input/data_access_adapter.h"
#include "input/printer_info_accessor.h"
#include "model/chapter_pages.h"
#include "model/custom_paper_sizes.h"
#include "model/item_table.h"
#include "model/paper_settings_list_item.h"
#include "model/special_items.h"
#include "model/storage_item.h"
#include "model/support_switches.h"
#include "model/torvisk_items.h"

namespace {

using ModelNumbers = std::map<std::u16string, std::u16string>;

// Passes no printer accessor, so the item's user stays null. Storage items are declared hidden.
void addStorage(ItemTable& table, const std::u16string& name, const std::u16string& category,
                const std::u16string& value) {
    table.add(std::make_unique<StorageItem>(name, category, value));
}

void addModelSelections(ItemTable& table, const std::set<std::u16string>& modelNames,
                        const ModelNumbers& coreVersions, const ModelNumbers& extensionVersions) {
    ModelNumbers positions;
    // Numbers the models from 1 in their sorted order, as 0 is the number of auto: the names A and
    // B get 1 and 2. A new name in the set therefore shifts the numbers of those behind it.
    for (const std::u16string& name : modelNames)
        positions.emplace(name, toWideNumber(positions.size() + 1));
    table.add(createModelSelectionItem(u"modelselection", positions, u"auto", true));
    // The default is the first model of the map, which an empty map doesn't have. These selections
    // offer no auto, so the default must be a real model.
    if (!coreVersions.empty())
        table.add(createModelSelectionItem(u"core_modelselection", coreVersions,
                                           coreVersions.begin()->first, false));
    if (!extensionVersions.empty())
        table.add(createModelSelectionItem(u"ext_modelselection", extensionVersions,
                                           extensionVersions.begin()->first, false));
}

// The items of driver type 2. A description may declare them itself.
void addSecondTypeItems(ItemTable& table, const PrinterInfoAccessor& printer,
                        const std::u16string& modelName) {
    // The item is built before the check, since its own name is what is looked up. If the table
    // has that name already, the new item is dropped and the declared one stays.
    const auto add = [&](std::unique_ptr<CapsItem> item) {
        if (!table.find(item->name()))
            table.add(std::move(item));
    };
    // The selector of userdomainname, the next item, refers to this one by name.
    add(createChoiceItem(u"userdomainname_type", {u"auto", u"userdefined"}, u"auto", false, 610));
    add(createUserDomainNameItem(table, printer));
    add(std::make_unique<StorageItem>(u"processname_support", u"attribute", u"on"));
    add(std::make_unique<StorageItem>(u"headerfootersupport", u"attribute", u"on"));
    add(createChoiceItem(u"unregisteredpreset_hidden", {u"on", u"off"}, u"on", true, 200));
    add(createDisplayLanguageItem(printer, modelName));
    add(createChoiceItem(u"connection_test", {u"on", u"off"}, u"off", true, 200));
}

}  // namespace

void applyModelAttributeSwitches(ItemTable& table, const PsdReader& model, const PsdReader&,
                                 const std::u16string& modelName) {
    // Remembered before the item is added, because a later lookup would find it in either case.
    // The support switches need to know that the choice came from here, and then offer collating
    // without consulting the description.
    const bool addsCollate = !table.find(u"enablecollate");
    if (addsCollate)
        table.add(createChoiceItem(u"enablecollate", {u"printer"}, u"printer", true, -1));
    // Must come before the test for encryption, which uses the result of the lookup without a null
    // check.
    if (!table.find(u"controllerplatformtype"))
        addStorage(table, u"controllerplatformtype", u"attribute", u"1");
    // Applies to a description that declares platform type 2 and no withencryption of its own. The
    // default added above is 1 and doesn't lead here.
    if (!table.find(u"withencryption") &&
        table.find(u"controllerplatformtype")->currentValue() == u"2")
        table.add(createChoiceItem(u"withencryption", {u"on"}, u"on", true, -1));
    addSupportSwitches(table, model, modelName, addsCollate);
}

// Adds its items to a table that has been loaded. Apart from those for driver type 2, none is
// looked up first, so a second run on the same table would add them again.
void applyDriverTypeAdjustments(ItemTable& table, const PrinterInfoAccessor& printer,
                                const DataAccessAdapter& data, const std::u16string& modelName,
                                const std::set<std::u16string>& modelNames,
                                const ModelNumbers& coreVersions,
                                const ModelNumbers& extensionVersions) {
    table.add(createPaperSettingsListItem(table));
    addStorage(table, u"custommediatype_info", u"attribute", u"");
    addStorage(table, u"colorspec", u"attribute", u"color");
    table.add(createTorviskPortNameItem(printer));
    table.add(createTorviskButtonItem(table));
    addStorage(table, u"os_spoolformat", u"feature", printer.spoolDataFormat());
    // A printer that queues its jobs doesn't print directly, hence the reversed values.
    addStorage(table, u"os_directprinting", u"feature", printer.isQueued() ? u"off" : u"on");
    DWORD repository = 0;
    // Only a successful read of exactly 1 selects the local file. A missing entry, a failed read
    // or another number means the current user.
    const bool usesFile = data.getDword("UserSettingRepository", &repository) && repository == 1;
    addStorage(table, u"usersetting_repository", u"attribute",
               usesFile ? u"localfile" : u"currentuser");
    table.add(createChapterPagesSettingItem(table));
    table.add(createChapterPagesCombinationItem(table));
    table.add(createCustomPaperSizeItem(table, printer, modelName));
    table.add(createCurrentModelItem(modelName));
    // Either version map may be empty, and its selection item is then left out; the general model
    // selection is added regardless.
    addModelSelections(table, modelNames, coreVersions, extensionVersions);

    if (data.driverType() == 2)
        addSecondTypeItems(table, printer, modelName);
    table.add(createOsArchitectureItem());
}

void runCustomPaperSizePass(ItemTable& table, const PrinterInfoAccessor& printer,
                            const std::u16string& modelName) {
    growCustomPaperSizeItem(table, printer, modelName);
}
