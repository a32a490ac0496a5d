#include "script/tamo/uri_store.h"

#include "foundation/files/resource_uri.h"

namespace {

// Depth first, in the order of the library; the value itself comes first.
const Json::Value* findJsonObjectByName(const Json::Value& value, std::u16string_view member,
                                        const std::u16string& name) {
    if (value.isObject() && getJsonString(value, member) == name)
        return &value;
    if (!value.isObject() && !value.isArray())
        return nullptr;
    for (const Json::Value& child : value) {
        if (const Json::Value* found = findJsonObjectByName(child, member, name))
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
                place.document = findJsonObjectByName(*place.document, u".name", parts[1]);
            break;
        case ResourceUriKind::LocalDocument:
        case ResourceUriKind::None:
            break;
    }
    return place;
}

template <class Read>
auto read(LocalStorage* storage, const std::u16string& uri, Read readValue) {
    const Place place = findToRead(storage, uri);
    return readValue(place.document ? *place.document : Json::Value::nullSingleton(), place.path);
}

template <class Write>
void write(LocalStorage* storage, const std::u16string& uri, Write writeValue) {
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
        writeValue(*document, path);
}

}  // namespace

std::int32_t UriStore::getInt(const std::u16string& uri) const {
    return read(storage_.get(), uri, [](const Json::Value& document, const std::u16string& path) {
        return getJsonInt(document, path);
    });
}

std::u16string UriStore::getString(const std::u16string& uri) const {
    return read(storage_.get(), uri, [](const Json::Value& document, const std::u16string& path) {
        return getJsonString(document, path);
    });
}

bool UriStore::getBool(const std::u16string& uri) const {
    return read(storage_.get(), uri, [](const Json::Value& document, const std::u16string& path) {
        return getJsonBool(document, path);
    });
}

void UriStore::setInt(const std::u16string& uri, std::int32_t value) {
    write(storage_.get(), uri, [&](Json::Value& document, const std::u16string& path) {
        setJsonInt(document, path, value);
    });
}

void UriStore::setString(const std::u16string& uri, std::u16string_view value) {
    write(storage_.get(), uri, [&](Json::Value& document, const std::u16string& path) {
        setJsonString(document, path, value);
    });
}

void UriStore::setBool(const std::u16string& uri, bool value) {
    write(storage_.get(), uri, [&](Json::Value& document, const std::u16string& path) {
        setJsonBool(document, path, value);
    });
}
