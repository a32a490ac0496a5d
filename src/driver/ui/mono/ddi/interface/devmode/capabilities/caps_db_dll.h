#pragma once

#include <memory>

#include "database/interface/cdb.h"
#include "foundation/system/dll_file.h"

// lumbexcd, bound for the whole life of this module.
class CapsDBDll {
public:
    // Null when the file named by "CapsDB_DllName" is missing or lacks a function that is needed.
    static std::unique_ptr<CapsDBDll> create(HMODULE module);

    decltype(&::CDB_CreateObject) CDB_CreateObject = nullptr;
    decltype(&::CDB_ReleaseObject) CDB_ReleaseObject = nullptr;
    decltype(&::CDB_GetExtendDLLFileNameList) CDB_GetExtendDLLFileNameList = nullptr;
    decltype(&::CDB_GetFeatureNameList) CDB_GetFeatureNameList = nullptr;
    decltype(&::CDB_GetOptionNameList) CDB_GetOptionNameList = nullptr;
    decltype(&::CDB_GetAttributeNameList) CDB_GetAttributeNameList = nullptr;
    decltype(&::CDB_GetItemCurrentValue) CDB_GetItemCurrentValue = nullptr;
    decltype(&::CDB_GetItem) CDB_GetItem = nullptr;
    decltype(&::CDB_GetDisplayString) CDB_GetDisplayString = nullptr;
    decltype(&::CDB_GetItemStaticInfo) CDB_GetItemStaticInfo = nullptr;
    decltype(&::CDB_GetDataItemList) CDB_GetDataItemList = nullptr;
    decltype(&::CDB_SetItemCurrentValue) CDB_SetItemCurrentValue = nullptr;
    decltype(&::CDB_ResetItemCurrentValue) CDB_ResetItemCurrentValue = nullptr;
    decltype(&::CDB_DoUpdateNow) CDB_DoUpdateNow = nullptr;
    decltype(&::CDB_GetModelName) CDB_GetModelName = nullptr;
    decltype(&::CDB_ReleaseList) CDB_ReleaseList = nullptr;
    decltype(&::CDB_ReleaseStream) CDB_ReleaseStream = nullptr;
    decltype(&::CDB_UpdateExtPSZ) CDB_UpdateExtPSZ = nullptr;
    // Older databases lack these.
    decltype(&::CDB_SetMultiItemCurrentValue) CDB_SetMultiItemCurrentValue = nullptr;
    decltype(&::CDB_ResetMultiItemCurrentValue) CDB_ResetMultiItemCurrentValue = nullptr;
    decltype(&::CDB_RestoreOpenedValues) CDB_RestoreOpenedValues = nullptr;
    decltype(&::CDB_GetModelState) CDB_GetModelState = nullptr;

private:
    CapsDBDll() = default;
    bool bind();

    std::unique_ptr<DllFile> file_;
};
