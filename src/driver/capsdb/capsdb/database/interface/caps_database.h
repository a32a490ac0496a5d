#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "database/interface/caps_extension.h"
#include "input/data_access_adapter.h"
#include "input/printer_info_accessor.h"
#include "model/item_detail.h"

class CapsItem;
class ItemTable;

// The model of one printer with its current values. The constraints are brought up to date after a
// change, or before the next answer that depends on them.
class CapsDatabase {
public:
    // Null when the model can't be loaded.
    static std::unique_ptr<CapsDatabase> create(const std::u16string& modelName,
                                                const DataAccessAdapter& dataAccess,
                                                const PrinterInfoAccessor& printerInfo,
                                                bool printTime, CapsExtensionHost* extensionHost);
    ~CapsDatabase();
    CapsDatabase(const CapsDatabase&) = delete;
    CapsDatabase& operator=(const CapsDatabase&) = delete;

    const std::u16string& modelName() const { return modelName_; }
    const WideStrings& extensionFileNames() const { return extensionFileNames_; }
    const DataAccessAdapter& dataAccess() const { return dataAccess_; }
    const PrinterInfoAccessor& printerInfo() const { return printerInfo_; }
    ItemTable& items() { return *items_; }
    const CapsExtensions& extensions() const { return extensions_; }

    // The type is "feature", "option" or "attribute".
    WideStrings itemNamesOfType(std::u16string_view type);

    // Without a name or a value when there is no such item.
    ItemDetail itemDetail(std::u16string_view itemName);
    ItemDetail itemDetailNoEvaluate(std::u16string_view itemName);
    ItemStaticInfo itemStaticInfo(std::u16string_view itemName) const;
    std::vector<DataItem> dataItemList(std::u16string_view itemName);
    std::optional<std::u16string> currentValue(std::u16string_view itemName);
    // The item's own text when the option name is empty.
    std::optional<std::u16string> displayString(std::u16string_view itemName,
                                                std::u16string_view optionName);
    std::optional<std::u16string> itemValueText(std::u16string_view itemName) const;

    // False when the item refuses. A deferred change leaves the evaluation to the next answer.
    bool setItemCurrentValue(std::u16string_view itemName, std::u16string_view value,
                             bool deferred);
    bool resetItemCurrentValue(std::u16string_view itemName);
    void setMultiItemCurrentValue(
        const std::vector<std::pair<std::u16string, std::u16string>>& values);
    void resetMultiItemCurrentValue(const WideStrings& itemNames);
    // Whatever was set since the model was opened is forgotten.
    void restoreOpenedValues();

    // For those who bring a model up to date: they may work on a table that isn't installed yet.
    std::unique_ptr<ItemTable> loadModel(const std::u16string& modelName);
    // Policies, custom media types and paper sizes, and the first evaluation.
    void prepareItems(const std::u16string& modelName, ItemTable& table, bool printTime);
    void replaceModel(const std::u16string& modelName, std::unique_ptr<ItemTable> table);
    void evaluateConstraints(ItemTable& table);
    static void saveItemValues(ItemTable& table);
    // What the device has told belongs to the opened model, what a user chose doesn't.
    void keepDeviceValues();
    void notifyExtensions(DWORD argument);

private:
    CapsDatabase(const DataAccessAdapter& dataAccess, const PrinterInfoAccessor& printerInfo);

    bool initialize(const std::u16string& modelName, bool printTime,
                    CapsExtensionHost* extensionHost);
    void updatePaperSizeLists(const std::u16string& modelName, ItemTable& table);
    CapsItem* findEvaluated(std::u16string_view itemName);

    std::u16string modelName_;
    WideStrings extensionFileNames_;
    DataAccessAdapter dataAccess_;
    PrinterInfoAccessor printerInfo_;
    CapsExtensions extensions_;
    // Its items refer to the printer information and to the extensions.
    std::unique_ptr<ItemTable> items_;
    bool evaluated_ = false;
};
