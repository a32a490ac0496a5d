#pragma once

#include <memory>

#include "input/xml_document.h"

// A check file: root "psdhash" of version "1.0", whose first "key" element carries the number that
// certifies a description.
class CheckFileReader {
public:
    explicit CheckFileReader(std::unique_ptr<XmlDocument> document)
        : document_(std::move(document)) {}

    // Moves to the key; false when this is no valid check file.
    bool findFirstKey();
    XmlValue attribute(std::u16string_view name) const { return document_->attribute(name); }

private:
    std::unique_ptr<XmlDocument> document_;
};

// Null when the contents are no XML document.
std::unique_ptr<CheckFileReader> createCheckFileReader(const Bytes& contents);
