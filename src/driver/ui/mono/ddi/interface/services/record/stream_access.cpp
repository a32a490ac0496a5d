#include "services/record/stream_access.h"

#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/compressed_blob.h"
#include "services/json_members.h"

std::unique_ptr<StreamAccess> StreamAccess::create(Bytes& stream) try {
    Bytes text;
    if (!uncompressBuffer(stream, text))
        return nullptr;
    auto document = JsonHelper::createFromBytes(text, u"");
    if (!document && !text.empty())
        return nullptr;
    return std::unique_ptr<StreamAccess>(new StreamAccess(stream, std::move(document)));
} catch (const std::exception&) {
    return nullptr;
}

StreamAccess::~StreamAccess() {
    commit();
}

std::u16string StreamAccess::getValue(std::u16string_view name) const try {
    return document_ ? getJsonMemberStringOrEmpty(document_->root(), name) : std::u16string();
} catch (const std::exception&) {
    return {};
}

bool StreamAccess::setValue(std::u16string_view name, std::u16string_view value) try {
    if (name.empty() || !document_)
        return false;
    const std::u16string path = u"." + std::u16string(name);
    setJsonString(document_->root(), path, value);
    modified_ = true;
    return getJsonString(document_->root(), path) == value;
} catch (const std::exception&) {
    return false;
}

bool StreamAccess::keys(WideStrings& names) const try {
    if (document_)
        names = getJsonMemberNames(document_->root(), u".");
    return document_ && !names.empty();
} catch (const std::exception&) {
    return false;
}

void StreamAccess::commit() try {
    if (!document_ || !modified_)
        return;
    const std::string text = writeJsonText(document_->root(), false);
    Bytes stream;
    if (compressBuffer({text.begin(), text.end()}, stream))
        stream_ = std::move(stream);
} catch (const std::exception&) {
}
