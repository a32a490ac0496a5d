/*
 * Gives tests a way to run printhost through the shell as a user would, and to get back its exit
 * status and everything it printed.
 */
#pragma once

#include <sys/wait.h>

#include <array>
#include <cstdio>
#include <filesystem>

#include "support/platform_test.h"

struct Outcome {
    int status;
    std::string output;
};

// Runs the printhost that lies beside this program, on the test's platform.
class PrinthostTest : public PlatformTest {
protected:
    Outcome run(const std::string& arguments, const std::string& environment = "") const {
        auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "printhost";
        // The environment comes before the assignment of PLATFORM_ROOT, so it may hold further
        // assignments or whole commands that end in a semicolon.
        std::string command = "cd '" + rootFolder() + "' && " + environment + " PLATFORM_ROOT='" +
                              rootFolder() + "' '" + program.string() + "' " + arguments + " 2>&1";
        FILE* pipe = popen(command.c_str(), "r");
        Outcome outcome{};
        std::array<char, 4096> buffer;
        // Reads to the end before closing, so the program never blocks on a full pipe.
        while (std::size_t count = fread(buffer.data(), 1, buffer.size(), pipe))
            outcome.output.append(buffer.data(), count);
        outcome.status = WEXITSTATUS(pclose(pipe));
        return outcome;
    }
};
