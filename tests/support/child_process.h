#pragma once

#include <sys/types.h>
#include <sys/wait.h>
#include <unistd.h>

// Runs the work in a copy of this process; its answer tells whether all went well.
template <class Work>
pid_t startProcess(Work work) {
    const pid_t child = fork();
    if (child == 0)
        _exit(work() ? 0 : 1);
    return child;
}

inline bool succeeded(pid_t child) {
    int status = 0;
    return waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

// Leaves the child's end to be waited for.
inline bool isRunning(pid_t child) {
    siginfo_t end{};
    return waitid(P_PID, child, &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid == 0;
}
