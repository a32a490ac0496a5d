#include "database/store/description_store.h"

#include <optional>
#include <set>
#include <stdexcept>

#include "database/description/extension_description.h"
#include "database/description/psd_element_reader.h"
#include "database/description/spec_filter.h"
#include "database/store/description_paths.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "input/byte_stream.h"
#include "input/psd_reader.h"
#include "model/check_file_reader.h"
#include "model/extension_merger.h"
#include "model/item_table.h"
#include "model/special_passes.h"

namespace {

constexpr char storedModelName[] = "CDB_SERIALIZEDPSD";

// Empty when the archive doesn't hold the file.
Bytes readEntry(ZipArchive& archive, const std::u16string& name) {
    Bytes bytes;
    if (!archive.readFile(name, bytes))
        bytes.clear();
    return bytes;
}

std::unique_ptr<PsdReader> readDescription(ZipArchive& archive, const std::u16string& name) {
    const Bytes file = readEntry(archive, name);
    return file.empty() ? nullptr : PsdReader::create(file);
}

bool findModelNames(const PsdReader& description, const std::u16string& modelName,
                    ModelNames& names) {
    for (ModelNames& found : readModelNames(description)) {
        if (found.contain(modelName)) {
            names = std::move(found);
            return !names.primaryName.empty();
        }
    }
    return false;
}

// The number that a check file certifies.
std::optional<DWORD> readCertifiedSum(const Bytes& file) {
    const auto reader = file.empty() ? nullptr : createCheckFileReader(file);
    if (!reader || !reader->findFirstKey())
        return std::nullopt;
    const XmlValue value = reader->attribute(u"value");
    if (!value.isPresent())
        return std::nullopt;
    return static_cast<DWORD>(std::strtoul(wideToUtf8(value.text()).c_str(), nullptr, 16));
}

// The pieces lie in folders "plugin/NAME".
WideStrings listPluginDescriptions(ZipArchive& archive) {
    WideStrings names = archive.entryNames();
    std::erase_if(names, [](const std::u16string& name) {
        const WideStrings parts = splitString(name, u"/");
        return parts.size() != 3 || parts[0] != u"plugin" || !hasDescriptionExtension(name);
    });
    return names;
}

// Those for the shared description say so in their name.
void mergePluginDescriptions(ZipArchive& archive, PsdReader& model, PsdReader& shared) {
    for (const std::u16string& name : listPluginDescriptions(archive)) {
        const bool isShared = name.find(u"plugininnerdata") != name.npos;
        mergeExtensionPsd(readEntry(archive, name), isShared ? shared : model);
    }
}

void applyExtendedCapabilities(ZipArchive& archive, const std::u16string& modelName,
                               PsdReader& model) {
    const Bytes file = readEntry(archive, extendedCapabilitiesName);
    if (const auto extension = createExtensionDescriptionReader(file))
        extension->applyTo(model, modelName);
}

}  // namespace

std::unique_ptr<DescriptionStore> DescriptionStore::create(
    const PrinterInfoAccessor& accessor, const DataAccessAdapter& adapter,
    const std::u16string& driverArchivePath, const std::u16string& extensionArchivePath) try {
    std::unique_ptr<DescriptionStore> store(
        new DescriptionStore(accessor, adapter, driverArchivePath, extensionArchivePath));
    if (!store->driverArchive_ || !store->readModelList(*store->driverArchive_))
        return nullptr;
    // A model that both archives list is the driver's.
    if (store->extensionArchive_)
        store->readModelList(*store->extensionArchive_);
    return store;
} catch (const std::exception&) {
    return nullptr;
}

DescriptionStore::DescriptionStore(const PrinterInfoAccessor& accessor,
                                   const DataAccessAdapter& adapter,
                                   const std::u16string& driverArchivePath,
                                   const std::u16string& extensionArchivePath)
    : accessor_(accessor),
      adapter_(adapter),
      archivesState_(getArchivesState(driverArchivePath, extensionArchivePath)),
      driverArchive_(ZipArchive::openZipArchive(driverArchivePath)),
      extensionArchive_(ZipArchive::openZipArchive(extensionArchivePath)) {}

DescriptionStore::~DescriptionStore() = default;

bool DescriptionStore::readModelList(ZipArchive& archive) {
    const Bytes blob = readEntry(archive, modelListName);
    const ModelList list = blob.empty() ? scanModelDescriptions(archive) : parseModelList(blob);
    for (const ModelListEntry& entry : list)
        models_.try_emplace(entry.entryName, ListedModel{entry, &archive});
    return !list.empty();
}

ModelList DescriptionStore::scanModelDescriptions(ZipArchive& archive) {
    const DWORD extendedSum = byteSum(readEntry(*driverArchive_, extendedCapabilitiesName));
    ModelList list;
    for (const std::u16string& name : archive.entryNames()) {
        if (!hasDescriptionExtension(name) || name.find(u'/') != name.npos)
            continue;
        const Bytes file = readEntry(archive, name);
        const auto description = PsdReader::create(file);
        if (!description)
            continue;

        const std::u16string version = readReleaseVersion(*description);
        const DWORD checksum = byteSum(file) + extendedSum;
        for (const ModelNames& model : readModelNames(*description)) {
            for (const std::u16string& clone : model.cloneNames)
                list.push_back({clone, name, {}, version, checksum});
            list.push_back({model.primaryName, name, {}, version, checksum});
        }
    }

    const Bytes shared = readEntry(archive, sharedDescriptionName);
    if (!list.empty() && !shared.empty()) {
        // With all that is merged into the models of both archives.
        DWORD checksum = byteSum(shared) + extendedSum;
        for (const std::u16string& name : listPluginDescriptions(archive))
            checksum += byteSum(readEntry(archive, name));
        list.push_back({sharedDescriptionName, sharedDescriptionName, {}, u"1.0", checksum});
    }
    return list;
}

const DescriptionStore::ListedModel* DescriptionStore::findListed(
    const std::u16string& name) const {
    const auto found = models_.find(name);
    return found == models_.end() ? nullptr : &found->second;
}

std::unique_ptr<ItemTable> DescriptionStore::loadItemTable(const std::u16string& modelName) {
    ModelNames names;
    auto table = readStoredModel(modelName, names);
    if (!table) {
        table = loadPrebuiltModel(modelName, names);
        if (!table)
            table = parseModelDescription(modelName, names);
        if (!table)
            return nullptr;
        storeModel(modelName, *table, names);
    }
    adjustToDriver(modelName, *table);
    return table;
}

std::unique_ptr<ItemTable> DescriptionStore::readStoredModel(const std::u16string& modelName,
                                                             ModelNames& names) {
    ByteStream stream;
    std::u16string state;
    if (!stream.loadFrom(adapter_, storedModelName) || !stream.readWString(state))
        return nullptr;
    // A model that no archive has any more lives on in its copy.
    if (state != archivesState_ && findListed(modelName))
        return nullptr;
    return readSerialisedModel(modelName, stream, names);
}

void DescriptionStore::storeModel(const std::u16string& modelName, ItemTable& table,
                                  const ModelNames& names) const {
    if (!adapter_.canWrite())
        return;
    ByteStream stream = createByteStreamWriter();
    stream.writeWString(archivesState_);
    if (writeSerialisedModel(modelName, table, names, stream))
        stream.saveTo(adapter_, storedModelName);
}

std::unique_ptr<ItemTable> DescriptionStore::loadPrebuiltModel(const std::u16string& modelName,
                                                               ModelNames& names) {
    const ListedModel* listed = findListed(modelName);
    if (!listed || listed->entry.prebuiltFile.empty())
        return nullptr;
    ByteStream stream;
    if (!stream.loadCompressed(readEntry(*listed->source, listed->entry.prebuiltFile)))
        return nullptr;
    return readSerialisedModel(modelName, stream, names);
}

std::unique_ptr<ItemTable> DescriptionStore::readSerialisedModel(const std::u16string& modelName,
                                                                 ByteStream& stream,
                                                                 ModelNames& names) try {
    ModelNames found;
    const DWORD nameCount = stream.requireU32();
    for (DWORD i = 0; i < nameCount; ++i) {
        std::u16string name = stream.requireWString();
        if (i == 0)
            found.primaryName = std::move(name);
        else
            found.cloneNames.push_back(std::move(name));
    }
    if (nameCount == 0 || !found.contain(modelName))
        return nullptr;

    // The texts are the description's name and release.
    stream.requireWString();
    const DWORD modelChecksum = stream.requireU32();
    stream.requireWString();
    const DWORD sharedChecksum = stream.requireU32();
    const ListedModel* model = findListed(modelName);
    const ListedModel* shared = findListed(sharedDescriptionName);
    if (model && shared &&
        (model->entry.checksum != modelChecksum || shared->entry.checksum != sharedChecksum))
        return nullptr;

    auto table = readItemTable(stream, &accessor_);
    if (table)
        names = std::move(found);
    return table;
} catch (const std::exception&) {
    return nullptr;
}

bool DescriptionStore::writeSerialisedModel(const std::u16string& modelName, ItemTable& table,
                                            const ModelNames& names, ByteStream& stream) const {
    const ListedModel* model = findListed(modelName);
    const ListedModel* shared = findListed(sharedDescriptionName);
    if (!model || !shared)
        return false;

    stream.writeU32(static_cast<DWORD>(1 + names.cloneNames.size()));
    stream.writeWString(names.primaryName);
    for (const std::u16string& clone : names.cloneNames)
        stream.writeWString(clone);
    stream.writeWString(model->entry.descriptionFile);
    stream.writeU32(model->entry.checksum);
    stream.writeWString(model->entry.releaseVersion);
    stream.writeU32(shared->entry.checksum);
    table.serialize(stream);
    return true;
}

std::unique_ptr<ItemTable> DescriptionStore::parseModelDescription(const std::u16string& modelName,
                                                                   ModelNames& names) {
    const ListedModel* listed = findListed(modelName);
    if (!listed)
        return nullptr;
    const auto model = readDescription(*listed->source, listed->entry.descriptionFile);
    const auto shared = readDescription(*driverArchive_, sharedDescriptionName);
    if (!model || !shared || !findModelNames(*model, modelName, names))
        return nullptr;

    mergePluginDescriptions(*driverArchive_, *model, *shared);
    // The description knows the model by its own name only, whichever was asked for.
    applyExtendedCapabilities(*driverArchive_, names.primaryName, *model);
    const bool fromExtension = listed->source == extensionArchive_.get();
    return parsePsdDocument(names.primaryName, *model, *shared, &accessor_,
                            checkFilesMismatch(*listed), fromExtension ? getSpecFilter() : nullptr);
}

bool DescriptionStore::checkFilesMismatch(const ListedModel& model) {
    const std::u16string checkName = withoutExtension(model.entry.descriptionFile) + u".chk";
    const auto certified = readCertifiedSum(readEntry(*model.source, checkName));
    if (!certified)
        return true;
    const DWORD extended =
        readCertifiedSum(readEntry(*model.source, extendedCapabilitiesCheckName)).value_or(0);
    return model.entry.checksum != *certified + extended;
}

const SpecFilter* DescriptionStore::getSpecFilter() {
    if (!specFilter_)
        specFilter_ = createSpecFilterFromData(readEntry(*driverArchive_, specFilterName));
    if (!specFilter_)
        specFilter_ =
            createSpecFilterFromDescription(readEntry(*driverArchive_, sharedDescriptionName));
    return specFilter_.get();
}

void DescriptionStore::adjustToDriver(const std::u16string& modelName, ItemTable& table) {
    std::set<std::u16string> modelNames;
    std::map<std::u16string, std::u16string> driverVersions;
    std::map<std::u16string, std::u16string> extensionVersions;
    for (const auto& [name, model] : models_) {
        if (name == sharedDescriptionName)
            continue;
        modelNames.insert(name);
        auto& versions = model.source == driverArchive_.get() ? driverVersions : extensionVersions;
        versions.emplace(name, model.entry.releaseVersion);
    }
    applyDriverTypeAdjustments(table, accessor_, adapter_, modelName, modelNames, driverVersions,
                               extensionVersions);
}
