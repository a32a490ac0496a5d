#include "database/description/psd_element_reader.h"

#include <algorithm>
#include <map>

#include "database/description/spec_filter.h"
#include "foundation/text/strings.h"
#include "input/psd_reader.h"
#include "model/custom_option_element.h"
#include "model/described_conditions.h"
#include "model/feature_items.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/range_item.h"
#include "model/special_passes.h"
#include "model/storage_item.h"
#include "model/string_item.h"

namespace {

using Elements = std::vector<XmlNodeRecord>;

Elements childrenOf(const Elements& parents, std::u16string_view name) {
    Elements children;
    for (const XmlNodeRecord& parent : parents) {
        const Elements more = parent.children(name);
        children.insert(children.end(), more.begin(), more.end());
    }
    return children;
}

LONG readNumber(const XmlNodeRecord& element, std::u16string_view attribute) {
    return parseInt(element.attributeText(attribute));
}

bool readFlag(const XmlNodeRecord& element, std::u16string_view attribute) {
    return element.attributeText(attribute) == u"yes";
}

LONG readPriority(const XmlNodeRecord& element) {
    const XmlValue priority = element.attributeValue(u"priority");
    return priority.isPresent() ? parseInt(priority.text()) : -1;
}

// Elements of one name share their children: each is read with those of all.
struct NamedElement {
    XmlNodeRecord element;
    Elements namesakes;  // in document order, with the element itself
};

std::vector<NamedElement> groupByName(const Elements& elements) {
    // More only stand in a damaged description, whose model would grow with their square.
    constexpr std::size_t mostNamesakes = 4;
    std::map<std::u16string, Elements> namesakes;
    for (const XmlNodeRecord& element : elements)
        namesakes[element.attributeText(u"name")].push_back(element);

    std::vector<NamedElement> named;
    for (const XmlNodeRecord& element : elements) {
        const Elements& all = namesakes[element.attributeText(u"name")];
        named.push_back({element, all.size() <= mostNamesakes ? all : Elements{element}});
    }
    return named;
}

std::vector<DataInfo> readDataInfo(const Elements& owners) {
    std::vector<DataInfo> infos;
    for (const XmlNodeRecord& element : childrenOf(owners, u"datainfo")) {
        infos.push_back({readNumber(element, u"id"), readNumber(element, u"offset"),
                         element.attributeText(u"type"), readNumber(element, u"size")});
    }
    return infos;
}

std::vector<ItemNameRef> readDataValues(const Elements& options) {
    std::vector<ItemNameRef> values;
    for (const XmlNodeRecord& element : childrenOf(options, u"datavalue"))
        values.push_back({readNumber(element, u"id"), element.attributeText(u"value")});
    return values;
}

std::vector<DWORD> readOptionRefs(const Elements& options, std::u16string_view kind) {
    std::vector<DWORD> numbers;
    for (const XmlNodeRecord& element : childrenOf(options, kind))
        numbers.push_back(static_cast<DWORD>(readNumber(element, u"id")));
    return numbers;
}

WideStrings readPlugInFunctions(const Elements& options) {
    WideStrings functions;
    for (const XmlNodeRecord& element : childrenOf(options, u"plgfunc"))
        functions.push_back(element.attributeText(u"id"));
    return functions;
}

auto readOptionAttributes(const Elements& options) {
    std::vector<std::pair<std::u16string, std::u16string>> attributes;
    for (const XmlNodeRecord& element : childrenOf(options, u"optionattribute"))
        attributes.emplace_back(element.attributeText(u"name"), element.attributeText(u"value"));
    return attributes;
}

class PsdElementReader {
public:
    PsdElementReader(ItemTable& table, const PrinterInfoAccessor* user, const SpecFilter* filter)
        : table_(table), user_(user), filter_(filter) {}

    void readVersion(const PsdReader& model);
    void readModelItems(const Elements& items);
    void readSharedItems(const Elements& items);
    void addDefaultPlacements();
    void buildFeatureItems();

private:
    std::unique_ptr<CapsItem> readItem(const NamedElement& item,
                                       const std::u16string& customMediaCount) const;
    ItemData readItemData(const NamedElement& item) const;
    std::unique_ptr<CapsItem> readPickOneItem(const NamedElement& item,
                                              const std::u16string& customMediaCount) const;
    PickOneItem::Options readPickOneOptions(const std::u16string& itemName, const Elements& items,
                                            const std::u16string& customMediaCount) const;
    std::unique_ptr<OptionElement> readOption(const NamedElement& option) const;
    std::vector<RangeDefinition> readRanges(const Elements& items) const;
    std::vector<StringDefinition> readStrings(const Elements& items) const;
    ItemSelectors readConstraints(const Elements& owners) const;
    void completeItem(const NamedElement& shared);

    ItemTable& table_;
    const PrinterInfoAccessor* user_;
    const SpecFilter* filter_;
};

void PsdElementReader::readVersion(const PsdReader& model) {
    const Elements roots = model.select(u"/psd");
    if (!roots.empty())
        table_.add(std::make_unique<StorageItem>(u"psdversion", u"attribute",
                                                 roots.front().attributeText(u"version")));
}

void PsdElementReader::readModelItems(const Elements& items) {
    const auto count = std::ranges::find_if(items, [](const XmlNodeRecord& item) {
        return item.attributeText(u"name") == u"custommediatype_feature";
    });
    const std::u16string customMediaCount =
        count == items.end() ? u"1" : count->attributeText(u"default");
    for (const NamedElement& item : groupByName(items))
        table_.add(readItem(item, customMediaCount));
}

void PsdElementReader::readSharedItems(const Elements& items) {
    for (const NamedElement& item : groupByName(items)) {
        if (readFlag(item.element, u"inneritem"))
            table_.add(readItem(item, u"1"));
        else
            completeItem(item);
    }
}

std::unique_ptr<CapsItem> PsdElementReader::readItem(const NamedElement& item,
                                                     const std::u16string& customMediaCount) const {
    const XmlNodeRecord& element = item.element;
    if (element.attributeText(u"category") == u"attribute")
        return std::make_unique<StorageItem>(element.attributeText(u"name"), u"attribute",
                                             element.attributeText(u"default"), user_);
    const std::u16string type = element.attributeText(u"type");
    if (type == u"pickone")
        return readPickOneItem(item, customMediaCount);
    if (type == u"range")
        return std::make_unique<RangeItem>(readItemData(item), readRanges(item.namesakes));
    if (type == u"string" || type == u"stringlimit")
        return std::make_unique<StringItem>(readItemData(item), readStrings(item.namesakes));
    return nullptr;
}

ItemData PsdElementReader::readItemData(const NamedElement& item) const {
    const XmlNodeRecord& element = item.element;
    ItemData data;
    data.name = element.attributeText(u"name");
    data.category = element.attributeText(u"category");
    data.defaultText = element.attributeText(u"default");
    data.declaredHidden = readFlag(element, u"hidden");
    data.priority = readPriority(element);
    data.dataInfos = readDataInfo(item.namesakes);
    data.conditions = readConstraints(item.namesakes);
    data.user = user_;
    return data;
}

std::unique_ptr<CapsItem> PsdElementReader::readPickOneItem(
    const NamedElement& item, const std::u16string& customMediaCount) const {
    ItemData data = readItemData(item);
    PickOneItem::Options options = readPickOneOptions(data.name, item.namesakes, customMediaCount);
    auto pickOne = std::make_unique<PickOneItem>(std::move(data), std::move(options));
    // An item whose default is none of its options is left out.
    return pickOne->currentOption() ? std::move(pickOne) : nullptr;
}

PickOneItem::Options PsdElementReader::readPickOneOptions(
    const std::u16string& itemName, const Elements& items,
    const std::u16string& customMediaCount) const {
    const WideStrings* allowed = filter_ ? filter_->optionsOf(itemName) : nullptr;
    PickOneItem::Options options;
    for (const NamedElement& option : groupByName(childrenOf(items, u"pickone"))) {
        const std::u16string name = option.element.attributeText(u"name");
        if (!allowed || std::ranges::find(*allowed, name) != allowed->end())
            options.push_back(readOption(option));
    }

    if (itemName.find(u"_mediatype") == itemName.npos)
        return options;
    const auto plain = std::find_if(options.begin(), options.end(),
                                    [](const auto& option) { return option->name() == u"plain"; });
    for (const auto& option : options) {
        auto* custom = dynamic_cast<CustomOptionElement*>(option.get());
        if (custom && custom->name().starts_with(u'+')) {
            custom->setCustomMediaType(plain == options.end() ? nullptr : plain->get());
            custom->setCustomKind(customMediaCount);
        }
    }
    return options;
}

std::unique_ptr<OptionElement> PsdElementReader::readOption(const NamedElement& option) const {
    const Elements& elements = option.namesakes;
    OptionData data;
    data.name = option.element.attributeText(u"name");
    data.numbersA = readOptionRefs(elements, u"option");
    data.numbersB = readOptionRefs(elements, u"localoption");
    data.texts = readPlugInFunctions(elements);
    data.textPairs = readOptionAttributes(elements);
    data.dataValues = readDataValues(elements);
    data.selectors = readConstraints(elements);
    return makeOptionElement(std::move(data));
}

std::vector<RangeDefinition> PsdElementReader::readRanges(const Elements& items) const {
    std::vector<RangeDefinition> ranges;
    for (const XmlNodeRecord& element : childrenOf(items, u"range")) {
        const RangeLimits limits{readNumber(element, u"min"), readNumber(element, u"max"),
                                 readNumber(element, u"step"),
                                 readNumber(element, u"magnification")};
        ranges.emplace_back(limits, readConstraints({element}));
    }
    return ranges;
}

std::vector<StringDefinition> PsdElementReader::readStrings(const Elements& items) const {
    std::vector<StringDefinition> strings;
    for (const XmlNodeRecord& element : childrenOf(items, u"string")) {
        StringLimits limits;
        limits.min = static_cast<DWORD>(readNumber(element, u"min"));
        limits.max = static_cast<DWORD>(readNumber(element, u"max"));
        limits.chartype = element.attributeText(u"chartype");
        limits.required = readFlag(element, u"required");
        limits.aspossible = readFlag(element, u"aspossible");
        strings.emplace_back(std::move(limits), readConstraints({element}));
    }
    return strings;
}

ItemSelectors PsdElementReader::readConstraints(const Elements& owners) const {
    ItemSelectors selectors;
    for (const XmlNodeRecord& element : childrenOf(owners, u"constraint")) {
        selectors.emplace_back(table_, user_, element.attributeValue(u"fixvalue"),
                               element.attributeValue(u"hidden"),
                               readDescribedConditions(table_, element, true, true));
    }
    return selectors;
}

// What the model leaves open, the shared description adds; it never replaces anything.
void PsdElementReader::completeItem(const NamedElement& shared) {
    CapsItem* item = table_.find(shared.element.attributeText(u"name"));
    if (!item)
        return;
    if (!item->hasPriority())
        item->setPriority(readNumber(shared.element, u"priority"));
    if (!item->hasDataInfo())
        item->setDataInfo(readDataInfo(shared.namesakes));
    auto* pickOne = dynamic_cast<PickOneItem*>(item);
    if (!pickOne || pickOne->hasDataValues())
        return;
    for (const NamedElement& values : groupByName(childrenOf(shared.namesakes, u"pickone"))) {
        OptionElement* option = pickOne->findOption(values.element.attributeText(u"name"));
        if (option && !option->hasDataValues())
            option->replaceDataValues(readDataValues(values.namesakes));
    }
}

// An item without a place of its own is one byte: the position of its option.
void PsdElementReader::addDefaultPlacements() {
    for (const auto& item : table_) {
        auto* pickOne = dynamic_cast<PickOneItem*>(item.get());
        if (!pickOne || pickOne->hasDataInfo())
            continue;
        pickOne->setDataInfo({{0, -1, u"char", 1}});
        long long position = 0;
        for (const auto& option : pickOne->elements())
            option->replaceDataValues({{0, toWideNumber(position++)}});
    }
}

void PsdElementReader::buildFeatureItems() {
    std::map<std::u16string, std::vector<OptionAttributeUse>> features;
    for (const auto& item : table_) {
        const auto* pickOne = dynamic_cast<const PickOneItem*>(item.get());
        if (!pickOne || pickOne->typeName() != u"option")
            continue;
        for (const auto& option : pickOne->elements()) {
            for (const auto& [feature, value] : option->textPairs())
                features[feature].push_back({value, pickOne->name(), option->name()});
        }
    }
    for (const auto& [feature, uses] : features)
        table_.add(createPickOneItems(feature, uses, table_, user_));
}

}  // namespace

std::unique_ptr<ItemTable> parsePsdDocument(const std::u16string& modelName, const PsdReader& model,
                                            const PsdReader& shared,
                                            const PrinterInfoAccessor* user, bool checkFileMismatch,
                                            const SpecFilter* filter) {
    auto table = std::make_unique<ItemTable>();
    table->setCheckFileMismatch(checkFileMismatch);
    PsdElementReader reader(*table, user, filter);
    reader.readVersion(model);
    reader.readModelItems(model.select(u"/psd/model[@id=" + quoteXPathText(modelName) + u"]/item"));
    reader.readSharedItems(shared.select(u"/innerpsd/item"));
    applyModelAttributeSwitches(*table, model, shared, modelName);
    reader.addDefaultPlacements();
    reader.buildFeatureItems();
    return table;
}
