#include "database/store/description_archive.h"

#include <windows.h>

#include <set>

#include "database/description/spec_filter.h"
#include "database/store/description_paths.h"
#include "database/store/description_store.h"
#include "database/store/zip_writer.h"
#include "foundation/files/locked_files.h"
#include "foundation/text/strings.h"
#include "input/byte_stream.h"
#include "input/psd_reader.h"
#include "model/item_table.h"

namespace {

bool isPrebuiltModel(const std::u16string& name) {
    return name.find(u".ssd") != name.npos;
}

DateTime localTime() {
    SYSTEMTIME time;
    GetLocalTime(&time);
    return DateTime::fromSystemTime(time);
}

}  // namespace

// Writes one archive anew from what a store knows of it.
class DescriptionArchiveBuilder {
public:
    DescriptionArchiveBuilder(DescriptionStore& store, bool useExtension)
        : store_(store),
          source_(useExtension ? store.extensionArchive_.get() : store.driverArchive_.get()),
          isDriverArchive_(!useExtension) {}

    // Empty when the archive couldn't be completed.
    Bytes buildArchive() {
        const auto* shared = store_.findListed(sharedDescriptionName);
        if (!shared || !source_)
            return {};
        if (isDriverArchive_)
            models_.push_back(shared->entry);

        std::set<std::u16string> descriptions;
        for (const auto& [name, model] : store_.models_)
            if (model.source == source_ && name != sharedDescriptionName)
                descriptions.insert(model.entry.descriptionFile);
        for (const std::u16string& description : descriptions)
            buildPrebuiltModels(description);

        copyArchiveEntries();
        if (!writeModelList() || (isDriverArchive_ && !writeSpecFilter()))
            return {};
        return writer_.finish();
    }

private:
    void buildPrebuiltModels(const std::u16string& fileName) {
        Bytes file;
        const auto description =
            source_->readFile(fileName, file) ? PsdReader::create(file) : nullptr;
        if (!description)
            return;

        const std::u16string version = readReleaseVersion(*description);
        const std::u16string stem = withoutExtension(fileName) + u"_";
        int index = 0;
        for (const ModelNames& model : readModelNames(*description))
            buildPrebuiltModel(model.primaryName, fileName, stem + toWideNumber(index++) + u".ssd",
                               version);
    }

    // A model that can't be built is not listed.
    void buildPrebuiltModel(const std::u16string& modelName, const std::u16string& fileName,
                            const std::u16string& prebuiltName, const std::u16string& version) {
        ModelNames names;
        const auto table = store_.parseModelDescription(modelName, names);
        if (!table)
            return;
        ByteStream stream = createByteStreamWriter();
        if (!store_.writeSerialisedModel(modelName, *table, names, stream) ||
            !writer_.addEntry(prebuiltName, stream.compress(), source_->entryTime(fileName)))
            return;

        const DWORD checksum = store_.findListed(modelName)->entry.checksum;
        models_.push_back({names.primaryName, fileName, prebuiltName, version, checksum});
        for (const std::u16string& clone : names.cloneNames)
            models_.push_back({clone, fileName, prebuiltName, version, checksum});
    }

    void copyArchiveEntries() {
        for (const std::u16string& name : source_->entryNames()) {
            // What is made anew would otherwise be found in its old state.
            const bool isMadeAnew = isPrebuiltModel(name) || name == modelListName ||
                                    (isDriverArchive_ && name == specFilterName);
            Bytes contents;
            if (!isMadeAnew && source_->readFile(name, contents))
                writer_.addEntry(name, contents, source_->entryTime(name));
        }
    }

    bool writeModelList() {
        return writer_.addEntry(modelListName, serializeModelList(models_), localTime());
    }

    bool writeSpecFilter() {
        const SpecFilter* filter = store_.getSpecFilter();
        return filter && writer_.addEntry(specFilterName, filter->serialize(), localTime());
    }

    DescriptionStore& store_;
    ZipArchive* source_;
    bool isDriverArchive_;
    ZipWriter writer_;
    ModelList models_;
};

bool DescriptionArchiveUpdate(const std::u16string& driverArchivePath,
                              const std::u16string& extensionArchivePath,
                              const std::u16string& outputPath) {
    const PrinterInfoAccessor nobody(nullptr, u"dummy");
    const auto store = DescriptionStore::create(nobody, DataAccessAdapter(), driverArchivePath,
                                                extensionArchivePath);
    if (!store)
        return false;
    const Bytes archive =
        DescriptionArchiveBuilder(*store, !extensionArchivePath.empty()).buildArchive();
    return !archive.empty() &&
           waitForPackageReaders([&] { return writeFileLocked(outputPath, archive); });
}

bool rebuildExtensionArchive(const std::u16string& driverArchivePath,
                             const std::u16string& rawArchivePath,
                             const std::u16string& driverName) {
    const std::u16string target = getExtensionArchivePath(driverName);
    if (fileExistsLocked(rawArchivePath))
        return DescriptionArchiveUpdate(driverArchivePath, rawArchivePath, target);
    return waitForPackageReaders(
        [&] { return !fileExistsLocked(target) || deleteFileLocked(target); });
}
