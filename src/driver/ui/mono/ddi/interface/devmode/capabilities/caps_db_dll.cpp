#include "devmode/capabilities/caps_db_dll.h"

#include "foundation/storage/ini_configuration.h"

std::unique_ptr<CapsDBDll> CapsDBDll::create(HMODULE module) try {
    if (!module)
        return nullptr;
    std::unique_ptr<CapsDBDll> binding(new CapsDBDll);
    const std::u16string path = readConfigFilePath(module, u"CapsDB_DllName", u"common_scope");
    binding->file_ = DllFile::create(path.c_str(), false);
    return binding->file_ && binding->bind() ? std::move(binding) : nullptr;
} catch (const std::bad_alloc&) {
    throw;
} catch (const std::exception&) {
    return nullptr;
}

bool CapsDBDll::bind() {
    file_->find(CDB_SetMultiItemCurrentValue, "CDB_SetMultiItemCurrentValue");
    file_->find(CDB_ResetMultiItemCurrentValue, "CDB_ResetMultiItemCurrentValue");
    file_->find(CDB_RestoreOpenedValues, "CDB_RestoreOpenedValues");
    file_->find(CDB_GetModelState, "CDB_GetModelState");
    return file_->find(CDB_CreateObject, "CDB_CreateObject") &&
           file_->find(CDB_ReleaseObject, "CDB_ReleaseObject") &&
           file_->find(CDB_GetExtendDLLFileNameList, "CDB_GetExtendDLLFileNameList") &&
           file_->find(CDB_GetFeatureNameList, "CDB_GetFeatureNameList") &&
           file_->find(CDB_GetOptionNameList, "CDB_GetOptionNameList") &&
           file_->find(CDB_GetAttributeNameList, "CDB_GetAttributeNameList") &&
           file_->find(CDB_GetItemCurrentValue, "CDB_GetItemCurrentValue") &&
           file_->find(CDB_GetItem, "CDB_GetItem") &&
           file_->find(CDB_GetDisplayString, "CDB_GetDisplayString") &&
           file_->find(CDB_GetItemStaticInfo, "CDB_GetItemStaticInfo") &&
           file_->find(CDB_GetDataItemList, "CDB_GetDataItemList") &&
           file_->find(CDB_SetItemCurrentValue, "CDB_SetItemCurrentValue") &&
           file_->find(CDB_ResetItemCurrentValue, "CDB_ResetItemCurrentValue") &&
           file_->find(CDB_DoUpdateNow, "CDB_DoUpdateNow") &&
           file_->find(CDB_GetModelName, "CDB_GetModelName") &&
           file_->find(CDB_ReleaseList, "CDB_ReleaseList") &&
           file_->find(CDB_ReleaseStream, "CDB_ReleaseStream") &&
           file_->find(CDB_UpdateExtPSZ, "CDB_UpdateExtPSZ");
}
