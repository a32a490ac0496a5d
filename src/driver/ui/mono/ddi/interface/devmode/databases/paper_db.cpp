#include "devmode/databases/paper_db.h"

#include <algorithm>

#include "devmode/databases/paper_size.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/json/json_path.h"
#include "foundation/text/strings.h"
#include "services/json_members.h"
#include "services/system_queries.h"

namespace {

constexpr std::u16string_view customPaperSize = u"custompapersize";

struct PaperCommands {
    std::u16string name;
    std::u16string jobCommand;
    DWORD pdlCommand = 0;
    DWORD logId = 0;
    std::u16string logText;
};
using PaperCommandList = std::vector<PaperCommands>;

void compilePapers(const Json::Value* papers, BinaryBuffer& buffer) {
    const WideStrings names = papers ? getJsonMemberNames(*papers, u".") : WideStrings();
    const auto count = static_cast<WCHAR>(names.size());
    buffer.write(&count, 1);
    for (const std::u16string& name : names)
        buffer.writeString(name);
    for (const std::u16string& name : names) {
        const Json::Value& paper = *jsonFindMember(*papers, name);
        const DWORD numbers[] = {static_cast<DWORD>(getJsonMemberInt(paper, u"pdlcmd")),
                                 static_cast<DWORD>(getJsonMemberInt(paper, u"logid"))};
        buffer.writeString(getJsonMemberStringOrEmpty(paper, u"jobcmd"));
        buffer.writeWords(numbers, std::size(numbers));
        buffer.writeString(getJsonMemberStringOrEmpty(paper, u"logstr"));
    }
}

void compile(const Json::Value& document, BinaryBuffer& buffer) {
    for (const auto* name : {u"feature", u"selector", u"default"})
        buffer.writeString(getJsonMemberStringOrEmpty(document, name));
    compilePapers(jsonFindMember(document, u"standard_papers"), buffer);
    compilePapers(jsonFindMember(document, u"custom_papers"), buffer);
}

void readPapers(CompiledReader& reader, PaperCommandList& papers) {
    PaperCommandList list(reader.readCount());
    for (PaperCommands& paper : list)
        paper.name = reader.readText();
    for (PaperCommands& paper : list) {
        paper.jobCommand = reader.readText();
        paper.pdlCommand = reader.readWord();
        paper.logId = reader.readWord();
        paper.logText = reader.readText();
    }
    std::ranges::move(list, std::back_inserter(papers));
}

// Units that are none come from scripts.
PaperUnit knownUnit(PaperUnit unit) {
    return unit >= PaperUnit::Millimetre && unit <= PaperUnit::Pixel ? unit : PaperUnit::Millimetre;
}

PaperExtent withoutMargins(const PaperExtent& size, const PaperExtent& margins) {
    return {static_cast<LONG>(size.width - 2LL * margins.width),
            static_cast<LONG>(size.length - 2LL * margins.length)};
}

// What all operations on measures are asked for.
struct PaperQuery {
    PaperSize* table;
    std::u16string paper;
    PaperUnit unit;
    WORD xResolution;
    WORD yResolution;

    const StandardPaper* standardPaper() const {
        return table->findStandardPaper(paper, unit, xResolution, yResolution);
    }
    // Registered sizes share the record of the size that is set for one job.
    const CustomPaper* customPaper() const {
        return table->findCustomPaper(
            isCustomPaperSizeName(paper) ? std::u16string(customPaperSize) : paper, unit,
            xResolution, yResolution);
    }
};

class PaperDatabase : public PaperDB {
public:
    PaperDatabase(const PrinterEnvironment& environment, CapsDBIF* capsDB)
        : environment_(environment), capsDB_(capsDB) {}

    bool getPaperSize(PaperExtent& size, const WCHAR* table, const WCHAR* paper, PaperUnit unit,
                      WORD xResolution, WORD yResolution) override;
    bool getPrintableArea(PaperExtent& area, const WCHAR* table, const WCHAR* paper, PaperUnit unit,
                          WORD xResolution, WORD yResolution) override;
    bool getMargins(PaperExtent& margins, const WCHAR* table, const WCHAR* paper, PaperUnit unit,
                    WORD xResolution, WORD yResolution) override;
    const WCHAR* getFeature() override { return load() ? feature_.c_str() : nullptr; }
    const WCHAR* getSelector() override { return load() ? selector_.c_str() : nullptr; }
    const WCHAR* getJobCommand(const WCHAR* paper) override;
    bool getPdlCommand(const WCHAR* paper, DWORD* command) override;
    bool getPdlCommandChecked(const WCHAR* paper, DWORD* command) override {
        return getPdlCommand(paper, command);
    }
    bool getLogId(const WCHAR* paper, DWORD* logId) override;
    const WCHAR* getLogString(const WCHAR* paper) override;

private:
    bool load();
    void read(CompiledReader& reader);
    const PaperCommands* findPaper(std::u16string_view name);
    // Registered sizes take the commands of the size that is set for one job.
    const PaperCommands* findPrintedPaper(const WCHAR* name);

    template <class Answer>
    bool answer(const WCHAR* table, const WCHAR* paper, PaperUnit unit, WORD xResolution,
                WORD yResolution, Answer answer);
    PaperExtent getCustomSize(const PaperQuery& query);
    PaperExtent getRegisteredSize(const PaperQuery& query);
    PaperExtent getCurrentSize(const PaperQuery& query);

    PrinterEnvironment environment_;
    CapsDBIF* capsDB_;
    bool loaded_ = false;
    std::u16string feature_;
    std::u16string selector_;
    std::u16string defaultTable_;
    PaperCommandList papers_;
    std::map<std::u16string, PaperSize> tables_;
};

bool PaperDatabase::load() try {
    if (!loaded_)
        loaded_ = loadCompiledTable(
            environment_, {u"metadata/paper/", u"paper.json", u"paper\\paper.dat", compile,
                           [this](CompiledReader& reader) { read(reader); }});
    return loaded_;
} catch (const std::exception&) {
    return false;
}

void PaperDatabase::read(CompiledReader& reader) {
    feature_ = reader.readText();
    selector_ = reader.readText();
    defaultTable_ = reader.readText();
    papers_.clear();
    readPapers(reader, papers_);  // standard papers, which come before
    readPapers(reader, papers_);  // custom papers of the same name
}

const PaperCommands* PaperDatabase::findPaper(std::u16string_view name) {
    if (!load())
        return nullptr;
    const auto paper = std::ranges::find(papers_, name, &PaperCommands::name);
    return paper != papers_.end() ? &*paper : nullptr;
}

const PaperCommands* PaperDatabase::findPrintedPaper(const WCHAR* name) {
    if (!name)
        return nullptr;
    return findPaper(isCustomPaperSizeName(name) ? customPaperSize : name);
}

const WCHAR* PaperDatabase::getJobCommand(const WCHAR* paper) {
    const PaperCommands* commands = findPrintedPaper(paper);
    return commands ? commands->jobCommand.c_str() : nullptr;
}

bool PaperDatabase::getPdlCommand(const WCHAR* paper, DWORD* command) {
    const PaperCommands* commands = command ? findPrintedPaper(paper) : nullptr;
    if (commands)
        *command = commands->pdlCommand;
    return commands != nullptr;
}

bool PaperDatabase::getLogId(const WCHAR* paper, DWORD* logId) {
    const PaperCommands* commands = paper && logId ? findPaper(paper) : nullptr;
    if (commands)
        *logId = commands->logId;
    return commands != nullptr;
}

const WCHAR* PaperDatabase::getLogString(const WCHAR* paper) {
    const PaperCommands* commands = paper ? findPaper(paper) : nullptr;
    return commands ? commands->logText.c_str() : nullptr;
}

// Gives `answer` the query with the table that it names.
template <class Answer>
bool PaperDatabase::answer(const WCHAR* table, const WCHAR* paper, PaperUnit unit, WORD xResolution,
                           WORD yResolution, Answer answer) try {
    if (!paper || !load())
        return false;
    const std::u16string name = table && *table ? table : defaultTable_;
    PaperSize& sizes = tables_.try_emplace(name, environment_, name).first->second;
    return answer(PaperQuery{&sizes, paper, knownUnit(unit), xResolution,
                             yResolution == sameResolution ? xResolution : yResolution});
} catch (const std::exception&) {
    return false;
}

bool PaperDatabase::getPaperSize(PaperExtent& size, const WCHAR* table, const WCHAR* paper,
                                 PaperUnit unit, WORD xResolution, WORD yResolution) {
    return answer(table, paper, unit, xResolution, yResolution, [&](const PaperQuery& query) {
        if (const StandardPaper* standard = query.standardPaper()) {
            size = standard->size;
            return true;
        }
        size = getCustomSize(query);
        return size.width != 0 && size.length != 0;
    });
}

bool PaperDatabase::getPrintableArea(PaperExtent& area, const WCHAR* table, const WCHAR* paper,
                                     PaperUnit unit, WORD xResolution, WORD yResolution) {
    return answer(table, paper, unit, xResolution, yResolution, [&](const PaperQuery& query) {
        if (const StandardPaper* standard = query.standardPaper()) {
            area = standard->printableArea;
            return true;
        }
        const CustomPaper* custom = query.customPaper();
        if (!custom)
            return false;
        const PaperExtent size = getCustomSize(query);
        area = withoutMargins(size, custom->margins);
        return size.width != 0 && size.length != 0;
    });
}

bool PaperDatabase::getMargins(PaperExtent& margins, const WCHAR* table, const WCHAR* paper,
                               PaperUnit unit, WORD xResolution, WORD yResolution) {
    return answer(table, paper, unit, xResolution, yResolution, [&](const PaperQuery& query) {
        if (const StandardPaper* standard = query.standardPaper()) {
            margins = standard->margins;
            return true;
        }
        const CustomPaper* custom = query.customPaper();
        if (custom)
            margins = custom->margins;
        return custom != nullptr;
    });
}

PaperExtent PaperDatabase::getCustomSize(const PaperQuery& query) {
    PaperExtent size =
        isCustomPaperSizeName(query.paper) ? getRegisteredSize(query) : getCurrentSize(query);
    if (query.unit == PaperUnit::Pixel) {
        size.width = scaleByPercent(size.width, static_cast<SHORT>(query.xResolution));
        size.length = scaleByPercent(size.length, static_cast<SHORT>(query.yResolution));
    }
    return size;
}

// A registration is a row of name, unit, width and length in inches, then both in millimetres.
PaperExtent PaperDatabase::getRegisteredSize(const PaperQuery& query) {
    const std::vector<WideStrings> rows =
        parseTableValue(getItemCurrentValueString(capsDB_, u"custompapersize_setting"));
    const std::size_t width = query.unit == PaperUnit::Millimetre ? 4 : 2;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (rows[i].size() >= 6 &&
            query.paper == std::u16string(customPaperSize) + toWideNumber(i + 1))
            return {parseInt(rows[i][width]), parseInt(rows[i][width + 1])};
    }
    return {};
}

PaperExtent PaperDatabase::getCurrentSize(const PaperQuery& query) {
    // No item holds pixels: those come from the inches.
    const PaperUnit unit = query.unit == PaperUnit::Pixel ? PaperUnit::Inch : query.unit;
    const CustomPaper* custom =
        capsDB_ ? query.table->findCustomPaper(query.paper, unit, 0, 0) : nullptr;
    if (!custom)
        return {};
    const auto valueOf = [this](const std::u16string& item) {
        return parseInt(getItemCurrentValueString(capsDB_, item.c_str()));
    };
    const bool hasRollWidth =
        isSynchrocutFeature(query.paper) && query.paper != u"synchrocut_customwidth";
    return {hasRollWidth ? parseInt(custom->width) : valueOf(custom->width),
            valueOf(custom->length)};
}

}  // namespace

std::unique_ptr<PaperDB> createPaperDB(const PrinterEnvironment& environment, CapsDBIF* capsDB) {
    return std::unique_ptr<PaperDB>(new (std::nothrow) PaperDatabase(environment, capsDB));
}
