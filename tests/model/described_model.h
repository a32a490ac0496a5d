#pragma once

#include <gmock/gmock.h>

#include "database/description/psd_element_reader.h"
#include "input/data_access_adapter.h"
#include "input/printer_info_accessor.h"
#include "input/psd_reader.h"
#include "model/item_table.h"
#include "model/special_passes.h"
#include "support/bytes.h"
#include "support/described_items.h"
#include "support/memory_host.h"
#include "support/platform_test.h"

// A model with the items of a description and all that the database adds to them.
class DescribedModelTest : public PlatformTest {
protected:
    static std::string fact(const std::string& name, const std::string& value) {
        return "<item name='" + name + "' category='attribute' default='" + value + "'/>";
    }

    void load(const std::string& items) {
        const auto model = PsdReader::create(
            toBytes("<psd version='1.2'><model id='Model'>" + items + "</model></psd>"));
        ASSERT_TRUE(model);
        accessor = PrinterInfoAccessor(&printer);
        table = parsePsdDocument(u"Model", *model, *PsdReader::create(toBytes("<innerpsd/>")),
                                 &accessor, false, nullptr);
        const CDB_DataAccess_S access = host.dataAccess();
        applyDriverTypeAdjustments(*table, accessor, DataAccessAdapter(&access), u"Model",
                                   {u"B", u"A", u"Generic Model"}, coreModels, {});
        table->evaluateAllItems();
    }

    // "(none)" without such an item.
    std::u16string value(std::u16string_view name) const {
        const CapsItem* item = table->find(name);
        return item ? item->currentValue() : u"(none)";
    }
    bool set(std::u16string_view name, std::u16string_view value, int mode = SetNow) {
        const bool accepted = table->find(name)->setCurrentValue(value, mode);
        table->evaluateAllItems();
        return accepted;
    }
    WideStrings options(std::u16string_view name) const {
        WideStrings names;
        for (const OptionSummary& option : table->find(name)->optionInfos())
            names.push_back(option.name);
        return names;
    }

    MemoryHost host;
    CDB_PrinterInfoAccess_S printer{};
    std::map<std::u16string, std::u16string> coreModels;
    PrinterInfoAccessor accessor;
    std::unique_ptr<ItemTable> table;
};
