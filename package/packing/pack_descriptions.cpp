// Packs a folder of setting descriptions into the archive that the capabilities database reads:
//     pack_descriptions FOLDER MODULE ARCHIVE
// Entities are put in, every description gets its check file, and the module adds the finished
// models. The same sources give the same bytes.
#include <libxml/parser.h>

#include <filesystem>
#include <iostream>
#include <map>
#include <memory>

#include "description_archive_files.h"
#include "platform/control.h"

namespace {

namespace fs = std::filesystem;

std::string readDescription(const fs::path& path) {
    constexpr int options = XML_PARSE_NOENT | XML_PARSE_DTDLOAD | XML_PARSE_NOBLANKS;
    const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> document(
        xmlReadFile(path.c_str(), nullptr, options), xmlFreeDoc);
    require(document != nullptr, "read " + path.string());
    if (xmlDtd* const declarations = xmlGetIntSubset(document.get())) {
        xmlUnlinkNode(reinterpret_cast<xmlNode*>(declarations));
        xmlFreeDtd(declarations);
    }

    xmlChar* text = nullptr;
    int size = 0;
    xmlDocDumpMemoryEnc(document.get(), &text, &size, "UTF-8");
    const std::unique_ptr<xmlChar, decltype(xmlFree)> owner(text, xmlFree);
    return {reinterpret_cast<const char*>(text), static_cast<std::size_t>(size)};
}

ArchiveEntries readSources(const fs::path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& file : fs::directory_iterator(folder)) {
        if (file.path().extension() != ".psd")
            continue;
        const std::string description = readDescription(file.path());
        files[file.path().stem().string() + ".chk"] = makeCheckFile(description);
        files[file.path().filename().string()] = description;
    }
    // The plug-ins' pieces keep their folders, by which the database knows them.
    for (const auto& file : fs::recursive_directory_iterator(folder / "plugin")) {
        if (file.path().extension() == ".psd")
            files[fs::relative(file.path(), folder).generic_string()] =
                readDescription(file.path());
    }
    return {files.begin(), files.end()};
}

void pack(const fs::path& folder, const fs::path& module, const fs::path& archive) {
    const fs::path work = archive.string() + ".work";
    const fs::path plain = work / "descriptions.zip";
    const fs::path complete = work / "with_models.zip";
    fs::create_directories(work);
    platform::setRoot(work.string());
    writeArchive(plain, readSources(folder));
    addModels(module, plain, complete);
    // Written again for the sake of the times, which the module took from the clock.
    writeArchive(archive, readArchive(complete));
    fs::remove_all(work);
}

}  // namespace

int main(int argc, char** argv) try {
    require(argc == 4, "pack: FOLDER MODULE ARCHIVE are needed");
    pack(argv[1], argv[2], argv[3]);
} catch (const std::exception& error) {
    std::cerr << "pack_descriptions: " << error.what() << "\n";
    return 1;
}
