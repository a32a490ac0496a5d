// Names that begin with "@" stand for a list of names or values that depends on the current
// settings, on the locale or on the user. Any other name stands for itself.
#pragma once

#include <utility>

#include "foundation/system/basic_types.h"

class ItemTable;
class PrinterInfoAccessor;

inline bool isComputedName(std::u16string_view name) {
    return name.starts_with(u'@');
}

// "@word:first,second" carries two texts. Without the ":" or the "," both are empty.
std::pair<std::u16string, std::u16string> splitComputedArguments(std::u16string_view name);

// Values. Without a table or a user the names that need one give nothing or their default.
WideStrings resolveComputedItemNames(const ItemTable* table, const std::u16string& name,
                                     const PrinterInfoAccessor* user);
// The items that a condition is about. The result may hold computed names again.
WideStrings expandComputedItemNames(const ItemTable& table, const std::u16string& name);
