/*
 * Parses a file as XML and accepts it as a setting description only if its root fits; a "psd" root
 * also needs a known version and a "model" child.
 */
#include "input/psd_reader.h"

namespace {

bool isKnownVersion(const std::u16string& version) {
    return version == u"1.0" || version == u"1.1" || version == u"1.2";
}

bool hasValidRoot(XmlDocument& document) {
    if (document.nodeName() == u"innerpsd")
        return true;
    if (document.nodeName() != u"psd" || !isKnownVersion(document.attribute(u"version").text()))
        return false;
    // Looks at direct children only. Text between elements has an empty node name and is passed
    // over.
    for (bool found = document.moveToFirstChild(); found; found = document.moveToNextSibling()) {
        if (document.nodeName() == u"model")
            return true;
    }
    return false;
}

}  // namespace

std::unique_ptr<PsdReader> PsdReader::create(const Bytes& file) {
    std::unique_ptr<XmlDocument> document = createXmlDocument(file);
    if (!document || !hasValidRoot(*document))
        return nullptr;
    // The check may have left the cursor on a child, and users of document() would start from
    // there.
    document->moveToRoot();
    return std::unique_ptr<PsdReader>(new PsdReader(std::move(document)));
}
