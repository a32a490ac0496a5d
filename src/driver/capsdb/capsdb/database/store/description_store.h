#pragma once

#include <map>
#include <memory>

#include "database/store/description_files.h"
#include "database/store/model_list.h"
#include "foundation/files/zip_archive.h"
#include "input/data_access_adapter.h"
#include "input/printer_info_accessor.h"

class ByteStream;
class ItemTable;
class SpecFilter;

// Finds the description of a printer model and makes its items: from the copy that the host kept
// of the last load, from a model that was built beforehand, or from the description itself. Made
// for one load; the accessor must outlive the items.
class DescriptionStore {
public:
    // Null without a driver archive that lists models. The extension archive may be missing.
    static std::unique_ptr<DescriptionStore> create(const PrinterInfoAccessor& accessor,
                                                    const DataAccessAdapter& adapter,
                                                    const std::u16string& driverArchivePath,
                                                    const std::u16string& extensionArchivePath);
    ~DescriptionStore();

    // Null when no source has a usable model of that name.
    std::unique_ptr<ItemTable> loadItemTable(const std::u16string& modelName);

private:
    friend class DescriptionArchiveBuilder;

    struct ListedModel {
        ModelListEntry entry;
        ZipArchive* source;
    };

    DescriptionStore(const PrinterInfoAccessor& accessor, const DataAccessAdapter& adapter,
                     const std::u16string& driverArchivePath,
                     const std::u16string& extensionArchivePath);

    bool readModelList(ZipArchive& archive);
    ModelList scanModelDescriptions(ZipArchive& archive);
    const ListedModel* findListed(const std::u16string& name) const;

    // Each fills the names of the model that it found.
    std::unique_ptr<ItemTable> readStoredModel(const std::u16string& modelName, ModelNames& names);
    std::unique_ptr<ItemTable> loadPrebuiltModel(const std::u16string& modelName,
                                                 ModelNames& names);
    std::unique_ptr<ItemTable> parseModelDescription(const std::u16string& modelName,
                                                     ModelNames& names);

    std::unique_ptr<ItemTable> readSerialisedModel(const std::u16string& modelName,
                                                   ByteStream& stream, ModelNames& names);
    // False for a model that isn't listed.
    bool writeSerialisedModel(const std::u16string& modelName, ItemTable& table,
                              const ModelNames& names, ByteStream& stream) const;
    void storeModel(const std::u16string& modelName, ItemTable& table,
                    const ModelNames& names) const;

    bool checkFilesMismatch(const ListedModel& model);
    const SpecFilter* getSpecFilter();
    void adjustToDriver(const std::u16string& modelName, ItemTable& table);

    const PrinterInfoAccessor& accessor_;
    DataAccessAdapter adapter_;
    std::u16string archivesState_;
    std::unique_ptr<ZipArchive> driverArchive_;
    std::unique_ptr<ZipArchive> extensionArchive_;
    std::map<std::u16string, ListedModel> models_;
    std::unique_ptr<SpecFilter> specFilter_;
};
