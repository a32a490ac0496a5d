/*
 * Splits resource texts into kind, parts and path with three patterns, and answers questions about
 * them from that split. `parseResourceUri` is the one place that knows the syntax; the other calls
 * go through it, and `getResourceValueKind` then asks the storage.
 */
#include "foundation/storage/resource_uri.h"

#include "foundation/text/wide_regex.h"

// `local:gui/main?path=size` gives parts `gui` and `main` and path `size`; without `?path=size` it
// is a LocalDocument. `layout:main/tab?path=size` gives `main` and `tab`, but `layout:main` alone
// is None, as a layout needs a path. For None, `path` is left alone.
ResourceUriKind parseResourceUri(const std::u16string& uri, WideStrings& parts,
                                 std::u16string& path) {
    static const WideRegex temporary(u"^temp:(.+)$");
    static const WideRegex local(u"^local:(?:(.+)/)?([^/^?]+)(?:[?]path=(.+))?$");
    static const WideRegex layout(u"^layout:([^/]+)(?:/(.+))?[?]path=(.+)$");

    parts.clear();
    if (const auto groups = temporary.match(uri)) {
        path = (*groups)[1];
        return ResourceUriKind::Temporary;
    }
    if (const auto groups = local.match(uri)) {
        parts = {(*groups)[1], (*groups)[2]};
        path = (*groups)[3];
        return path.empty() ? ResourceUriKind::LocalDocument : ResourceUriKind::LocalValue;
    }
    if (const auto groups = layout.match(uri)) {
        parts = {(*groups)[1], (*groups)[2]};
        path = (*groups)[3];
        return parts[1].empty() ? ResourceUriKind::Layout : ResourceUriKind::LayoutSubDocument;
    }
    return ResourceUriKind::None;
}

bool isResourceUri(const std::u16string& text) {
    WideStrings parts;
    std::u16string path;
    return parseResourceUri(text, parts, path) != ResourceUriKind::None;
}

ResourceLocation getResourceLocation(const std::u16string& uri) {
    WideStrings parts;
    std::u16string path;
    const ResourceUriKind kind = parseResourceUri(uri, parts, path);
    if (kind != ResourceUriKind::LocalDocument && kind != ResourceUriKind::LocalValue)
        return {};
    return {parts[0], parts[1], path};
}

// `layout:main?path=size` asks for `size` in `main.dij` of `gui/layout`. Whole documents and
// layout subdocuments end at the default.
JsonValueKind getResourceValueKind(LocalStorage& storage, const std::u16string& uri) {
    WideStrings parts;
    std::u16string path;
    switch (parseResourceUri(uri, parts, path)) {
        case ResourceUriKind::LocalValue:
            return storage.getValueKind(parts[0], parts[1], path);
        case ResourceUriKind::Temporary:
            return storage.getTempValueKind(path);
        case ResourceUriKind::Layout:
            return storage.getValueKind(u"gui/layout", parts[0] + u".dij", path);
        default:
            return JsonValueKind::None;
    }
}
