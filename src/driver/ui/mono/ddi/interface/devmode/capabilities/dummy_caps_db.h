#pragma once

#include <memory>
#include <string>

#include "foundation/capabilities/caps_db_if.h"
#include "input/data_access.h"

// Stands in for the capabilities while these are being loaded themselves: it knows the model's name
// and, once the database lends a query, the values of items.
class DummyCapsDB : public CapsDBIF {
public:
    // Null without a model name.
    static std::unique_ptr<DummyCapsDB> create(const WCHAR* modelName);

    void setValueQuery(const CDB_ValueQuery_S* query) override;
    CDB_Name_S* GetExtendDLLFileNameList() override { return nullptr; }
    const CDB_Name_S* GetFeatureNameList() override { return nullptr; }
    const CDB_Name_S* GetOptionNameList() override { return nullptr; }
    const CDB_Name_S* GetAttributeNameList() override { return nullptr; }
    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override;
    CDB_Item_S* GetItem(const WCHAR*) override { return nullptr; }
    WCHAR* GetDisplayString(const WCHAR*, const WCHAR*) override { return nullptr; }
    CDB_ItemStaticInfo_S* GetItemStaticInfo(const WCHAR*) override { return nullptr; }
    CDB_DataItem_S* GetDataItemList(const WCHAR*) override { return nullptr; }
    void ReleaseStream(void* text) override;
    void ReleaseList(void*) override {}
    void ReleaseList(CDB_ItemStaticInfo_S*) override {}
    void ReleaseList(CDB_DataItem_S*) override {}
    bool SetItemCurrentValue(const WCHAR*, const WCHAR*, DWORD) override { return false; }
    void SetMultiItemCurrentValue(const WCHAR*) override {}
    void ResetItemCurrentValue(const WCHAR*) override {}
    void ResetMultiItemCurrentValue(const WCHAR*) override {}
    INT DoUpdateNow(bool) override { return notUpdated; }
    const WCHAR* GetModelName() override { return modelName_.c_str(); }
    bool ReopenForModel(const WCHAR*) override { return false; }
    bool UpdateExtPSZ(const WCHAR*) override { return false; }

private:
    explicit DummyCapsDB(const WCHAR* modelName) : modelName_(modelName) {}

    std::u16string modelName_;
    CDB_ValueQuery_S query_{};
};
