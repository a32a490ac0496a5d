#include "foundation/files/resource_lists.h"

#include "foundation/files/resource_uri.h"
#include "foundation/text/text_conversion.h"

namespace {

// The first object of that name, depth first.
const Json::Value* findObjectByName(const Json::Value& value, const std::string& name) {
    if (!value.isObject() && !value.isArray())
        return nullptr;
    if (value.isObject()) {
        const Json::Value& own = value["name"];
        if (own.isString() && own.asString() == name)
            return &value;
    }
    for (const Json::Value& element : value) {
        if (const Json::Value* found = findObjectByName(element, name))
            return found;
    }
    return nullptr;
}

}  // namespace

WideStrings getDocumentStringList(LocalStorage& storage, const std::u16string& scope,
                                  const std::u16string& name, std::u16string_view path,
                                  const JsonPathArgs& args) {
    const Json::Value* document = storage.getDocument(scope, name);
    return document ? getJsonStringArray(*document, path, args) : WideStrings();
}

WideStrings resolveItemsUri(LocalStorage& storage, const std::u16string& uri) {
    WideStrings parts;
    std::u16string path;
    switch (parseResourceUri(uri, parts, path)) {
        case ResourceUriKind::LocalValue:
            return getDocumentStringList(storage, parts[0], parts[1], path);
        case ResourceUriKind::Temporary:
            return getJsonStringArray(storage.tempDocument(), path);
        case ResourceUriKind::Layout:
            return getDocumentStringList(storage, u"gui/layout", parts[0] + u".dij", path);
        case ResourceUriKind::LayoutSubDocument: {
            const Json::Value* document = storage.getDocument(u"gui/layout", parts[0] + u".dij");
            const Json::Value* object =
                document ? findObjectByName(*document, wideToUtf8(parts[1])) : nullptr;
            return object ? getJsonStringArray(*object, path) : WideStrings();
        }
        default:
            return {};
    }
}
