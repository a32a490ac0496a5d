#pragma once

#include <wingdi.h>

#include "foundation/system/basic_types.h"

// What this driver answers beside the DC_ indices.
enum PrivateCapability : WORD {
    DC_CONTROLLERPLATFORMTYPE = 0x80,
    DC_EXTENDEDMODEL = 0x81,
    DC_MODELSELECTION = 0x82,
    DC_INSTALLEXTENDEDMODEL = 0x83,
    DC_INSTALLEXTENDEDWORDING = 0x84,
};

// The fields in which texts are answered, in characters.
inline constexpr DWORD paperNameWidth = 64;
inline constexpr DWORD binNameWidth = 24;
inline constexpr DWORD personalityWidth = 32;
inline constexpr DWORD platformTypeWidth = 32;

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

// How many bytes an element of the answer's list takes; 0 when the answer is a mere number.
constexpr DWORD capabilityElementSize(WORD index) {
    switch (index) {
        case DC_PAPERS:
        case DC_BINS:
            return sizeof(WORD);
        case DC_MEDIATYPES:
            return sizeof(DWORD);
        case DC_PAPERSIZE:
        case DC_ENUMRESOLUTIONS:
            return 2 * sizeof(LONG);
        case DC_BINNAMES:
            return binNameWidth * sizeof(WCHAR);
        case DC_PERSONALITY:
            return personalityWidth * sizeof(WCHAR);
        case DC_PAPERNAMES:
        case DC_MEDIAREADY:
        case DC_MEDIATYPENAMES:
            return paperNameWidth * sizeof(WCHAR);
        default:
            return 0;
    }
}
