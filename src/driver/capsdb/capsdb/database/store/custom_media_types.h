// Media types that the device's operator defined and named. The host keeps them between two
// databases; a model offers them as the options that it reserves for them.
#pragma once

#include "foundation/system/basic_types.h"

class DataAccessAdapter;
class ItemTable;

struct CustomMediaType {
    std::u16string keyword;  // "+custom" and a number
    std::u16string displayName;
    std::u16string baseKeyword;  // the media type that this one is derived from
    DWORD charsetCode = 0;       // that of the name in the device; an index of device_keywords.h
};
using CustomMediaTypes = std::vector<CustomMediaType>;

// As the device reports it.
struct DeviceCustomMediaType {
    std::u16string keyword;
    std::string displayName;
    std::u16string baseKeyword;
    DWORD charsetCode = 0;
};

// Replaces what the host keeps, and answers it in the form for the items.
CustomMediaTypes storeCustomMediaTypes(const std::vector<DeviceCustomMediaType>& reported,
                                       const DataAccessAdapter& data);
// Offers the media types that the host keeps. False when it keeps none.
bool loadCustomMediaTypes(const DataAccessAdapter& data, ItemTable& table);
// An empty list leaves the options as their description has them.
void applyCustomMediaTypeInfo(ItemTable& table, const CustomMediaTypes& types);
