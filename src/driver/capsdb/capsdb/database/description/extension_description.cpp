#include "database/description/extension_description.h"

#include "input/psd_reader.h"

namespace {

constexpr char16_t replacementsPath[] = u"/extcapspsd/replace";

}  // namespace

ExtensionDescriptionReader::ExtensionDescriptionReader(std::unique_ptr<XmlDocument> document)
    : document_(std::move(document)) {}

ExtensionDescriptionReader::~ExtensionDescriptionReader() = default;

void ExtensionDescriptionReader::applyTo(PsdReader& target, const std::u16string& modelName) const {
    const std::u16string modelPath = u"/psd/model[@id=" + quoteXPathText(modelName) + u"]";
    const auto replacements = document_->select(replacementsPath);
    for (std::size_t i = 1; i <= replacements.size(); ++i) {
        // Only the last step counts: the replacement is always made in the given model.
        const std::u16string targetPath = replacements[i - 1].attributeText(u"txpath");
        const std::size_t lastStep = targetPath.rfind(u'/');
        if (lastStep == targetPath.npos)
            continue;
        const std::u16string here = modelPath + targetPath.substr(lastStep);
        const std::u16string contents = indexedPath(replacementsPath, i) + u"/*";
        const std::size_t count = document_->select(contents).size();
        for (std::size_t j = 1; j <= count; ++j) {
            const std::u16string there = indexedPath(contents, j);
            if (!target.document().replaceSelected(here, there, *document_))
                target.document().appendSelected(modelPath, there, *document_);
        }
    }
}

std::unique_ptr<ExtensionDescriptionReader> createExtensionDescriptionReader(const Bytes& bytes) {
    std::unique_ptr<XmlDocument> document = createXmlDocument(bytes);
    if (!document || document->nodeName() != u"extcapspsd" ||
        document->attribute(u"version").text() != u"1.0" || !document->moveToFirstChild())
        return nullptr;
    return std::make_unique<ExtensionDescriptionReader>(std::move(document));
}
