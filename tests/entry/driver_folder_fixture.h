#pragma once

#include <filesystem>

#include "foundation/files/zip_archive.h"
#include "printer_interface_fixture.h"
#include "support/test_package.h"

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
    // As a package with other descriptions of its models.
    static void changeDescriptions(std::string_view known, std::string_view changed) {
        const auto archive = ZipArchive::openZipArchive(u"C:\\driver\\lumbexcd.psz");
        std::vector<TestPackageEntry> entries;
        for (const std::u16string& name : archive->entryNames()) {
            // Without the finished models the descriptions count.
            if (name.ends_with(u".ssd") || name.ends_with(u".msl"))
                continue;
            Bytes bytes;
            archive->readFile(name, bytes);
            std::string text(bytes.begin(), bytes.end());
            for (std::size_t at = 0; (at = text.find(known, at)) != text.npos; at += changed.size())
                text.replace(at, known.size(), changed);
            entries.push_back({std::string(name.begin(), name.end()), text});
        }
        writeTestPackage("driver/lumbexcd.psz", entries);
    }
    // Once its files are complete.
    void loadDriver() {
        module_ = LoadLibraryW(u"C:\\driver\\lumbexui.dll");
        ASSERT_TRUE(module_);
    }
};
