// Packs a folder of documents into an archive that the driver reads, under their paths below it:
//     pack_archive FOLDER ARCHIVE [PAPER_SIZES]
// With paper sizes, the tables of papers are added. A document that is no JSON stops the build;
// "name.bmp.json" describes a picture, which is drawn.
#include <algorithm>
#include <fstream>
#include <iostream>
#include <sstream>

#include "paper_tables.h"
#include "pictures.h"

namespace {

namespace fs = std::filesystem;

std::string readFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream contents;
    contents << file.rdbuf();
    require(file.good(), "read " + path.string());
    return contents.str();
}

Json::Value parseFile(const fs::path& path) {
    std::istringstream text(readFile(path));
    Json::CharReaderBuilder reader;
    reader["rejectDupKeys"] = true;
    Json::Value document;
    std::string errors;
    require(Json::parseFromStream(reader, text, &document, &errors),
            "read " + path.string() + ": " + errors);
    return document;
}

ArchiveEntries readFolder(const fs::path& folder) {
    ArchiveEntries entries;
    for (const auto& file : fs::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file())
            continue;
        const fs::path path = file.path().lexically_relative(folder);
        std::string contents = readFile(file.path());
        const bool isDocument = path.extension() == ".json";
        const Json::Value document = isDocument ? parseFile(file.path()) : Json::Value();
        if (isDocument && path.stem().extension() == ".bmp")
            entries.emplace_back((path.parent_path() / path.stem()).generic_string(),
                                 drawPicture(document));
        else
            entries.emplace_back(path.generic_string(), std::move(contents));
    }
    return entries;
}

}  // namespace

int main(int argc, char** argv) try {
    require(argc == 3 || argc == 4, "pack: FOLDER ARCHIVE [PAPER_SIZES] are needed");
    ArchiveEntries entries = readFolder(argv[1]);
    if (argc == 4)
        for (auto& table : makePaperTables(parseFile(argv[3])))
            entries.push_back(std::move(table));
    std::sort(entries.begin(), entries.end());
    writeArchive(argv[2], entries);
} catch (const std::exception& error) {
    std::cerr << "pack_archive: " << error.what() << "\n";
    return 1;
}
