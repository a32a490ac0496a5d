// Short texts by which screens and scripts address stored values: "local:", "temp:", "layout:".
#pragma once

#include "foundation/storage/local_storage.h"

// The number 5 belongs to no kind here.
enum class ResourceUriKind : int {
    LocalDocument = 0,
    LocalValue = 1,
    Temporary = 2,
    Layout = 3,
    LayoutSubDocument = 4,
    None = 6
};

// All three stay empty when the text is not a `local:` one; `path` is also empty for a whole
// document.
struct ResourceLocation {
    std::u16string scope;
    std::u16string name;
    std::u16string path;
};

// `parts` holds two texts for local and layout kinds, of which one may be empty, and none
// otherwise.
ResourceUriKind parseResourceUri(const std::u16string& uri, WideStrings& parts,
                                 std::u16string& path);
bool isResourceUri(const std::u16string& text);
ResourceLocation getResourceLocation(const std::u16string& uri);
JsonValueKind getResourceValueKind(LocalStorage& storage, const std::u16string& uri);
