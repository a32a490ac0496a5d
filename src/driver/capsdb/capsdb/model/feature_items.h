#pragma once

#include "model/caps_item.h"

// An option of a device option item that stands for an option of a generated feature.
struct OptionAttributeUse {
    std::u16string optionName;  // of the feature
    std::u16string sourceItem;
    std::u16string sourceValue;
};

// A hidden feature that takes the option of the first use whose source item has its source value,
// and "0" while there is none.
std::unique_ptr<CapsItem> createPickOneItems(const std::u16string& featureName,
                                             const std::vector<OptionAttributeUse>& uses,
                                             const ItemTable& table,
                                             const PrinterInfoAccessor* user);
