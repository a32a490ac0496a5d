#include "foundation/files/file_version.h"

#include <windows.h>

#include <cstdio>

#include "foundation/storage/stored_values.h"
#include "foundation/system/checked_allocation.h"

std::unique_ptr<FileVersion> FileVersion::create(const std::u16string& path) {
    auto version = ownChecked("FileVersion.", new (std::nothrow) FileVersion);
    Bytes& block = version->block_;
    DWORD ignored = 0;
    block.resize(GetFileVersionInfoSizeW(path.c_str(), &ignored));
    void* translation = nullptr;
    UINT length = 0;
    if (block.empty() ||
        !GetFileVersionInfoW(path.c_str(), 0, static_cast<DWORD>(block.size()), block.data()) ||
        !VerQueryValueW(block.data(), u"\\VarFileInfo\\Translation", &translation, &length) ||
        length < 2 * sizeof(WORD))
        return nullptr;
    const auto words = static_cast<const WORD*>(translation);
    char digits[9];
    std::snprintf(digits, sizeof(digits), "%04x%04x", words[0], words[1]);
    version->translation_.assign(digits, digits + 8);
    return version;
}

std::u16string FileVersion::queryString(const std::u16string& name) const {
    void* text = nullptr;
    UINT length = 0;
    const std::u16string path = u"\\StringFileInfo\\" + translation_ + u"\\" + name;
    if (name.empty() || !VerQueryValueW(block_.data(), path.c_str(), &text, &length))
        return {};
    return boundedText(static_cast<const WCHAR*>(text), length);
}
