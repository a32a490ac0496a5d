/*
 * Loads a module for the life of a Module object and turns a failed load or an absent required
 * export into an exception.
 */
#include "module.h"

#include "errors.h"
#include "foundation/text/text_conversion.h"

Module::Module(const std::u16string& path)
    : path_(path), handle_(LoadLibraryExW(path.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH)) {
    if (!handle_)
        throw systemError("can't load " + wideToUtf8(path));
}

// The constructor throws on a null handle, so there is one to free here.
Module::~Module() {
    FreeLibrary(handle_);
}

void Module::throwMissing(const char* name) const {
    throw std::runtime_error(wideToUtf8(path_) + " doesn't export " + name);
}
