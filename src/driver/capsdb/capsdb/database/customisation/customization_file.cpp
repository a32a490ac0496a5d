#include "database/customisation/customization_file.h"

#include "input/data_access_adapter.h"

std::unique_ptr<CustomizationFile> CustomizationFile::load(const DataAccessAdapter& data) {
    Bytes bytes;
    return data.getBlob("UI_Customize", bytes) ? create(bytes) : nullptr;
}

std::unique_ptr<CustomizationFile> CustomizationFile::create(const Bytes& bytes) {
    std::unique_ptr<XmlDocument> document = createXmlDocument(bytes);
    if (!document)
        return nullptr;
    return std::unique_ptr<CustomizationFile>(new CustomizationFile(std::move(document)));
}

std::vector<XmlNodeRecord> CustomizationFile::select(const std::u16string& path) const {
    return document_->select(u"/rcf/" + path);
}

std::u16string CustomizationFile::attributePredicate(std::u16string_view name,
                                                     std::u16string_view value) {
    return u"[@" + std::u16string(name) + u"=" + quoteXPathText(value) + u"]";
}
