#include "script/native/script_memory.h"

#include <memoryapi.h>

#include <algorithm>
#include <map>
#include <memory_resource>
#include <mutex>

#include "foundation/system/checked_allocation.h"

namespace {

// Blocks from this size on have pages of their own.
constexpr std::uint32_t largeBlock = 0x1'0000;

class LowPages : public std::pmr::memory_resource {
    void* do_allocate(std::size_t size, std::size_t) override {
        MEM_ADDRESS_REQUIREMENTS limits{reinterpret_cast<void*>(0x1'0000),
                                        reinterpret_cast<void*>(0x7FFE'FFFF), 0};
        MEM_EXTENDED_PARAMETER parameter{MemExtendedParameterAddressRequirements, {}};
        parameter.Pointer = &limits;
        void* pages = VirtualAlloc2(nullptr, nullptr, size, MEM_RESERVE | MEM_COMMIT,
                                    PAGE_READWRITE, &parameter, 1);
        return pages ? pages : throw std::bad_alloc();
    }
    void do_deallocate(void* pages, std::size_t, std::size_t) override {
        VirtualFree(pages, 0, MEM_RELEASE);
    }
    bool do_is_equal(const memory_resource& other) const noexcept override {
        return this == &other;
    }
};

class ScriptMemory {
public:
    static ScriptMemory& instance() {
        static ScriptMemory memory;
        return memory;
    }

    BYTE* allocate(std::uint32_t size) {
        const std::lock_guard guard(lock_);
        auto* const bytes = static_cast<BYTE*>(source(size).allocate(size));
        sizes_[addressOf(bytes)] = size;
        if (size < largeBlock)
            std::fill_n(bytes, size, BYTE(0));
        return bytes;
    }

    void free(BYTE* bytes) {
        const std::lock_guard guard(lock_);
        const auto block = sizes_.find(addressOf(bytes));
        source(block->second).deallocate(bytes, block->second);
        sizes_.erase(block);
    }

    std::span<BYTE> find(std::uint32_t address) {
        const std::lock_guard guard(lock_);
        auto block = sizes_.upper_bound(address);
        if (block == sizes_.begin())
            return {};
        const std::uint32_t offset = address - (--block)->first;
        if (offset >= block->second)
            return {};
        return {reinterpret_cast<BYTE*>(std::uintptr_t(address)), block->second - offset};
    }

private:
    static std::uint32_t addressOf(const BYTE* bytes) {
        return static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(bytes));
    }
    std::pmr::memory_resource& source(std::uint32_t size) {
        if (size < largeBlock)
            return small_;
        return pages_;
    }

    std::mutex lock_;
    LowPages pages_;
    std::pmr::unsynchronized_pool_resource small_{&pages_};
    std::map<std::uint32_t, std::uint32_t> sizes_;
};

}  // namespace

ScriptBlock allocateScriptBlock(std::uint32_t size) {
    try {
        return {ScriptMemory::instance().allocate(std::max(size, 1u)),
                [](BYTE* bytes) { ScriptMemory::instance().free(bytes); }};
    } catch (const std::bad_alloc&) {
        throw BadAllocation("Native::Memory.");
    }
}

std::uint32_t scriptAddress(const ScriptBlock& block) {
    return static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(block.get()));
}

std::span<BYTE> scriptBytesAt(std::uint32_t address) {
    return ScriptMemory::instance().find(address);
}

std::string scriptTextAt(std::uint32_t address) {
    const std::span<BYTE> bytes = scriptBytesAt(address);
    return {bytes.begin(), std::ranges::find(bytes, 0)};
}
