#include "foundation/system/dll_file.h"

#include "foundation/system/checked_allocation.h"

std::unique_ptr<DllFile> DllFile::create(const WCHAR* path, bool deferLoading) {
    if (!path)
        return nullptr;
    auto file = ownChecked("DllFile.", new (std::nothrow) DllFile(path));
    if (!deferLoading && !file->load())
        return nullptr;
    return file;
}

DllFile::~DllFile() {
    if (module_)
        FreeLibrary(module_);
}

bool DllFile::load() {
    // Its own folder comes first for the libraries that it needs.
    if (!module_)
        module_ = LoadLibraryExW(path_.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
    return module_ != nullptr;
}
