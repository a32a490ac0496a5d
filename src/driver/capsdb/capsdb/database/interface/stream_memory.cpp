#include "database/interface/stream_memory.h"

#include <algorithm>
#include <new>

#include "database/interface/cdb.h"

void* allocateStreamMemory(std::size_t size) {
    return size == 0 ? nullptr : ::operator new(size);
}

WCHAR* copyToStream(std::u16string_view text) {
    auto* copy = static_cast<WCHAR*>(allocateStreamMemory((text.size() + 1) * sizeof(WCHAR)));
    *std::copy(text.begin(), text.end(), copy) = 0;
    return copy;
}

void CDB_ReleaseStream(void* block) {
    ::operator delete(block);
}
