#pragma once

#include <map>
#include <string>
#include <vector>

#include "devmode/databases/compiled_table.h"
#include "foundation/capabilities/paper_sizes.h"

struct StandardPaper {
    PaperExtent size;
    PaperExtent margins;
    PaperExtent printableArea;
};

struct CustomPaper {
    // The items that hold the size; a paper from the roll may have its width itself.
    std::u16string width;
    std::u16string length;
    PaperExtent margins;
};

// The measures of every paper, for one way of printing. They are loaded when they are first needed;
// a failure is not kept.
class PaperSize {
public:
    PaperSize(const PrinterEnvironment& environment, std::u16string name)
        : environment_(environment), name_(std::move(name)) {}

    // Null for a paper or a resolution that the table lacks.
    const StandardPaper* findStandardPaper(const std::u16string& paper, PaperUnit unit,
                                           WORD xResolution, WORD yResolution);
    const CustomPaper* findCustomPaper(const std::u16string& paper, PaperUnit unit,
                                       WORD xResolution, WORD yResolution);

private:
    struct Resolution {
        WORD x;
        WORD y;
        bool operator==(const Resolution&) const = default;
    };
    // By name; each with one record for every unit, the resolutions last.
    template <class Paper>
    using Papers = std::map<std::u16string, std::vector<Paper>>;

    bool load();
    void read(CompiledReader& reader);
    template <class Paper>
    const Paper* find(const Papers<Paper>& papers, const std::u16string& paper, PaperUnit unit,
                      Resolution resolution);

    PrinterEnvironment environment_;
    std::u16string name_;
    bool loaded_ = false;
    std::vector<Resolution> resolutions_;
    Papers<StandardPaper> standardPapers_;
    Papers<CustomPaper> customPapers_;
};
