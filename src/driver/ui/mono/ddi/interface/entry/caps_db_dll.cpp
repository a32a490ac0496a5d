#include "entry/caps_db_dll.h"

#include "foundation/ini_configuration.h"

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
    const auto find = [this](auto& function, const char* name) {
        function = file_->function<std::remove_reference_t<decltype(function)>>(name);
        return function != nullptr;
    };
    find(CDB_SetMultiItemCurrentValue, "CDB_SetMultiItemCurrentValue");
    find(CDB_ResetMultiItemCurrentValue, "CDB_ResetMultiItemCurrentValue");
    return find(CDB_CreateObject, "CDB_CreateObject") &&
           find(CDB_ReleaseObject, "CDB_ReleaseObject") &&
           find(CDB_GetExtendDLLFileNameList, "CDB_GetExtendDLLFileNameList") &&
           find(CDB_GetFeatureNameList, "CDB_GetFeatureNameList") &&
           find(CDB_GetOptionNameList, "CDB_GetOptionNameList") &&
           find(CDB_GetAttributeNameList, "CDB_GetAttributeNameList") &&
           find(CDB_GetItemCurrentValue, "CDB_GetItemCurrentValue") &&
           find(CDB_GetItem, "CDB_GetItem") && find(CDB_GetDisplayString, "CDB_GetDisplayString") &&
           find(CDB_GetItemStaticInfo, "CDB_GetItemStaticInfo") &&
           find(CDB_GetDataItemList, "CDB_GetDataItemList") &&
           find(CDB_SetItemCurrentValue, "CDB_SetItemCurrentValue") &&
           find(CDB_ResetItemCurrentValue, "CDB_ResetItemCurrentValue") &&
           find(CDB_DoUpdateNow, "CDB_DoUpdateNow") && find(CDB_GetModelName, "CDB_GetModelName") &&
           find(CDB_ReleaseList, "CDB_ReleaseList") &&
           find(CDB_ReleaseStream, "CDB_ReleaseStream") &&
           find(CDB_UpdateExtPSZ, "CDB_UpdateExtPSZ");
}
