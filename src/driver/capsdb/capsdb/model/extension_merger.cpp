/*
 * Takes the fragments below each "merge" element of a piece and works them into the model's
 * description at the place that the element's "txpath" names. Fragments are handled one after the
 * other, so what one adds is there for the next.
 */
#include "model/extension_merger.h"

#include "input/psd_reader.h"

namespace {

// A path may select what earlier fragments added, so that a piece could double the description
// again and again.
constexpr std::size_t mostChangedElements = 10000;

std::unique_ptr<XmlDocument> readPiece(const Bytes& file) {
    std::unique_ptr<XmlDocument> document = createXmlDocument(file);
    if (!document)
        return nullptr;
    const std::u16string root = document->nodeName();
    // Moving to the first child tests that the root isn't empty, but leaves the document there. It
    // is moved back below because the caller reads the root's name.
    const bool isPiece = (root == u"extensionpsd" || root == u"pluginpsd") &&
                         document->attribute(u"version").text() == u"1.0" &&
                         document->moveToFirstChild();
    if (!isPiece)
        return nullptr;
    document->moveToRoot();
    return document;
}

}  // namespace

bool mergeExtensionPsd(const Bytes& file, PsdReader& target) {
    const auto piece = readPiece(file);
    if (!piece)
        return false;

    XmlDocument& model = target.document();
    std::size_t changedElements = 0;
    const std::u16string mergesPath = u"/" + piece->nodeName() + u"/merge";
    const std::vector<XmlNodeRecord> merges = piece->select(mergesPath);
    for (std::size_t i = 1; i <= merges.size(); ++i) {
        const std::u16string place = merges[i - 1].attributeText(u"txpath");
        // "/a/b" gives "/a".
        const std::u16string parent = place.substr(0, place.rfind(u'/'));
        const std::u16string fragmentsPath = indexedPath(mergesPath, i) + u"/*";
        const std::size_t fragmentCount = piece->select(fragmentsPath).size();
        for (std::size_t j = 1; j <= fragmentCount; ++j) {
            // Asked again for each fragment: the first may create the place, and the second is
            // then merged into it.
            const bool isThere = !model.select(place).empty();
            changedElements += model.select(isThere ? place : parent).size();
            // Counted before the change, so the step that would pass the limit isn't made. Earlier
            // changes stay, and the piece still counts as merged.
            if (changedElements > mostChangedElements)
                return true;
            const std::u16string fragment = indexedPath(fragmentsPath, j);
            if (isThere)
                model.mergeSelected(place, fragment, *piece, u"name");
            else
                model.appendSelected(parent, fragment, *piece);
        }
    }
    return true;
}
