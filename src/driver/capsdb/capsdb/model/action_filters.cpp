#include "model/action_filters.h"

#include <optional>

#include "foundation/files/zip_archive.h"
#include "input/data_access_adapter.h"
#include "input/xml_document.h"
#include "model/chain_filter.h"
#include "model/conversion_chain_filter.h"
#include "model/correction_filter.h"
#include "model/described_conditions.h"

namespace {

constexpr char storedFiltersName[] = "CDB_ACTIONPSD";

// In the order in which they are put in front of their items: the last one stands outermost.
using Filters = std::vector<std::unique_ptr<FilterItem>>;

ItemReferences readConditions(const XmlNodeRecord& action, const ItemTable& table) {
    return readDescribedConditions(table, action, false, false);
}

ChainEntry readChainEntry(const XmlNodeRecord& action, const ItemTable& table) {
    return {action.attributeText(u"trigger"), action.attributeText(u"target"),
            action.attributeText(u"value"), readConditions(action, table)};
}

CorrectionEntry readCorrectionEntry(const XmlNodeRecord& action, const ItemTable& table) {
    return {XmlValue(action.attributeText(u"value")), readConditions(action, table)};
}

ConversionEntry readConversionEntry(const XmlNodeRecord& action, const ItemTable& table) {
    return {action.attributeText(u"target"), action.attributeText(u"type"),
            readConditions(action, table)};
}

template <class Filter, class Action>
void readFilters(Filters& filters, const std::vector<XmlNodeRecord>& items,
                 std::u16string_view actionName,
                 Action (*readAction)(const XmlNodeRecord&, const ItemTable&), ItemTable& table) {
    for (const XmlNodeRecord& item : items) {
        std::vector<Action> actions;
        for (const XmlNodeRecord& action : item.children(actionName))
            actions.push_back(readAction(action, table));
        if (!actions.empty())
            filters.push_back(
                std::make_unique<Filter>(item.attributeText(u"name"), table, std::move(actions)));
    }
}

std::optional<Filters> parseActionDescription(const std::u16string& archivePath, ItemTable& table) {
    const auto archive = ZipArchive::openZipArchive(archivePath);
    Bytes file;
    const auto document =
        archive && archive->readFile(u"actiondata.psd", file) ? createXmlDocument(file) : nullptr;
    if (!document)
        return std::nullopt;
    const std::vector<XmlNodeRecord> items = document->select(u"/actionpsd/item");
    Filters filters;
    readFilters<ChainFilter>(filters, items, u"chain", readChainEntry, table);
    readFilters<CorrectionFilter>(filters, items, u"correction", readCorrectionEntry, table);
    readFilters<ConversionChainFilter>(filters, items, u"conversionchain", readConversionEntry,
                                       table);
    return filters;
}

std::unique_ptr<FilterItem> readFilterRecord(std::u16string_view kindWord, RecordContext& record) {
    if (kindWord == ChainEntry::filterKind)
        return std::make_unique<ChainFilter>(record);
    if (kindWord == CorrectionEntry::filterKind)
        return std::make_unique<CorrectionFilter>(record);
    if (kindWord == ConversionEntry::filterKind)
        return std::make_unique<ConversionChainFilter>(record);
    return nullptr;
}

// All or none: the description makes better filters than a damaged copy.
Filters readStoredFilters(const DataAccessAdapter& data, const std::u16string& modelName,
                          const std::u16string& archivesState, const PrinterInfoAccessor& printer,
                          ItemTable& table) try {
    ByteStream stream;
    if (!stream.loadFrom(data, storedFiltersName) || stream.requireWString() != modelName ||
        stream.requireWString() != archivesState)
        return {};
    RecordContext record{stream, table, &printer, {}};
    Filters filters;
    while (stream.remaining() > 0) {
        if (auto filter = readFilterRecord(stream.requireWString(), record))
            filters.push_back(std::move(filter));
    }
    return filters;
} catch (const std::exception&) {
    return {};
}

// Those of items that this model lacks are stored too: an extension may bring them the next time.
void storeFilters(const DataAccessAdapter& data, const std::u16string& modelName,
                  const std::u16string& archivesState, const Filters& filters) {
    if (!data.canWrite())
        return;
    ByteStream stream = createByteStreamWriter();
    stream.writeWString(modelName);
    stream.writeWString(archivesState);
    for (const auto& filter : filters)
        filter->serialize(stream);
    stream.saveTo(data, storedFiltersName);
}

bool placeFilter(ItemTable& table, std::unique_ptr<FilterItem> filter) {
    CapsItem* item = table.find(filter->filterName());
    if (!item)
        return false;
    // A description may speak of an item more than once.
    auto* front = dynamic_cast<FilterItem*>(item);
    if (front && front->absorb(*filter))
        return true;
    FilterItem& placed = *filter;
    placed.setWrappedItem(table.replace(*item, std::move(filter)));
    return true;
}

bool placeFilters(ItemTable& table, Filters filters) {
    bool anyPlaced = false;
    for (auto& filter : filters)
        anyPlaced |= placeFilter(table, std::move(filter));
    return anyPlaced;
}

}  // namespace

bool loadActionFilters(const PrinterInfoAccessor& printer, ItemTable& table,
                       const DataAccessAdapter& data, const std::u16string& modelName,
                       const std::u16string& archivePath, const std::u16string& archivesState) {
    if (placeFilters(table, readStoredFilters(data, modelName, archivesState, printer, table)))
        return true;
    std::optional<Filters> filters = parseActionDescription(archivePath, table);
    if (!filters)
        return false;
    storeFilters(data, modelName, archivesState, *filters);
    placeFilters(table, std::move(*filters));
    return true;
}
