#pragma once

#include <tuple>

#include "foundation/files/paths.h"

// A path of the package, with backslashes; the folder is empty for a name alone.
struct PackagedPath {
    explicit PackagedPath(const std::u16string& path) {
        std::tie(folder, fileName) = splitPathAtLastSeparator(path, u'\\');
        if (fileName.empty())
            std::swap(folder, fileName);
    }
    std::u16string folder;
    std::u16string fileName;
};
