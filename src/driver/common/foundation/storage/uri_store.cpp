#include "foundation/storage/uri_store.h"

#include "foundation/storage/resource_uri.h"
#include "foundation/text/text_conversion.h"

namespace {

// Depth first; the value itself comes first.
const Json::Value* findJsonObjectByName(const Json::Value& value, const std::string& name) {
    if (value.isObject() && value["name"] == name)
        return &value;
    if (!value.isObject() && !value.isArray())
        return nullptr;
    for (const Json::Value& child : value) {
        if (const Json::Value* found = findJsonObjectByName(child, name))
            return found;
    }
    return nullptr;
}

// A value's document and its path there; no document for an address of nothing.
struct Place {
    const Json::Value* document = nullptr;
    std::u16string path;
};

Place findToRead(LocalStorage* storage, const std::u16string& uri) {
    if (!storage)
        return {};
    WideStrings parts;
    Place place;
    switch (parseResourceUri(uri, parts, place.path)) {
        case ResourceUriKind::LocalValue:
            place.document = storage->getDocument(parts[0], parts[1]);
            break;
        case ResourceUriKind::Temporary:
            place.document = &storage->tempDocument();
            break;
        case ResourceUriKind::Layout:
            place.document = storage->getDocument(u"gui/layout", parts[0] + u".dij");
            break;
        case ResourceUriKind::LayoutSubDocument:
            place.document = storage->getDocument(u"gui/layout", parts[0] + u".dij");
            if (place.document)
                place.document = findJsonObjectByName(*place.document, wideToUtf8(parts[1]));
            break;
        case ResourceUriKind::LocalDocument:
        case ResourceUriKind::None:
            break;
    }
    return place;
}

// `readValue` and `writeValue` are the JSON functions of a type.
template <class Read>
auto read(LocalStorage* storage, const std::u16string& uri, Read readValue) {
    const Place place = findToRead(storage, uri);
    return readValue(place.document ? *place.document : Json::Value::nullSingleton(), place.path,
                     {});
}

template <class Write, class T>
void write(LocalStorage* storage, const std::u16string& uri, Write writeValue, T value) {
    if (!storage)
        return;
    WideStrings parts;
    std::u16string path;
    const ResourceUriKind kind = parseResourceUri(uri, parts, path);
    Json::Value* document = kind == ResourceUriKind::LocalValue
                                ? storage->getDocument(parts[0], parts[1])
                            : kind == ResourceUriKind::Temporary ? &storage->tempDocument()
                                                                 : nullptr;
    if (document)
        writeValue(*document, path, value, {});
}

}  // namespace

std::int32_t UriStore::getInt(const std::u16string& uri) const {
    return read(storage_.get(), uri, getJsonInt);
}

std::u16string UriStore::getString(const std::u16string& uri) const {
    return read(storage_.get(), uri, getJsonString);
}

bool UriStore::getBool(const std::u16string& uri) const {
    return read(storage_.get(), uri, getJsonBool);
}

void UriStore::setInt(const std::u16string& uri, std::int32_t value) {
    write(storage_.get(), uri, setJsonInt, value);
}

void UriStore::setString(const std::u16string& uri, std::u16string_view value) {
    write(storage_.get(), uri, setJsonString, value);
}

void UriStore::setBool(const std::u16string& uri, bool value) {
    write(storage_.get(), uri, setJsonBool, value);
}

WideStrings resolveItemsUri(LocalStorage& storage, const std::u16string& uri) {
    return read(&storage, uri, getJsonStringArray);
}
