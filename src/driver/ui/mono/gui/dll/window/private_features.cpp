#include "window/private_features.h"

#include <algorithm>

#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"

WideStrings getPrivateFeatures(LocalStorage& storage) {
    const auto package = storage.getReadOnly();
    const Json::Value* fixed =
        package ? package->getDocument(u"gui/main", u"fixed_settings") : nullptr;
    return fixed ? getJsonStringArray(*fixed, u".private_features") : WideStrings();
}

bool isPrivateFeature(LocalStorage& storage, const std::u16string& name) {
    const WideStrings names = getPrivateFeatures(storage);
    return std::ranges::find(names, name) != names.end();
}
