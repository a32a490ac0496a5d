#include "database/customisation/policy_step.h"

#include "database/interface/caps_database.h"
#include "database/interface/module_handle.h"
#include "database/store/description_paths.h"
#include "model/action_filters.h"
#include "model/extension_item.h"

bool applyPolicies(CapsDatabase& database, const std::u16string& modelName, ItemTable& table,
                   bool) {
    for (const auto& extension : database.extensions())
        extension->open(database, modelName, database.printerInfo());
    addItemsFromDefinitions(table, database.extensions());
    // After the items of the extensions, which may have filters too.
    loadActionFilters(database.printerInfo(), table, database.dataAccess(), modelName,
                      getModuleSiblingPath(databaseModule()));
    return true;
}
