#include "system/process.h"

#include <errhandlingapi.h>
#include <fcntl.h>
#include <platform/control.h>
#include <processthreadsapi.h>
#include <shellapi.h>
#include <spawn.h>
#include <synchapi.h>
#include <sys/wait.h>
#include <unistd.h>
#include <winerror.h>

#include <chrono>
#include <csignal>
#include <string_view>
#include <thread>

#include "files/paths.h"
#include "system/handler.h"
#include "text/utf.h"

namespace platform {
namespace {

Handler<bool(const StartedProgram&)> programHandler;

// Opened for its identity alone, without the right to wait for it.
class OpenedProcess : public Process {
public:
    using Process::Process;
    DWORD wait(DWORD) override {
        SetLastError(ERROR_ACCESS_DENIED);
        return WAIT_FAILED;
    }
};

// The arguments as the C runtime of the started program takes them from its command line.
std::vector<std::string> splitCommandLine(std::u16string_view line) {
    std::vector<std::string> arguments;
    std::size_t i = 0;
    while ((i = line.find_first_not_of(u" \t", i)) != line.npos) {
        std::u16string argument;
        bool isQuoted = false;
        for (; i < line.size() && (isQuoted || (line[i] != u' ' && line[i] != u'\t')); ++i) {
            std::size_t slashes = std::min(line.find_first_not_of(u'\\', i), line.size()) - i;
            bool beforeQuote = i + slashes < line.size() && line[i + slashes] == u'"';
            if (slashes > 0) {
                // Backslashes escape each other and a quotation mark only in front of one.
                argument.append(beforeQuote ? slashes / 2 : slashes, u'\\');
                i += slashes;
                if (beforeQuote && slashes % 2 == 1)
                    argument += u'"';
                else
                    --i;
            } else if (line[i] == u'"') {
                isQuoted = !isQuoted;
            } else {
                argument += line[i];
            }
        }
        arguments.push_back(toUtf8(argument));
    }
    return arguments;
}

std::vector<char*> pointersTo(std::vector<std::string>& texts) {
    std::vector<char*> pointers;
    for (std::string& text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}

// 0 when the program can't be run.
pid_t spawn(const std::string& program, std::vector<std::string> arguments,
            const std::string& folder) {
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (!folder.empty())
        posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    pid_t id = 0;
    int error =
        posix_spawn(&id, program.c_str(), &actions, nullptr, pointersTo(arguments).data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    return error == 0 ? id : 0;
}

// Waits for the child whether or not anybody asks for its end, so that none is left as a zombie.
void watch(std::shared_ptr<Process> process) {
    std::thread([process = std::move(process)] {
        int status = 0;
        while (waitpid(static_cast<pid_t>(process->id()), &status, 0) < 0 && errno == EINTR) {
        }
        process->end(
            static_cast<DWORD>(WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status)));
    }).detach();
}

// Null with the last error set.
std::shared_ptr<Process> run(const StartedProgram& program) {
    HostPath file = findHostPath(program.file);
    if (!file.exists) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return nullptr;
    }
    std::vector<std::string> arguments = splitCommandLine(program.commandLine);
    if (arguments.empty())
        arguments.push_back(file.path);
    std::string folder = program.folder.empty() ? "" : findHostPath(program.folder).path;
    pid_t id = spawn(file.path, std::move(arguments), folder);
    if (id == 0) {
        SetLastError(ERROR_BAD_EXE_FORMAT);
        return nullptr;
    }
    auto process = std::make_shared<Process>(static_cast<DWORD>(id));
    watch(process);
    return process;
}

std::shared_ptr<Process> start(const StartedProgram& program) {
    auto handler = programHandler.get();
    if (!handler)
        return run(program);
    if (!handler(program)) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return nullptr;
    }
    // A program that has done its work already.
    auto process = std::make_shared<Process>(0);
    process->end(0);
    return process;
}

// The desktop knows the program for it.
bool openDocument(const std::u16string& document) {
    const bool isAddress = document.find(u"://") != document.npos;
    const std::string name = isAddress ? toUtf8(document) : findHostPath(document).path;
    const pid_t id = name.empty() ? 0 : spawn("/usr/bin/xdg-open", {"xdg-open", name}, "");
    if (id)
        watch(std::make_shared<Process>(static_cast<DWORD>(id)));
    return id != 0;
}

}  // namespace

DWORD Process::wait(DWORD milliseconds) {
    std::unique_lock lock(mutex_);
    auto ended = [this] { return hasEnded_; };
    if (milliseconds == INFINITE)
        ended_.wait(lock, ended);
    else if (!ended_.wait_for(lock, std::chrono::milliseconds(milliseconds), ended))
        return WAIT_TIMEOUT;
    return WAIT_OBJECT_0;
}

void Process::end(DWORD code) {
    std::lock_guard lock(mutex_);
    hasEnded_ = true;
    exitCode_ = code;
    ended_.notify_all();
}

DWORD Process::exitCode() const {
    std::lock_guard lock(mutex_);
    return hasEnded_ ? exitCode_ : STILL_ACTIVE;
}

std::shared_ptr<Process> findProcess(HANDLE handle) {
    if (handle == GetCurrentProcess())
        return std::make_shared<OpenedProcess>(GetCurrentProcessId());
    return findObject<Process>(handle);
}

void setProgramHandler(std::function<bool(const StartedProgram&)> handler) {
    programHandler.set(std::move(handler));
}

}  // namespace platform

BOOL CreateProcessW(LPCWSTR application, LPWSTR commandLine, LPSECURITY_ATTRIBUTES,
                    LPSECURITY_ATTRIBUTES, BOOL, DWORD, LPVOID, LPCWSTR folder, LPSTARTUPINFOW,
                    LPPROCESS_INFORMATION information) {
    platform::StartedProgram program;
    if (commandLine)
        program.commandLine = commandLine;
    if (folder)
        program.folder = folder;
    if (application) {
        program.file = application;
    } else {
        auto arguments = platform::splitCommandLine(program.commandLine);
        if (!arguments.empty())
            program.file = platform::toWide(arguments.front());
    }
    auto process = platform::start(program);
    if (!process)
        return FALSE;
    // Its first thread is known only through its end, which is that of the process.
    information->dwProcessId = information->dwThreadId = process->id();
    information->hThread = platform::openHandle(process);
    information->hProcess = platform::openHandle(std::move(process));
    return TRUE;
}

HINSTANCE ShellExecuteW(HWND, LPCWSTR, LPCWSTR file, LPCWSTR arguments, LPCWSTR folder, INT) {
    const platform::StartedProgram program{file, arguments ? arguments : u"",
                                           folder ? folder : u""};
    const auto handler = platform::programHandler.get();
    const bool isOpened = handler ? handler(program) : platform::openDocument(program.file);
    // Numbers above 32 are no errors.
    constexpr ULONG_PTR success = 33;
    return reinterpret_cast<HINSTANCE>(isOpened ? success : ULONG_PTR{ERROR_FILE_NOT_FOUND});
}

BOOL GetExitCodeProcess(HANDLE process, LPDWORD code) {
    auto object = platform::findProcess(process);
    if (object)
        *code = object->exitCode();
    return object != nullptr;
}

HANDLE OpenProcess(DWORD, BOOL, DWORD id) {
    if (id == 0 || (kill(static_cast<pid_t>(id), 0) != 0 && errno != EPERM)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    return platform::openHandle(std::make_shared<platform::OpenedProcess>(id));
}

HANDLE GetCurrentProcess() {
    return reinterpret_cast<HANDLE>(static_cast<LONG_PTR>(-1));
}

DWORD GetCurrentProcessId() {
    return static_cast<DWORD>(getpid());
}
