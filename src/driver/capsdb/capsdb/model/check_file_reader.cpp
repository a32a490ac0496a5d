/*
 * Walks the root's direct children and leaves the document on the first key, so that attribute
 * then answers for that element. Call findFirstKey before reading the key's attributes.
 */
#include "model/check_file_reader.h"

bool CheckFileReader::findFirstKey() {
    if (document_->nodeName() != u"psdhash" || document_->attribute(u"version").text() != u"1.0")
        return false;
    for (bool moved = document_->moveToFirstChild(); moved;
         moved = document_->moveToNextSibling()) {
        if (document_->nodeName() == u"key")
            return true;
    }
    return false;
}

std::unique_ptr<CheckFileReader> createCheckFileReader(const Bytes& contents) {
    auto document = createXmlDocument(contents);
    return document ? std::make_unique<CheckFileReader>(std::move(document)) : nullptr;
}
