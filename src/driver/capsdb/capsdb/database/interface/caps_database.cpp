#include "database/interface/caps_database.h"

#include "database/customisation/policy_step.h"
#include "database/interface/module_handle.h"
#include "database/store/custom_media_types.h"
#include "database/store/description_paths.h"
#include "database/store/description_store.h"
#include "model/custom_paper_sizes.h"
#include "model/inner_item_value_applier.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/special_passes.h"

std::unique_ptr<CapsDatabase> CapsDatabase::create(const std::u16string& modelName,
                                                   const DataAccessAdapter& dataAccess,
                                                   const PrinterInfoAccessor& printerInfo,
                                                   bool printTime,
                                                   CapsExtensionHost* extensionHost) {
    std::unique_ptr<CapsDatabase> database(new CapsDatabase(dataAccess, printerInfo));
    if (!database->initialize(modelName, printTime, extensionHost))
        return nullptr;
    return database;
}

CapsDatabase::CapsDatabase(const DataAccessAdapter& dataAccess,
                           const PrinterInfoAccessor& printerInfo)
    : dataAccess_(dataAccess), printerInfo_(printerInfo) {}

CapsDatabase::~CapsDatabase() {
    items_.reset();
    for (const auto& extension : extensions_)
        extension->close();
}

bool CapsDatabase::initialize(const std::u16string& modelName, bool printTime,
                              CapsExtensionHost* extensionHost) {
    items_ = loadModel(modelName);
    if (!items_)
        return false;
    extensions_ = createCapsExtensions(extensionHost);
    prepareItems(modelName, *items_, printTime);
    saveItemValues(*items_);
    modelName_ = modelName;
    return true;
}

std::unique_ptr<ItemTable> CapsDatabase::loadModel(const std::u16string& modelName) {
    const auto store =
        DescriptionStore::create(printerInfo_, dataAccess_, getModuleSiblingPath(databaseModule()),
                                 getExtensionArchivePath(printerInfo_.printerText1()));
    if (!store)
        return nullptr;
    std::unique_ptr<ItemTable> table = store->loadItemTable(modelName);
    // The host's wordings of the model follow, where it may write them.
    if (table && dataAccess_.canWrite())
        printerInfo_.callComponent(modelName);
    return table;
}

void CapsDatabase::prepareItems(const std::u16string& modelName, ItemTable& table, bool printTime) {
    applyPolicies(*this, modelName, table, printTime);
    loadCustomMediaTypes(dataAccess_, table);
    updatePaperSizeLists(modelName, table);
    evaluateConstraints(table);
}

void CapsDatabase::replaceModel(const std::u16string& modelName, std::unique_ptr<ItemTable> table) {
    items_ = std::move(table);
    modelName_ = modelName;
    evaluated_ = false;
}

void CapsDatabase::updatePaperSizeLists(const std::u16string& modelName, ItemTable& table) {
    runCustomPaperSizePass(table, printerInfo_, modelName);
    const CapsItem* limit = table.find(u"custompapersize_maxentries");
    if (!limit)
        return;
    for (std::u16string_view itemName : paperSizeItems) {
        if (auto* item = findItem<PickOneItem>(table, itemName))
            item->applyCustomPaperSize(limit->currentValue());
    }
}

void CapsDatabase::evaluateConstraints(ItemTable& table) {
    InnerItemValueApplier(table).apply();
    table.evaluateAllItems();
    evaluated_ = true;
}

void CapsDatabase::saveItemValues(ItemTable& table) {
    for (const auto& item : table) {
        item->saveValue();
        item->keepOpenedValue();
    }
}

void CapsDatabase::keepDeviceValues() {
    for (const auto& item : *items_) {
        if (item->typeName() != u"feature")
            item->keepOpenedValue();
    }
}

void CapsDatabase::notifyExtensions(DWORD argument) {
    for (const auto& extension : extensions_)
        extension->notify(argument);
    evaluateConstraints(*items_);
}

CapsItem* CapsDatabase::findEvaluated(std::u16string_view itemName) {
    if (!evaluated_)
        evaluateConstraints(*items_);
    return items_->find(itemName);
}

WideStrings CapsDatabase::itemNamesOfType(std::u16string_view type) {
    WideStrings names;
    for (const auto& item : *items_) {
        if (item->typeName() == type)
            names.push_back(item->name());
    }
    return names;
}

ItemDetail CapsDatabase::itemDetail(std::u16string_view itemName) {
    CapsItem* item = findEvaluated(itemName);
    return item ? item->detail() : ItemDetail();
}

ItemDetail CapsDatabase::itemDetailNoEvaluate(std::u16string_view itemName) {
    CapsItem* item = items_->find(itemName);
    return item ? item->detailNoEvaluate() : ItemDetail();
}

ItemStaticInfo CapsDatabase::itemStaticInfo(std::u16string_view itemName) const {
    const CapsItem* item = items_->find(itemName);
    return item ? item->staticInfo() : ItemStaticInfo();
}

std::vector<DataItem> CapsDatabase::dataItemList(std::u16string_view itemName) {
    const CapsItem* item = findEvaluated(itemName);
    return item ? item->dataItems() : std::vector<DataItem>();
}

std::optional<std::u16string> CapsDatabase::currentValue(std::u16string_view itemName) {
    const CapsItem* item = findEvaluated(itemName);
    return item ? std::optional(item->currentValue()) : std::nullopt;
}

std::optional<std::u16string> CapsDatabase::displayString(std::u16string_view itemName,
                                                          std::u16string_view optionName) {
    const CapsItem* item = findEvaluated(itemName);
    if (!item)
        return std::nullopt;
    return optionName.empty() ? item->displayText() : item->optionDisplayText(optionName);
}

std::optional<std::u16string> CapsDatabase::itemValueText(std::u16string_view itemName) const {
    const CapsItem* item = items_->find(itemName);
    return item ? std::optional(item->valueText()) : std::nullopt;
}

bool CapsDatabase::setItemCurrentValue(std::u16string_view itemName, std::u16string_view value,
                                       bool deferred) {
    CapsItem* item = items_->find(itemName);
    if (!item || !item->setCurrentValue(value, deferred ? SetDeferred : SetNow))
        return false;
    if (deferred)
        evaluated_ = false;
    else
        evaluateConstraints(*items_);
    return true;
}

bool CapsDatabase::resetItemCurrentValue(std::u16string_view itemName) {
    CapsItem* item = items_->find(itemName);
    if (!item || !item->resetCurrentValue())
        return false;
    evaluated_ = false;
    return true;
}

void CapsDatabase::setMultiItemCurrentValue(
    const std::vector<std::pair<std::u16string, std::u16string>>& values) {
    for (const auto& [itemName, value] : values) {
        if (CapsItem* item = items_->find(itemName))
            item->setCurrentValue(value, SetDeferred);
    }
    evaluated_ = false;
}

void CapsDatabase::resetMultiItemCurrentValue(const WideStrings& itemNames) {
    for (const std::u16string& itemName : itemNames) {
        if (CapsItem* item = items_->find(itemName))
            item->resetCurrentValue();
    }
    // Once now and once more at the next answer: the resets may depend on one another.
    evaluateConstraints(*items_);
    evaluated_ = false;
}

void CapsDatabase::restoreOpenedValues() {
    for (const auto& item : *items_)
        item->restoreOpenedValue();
    evaluated_ = false;
}
