#include "database/interface/cdb.h"

#include "database/customisation/group_policy.h"
#include "database/device/device_update.h"
#include "database/interface/caps_database.h"
#include "database/interface/module_handle.h"
#include "database/interface/result_lists.h"
#include "database/interface/stream_memory.h"
#include "database/store/description_archive.h"
#include "database/store/description_paths.h"
#include "input/value_query.h"
#include "model/json_lists.h"

namespace {

// Nothing is thrown at the host, an application or the spooler: it gets 0 or null.
template <class Call>
auto zeroOnFailure(Call call) -> decltype(call()) {
    try {
        return call();
    } catch (...) {
        return decltype(call())();
    }
}

WCHAR* copyToHost(const std::optional<std::u16string>& text) {
    return text ? copyToStream(*text) : nullptr;
}

CDB_Name_S* nameListOfType(CapsDatabase* database, std::u16string_view type) {
    return zeroOnFailure(
        [&] { return database ? makeNameList(database->itemNamesOfType(type)) : nullptr; });
}

WCHAR* queryItemValueCallback(CapsDatabase* database, const WCHAR* itemName) {
    return zeroOnFailure([&] {
        return database && itemName ? copyToHost(database->itemValueText(itemName)) : nullptr;
    });
}

}  // namespace

CDB_ValueQuery_S makeValueQuery(CapsDatabase* database) {
    return {database, queryItemValueCallback, CDB_ReleaseStream};
}

CapsDatabase* CDB_CreateObject(const WCHAR* modelName, const CDB_DataAccess_S* data,
                               const CDB_PrinterInfoAccess_S* printer, const WCHAR* loginName,
                               BOOL printTime, INT, CapsExtensionHost* extensions) {
    if (!modelName)
        return nullptr;
    return zeroOnFailure([&] {
        return CapsDatabase::create(modelName, DataAccessAdapter(data),
                                    PrinterInfoAccessor(printer, loginName ? loginName : u""),
                                    printTime != FALSE, extensions)
            .release();
    });
}

void CDB_ReleaseObject(CapsDatabase* database) {
    delete database;
}

WCHAR* CDB_GetModelState(const CDB_DataAccess_S* data, const WCHAR* driverName) {
    return zeroOnFailure([&] {
        return copyToStream(
            getArchivesState(getModuleSiblingPath(databaseModule()),
                             getExtensionArchivePath(driverName ? driverName : u"")) +
            listPolicies(readGroupPolicy(DataAccessAdapter(data))));
    });
}

CDB_Name_S* CDB_GetFeatureNameList(CapsDatabase* database) {
    return nameListOfType(database, u"feature");
}

CDB_Name_S* CDB_GetOptionNameList(CapsDatabase* database) {
    return nameListOfType(database, u"option");
}

CDB_Name_S* CDB_GetAttributeNameList(CapsDatabase* database) {
    return nameListOfType(database, u"attribute");
}

CDB_Name_S* CDB_GetExtendDLLFileNameList(CapsDatabase* database) {
    return zeroOnFailure(
        [&] { return database ? makeNameList(database->extensionFileNames()) : nullptr; });
}

WCHAR* CDB_GetModelName(CapsDatabase* database) {
    return zeroOnFailure([&] { return database ? copyToStream(database->modelName()) : nullptr; });
}

CDB_Item_S* CDB_GetItem(CapsDatabase* database, const WCHAR* itemName) {
    return zeroOnFailure([&] {
        return database && itemName ? makeItemNode(database->itemDetail(itemName)) : nullptr;
    });
}

CDB_ItemStaticInfo_S* CDB_GetItemStaticInfo(CapsDatabase* database, const WCHAR* itemName) {
    return zeroOnFailure([&] {
        return database && itemName ? makeItemStaticInfoNode(database->itemStaticInfo(itemName))
                                    : nullptr;
    });
}

CDB_DataItem_S* CDB_GetDataItemList(CapsDatabase* database, const WCHAR* itemName) {
    return zeroOnFailure([&] {
        return database && itemName ? makeDataItemList(database->dataItemList(itemName)) : nullptr;
    });
}

WCHAR* CDB_GetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName) {
    return zeroOnFailure([&] {
        return database && itemName ? copyToHost(database->currentValue(itemName)) : nullptr;
    });
}

WCHAR* CDB_GetDisplayString(CapsDatabase* database, const WCHAR* itemName,
                            const WCHAR* optionName) {
    return zeroOnFailure([&] {
        return database && itemName
                   ? copyToHost(database->displayString(itemName, optionName ? optionName : u""))
                   : nullptr;
    });
}

BYTE CDB_SetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName, const WCHAR* value,
                             DWORD mode) {
    return zeroOnFailure([&] {
        return database && itemName && value &&
               database->setItemCurrentValue(itemName, value, mode == 1);
    });
}

void CDB_ResetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName) {
    if (database && itemName)
        zeroOnFailure([&] { return database->resetItemCurrentValue(itemName); });
}

void CDB_SetMultiItemCurrentValue(CapsDatabase* database, const WCHAR* values) {
    if (database && values)
        zeroOnFailure([&] { database->setMultiItemCurrentValue(nameValueListToPairs(values)); });
}

void CDB_ResetMultiItemCurrentValue(CapsDatabase* database, const WCHAR* names) {
    if (database && names)
        zeroOnFailure([&] { database->resetMultiItemCurrentValue(nameListToVector(names)); });
}

void CDB_RestoreOpenedValues(CapsDatabase* database) {
    if (database)
        zeroOnFailure([&] { database->restoreOpenedValues(); });
}

DWORD CDB_DoUpdateNow(CapsDatabase* database, BOOL queryDevice) {
    DWORD result = 6;  // no update was made
    if (database)
        zeroOnFailure([&] { result = updateFromDevice(*database, queryDevice != FALSE); });
    return result;
}

BOOL CDB_UpdateExtPSZ(const WCHAR* rawArchivePath, const WCHAR* driverName) {
    if (!driverName)
        return FALSE;
    const std::u16string rawArchive =
        rawArchivePath ? rawArchivePath : getCommonDataFolder(driverName) + u"\\extraw.psz";
    return zeroOnFailure([&] {
        return rebuildExtensionArchive(getModuleSiblingPath(databaseModule()), rawArchive,
                                       driverName);
    });
}

BOOL CDB_UpdateSSD(const WCHAR* driverArchivePath, const WCHAR* outputPath) {
    return zeroOnFailure([&] {
        return driverArchivePath && outputPath &&
               DescriptionArchiveUpdate(driverArchivePath, {}, outputPath);
    });
}
