#pragma once

#include <json/json.h>

#include <optional>
#include <string>

#include "services/printer_environment.h"

// The wordings of models that the driver's archive doesn't know. They come in an archive of their
// own; the printer's data keep a copy of those of its present model.
class ExtLangStorage {
public:
    explicit ExtLangStorage(const PrinterEnvironment& environment) : environment_(environment) {}

    // Null takes the archive that was put into the driver's folder; when that is gone, the
    // installed one goes, too.
    bool installArchive(const WCHAR* source);
    // Brings the printer's copy up to date with the installed archive.
    bool updateModelWording(const std::u16string& model);

    std::optional<Json::Value> loadModelWording(const std::u16string& model,
                                                const std::u16string& language);
    // Changes with the printer's copy; empty when that is of another model.
    std::u16string getModelWordingId(const std::u16string& model);
    // As the installed archive has it.
    std::u16string getWordingVersion(const std::u16string& model);

private:
    bool buildVersionTable(const std::u16string& archivePath);
    bool isUpToDate(const std::u16string& modelKey, const std::u16string& version);
    bool rebuildModelWording(const std::u16string& modelKey, const std::u16string& version);
    // Null unless the copy is of the model.
    Json::Value readStoredWording(const std::u16string& modelKey);

    PrinterEnvironment environment_;
};
