#pragma once

#include "input/xml_document.h"

// A setting description: either the items of some models, root "psd", or what all models share,
// root "innerpsd".
class PsdReader {
public:
    // Null when the file is no such document.
    static std::unique_ptr<PsdReader> create(const Bytes& file);

    std::vector<XmlNodeRecord> select(const std::u16string& path) const {
        return document_->select(path);
    }
    // For the descriptions that are merged into this one.
    XmlDocument& document() { return *document_; }

private:
    explicit PsdReader(std::unique_ptr<XmlDocument> document) : document_(std::move(document)) {}

    std::unique_ptr<XmlDocument> document_;
};
