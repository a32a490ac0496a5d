#include "errors.h"

#include <windows.h>

namespace {

std::string meaning(DWORD code) {
    switch (code) {
        case ERROR_FILE_NOT_FOUND:
            return "file not found";
        case ERROR_PATH_NOT_FOUND:
            return "folder not found";
        case ERROR_ACCESS_DENIED:
            return "access denied";
        case ERROR_DISK_FULL:
            return "the disk is full";
        case ERROR_BADDB:
            return "the registry is damaged";
        case ERROR_INVALID_PRINTER_NAME:
            return "there is no such printer";
        case ERROR_PRINTER_ALREADY_EXISTS:
            return "there is a printer of that name already";
        case ERROR_UNKNOWN_PRINTER_DRIVER:
            return "its driver is not installed";
        case ERROR_MOD_NOT_FOUND:
            return "the module, or one that it needs, is missing";
        case ERROR_DLL_INIT_FAILED:
            return "the module refused to start";
        default:
            return "error " + std::to_string(code);
    }
}

}  // namespace

std::runtime_error systemError(const std::string& what) {
    return systemError(what, GetLastError());
}

std::runtime_error systemError(const std::string& what, DWORD code) {
    return std::runtime_error(what + ": " + meaning(code));
}
