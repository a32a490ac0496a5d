#pragma once

#include "foundation/capabilities/cdb_records.h"

struct CDB_ValueQuery_S;

// Answers of DoUpdateNow that leave everything as it was.
inline constexpr INT deviceDidNotAnswer = 5;
inline constexpr INT notUpdated = 6;

// The capabilities of the configured device, as lumbexui lends them to everything that asks, other
// modules included: the order of the operations is their contract.
//
// Null and false are normal answers. Texts and lists go back to the object that gave them, except
// the three name lists and the model's name, which it keeps.
class CapsDBIF {
public:
    virtual ~CapsDBIF() = default;
    virtual void setValueQuery(const CDB_ValueQuery_S* query) = 0;
    virtual CDB_Name_S* GetExtendDLLFileNameList() = 0;
    virtual const CDB_Name_S* GetFeatureNameList() = 0;
    virtual const CDB_Name_S* GetOptionNameList() = 0;
    virtual const CDB_Name_S* GetAttributeNameList() = 0;
    virtual WCHAR* GetItemCurrentValue(const WCHAR* itemName) = 0;
    virtual CDB_Item_S* GetItem(const WCHAR* itemName) = 0;
    // Without an option name, the item's own text.
    virtual WCHAR* GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) = 0;
    virtual CDB_ItemStaticInfo_S* GetItemStaticInfo(const WCHAR* itemName) = 0;
    virtual CDB_DataItem_S* GetDataItemList(const WCHAR* itemName) = 0;
    virtual void ReleaseStream(void* text) = 0;
    virtual void ReleaseList(void* itemOrList) = 0;
    virtual void ReleaseList(CDB_ItemStaticInfo_S* info) = 0;
    virtual void ReleaseList(CDB_DataItem_S* list) = 0;
    // Mode 1 leaves the device's rules to the next query.
    virtual bool SetItemCurrentValue(const WCHAR* itemName, const WCHAR* value, DWORD mode) = 0;
    // A JSON object of item names and values.
    virtual void SetMultiItemCurrentValue(const WCHAR* values) = 0;
    virtual void ResetItemCurrentValue(const WCHAR* itemName) = 0;
    // A JSON array of item names.
    virtual void ResetMultiItemCurrentValue(const WCHAR* names) = 0;
    virtual INT DoUpdateNow(bool queryDevice) = 0;
    virtual const WCHAR* GetModelName() = 0;
    virtual bool ReopenForModel(const WCHAR* modelName) = 0;
    virtual bool UpdateExtPSZ(const WCHAR* rawArchivePath) = 0;
    // Forgets what was set since the model was opened.
    virtual void RestoreOpenedValues() {}
};
