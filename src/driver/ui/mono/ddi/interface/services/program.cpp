#include "services/program.h"

#include <processthreadsapi.h>

UniqueHandle startProgram(const std::u16string& path, std::u16string commandLine) {
    STARTUPINFOW startup{};
    startup.cb = sizeof startup;
    PROCESS_INFORMATION started{};
    if (!CreateProcessW(path.c_str(), commandLine.data(), nullptr, nullptr, FALSE,
                        NORMAL_PRIORITY_CLASS, nullptr, nullptr, &startup, &started))
        return nullptr;
    CloseHandle(started.hThread);
    return UniqueHandle(started.hProcess);
}
