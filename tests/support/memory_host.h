#pragma once

#include <algorithm>
#include <map>

#include "foundation/system/basic_types.h"
#include "input/data_access.h"

// A host that keeps the database's values in memory.
struct MemoryHost {
    std::map<std::u16string, Bytes> values;
    int reads = 0;

    CDB_DataAccess_S dataAccess() { return {this, set, get}; }

private:
    static DWORD set(void* host, const WCHAR* name, const void* data, DWORD size) {
        const auto* bytes = static_cast<const BYTE*>(data);
        static_cast<MemoryHost*>(host)->values[name].assign(bytes, bytes + size);
        return 1;
    }
    static DWORD get(void* context, const WCHAR* name, void* buffer, DWORD size, DWORD* needed) {
        auto& host = *static_cast<MemoryHost*>(context);
        ++host.reads;
        const auto value = host.values.find(name);
        if (value == host.values.end())
            return 0;
        *needed = static_cast<DWORD>(value->second.size());
        if (!buffer)
            return 1;
        if (size < *needed)
            return 0;
        std::copy(value->second.begin(), value->second.end(), static_cast<BYTE*>(buffer));
        return 1;
    }
};
