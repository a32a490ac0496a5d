#pragma once

#include <filesystem>

#include "printer_interface_fixture.h"

// The driver in a folder of its own, C:\driver, where a test adds files to the package.
class DriverFolderTest : public PrinterInterfaceTest {
protected:
    DriverFolderTest() {
        FreeLibrary(module_);
        module_ = nullptr;
        const std::filesystem::path folder = rootFolder() + "/c/driver";
        std::filesystem::create_directories(folder);
        for (const char* name : {"lumbexui.dll", "lumbexcd.dll", "lumbexjc.dll", "lumbexcd.psz",
                                 "lumbexui.cfz", "lumbexcl.ini", "lumbexui.irj"})
            std::filesystem::copy(builtFolder() / name, folder / name);
    }
    static std::filesystem::path builtFolder() {
        return std::filesystem::read_symlink("/proc/self/exe").parent_path();
    }
    // Once its files are complete.
    void loadDriver() {
        module_ = LoadLibraryW(u"C:\\driver\\lumbexui.dll");
        ASSERT_TRUE(module_);
    }
};
