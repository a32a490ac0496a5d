#include "devmode/databases/paper_size.h"

#include <algorithm>

#include "foundation/json/json_path.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "services/json_members.h"

namespace {

constexpr std::u16string_view pixelPrefix = u"pixel:";

// A table's name comes from a DEVMODE and becomes part of a path.
bool isTableName(std::u16string_view name) {
    return !name.empty() && name.find_first_of(u"\\/:") == name.npos &&
           name.find(u"..") == name.npos;
}

// The first paper tells for which resolutions the table has columns.
WideStrings listUnits(const Json::Value& document) {
    WideStrings units = {u"mm", u"inch", u"point"};
    const WideStrings papers = getJsonMemberNames(document, u".standard_papers");
    if (papers.empty())
        return units;
    for (std::u16string& unit :
         getJsonMemberNames(document, u".standard_papers.%", {papers.front()})) {
        if (unit.starts_with(pixelPrefix))
            units.push_back(std::move(unit));
    }
    return units;
}

// "1200x600"; one number stands for both directions.
DWORD parseResolution(std::u16string_view text) {
    const WideStrings numbers = splitString(text, u"x");
    const DWORD x = static_cast<WORD>(parseDouble(numbers.front(), 0));
    const DWORD y = static_cast<WORD>(parseDouble(numbers.back(), 0));
    return x | y << 16;
}

// Writes the names of the papers, then `writeRecord` for each paper and unit.
template <class WriteRecord>
void compilePapers(const Json::Value& document, std::u16string_view group, const WideStrings& units,
                   BinaryBuffer& buffer, WriteRecord writeRecord) {
    const Json::Value none;
    const auto member = [&none](const Json::Value& value, std::u16string_view name) {
        const Json::Value* found = jsonFindMember(value, name);
        return found ? found : &none;
    };
    const Json::Value* papers = member(document, group);
    const WideStrings names = getJsonMemberNames(*papers, u".");
    const auto count = static_cast<WCHAR>(names.size());
    buffer.write(&count, 1);
    for (const std::u16string& name : names)
        buffer.writeString(name);
    for (const std::u16string& name : names) {
        for (const std::u16string& unit : units)
            writeRecord(*member(*member(*papers, name), unit));
    }
}

void compile(const Json::Value& document, BinaryBuffer& buffer) {
    const WideStrings units = listUnits(document);
    const auto firstPixels =
        std::ranges::find_if(units, [](const auto& unit) { return unit.starts_with(pixelPrefix); });
    const auto resolutionCount = static_cast<WCHAR>(units.end() - firstPixels);
    buffer.write(&resolutionCount, 1);
    for (auto unit = firstPixels; unit != units.end(); ++unit) {
        const DWORD resolution = parseResolution(unit->substr(pixelPrefix.size()));
        buffer.writeWords(&resolution, 1);
    }

    const auto writeNumber = [&buffer](const Json::Value& record, std::u16string_view name) {
        const auto number = static_cast<DWORD>(getJsonMemberInt(record, name));
        buffer.writeWords(&number, 1);
    };
    compilePapers(document, u"standard_papers", units, buffer, [&](const Json::Value& record) {
        for (const auto* name :
             {u"width", u"height", u"offsetx", u"offsety", u"page_width", u"page_height"})
            writeNumber(record, name);
    });
    compilePapers(document, u"custom_papers", units, buffer, [&](const Json::Value& record) {
        for (const auto* name : {u"width", u"height"})
            buffer.writeString(getJsonMemberStringOrEmpty(record, name));
        for (const auto* name : {u"offsetx", u"offsety"})
            writeNumber(record, name);
    });
}

PaperExtent readExtent(CompiledReader& reader) {
    const auto width = static_cast<LONG>(reader.readWord());
    const auto length = static_cast<LONG>(reader.readWord());
    return {width, length};
}

void readPaper(CompiledReader& reader, StandardPaper& paper) {
    paper.size = readExtent(reader);
    paper.margins = readExtent(reader);
    paper.printableArea = readExtent(reader);
}

void readPaper(CompiledReader& reader, CustomPaper& paper) {
    paper.width = reader.readText();
    paper.length = reader.readText();
    paper.margins = readExtent(reader);
}

template <class Papers>
void readPapers(CompiledReader& reader, std::size_t unitCount, Papers& papers) {
    papers.clear();
    WideStrings names(reader.readCount());
    for (std::u16string& name : names)
        name = reader.readText();
    for (const std::u16string& name : names) {
        auto& records = papers[name];
        records.resize(unitCount);
        for (auto& record : records)
            readPaper(reader, record);
    }
}

}  // namespace

bool PaperSize::load() {
    if (!loaded_)
        loaded_ =
            isTableName(name_) &&
            loadCompiledTable(environment_,
                              {u"metadata/paper/", name_ + u".json", u"paper\\" + name_ + u".dat",
                               compile, [this](CompiledReader& reader) { read(reader); }});
    return loaded_;
}

void PaperSize::read(CompiledReader& reader) {
    resolutions_.resize(reader.readCount());
    for (Resolution& resolution : resolutions_) {
        const DWORD pair = reader.readWord();
        resolution = {LOWORD(pair), HIWORD(pair)};
    }
    const std::size_t unitCount = static_cast<std::size_t>(PaperUnit::Pixel) + resolutions_.size();
    readPapers(reader, unitCount, standardPapers_);
    readPapers(reader, unitCount, customPapers_);
}

template <class Paper>
const Paper* PaperSize::find(const Papers<Paper>& papers, const std::u16string& paper,
                             PaperUnit unit, Resolution resolution) {
    if (!load())
        return nullptr;
    auto column = static_cast<std::size_t>(unit);
    if (unit == PaperUnit::Pixel)
        column += std::ranges::find(resolutions_, resolution) - resolutions_.begin();
    const auto found = papers.find(paper);
    return found != papers.end() && column < found->second.size() ? &found->second[column]
                                                                  : nullptr;
}

const StandardPaper* PaperSize::findStandardPaper(const std::u16string& paper, PaperUnit unit,
                                                  WORD xResolution, WORD yResolution) {
    return find(standardPapers_, paper, unit, {xResolution, yResolution});
}

const CustomPaper* PaperSize::findCustomPaper(const std::u16string& paper, PaperUnit unit,
                                              WORD xResolution, WORD yResolution) {
    return find(customPapers_, paper, unit, {xResolution, yResolution});
}
