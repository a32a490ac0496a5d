#pragma once

#include <memory>

#include "foundation/system/basic_types.h"

class PsdReader;
class XmlDocument;

// The extended capabilities of the models of a driver: elements that replace those of a model's
// description or are added to it.
class ExtensionDescriptionReader {
public:
    explicit ExtensionDescriptionReader(std::unique_ptr<XmlDocument> document);
    ~ExtensionDescriptionReader();

    void applyTo(PsdReader& target, const std::u16string& modelName) const;

private:
    std::unique_ptr<XmlDocument> document_;
};

// Null when the bytes are no such document.
std::unique_ptr<ExtensionDescriptionReader> createExtensionDescriptionReader(const Bytes& bytes);
