#pragma once

#include "foundation/system/basic_types.h"

// What DeviceCapabilities is told: a number or, with a list, the count of its elements.
struct CapabilityAnswer {
    CapabilityAnswer(DWORD result = 0) : result(result) {}

    DWORD result;
    // The elements as the caller's buffer takes them.
    Bytes list;

    template <class Number>
    void addNumber(Number number) {
        const auto* const bytes = reinterpret_cast<const BYTE*>(&number);
        list.insert(list.end(), bytes, bytes + sizeof number);
    }
    // Into a field of that many characters, of which the last is always a zero.
    void addText(std::u16string_view text, std::size_t width) {
        const std::u16string_view kept = text.substr(0, width - 1);
        const auto* const bytes = reinterpret_cast<const BYTE*>(kept.data());
        const std::size_t end = list.size() + width * sizeof(WCHAR);
        list.insert(list.end(), bytes, bytes + kept.size() * sizeof(WCHAR));
        list.resize(end);
    }
};
