// All values of a cache in one block of bytes.
#pragma once

#include <map>

#include "foundation/system/basic_types.h"

using CacheEntries = std::map<std::u16string, Bytes>;

Bytes packCacheEntries(const CacheEntries& entries);
// A damaged block holds no entries.
CacheEntries unpackCacheEntries(const Bytes& blob);
