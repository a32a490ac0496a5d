#pragma once

#include <memory>

#include "devmode/capabilities/caps_db_dll.h"
#include "devmode/capabilities/caps_db_host.h"
#include "foundation/capabilities/caps_db_if.h"

template <auto Function>
struct CapsDBRelease {
    const CapsDBDll* binding = nullptr;
    void operator()(auto* object) const { (binding->*Function)(object); }
};

// The capabilities database of lumbexcd for one printer, opened when it is first asked.
class CapsDB : public CapsDBIF {
public:
    // Without a binding the object makes its own. All arguments must outlive it.
    static std::unique_ptr<CapsDB> create(const PrinterEnvironment& environment,
                                          const CapsDBDll* binding, const DriverContext* context,
                                          CapsExtensionHost* extensions);

    void setValueQuery(const CDB_ValueQuery_S*) override {}
    CDB_Name_S* GetExtendDLLFileNameList() override;
    const CDB_Name_S* GetFeatureNameList() override;
    const CDB_Name_S* GetOptionNameList() override;
    const CDB_Name_S* GetAttributeNameList() override;
    WCHAR* GetItemCurrentValue(const WCHAR* itemName) override;
    CDB_Item_S* GetItem(const WCHAR* itemName) override;
    WCHAR* GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) override;
    CDB_ItemStaticInfo_S* GetItemStaticInfo(const WCHAR* itemName) override;
    CDB_DataItem_S* GetDataItemList(const WCHAR* itemName) override;
    void ReleaseStream(void* text) override;
    void ReleaseList(void* itemOrList) override;
    void ReleaseList(CDB_ItemStaticInfo_S* info) override;
    void ReleaseList(CDB_DataItem_S* list) override;
    bool SetItemCurrentValue(const WCHAR* itemName, const WCHAR* value, DWORD mode) override;
    void SetMultiItemCurrentValue(const WCHAR* values) override;
    void ResetItemCurrentValue(const WCHAR* itemName) override;
    void ResetMultiItemCurrentValue(const WCHAR* names) override;
    INT DoUpdateNow(bool queryDevice) override;
    const WCHAR* GetModelName() override;
    bool ReopenForModel(const WCHAR* modelName) override;
    bool UpdateExtPSZ(const WCHAR* rawArchivePath) override;
    void RestoreOpenedValues() override;

private:
    using Database = std::unique_ptr<CapsDatabase, CapsDBRelease<&CapsDBDll::CDB_ReleaseObject>>;
    using NameList = std::unique_ptr<CDB_Name_S, CapsDBRelease<&CapsDBDll::CDB_ReleaseList>>;
    using Text = std::unique_ptr<WCHAR, CapsDBRelease<&CapsDBDll::CDB_ReleaseStream>>;

    // What the database answers once and callers never give back.
    struct KeptAnswers {
        NameList features;
        NameList options;
        NameList attributes;
        Text modelName;
    };

    CapsDB(const PrinterEnvironment& environment, const CapsDBDll* binding,
           const DriverContext* context, CapsExtensionHost* extensions)
        : environment_(environment),
          binding_(binding),
          context_(context),
          extensions_(extensions) {}

    bool isOpen() { return database_ || open({}); }
    bool open(std::u16string modelName);
    const CDB_Name_S* keep(NameList& kept, decltype(CapsDBDll::CDB_GetFeatureNameList) get);
    void forgetReplacedDeviceSettings();

    PrinterEnvironment environment_;
    std::unique_ptr<CapsDBDll> ownBinding_;
    const CapsDBDll* binding_;
    const DriverContext* context_;
    CapsExtensionHost* extensions_;
    // The database and its extensions call the host until they are gone.
    std::unique_ptr<CapsDBHost> host_;
    Database database_;
    KeptAnswers kept_;
};
