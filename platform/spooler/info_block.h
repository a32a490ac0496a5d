// The answer of an information call: an array of structures, then the texts and data that they
// point to, all in the caller's buffer.
#pragma once

#include <windows.h>

#include <cstring>
#include <string_view>
#include <vector>

namespace platform::spooler {

template <class Info>
class InfoBlock {
public:
    // The next structure; valid until another is added.
    Info& add() { return infos_.emplace_back(); }

    // These belong to the structure added last. An empty text is stored, not left out.
    void setText(LPWSTR Info::*member, std::u16string_view text) {
        std::vector<BYTE> bytes((text.size() + 1) * sizeof(WCHAR));
        std::memcpy(bytes.data(), text.data(), text.size() * sizeof(WCHAR));
        setData(member, std::move(bytes));
    }
    template <class Pointer>
    void setData(Pointer Info::*member, std::vector<BYTE> bytes) {
        auto* info = reinterpret_cast<BYTE*>(&infos_.back());
        auto* pointer = reinterpret_cast<BYTE*>(&(infos_.back().*member));
        std::size_t place = (infos_.size() - 1) * sizeof(Info) + (pointer - info);
        data_.push_back({place, std::move(bytes)});
    }

    // An error code. A buffer that is too small stays as it was; `needed` tells the size.
    DWORD copyTo(BYTE* buffer, DWORD size, DWORD* needed, DWORD* count = nullptr) const {
        std::size_t total = infos_.size() * sizeof(Info);
        for (const Data& data : data_)
            total += aligned(data.bytes.size());
        *needed = static_cast<DWORD>(total);
        if (total > size || (total != 0 && !buffer))
            return ERROR_INSUFFICIENT_BUFFER;

        if (total != 0)
            std::memcpy(buffer, infos_.data(), infos_.size() * sizeof(Info));
        BYTE* end = buffer + infos_.size() * sizeof(Info);
        for (const Data& data : data_) {
            std::memcpy(end, data.bytes.data(), data.bytes.size());
            std::memcpy(buffer + data.pointerPlace, &end, sizeof(end));
            end += aligned(data.bytes.size());
        }
        if (count)
            *count = static_cast<DWORD>(infos_.size());
        return ERROR_SUCCESS;
    }

private:
    struct Data {
        std::size_t pointerPlace;
        std::vector<BYTE> bytes;
    };
    static std::size_t aligned(std::size_t size) {
        return (size + alignof(Info) - 1) / alignof(Info) * alignof(Info);
    }

    std::vector<Info> infos_;
    std::vector<Data> data_;
};

}  // namespace platform::spooler
