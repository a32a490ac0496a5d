#include "database/store/model_list.h"

#include <numeric>
#include <optional>
#include <stdexcept>

#include "database/store/byte_stream.h"
#include "foundation/text/strings.h"

namespace {

std::optional<unsigned> parsePart(const std::u16string& text) {
    constexpr std::size_t longestPart = 9;
    if (text.empty() || text.size() > longestPart ||
        text.find_first_not_of(u"0123456789") != std::u16string::npos)
        return std::nullopt;
    return parseInt(text);
}

}  // namespace

DWORD byteSum(const Bytes& bytes) {
    return std::accumulate(bytes.begin(), bytes.end(), DWORD(0));
}

Bytes serializeModelList(const ModelList& list) {
    ByteStream stream = createByteStreamWriter();
    stream.writeU32(static_cast<DWORD>(list.size()));
    for (const ModelListEntry& entry : list) {
        stream.writeWString(entry.entryName);
        stream.writeWString(entry.descriptionFile);
        stream.writeWString(entry.prebuiltFile);
        stream.writeWString(entry.releaseVersion);
        stream.writeU32(entry.checksum);
    }
    return stream.compress();
}

ModelList parseModelList(const Bytes& blob) {
    ByteStream stream;
    if (!stream.loadCompressed(blob))
        return {};

    try {
        ModelList list;
        for (DWORD count = stream.requireU32(); count > 0; --count) {
            ModelListEntry entry;
            entry.entryName = stream.requireWString();
            entry.descriptionFile = stream.requireWString();
            entry.prebuiltFile = stream.requireWString();
            entry.releaseVersion = stream.requireWString();
            entry.checksum = stream.requireU32();
            list.push_back(std::move(entry));
        }
        return list;
    } catch (const std::runtime_error&) {
        return {};
    }
}

VersionOrder compareVersions(const std::u16string& first, const std::u16string& second) {
    const WideStrings firstParts = splitString(first, u".");
    const WideStrings secondParts = splitString(second, u".");
    if (firstParts.size() != secondParts.size())
        return VersionOrder::Unknown;

    for (std::size_t i = 0; i < firstParts.size(); ++i) {
        const auto a = parsePart(firstParts[i]);
        const auto b = parsePart(secondParts[i]);
        if (!a || !b)
            return VersionOrder::Unknown;
        if (*a != *b)
            return *a > *b ? VersionOrder::Newer : VersionOrder::Older;
    }
    return VersionOrder::Equal;
}
