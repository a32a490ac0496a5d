// The plain items that no description declares.
#pragma once

#include <map>
#include <memory>

#include "foundation/system/basic_types.h"

class CapsItem;
class ItemTable;
class PrinterInfoAccessor;

// A feature without place in the driver's data.
std::unique_ptr<CapsItem> createChoiceItem(const std::u16string& name, const WideStrings& options,
                                           const std::u16string& value, bool hidden, LONG priority);

std::unique_ptr<CapsItem> createCurrentModelItem(const std::u16string& modelName);
std::unique_ptr<CapsItem> createUserDomainNameItem(const ItemTable& table,
                                                   const PrinterInfoAccessor& printer);
// The languages of the user interface for that model.
std::unique_ptr<CapsItem> createDisplayLanguageItem(const PrinterInfoAccessor& printer,
                                                    const std::u16string& modelName);
std::unique_ptr<CapsItem> createOsArchitectureItem();
// A choice of models that keeps its value; each model stands for a number text. With `withAuto` the
// device may decide too.
std::unique_ptr<CapsItem> createModelSelectionItem(
    const std::u16string& name, const std::map<std::u16string, std::u16string>& models,
    const std::u16string& value, bool withAuto);
