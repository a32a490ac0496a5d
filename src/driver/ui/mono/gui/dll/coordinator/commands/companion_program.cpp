#include "coordinator/commands/companion_program.h"

#include <processthreadsapi.h>
#include <synchapi.h>
#include <winerror.h>

#include "foundation/files/locked_files.h"

CompanionProgram::CompanionProgram(const std::u16string& path, const std::u16string& arguments) {
    if (path.empty() || !fileExistsLocked(path))
        return;
    std::u16string commandLine = u"\"" + path + u"\"" + arguments;
    STARTUPINFOW startup{};
    startup.cb = sizeof(startup);
    PROCESS_INFORMATION information{};
    if (!CreateProcessW(nullptr, commandLine.data(), nullptr, nullptr, FALSE, NORMAL_PRIORITY_CLASS,
                        nullptr, nullptr, &startup, &information))
        return;
    CloseHandle(information.hThread);
    process_.reset(information.hProcess);
}

bool CompanionProgram::waitForEnd(DWORD milliseconds) const {
    return WaitForSingleObject(process_.get(), milliseconds) != WAIT_TIMEOUT;
}

std::optional<DWORD> CompanionProgram::getExitCode() const {
    DWORD code = 0;
    if (!process_ || WaitForSingleObject(process_.get(), 0) != WAIT_OBJECT_0 ||
        !GetExitCodeProcess(process_.get(), &code))
        return std::nullopt;
    return code;
}

std::u16string quoteArgument(std::u16string_view text) {
    std::u16string quoted = u"\"";
    std::size_t backslashes = 0;
    for (const WCHAR character : text) {
        if (character == u'"')
            quoted.append(backslashes + 1, u'\\');
        backslashes = character == u'\\' ? backslashes + 1 : 0;
        quoted += character;
    }
    // Before the closing mark they would take its meaning away.
    return quoted.append(backslashes, u'\\') + u'"';
}
