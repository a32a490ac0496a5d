#pragma once

#include <algorithm>

#include "input/byte_stream.h"
#include "input/xml_value.h"

class ItemTable;
class PrinterInfoAccessor;

// The versions of those records that have grown; 0 stands for their oldest form.
struct ElementFormatInfo {
    DWORD sleVersion = 0;   // string definitions
    DWORD apoeVersion = 0;  // custom options
    bool hasRle = false;    // range definitions
};

// What the constructors need that read their object from a stored model. They throw at damage.
struct RecordContext {
    ByteStream& stream;
    ItemTable& table;
    const PrinterInfoAccessor* user = nullptr;
    ElementFormatInfo formats;

    // A counted list. The count may be damaged, so it reserves no more than a usual list needs.
    template <class ReadElement>
    auto readList(ReadElement readElement) {
        std::vector<decltype(readElement())> list;
        const DWORD count = stream.requireU32();
        list.reserve(std::min<DWORD>(count, 64));
        for (DWORD i = 0; i < count; ++i)
            list.push_back(readElement());
        return list;
    }
};

XmlValue readXmlValue(ByteStream& stream);
void writeXmlValue(ByteStream& stream, const XmlValue& value);
