#include "system/address_space.h"

#include <errhandlingapi.h>
#include <memoryapi.h>
#include <sys/mman.h>
#include <winerror.h>

#include <map>
#include <mutex>

#include "system/last_error.h"

namespace platform {

void* mapWithin(std::uintptr_t lowest, std::uintptr_t highest, std::size_t size,
                std::uintptr_t& next) {
    const std::uintptr_t step =
        (size + allocationDistance - 1) / allocationDistance * allocationDistance;
    if (step == 0 || highest <= lowest || highest - lowest < step)
        return nullptr;
    for (auto tries = (highest - lowest) / step; tries > 0; --tries) {
        if (next < lowest || next > highest - step)
            next = lowest;
        void* const wanted = reinterpret_cast<void*>(next);
        next += step;
        void* const address =
            mmap(wanted, size, PROT_READ | PROT_WRITE,
                 MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_FIXED_NOREPLACE, -1, 0);
        if (address == wanted)
            return address;
        if (address != MAP_FAILED)
            munmap(address, size);
    }
    return nullptr;
}

}  // namespace platform

namespace {

std::mutex allocationLock;
std::uintptr_t nextAddress = 0;
std::map<void*, std::size_t>& allocations() {
    static std::map<void*, std::size_t> sizes;
    return sizes;
}

}  // namespace

PVOID VirtualAlloc2(HANDLE, PVOID address, SIZE_T size, ULONG, ULONG,
                    MEM_EXTENDED_PARAMETER* parameters, ULONG parameterCount) {
    if (address || size == 0 || parameterCount != 1 ||
        parameters->Type != MemExtendedParameterAddressRequirements) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    const auto& limits = *static_cast<const MEM_ADDRESS_REQUIREMENTS*>(parameters->Pointer);
    const auto lowest = reinterpret_cast<std::uintptr_t>(limits.LowestStartingAddress);
    const auto highest = reinterpret_cast<std::uintptr_t>(limits.HighestEndingAddress);
    const std::lock_guard guard(allocationLock);
    void* const pages = platform::mapWithin(lowest, highest + 1, size, nextAddress);
    if (pages)
        allocations()[pages] = size;
    else
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
    return pages;
}

BOOL VirtualFree(PVOID address, SIZE_T size, DWORD freeType) {
    const std::lock_guard guard(allocationLock);
    const auto found = allocations().find(address);
    if (size != 0 || freeType != MEM_RELEASE || found == allocations().end())
        return platform::failWith(ERROR_INVALID_PARAMETER);
    munmap(address, found->second);
    allocations().erase(found);
    return TRUE;
}
