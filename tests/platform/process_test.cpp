#include <gmock/gmock.h>
#include <platform/control.h>
#include <psapi.h>
#include <unistd.h>
#include <windows.h>

#include <fstream>

#include "support/child_process.h"
#include "support/platform_test.h"

using ::testing::ElementsAre;

namespace {

class ProcessTest : public PlatformTest {
protected:
    // Runs "C:\program", which writes its arguments one a line, and answers its exit code.
    DWORD run(std::u16string commandLine) {
        const std::string program = rootFolder() + "/c/program";
        std::ofstream(program) << "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$PLATFORM_ROOT/c/out\"\n"
                                  "exit 3\n";
        chmod(program.c_str(), 0755);
        STARTUPINFOW startup{};
        startup.cb = sizeof startup;
        PROCESS_INFORMATION information;
        if (!CreateProcessW(u"C:\\program", commandLine.data(), nullptr, nullptr, FALSE,
                            NORMAL_PRIORITY_CLASS, nullptr, nullptr, &startup, &information))
            return MAXDWORD;
        DWORD code = 0;
        EXPECT_EQ(WaitForSingleObject(information.hProcess, 20'000), WAIT_OBJECT_0);
        EXPECT_TRUE(GetExitCodeProcess(information.hProcess, &code));
        CloseHandle(information.hThread);
        CloseHandle(information.hProcess);
        return code;
    }

    std::vector<std::string> writtenLines() {
        std::ifstream file(rootFolder() + "/c/out");
        std::vector<std::string> lines;
        for (std::string line; std::getline(file, line);)
            lines.push_back(line);
        return lines;
    }
};

TEST_F(ProcessTest, ProgramsGetTheirArgumentsAsQuoted) {
    EXPECT_EQ(run(uR"(program plain "two words"  a\b "c:\folder\\" \"quoted\" "")"), 3u);
    EXPECT_THAT(writtenLines(),
                ElementsAre("plain", "two words", "a\\b", "c:\\folder\\", "\"quoted\"", ""));
}

TEST_F(ProcessTest, TheHandlerStandsInForPrograms) {
    std::vector<std::u16string> started;
    platform::setProgramHandler([&](const platform::StartedProgram& program) {
        started.push_back(program.commandLine);
        return started.size() == 1;
    });
    EXPECT_EQ(run(u"\"/shutdown\""), 0u);
    EXPECT_EQ(run(u"again"), MAXDWORD);
    EXPECT_THAT(started, ElementsAre(u"\"/shutdown\"", u"again"));
    EXPECT_TRUE(writtenLines().empty());
}

std::u16string programOf(DWORD id) {
    HANDLE process = OpenProcess(PROCESS_QUERY_INFORMATION | PROCESS_VM_READ, FALSE, id);
    HMODULE modules[1024];
    DWORD needed = 0;
    WCHAR name[MAX_PATH] = {};
    EXPECT_TRUE(EnumProcessModules(process, modules, sizeof modules, &needed));
    EXPECT_GE(needed, sizeof(HMODULE));
    EXPECT_GT(GetModuleBaseNameW(process, modules[0], name, MAX_PATH), 0u);
    CloseHandle(process);
    return name;
}

TEST_F(ProcessTest, NamesTheProgramsOfProcesses) {
    EXPECT_EQ(programOf(GetCurrentProcessId()), u"platform_tests");
    platform::setProgramPath(u"C:\\Windows\\splwow64.exe");
    EXPECT_EQ(programOf(GetCurrentProcessId()), u"splwow64.exe");

    const pid_t child = startProcess([] { return pause() == 0; });
    EXPECT_EQ(programOf(static_cast<DWORD>(child)), u"platform_tests");
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_FALSE(OpenProcess(PROCESS_QUERY_INFORMATION, FALSE, static_cast<DWORD>(child)));
}

}  // namespace
