#include "services/job_codes/stored_bytes.h"

#include <algorithm>

namespace {

struct Buffer : StreamBuffer {
    Buffer()
        : StreamBuffer([](DWORD count) { return new BYTE[count]; },
                       [](BYTE* block) { delete[] block; }) {}
};

template <class Translate>
bool translateBytes(const Bytes& input, Bytes& output, Translate translate) {
    if (input.empty()) {
        output.clear();
        return true;
    }
    Buffer source;
    source.resize(static_cast<DWORD>(input.size()));
    std::ranges::copy(input, source.data());
    Buffer result;
    translate(source, result);
    if (result.size() == 0)
        return false;
    output.assign(result.data(), result.data() + result.size());
    return true;
}

}  // namespace

bool encodeStoredBytes(Encrypt& translator, const Bytes& plain, Bytes& stored) {
    return translateBytes(plain, stored, [&](const StreamBuffer& input, StreamBuffer& output) {
        translator.encodeFixed(input, output);
    });
}

bool decodeStoredBytes(Encrypt& translator, const Bytes& stored, Bytes& plain) {
    return translateBytes(stored, plain, [&](const StreamBuffer& input, StreamBuffer& output) {
        translator.decodeFixed(input, output);
    });
}
