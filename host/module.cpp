#include "module.h"

#include "errors.h"
#include "text.h"

Module::Module(const std::u16string& path)
    : path_(path), handle_(LoadLibraryExW(path.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH)) {
    if (!handle_)
        throw systemError("can't load " + toUtf8(path));
}

Module::~Module() {
    FreeLibrary(handle_);
}

void Module::throwMissing(const char* name) const {
    throw std::runtime_error(toUtf8(path_) + " doesn't export " + name);
}

std::u16string programFolder() {
    std::u16string path(4096, u'\0');
    path.resize(GetModuleFileNameW(nullptr, path.data(), static_cast<DWORD>(path.size())));
    return path.substr(0, path.rfind(u'\\'));
}
