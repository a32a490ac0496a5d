// Capability items as texts, and the numbers by which public DEVMODE fields name their options.
#pragma once

#include "foundation/capabilities/feature_values.h"

// The limits of a "range" item with its decimals, or of a "string" item's length; else empty.
std::u16string getItemMinimumText(const CDB_Item_S* item);
std::u16string getItemMaximumText(const CDB_Item_S* item);

// The option whose first data value is the number; empty when there is none.
std::u16string getPickOneOptionNameByValue(const CDB_ItemStaticInfo_S* info, DWORD value);
// 0 when there is no value. Throws when it is no number.
LONG getDataValue(const CDB_DataValue_S* value);
// The first data value of an option, 0 when there is none. Throws when it is no number.
LONG getPickOneOptionValue(const CDB_ItemStaticInfo_S* info, std::u16string_view optionName);
// The options of "resolution" for that many dots an inch.
WideStrings getResolutionOptionNames(const CDB_ItemStaticInfo_S* info, WORD x, WORD y);

bool appendNameList(const CDB_Name_S* list, WideStrings& names);
