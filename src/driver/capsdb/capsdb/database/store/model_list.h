// The list of the models that an archive of setting descriptions holds.
#pragma once

#include "foundation/system/basic_types.h"

struct ModelListEntry {
    std::u16string entryName;  // the model's name, or one of its other names
    std::u16string descriptionFile;
    std::u16string prebuiltFile;  // empty when the model was not built beforehand
    std::u16string releaseVersion;
    DWORD checksum = 0;
};

using ModelList = std::vector<ModelListEntry>;

// The sum of all bytes, by which descriptions are compared.
DWORD byteSum(const Bytes& bytes);

// As a compressed blob.
Bytes serializeModelList(const ModelList& list);
// Empty when the blob is damaged.
ModelList parseModelList(const Bytes& blob);
