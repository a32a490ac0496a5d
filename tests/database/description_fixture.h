#pragma once

#include <string_view>

#include "database/store/description_archive.h"
#include "database/store/description_paths.h"
#include "database/store/description_store.h"
#include "database/store/model_list.h"
#include "database/store/zip_writer.h"
#include "foundation/files/locked_files.h"
#include "input/printer_info_accessor.h"
#include "model/item_table.h"
#include "support/bytes.h"
#include "support/memory_host.h"
#include "support/platform_test.h"

using ArchiveFiles = std::vector<std::pair<std::u16string, Bytes>>;

// A driver archive and a host, both to be changed between two loads.
class DescriptionTest : public PlatformTest {
protected:
    // Each is newer than the ones before.
    void writeArchive(const std::u16string& path, const ArchiveFiles& files) {
        ZipWriter writer;
        for (const auto& [name, contents] : files)
            ASSERT_TRUE(writer.addEntry(name, contents, {2024, 12, 5, 10, 20, 30}));
        ASSERT_TRUE(writeFileLocked(path, writer.finish()));
        ASSERT_TRUE(setFileTimeLocked(path, {++year_, 12, 5, 10, 20, 30}));
    }

    // Gives the driver archive its finished models.
    void buildModels() {
        const std::u16string complete = u"C:\\driver\\complete.psz";
        ASSERT_TRUE(DescriptionArchiveUpdate(driverArchive, {}, complete));
        ASSERT_TRUE(copyFileLocked(complete, driverArchive, true));
    }

    // A model that has one item; its only option is the value.
    static Bytes describe(std::string_view model, std::string_view value,
                          std::string_view attributes = "") {
        std::string text = "<psd version='1.2' ";
        text.append(attributes).append("><model id='").append(model).append("'><clonemodel id='");
        text.append(model).append(
            " Clone'/><item name='edition' category='feature' type='pickone' ");
        text.append("default='").append(value).append("'><pickone name='").append(value);
        text.append("'/></item></model></psd>");
        return toBytes(text);
    }

    std::unique_ptr<ItemTable> load(const std::u16string& model) {
        const CDB_DataAccess_S access = host.dataAccess();
        const auto store = DescriptionStore::create(accessor, DataAccessAdapter(&access),
                                                    driverArchive, extensionArchive);
        return store ? store->loadItemTable(model) : nullptr;
    }

    // The value of the item that describe() makes; empty when the model can't be loaded.
    std::u16string loadedEdition(const std::u16string& model) {
        const auto table = load(model);
        const CapsItem* const edition = table ? table->find(u"edition") : nullptr;
        return edition ? edition->valueText() : u"";
    }

    const std::u16string driverArchive = u"C:\\driver\\lumbexcd.psz";
    const std::u16string extensionArchive = u"C:\\extension\\extbin.psz";
    const Bytes shared = toBytes("<innerpsd/>");
    PrinterInfoAccessor accessor;
    MemoryHost host;

private:
    WORD year_ = 1970;
};
