/*
 * Gives the database a pair of static callbacks and the address of this object, through which they
 * reach the map. The object must therefore stay in place while the callbacks are in use.
 */
#pragma once

#include <cstring>
#include <map>

#include "database/interface/data_access.h"
#include "foundation/basic_types.h"

// A host that keeps the database's values in memory.
struct MemoryHost {
    std::map<std::u16string, Bytes> values;

    CDB_DataAccess_S dataAccess() { return {this, set, get}; }

private:
    static DWORD set(void* host, const WCHAR* name, const void* data, DWORD size) {
        const auto* bytes = static_cast<const BYTE*>(data);
        static_cast<MemoryHost*>(host)->values[name].assign(bytes, bytes + size);
        return 1;
    }
    static DWORD get(void* host, const WCHAR* name, void* buffer, DWORD size, DWORD* needed) {
        // An unknown name gets an empty entry here, and empty counts as absent.
        const Bytes& value = static_cast<MemoryHost*>(host)->values[name];
        *needed = static_cast<DWORD>(value.size());
        // The size is reported even on failure, so a caller can retry with a larger buffer.
        if (value.empty() || size < value.size())
            return 0;
        std::memcpy(buffer, value.data(), value.size());
        return 1;
    }
};
