#include "paper_tables.h"

#include <cmath>

namespace {

constexpr double mmPerInch = 25.4;

// How many units an inch holds, in both directions.
struct Scale {
    std::string name;
    double horizontal;
    double vertical;
};

std::vector<Scale> listScales(const Json::Value& resolutions) {
    std::vector<Scale> scales = {
        {"mm", mmPerInch * 10, mmPerInch * 10}, {"inch", 100, 100}, {"point", 720, 720}};
    for (const Json::Value& resolution : resolutions) {
        const std::string text = resolution.asString();
        const std::size_t cross = text.find('x');
        const double horizontal = std::stod(text);
        scales.push_back({"pixel:" + text, horizontal,
                          cross == text.npos ? horizontal : std::stod(text.substr(cross + 1))});
    }
    return scales;
}

int scaled(double inches, double scale) {
    return static_cast<int>(std::lround(inches * scale));
}

Json::Value makePaper(double width, double length, double margin, const Scale& scale) {
    Json::Value paper;
    paper["width"] = scaled(width, scale.horizontal);
    paper["height"] = scaled(length, scale.vertical);
    paper["offsetx"] = scaled(margin, scale.horizontal);
    paper["offsety"] = scaled(margin, scale.vertical);
    paper["page_width"] = paper["width"].asInt() - 2 * paper["offsetx"].asInt();
    paper["page_height"] = paper["height"].asInt() - 2 * paper["offsety"].asInt();
    return paper;
}

// Its size stands in the items that are named here. In pixels the driver computes it from inches,
// and no item holds points.
Json::Value makeCustomPaper(double margin, const Scale& scale) {
    Json::Value paper;
    if (scale.name == "mm" || scale.name == "inch") {
        paper["width"] = "custompapersize_width_" + scale.name;
        paper["height"] = "custompapersize_length_" + scale.name;
    }
    paper["offsetx"] = scaled(margin, scale.horizontal);
    paper["offsety"] = scaled(margin, scale.vertical);
    return paper;
}

}  // namespace

ArchiveEntries makePaperTables(const Json::Value& sizes) {
    const std::vector<Scale> scales = listScales(sizes["resolutions"]);
    ArchiveEntries tables;
    for (const std::string& table : sizes["margin_mm"].getMemberNames()) {
        const double margin = sizes["margin_mm"][table].asDouble() / mmPerInch;
        Json::Value document;
        for (const Scale& scale : scales) {
            for (const auto& [unit, perInch] : {std::pair("mm", mmPerInch), std::pair("inch", 1.0)})
                for (const std::string& paper : sizes[unit].getMemberNames()) {
                    const Json::Value& size = sizes[unit][paper];
                    document["standard_papers"][paper][scale.name] = makePaper(
                        size[0].asDouble() / perInch, size[1].asDouble() / perInch, margin, scale);
                }
            document["custom_papers"]["custompapersize"][scale.name] =
                makeCustomPaper(margin, scale);
        }
        tables.emplace_back("metadata/paper/" + table + ".json",
                            Json::writeString(Json::StreamWriterBuilder(), document));
    }
    return tables;
}
