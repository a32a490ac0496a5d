// The contract of the capabilities database, lumbexcd.dll. Hosts load the module and look its
// functions up by name; the declarations below give them the types:
//     auto getItem = reinterpret_cast<decltype(&CDB_GetItem)>(GetProcAddress(module,
//     "CDB_GetItem"));
// Texts are UTF-16 and end with a zero character.
#pragma once

#include "database/interface/data_access.h"

class CapsExtensionHost;

// Every node of an answer begins with a tag of four letters.
constexpr DWORD cdbTag(const char (&letters)[5]) {
    return DWORD(letters[0]) | DWORD(letters[1]) << 8 | DWORD(letters[2]) << 16 |
           DWORD(letters[3]) << 24;
}

// "NAME"
struct CDB_Name_S {
    DWORD tag;
    CDB_Name_S* next;
    WCHAR* name;
};

// "DTVL"
struct CDB_DataValue_S {
    DWORD tag;
    CDB_DataValue_S* next;
    WCHAR* value;
};

// "DTIT": one part of an item's value as it stands in the driver's data blocks.
struct CDB_DataItem_S {
    DWORD tag;
    CDB_DataItem_S* next;
    LONG number;
    WCHAR* type;
    DWORD size;
    WCHAR* value;
};

// "DTIN": where such a part stands.
struct CDB_DataItemInfo_S {
    DWORD tag;
    CDB_DataItemInfo_S* next;
    LONG offset;
    WCHAR* type;
    DWORD size;
};

// "CNDL"
struct CDB_Condition_S {
    DWORD tag;
    CDB_Condition_S* next;
    WCHAR* itemName;
    WCHAR* operation;
    WCHAR* value;
    DWORD hidden;
};

// "CSRL"
struct CDB_ConstraintRule_S {
    DWORD tag;
    CDB_ConstraintRule_S* next;
    DWORD inForce;
    CDB_Condition_S* conditions;
    WCHAR* text;  // the value that the rule fixes, or null
};

// "PICK": an option with its present state.
struct CDB_PickOneElement_S {
    DWORD tag;
    CDB_PickOneElement_S* next;
    WCHAR* name;
    WCHAR* displayText;
    DWORD constrained;
    DWORD locked;
    DWORD reserved;
    CDB_DataValue_S* dataValues;
    CDB_ConstraintRule_S* constraints;
};

// "POEI": an option as the model declares it.
struct CDB_PickOneElementInfo_S {
    DWORD tag;
    CDB_PickOneElementInfo_S* next;
    WCHAR* name;
    WCHAR* displayText;
    CDB_DataValue_S* dataValues;
};

// "RANG"
struct CDB_RangeInfo_S {
    DWORD tag;
    LONG minimum;
    LONG maximum;
    LONG step;
    LONG magnification;
};

// "STRN"
struct CDB_StringInfo_S {
    DWORD tag;
    LONG minimumLength;
    LONG maximumLength;
    WCHAR* characterType;
    DWORD reserved;
    DWORD required;
    DWORD asPossible;
};

// "TABL"
struct CDB_TableInfo_S {
    DWORD tag;
    WCHAR* columns;
    DWORD minimumRows;
    DWORD maximumRows;
    DWORD flag;
};

// "ITEM"
struct CDB_Item_S {
    DWORD tag;
    WCHAR* name;
    WCHAR* displayText;
    WCHAR* currentValue;
    WCHAR* resetValue;  // the value last saved, else the default
    DWORD constrained;
    DWORD fixed;
    DWORD hidden;
    WCHAR* kind;  // "pickone", "range", "string", "table", or the type of a plain value
    // A list of CDB_PickOneElement_S, or a CDB_RangeInfo_S, CDB_StringInfo_S or CDB_TableInfo_S.
    // Null for plain values, and while the item's rules leave it no valid value.
    void* kindData;
    DWORD optionCount;
    DWORD customizationFixed;
    CDB_ConstraintRule_S* constraints;  // those in force
};

// "ITIN"
struct CDB_ItemStaticInfo_S {
    DWORD tag;
    WCHAR* name;
    WCHAR* displayText;
    CDB_DataItemInfo_S* dataItems;
    WCHAR* kind;
    CDB_PickOneElementInfo_S* options;  // of the kind "pickone"
};

// Both tables are copied. Null when the model can't be loaded.
MODULE_EXPORT CapsDatabase* CDB_CreateObject(const WCHAR* modelName, const CDB_DataAccess_S* data,
                                             const CDB_PrinterInfoAccess_S* printer,
                                             const WCHAR* loginName, BOOL printTime, INT reserved,
                                             CapsExtensionHost* extensions);
MODULE_EXPORT void CDB_ReleaseObject(CapsDatabase* database);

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

// 0 when the model was kept, 1 when another was loaded, 2 for the generic model.
MODULE_EXPORT DWORD CDB_DoUpdateNow(CapsDatabase* database, BOOL queryDevice);

// Both build archives of descriptions with their finished models; 1 when that succeeded.
MODULE_EXPORT BOOL CDB_UpdateExtPSZ(const WCHAR* rawArchivePath, const WCHAR* driverName);
MODULE_EXPORT BOOL CDB_UpdateSSD(const WCHAR* driverArchivePath, const WCHAR* outputPath);
