#include <memoryapi.h>
#include <processthreadsapi.h>
#include <sys/mman.h>
#include <unistd.h>
#include <winerror.h>

#include <cstring>
#include <fstream>
#include <limits>
#include <string>

#include "files/host_file.h"
#include "system/last_error.h"

namespace {

DWORD protectionOf(std::string_view letters) {
    const bool canWrite = letters[1] == 'w';
    if (letters[2] == 'x')
        return canWrite ? PAGE_EXECUTE_READWRITE : PAGE_EXECUTE_READ;
    return canWrite ? PAGE_READWRITE : letters[0] == 'r' ? PAGE_READONLY : PAGE_NOACCESS;
}

// 0 for memory that isn't there.
DWORD findProtection(std::uintptr_t address) {
    std::ifstream maps("/proc/self/maps");
    std::uintptr_t first;
    std::uintptr_t end;
    char dash;
    std::string letters;
    while (maps >> std::hex >> first >> dash >> end >> letters) {
        if (address >= first && address < end)
            return protectionOf(letters);
        maps.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
    }
    return 0;
}

int hostProtection(DWORD protection) {
    switch (protection) {
        case PAGE_NOACCESS:
            return PROT_NONE;
        case PAGE_READONLY:
            return PROT_READ;
        case PAGE_READWRITE:
            return PROT_READ | PROT_WRITE;
        case PAGE_EXECUTE_READ:
            return PROT_READ | PROT_EXEC;
        case PAGE_EXECUTE_READWRITE:
            return PROT_READ | PROT_WRITE | PROT_EXEC;
    }
    return -1;
}

}  // namespace

BOOL VirtualProtect(LPVOID address, SIZE_T size, DWORD protection, DWORD* previous) {
    const int wanted = hostProtection(protection);
    const auto start = reinterpret_cast<std::uintptr_t>(address);
    const DWORD before = findProtection(start);
    if (wanted < 0 || !before || !size || !previous)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    const auto page = static_cast<std::uintptr_t>(sysconf(_SC_PAGESIZE));
    const std::uintptr_t firstPage = start / page * page;
    if (mprotect(reinterpret_cast<void*>(firstPage), start + size - firstPage, wanted) != 0)
        return platform::failWithHostError();
    *previous = before;
    return TRUE;
}

BOOL WriteProcessMemory(HANDLE process, LPVOID address, LPCVOID data, SIZE_T size,
                        SIZE_T* written) {
    if (process != GetCurrentProcess())
        return platform::failWith(ERROR_ACCESS_DENIED);
    std::memcpy(address, data, size);
    if (written)
        *written = size;
    return TRUE;
}
