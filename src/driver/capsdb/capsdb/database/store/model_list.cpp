/*
 * Packs a model list into one compressed blob and reads it back through ByteStream. The layout is
 * a 32-bit count, then four texts and a checksum per entry. It carries no field tags, so the
 * writer and the parser must keep the same order.
 */
#include "database/store/model_list.h"

#include <numeric>
#include <stdexcept>

#include "input/byte_stream.h"

DWORD byteSum(const Bytes& bytes) {
    // The DWORD start value makes the sum an unsigned 32-bit one that wraps on overflow: bytes 1,
    // 2 and 255 give 258.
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
        // A count larger than the entries present ends in an exception from a require call, and
        // then the entries already read are dropped too.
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
