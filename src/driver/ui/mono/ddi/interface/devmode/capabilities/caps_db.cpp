#include "devmode/capabilities/caps_db.h"

#include "foundation/storage/printer_data_store.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/system/environment.h"

std::unique_ptr<CapsDB> CapsDB::create(const PrinterEnvironment& environment,
                                       const CapsDBDll* binding, const DriverContext* context,
                                       CapsExtensionHost* extensions) {
    if (!environment.complete() || !context)
        return nullptr;
    return std::unique_ptr<CapsDB>(new (std::nothrow)
                                       CapsDB(environment, binding, context, extensions));
}

bool CapsDB::open(std::u16string modelName) try {
    if (!binding_) {
        ownBinding_ = CapsDBDll::create(environment_.module);
        binding_ = ownBinding_.get();
    }
    if (!binding_)
        return false;
    if (modelName.empty())
        PrinterDataStore(environment_.printer, environment_.lock)
            .getString(u"PrinterModelName", modelName, u"common_scope");

    auto host = makeUniqueChecked<CapsDBHost>("CapsDBHost.", environment_, context_);
    const CDB_DataAccess_S dataAccess = host->dataAccess();
    const CDB_PrinterInfoAccess_S printerInfo = host->printerInfoAccess();
    const std::u16string user = context_->has(everybodyCall) ? u"" : getEffectiveUserName();
    Database database(
        binding_->CDB_CreateObject(modelName.c_str(), &dataAccess, &printerInfo, user.c_str(),
                                   context_->has(documentEventCall), 0, extensions_),
        {binding_});
    if (!database)
        return false;
    if (!context_->has(pluginCall))
        host->dropWordings();
    kept_ = {};
    database_ = std::move(database);
    host_ = std::move(host);
    return true;
} catch (...) {
    return false;
}

CDB_Name_S* CapsDB::GetExtendDLLFileNameList() {
    return isOpen() ? binding_->CDB_GetExtendDLLFileNameList(database_.get()) : nullptr;
}

const CDB_Name_S* CapsDB::keep(NameList& kept, decltype(CapsDBDll::CDB_GetFeatureNameList) get) {
    if (!kept)
        kept = NameList(get(database_.get()), {binding_});
    return kept.get();
}

const CDB_Name_S* CapsDB::GetFeatureNameList() {
    return isOpen() ? keep(kept_.features, binding_->CDB_GetFeatureNameList) : nullptr;
}

const CDB_Name_S* CapsDB::GetOptionNameList() {
    return isOpen() ? keep(kept_.options, binding_->CDB_GetOptionNameList) : nullptr;
}

const CDB_Name_S* CapsDB::GetAttributeNameList() {
    return isOpen() ? keep(kept_.attributes, binding_->CDB_GetAttributeNameList) : nullptr;
}

const WCHAR* CapsDB::GetModelName() {
    if (!isOpen())
        return nullptr;
    if (!kept_.modelName)
        kept_.modelName = Text(binding_->CDB_GetModelName(database_.get()), {binding_});
    return kept_.modelName.get();
}

WCHAR* CapsDB::GetItemCurrentValue(const WCHAR* itemName) {
    return isOpen() ? binding_->CDB_GetItemCurrentValue(database_.get(), itemName) : nullptr;
}

CDB_Item_S* CapsDB::GetItem(const WCHAR* itemName) {
    return isOpen() ? binding_->CDB_GetItem(database_.get(), itemName) : nullptr;
}

WCHAR* CapsDB::GetDisplayString(const WCHAR* itemName, const WCHAR* optionName) {
    return isOpen() ? binding_->CDB_GetDisplayString(database_.get(), itemName, optionName)
                    : nullptr;
}

CDB_ItemStaticInfo_S* CapsDB::GetItemStaticInfo(const WCHAR* itemName) {
    return isOpen() ? binding_->CDB_GetItemStaticInfo(database_.get(), itemName) : nullptr;
}

CDB_DataItem_S* CapsDB::GetDataItemList(const WCHAR* itemName) {
    return isOpen() ? binding_->CDB_GetDataItemList(database_.get(), itemName) : nullptr;
}

void CapsDB::ReleaseStream(void* text) {
    if (database_)
        binding_->CDB_ReleaseStream(text);
}

void CapsDB::ReleaseList(void* itemOrList) {
    if (database_)
        binding_->CDB_ReleaseList(itemOrList);
}

void CapsDB::ReleaseList(CDB_ItemStaticInfo_S* info) {
    ReleaseList(static_cast<void*>(info));
}

void CapsDB::ReleaseList(CDB_DataItem_S* list) {
    ReleaseList(static_cast<void*>(list));
}

bool CapsDB::SetItemCurrentValue(const WCHAR* itemName, const WCHAR* value, DWORD mode) {
    return isOpen() &&
           binding_->CDB_SetItemCurrentValue(database_.get(), itemName, value, mode) == 1;
}

void CapsDB::SetMultiItemCurrentValue(const WCHAR* values) {
    if (isOpen() && binding_->CDB_SetMultiItemCurrentValue)
        binding_->CDB_SetMultiItemCurrentValue(database_.get(), values);
}

void CapsDB::ResetItemCurrentValue(const WCHAR* itemName) {
    if (isOpen())
        binding_->CDB_ResetItemCurrentValue(database_.get(), itemName);
}

void CapsDB::ResetMultiItemCurrentValue(const WCHAR* names) {
    if (isOpen() && binding_->CDB_ResetMultiItemCurrentValue)
        binding_->CDB_ResetMultiItemCurrentValue(database_.get(), names);
}

INT CapsDB::DoUpdateNow(bool queryDevice) {
    if (!isOpen())
        return notUpdated;
    const INT result = static_cast<INT>(binding_->CDB_DoUpdateNow(database_.get(), queryDevice));
    if (queryDevice && result != deviceDidNotAnswer && result != notUpdated)
        forgetReplacedDeviceSettings();
    kept_ = {};
    return result;
}

// The device has just told what an earlier upgrade had to guess.
void CapsDB::forgetReplacedDeviceSettings() {
    PrinterDataStore data(environment_.printer, environment_.lock);
    if (!data.hasValue(u"Upgrade_Bidi_Settings", u"ui_scope"))
        return;
    data.setDword(u"Upgrade_Bidi_Worked", 0, u"common_scope");
    data.deleteValue(u"Upgrade_Bidi_Settings", u"ui_scope");
    data.deleteValue(u"Upgrade_Bidi_ModelName", u"common_scope");
}

bool CapsDB::ReopenForModel(const WCHAR* modelName) {
    return modelName && open(modelName);
}

bool CapsDB::UpdateExtPSZ(const WCHAR* rawArchivePath) {
    return isOpen() &&
           binding_->CDB_UpdateExtPSZ(rawArchivePath, environment_.printer->getDriverName()) == 1;
}

void CapsDB::RestoreOpenedValues() {
    if (!isOpen())
        return;
    if (binding_->CDB_RestoreOpenedValues)
        binding_->CDB_RestoreOpenedValues(database_.get());
    else
        ReopenForModel(GetModelName());
}
