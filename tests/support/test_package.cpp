#include "support/test_package.h"

#include <minizip/zip.h>
#include <platform/control.h>

#include <filesystem>
#include <stdexcept>

std::u16string writeTestPackage(const std::string& fileName,
                                const std::vector<TestPackageEntry>& entries) {
    const std::string drive = platform::root() + "/c";
    std::filesystem::create_directories(drive);
    const zipFile zip = zipOpen64((drive + "/" + fileName).c_str(), APPEND_STATUS_CREATE);
    bool written = zip != nullptr;
    for (const TestPackageEntry& entry : entries) {
        zip_fileinfo info{};
        info.tmz_date = {
            .tm_sec = 30, .tm_min = 5, .tm_hour = 4, .tm_mday = 3, .tm_mon = 11, .tm_year = 2021};
        info.external_fa = entry.name.ends_with('/') ? 0x10 : 0;
        written = written &&
                  zipOpenNewFileInZip(zip, entry.name.c_str(), &info, nullptr, 0, nullptr, 0,
                                      nullptr, Z_DEFLATED, Z_DEFAULT_COMPRESSION) == ZIP_OK &&
                  zipWriteInFileInZip(zip, entry.contents.data(),
                                      static_cast<unsigned>(entry.contents.size())) == ZIP_OK &&
                  zipCloseFileInZip(zip) == ZIP_OK;
    }
    if (!written || zipClose(zip, nullptr) != ZIP_OK)
        throw std::runtime_error("can't write the package " + fileName);
    return u"C:\\" + std::u16string(fileName.begin(), fileName.end());
}
