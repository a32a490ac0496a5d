/*
 * Lists and names the modules of a process: for this process it asks the Loader, while for another
 * it knows one fixed handle and reads the program's name from the exe link under /proc.
 */
#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <psapi.h>
#include <winerror.h>

#include <algorithm>
#include <filesystem>
#include <string>

#include "modules/loader.h"
#include "system/process.h"
#include "text/utf.h"

namespace {

// Of another process only the program is known. Every program sits at the same address in its own.
const HMODULE otherProgram = reinterpret_cast<HMODULE>(0x400000);

// Empty when the link can't be read, which GetModuleBaseNameW then reports as an invalid handle.
std::u16string programName(DWORD process) {
    std::error_code error;
    auto program =
        std::filesystem::read_symlink("/proc/" + std::to_string(process) + "/exe", error);
    return platform::toWide(program.filename().string());
}

std::u16string moduleName(DWORD process, HMODULE module) {
    if (process != GetCurrentProcessId())
        return !module || module == otherProgram ? programName(process) : std::u16string();
    std::u16string path = platform::Loader::instance().pathOf(module);
    // Without a backslash rfind gives npos, and npos + 1 is 0, so the whole path is the name.
    return path.substr(path.rfind(u'\\') + 1);
}

}  // namespace

BOOL EnumProcessModules(HANDLE handle, HMODULE* modules, DWORD size, LPDWORD needed) {
    auto process = platform::findProcess(handle);
    if (!process)
        return FALSE;
    std::vector<HMODULE> all{otherProgram};
    if (process->id() == GetCurrentProcessId())
        all = platform::Loader::instance().handles();
    // needed tells the full size: with 3 modules and room for 16 bytes, 2 handles are copied and
    // needed becomes 24.
    std::copy_n(all.begin(), std::min(all.size(), size / sizeof(HMODULE)), modules);
    *needed = static_cast<DWORD>(all.size() * sizeof(HMODULE));
    return TRUE;
}

DWORD GetModuleBaseNameW(HANDLE handle, HMODULE module, LPWSTR name, DWORD size) {
    auto process = platform::findProcess(handle);
    if (!process)
        return 0;
    std::u16string text = moduleName(process->id(), module);
    if (text.empty() || size == 0) {
        SetLastError(ERROR_INVALID_HANDLE);
        return 0;
    }
    // size counts the final zero too: with size 4, "kernel" is cut to "ker" and 3 is returned.
    text.resize(std::min<std::size_t>(text.size(), size - 1));
    *std::copy(text.begin(), text.end(), name) = 0;
    return static_cast<DWORD>(text.size());
}
