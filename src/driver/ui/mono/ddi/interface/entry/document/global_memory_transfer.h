#pragma once

#include <json/json.h>

#include <map>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/system/basic_types.h"

// Collects what plug-ins want kept with a print job: items whose values count, members of a JSON
// object, and bytes by name. Nothing throws.
class GlobalMemoryTransfer {
public:
    bool addName(const WCHAR* itemName);
    // More bytes of a name follow the first.
    bool put(const WCHAR* name, const BYTE* data, DWORD size);
    // The text of a JSON object.
    bool appendFragment(const char* text);

    // Items and members as a settings stream. False when there is none.
    bool serialize(CapsDBIF* capsDB, Bytes& stream) const;
    void release();

private:
    WideStrings names_;
    std::map<std::u16string, Bytes> entries_;
    Json::Value members_{Json::objectValue};
};
