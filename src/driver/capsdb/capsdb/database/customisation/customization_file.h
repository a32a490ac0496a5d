#pragma once

#include "input/xml_document.h"

class DataAccessAdapter;

// What an administrator decided for a printer: a document with the root element "rcf" that the host
// keeps with the printer's data.
class CustomizationFile {
public:
    // Null when there is none that can be read.
    static std::unique_ptr<CustomizationFile> load(const DataAccessAdapter& data);
    static std::unique_ptr<CustomizationFile> create(const Bytes& bytes);

    // `path` begins below the root element.
    std::vector<XmlNodeRecord> select(const std::u16string& path) const;
    // For a path: only the elements whose attribute has that value.
    static std::u16string attributePredicate(std::u16string_view name, std::u16string_view value);

private:
    explicit CustomizationFile(std::unique_ptr<XmlDocument> document)
        : document_(std::move(document)) {}

    std::unique_ptr<XmlDocument> document_;
};
