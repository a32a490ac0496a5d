// The contract of the capabilities database, lumbexcd.dll. Hosts load the module and look its
// functions up by name; the declarations below give them the types:
//     auto getItem = reinterpret_cast<decltype(&CDB_GetItem)>(GetProcAddress(module,
//     "CDB_GetItem"));
// Texts are UTF-16 and end with a zero character.
#pragma once

#include "foundation/capabilities/cdb_records.h"
#include "input/data_access.h"

class CapsExtensionHost;

// Both tables are copied. Null when the model can't be loaded. Without a login name, no user's
// group policies count.
MODULE_EXPORT CapsDatabase* CDB_CreateObject(const WCHAR* modelName, const CDB_DataAccess_S* data,
                                             const CDB_PrinterInfoAccess_S* printer,
                                             const WCHAR* loginName, BOOL printTime, INT reserved,
                                             CapsExtensionHost* extensions);
MODULE_EXPORT void CDB_ReleaseObject(CapsDatabase* database);
// What was worked out from a model serves the calling user as long as this text stays the same: it
// stands for the driver's descriptions and the user's group policies.
MODULE_EXPORT WCHAR* CDB_GetModelState(const CDB_DataAccess_S* data, const WCHAR* driverName);

// Lists and nodes go back through CDB_ReleaseList, texts through CDB_ReleaseStream; they outlive
// the database. Null stands for "none" and for a failure.
MODULE_EXPORT void CDB_ReleaseList(void* list);
MODULE_EXPORT void CDB_ReleaseStream(void* block);

MODULE_EXPORT CDB_Name_S* CDB_GetFeatureNameList(CapsDatabase* database);
MODULE_EXPORT CDB_Name_S* CDB_GetOptionNameList(CapsDatabase* database);
MODULE_EXPORT CDB_Name_S* CDB_GetAttributeNameList(CapsDatabase* database);
MODULE_EXPORT CDB_Name_S* CDB_GetExtendDLLFileNameList(CapsDatabase* database);
MODULE_EXPORT WCHAR* CDB_GetModelName(CapsDatabase* database);

MODULE_EXPORT CDB_Item_S* CDB_GetItem(CapsDatabase* database, const WCHAR* itemName);
MODULE_EXPORT CDB_ItemStaticInfo_S* CDB_GetItemStaticInfo(CapsDatabase* database,
                                                          const WCHAR* itemName);
MODULE_EXPORT CDB_DataItem_S* CDB_GetDataItemList(CapsDatabase* database, const WCHAR* itemName);
MODULE_EXPORT WCHAR* CDB_GetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName);
// Without an option name, the item's own text.
MODULE_EXPORT WCHAR* CDB_GetDisplayString(CapsDatabase* database, const WCHAR* itemName,
                                          const WCHAR* optionName);

// Answers 1 when the item took the value. Mode 1 leaves the rules to the next query.
MODULE_EXPORT BYTE CDB_SetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName,
                                           const WCHAR* value, DWORD mode);
MODULE_EXPORT void CDB_ResetItemCurrentValue(CapsDatabase* database, const WCHAR* itemName);
// A JSON object of item names and values, and a JSON array of item names.
MODULE_EXPORT void CDB_SetMultiItemCurrentValue(CapsDatabase* database, const WCHAR* values);
MODULE_EXPORT void CDB_ResetMultiItemCurrentValue(CapsDatabase* database, const WCHAR* names);
// Every item gets the value back that it had when the model was opened.
MODULE_EXPORT void CDB_RestoreOpenedValues(CapsDatabase* database);

// 0 when the model was kept, 1 when another was loaded, 2 for the generic model; 5 or 6 when the
// device was asked in vain: then nothing changed.
MODULE_EXPORT DWORD CDB_DoUpdateNow(CapsDatabase* database, BOOL queryDevice);

// Both build archives of descriptions with their finished models; 1 when that succeeded.
MODULE_EXPORT BOOL CDB_UpdateExtPSZ(const WCHAR* rawArchivePath, const WCHAR* driverName);
MODULE_EXPORT BOOL CDB_UpdateSSD(const WCHAR* driverArchivePath, const WCHAR* outputPath);
