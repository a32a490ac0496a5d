#include "files/whole_file.h"

#include <windows.h>

namespace platform {

std::vector<BYTE> readWholeFile(LPCWSTR path) {
    const HANDLE file = CreateFileW(path, GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE)
        return {};
    constexpr DWORD largest = 0x10000000;
    const DWORD size = GetFileSize(file, nullptr);
    std::vector<BYTE> bytes(size <= largest ? size : 0);
    DWORD read = 0;
    if (!ReadFile(file, bytes.data(), static_cast<DWORD>(bytes.size()), &read, nullptr))
        read = 0;
    CloseHandle(file);
    bytes.resize(read);
    return bytes;
}

}  // namespace platform
