#include "database/customisation/policy_step.h"

#include "database/customisation/customization_file.h"
#include "database/customisation/feature_lock_policy.h"
#include "database/customisation/print_popups.h"
#include "database/customisation/ui_customization.h"
#include "database/interface/caps_database.h"
#include "database/interface/extension_item.h"
#include "database/interface/module_handle.h"
#include "database/store/description_paths.h"
#include "model/action_filters.h"
#include "model/item_table.h"
#include "model/storage_item.h"

void applyPolicies(CapsDatabase& database, const std::u16string& modelName, ItemTable& table,
                   bool printTime) {
    const PrinterInfoAccessor& printer = database.printerInfo();
    const auto file = CustomizationFile::load(database.dataAccess());
    const GroupPolicy policy =
        printer.loginName().empty() ? GroupPolicy() : readGroupPolicy(database.dataAccess());
    // A description that nobody certified was changed by hand.
    bool customised = table.checkFileMismatch();

    // First the limits that later values have to keep to.
    if (file)
        customised |= applyModifyItems(table, *file);
    customised |= applyPolicyStringLimits(table, policy.stringLimits);
    if (file)
        customised |= addCustomerId(table, *file);

    for (const auto& extension : database.extensions())
        extension->open(database, modelName, printer);
    addItemsFromDefinitions(table, database.extensions());
    // After the items of the extensions, which may have filters too.
    const std::u16string archive = getModuleSiblingPath(databaseModule());
    loadActionFilters(printer, table, database.dataAccess(), modelName, archive,
                      getArchivesState(archive, getExtensionArchivePath(printer.printerText1())));

    // Whoever comes later overrides: locks the presets, the group policies the file.
    if (file)
        customised |=
            applyDeviceSettings(table, *file, printer.printerText1(), printer.accessMode() == 2);
    customised |= applyPolicyDefaults(table, policy.settings);
    const FeatureLockPolicy locks(table, printer);
    if (file)
        customised |= locks.applyFileLocks(*file);
    customised |= locks.applyGroupPolicy(policy.settings);

    if (file) {
        customised |= addBidiUpdateItems(table, *file, locks);
        customised |= applyPopups(table, *file, printer, printTime);
    }
    if (customised)
        table.add(std::make_unique<StorageItem>(u"customize_enable", u"attribute", u"on"));
}
