// The memory of everything that leaves the module as one plain block: CDB_ReleaseStream frees it.
#pragma once

#include <windef.h>

#include <string_view>

// Null for size 0.
void* allocateStreamMemory(std::size_t size);
WCHAR* copyToStream(std::u16string_view text);
