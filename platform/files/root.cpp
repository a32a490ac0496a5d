#include <platform/control.h>

#include <cstdlib>
#include <filesystem>
#include <mutex>

#include "registry/connection.h"

namespace platform {

namespace {

std::mutex rootMutex;
// Never destroyed: files may still be written while the process ends.
std::string& rootFolder = *new std::string;

std::string environmentRoot() {
    if (const char* folder = std::getenv("PLATFORM_ROOT"); folder && *folder)
        return folder;
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::string(data) + "/print-platform";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : "/var/tmp") + "/.local/share/print-platform";
}

// The folders that every system has from the start.
void prepare(const std::string& folder) {
    std::error_code ignored;
    for (const char* part : {"/c/Windows/System32", "/c/ProgramData", "/c/Users"})
        std::filesystem::create_directories(folder + part, ignored);
}

}  // namespace

void setRoot(const std::string& folder) {
    registry::closeConnections();
    std::lock_guard lock(rootMutex);
    rootFolder = std::filesystem::weakly_canonical(folder).string();
    // Started programs work on the same disk.
    setenv("PLATFORM_ROOT", rootFolder.c_str(), true);
    prepare(rootFolder);
}

std::string root() {
    std::lock_guard lock(rootMutex);
    if (rootFolder.empty()) {
        rootFolder = std::filesystem::weakly_canonical(environmentRoot()).string();
        prepare(rootFolder);
    }
    return rootFolder;
}

}  // namespace platform
