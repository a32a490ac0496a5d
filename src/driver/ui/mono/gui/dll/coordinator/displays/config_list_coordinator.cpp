#include "coordinator/displays/config_list_coordinator.h"

#include <algorithm>
#include <stdexcept>

#include "coordinator/displays/config_list_output.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/controls/items/wording_lookup.h"
#include "window/wordings.h"

namespace {

const std::u16string collectedBy = u"collected_by:";

// The column by whose values a table is shown; empty for any other mode.
std::u16string collectedColumn(const std::u16string& mode) {
    return mode.starts_with(collectedBy) ? mode.substr(collectedBy.size()) : std::u16string();
}

std::u16string joinPath(const std::u16string& path, const std::u16string& key) {
    return path + u"/" + key;
}

const CDB_RangeInfo_S* limitsOf(const CDB_Item_S* item) {
    return item && isItemKind(item->kind, u"range")
               ? static_cast<const CDB_RangeInfo_S*>(item->kindData)
               : nullptr;
}

}  // namespace

ConfigListCoordinator::ConfigListCoordinator(std::u16string name,
                                             std::shared_ptr<Application> application, HWND window,
                                             MetaDataIF* settings,
                                             std::shared_ptr<LocalStorage> storage,
                                             std::u16string listFileUri, bool serialized,
                                             const WideStrings& privateFeatures)
    : Coordinator(std::move(name), std::move(application), window, settings),
      storage_(std::move(storage)),
      parents_{&root_},
      listFileUri_(std::move(listFileUri)),
      serialized_(serialized),
      privateFeatures_(privateFeatures.begin(), privateFeatures.end()) {
    root_.name = getName();
}

ConfigListCoordinator::~ConfigListCoordinator() = default;

ConfigListCoordinator::Item* ConfigListCoordinator::addItemTo(
    Item& parent, const std::u16string& name, const WideStrings& conditions, DWORD flags,
    const std::u16string& mode, const std::u16string& displayName) {
    auto item = std::make_unique<Item>();
    item->name = name;
    item->mode = mode;
    item->displayName = displayName;
    item->flags = flags;
    for (const std::u16string& text : conditions) {
        if (const std::optional<ConfigListCondition> condition = ConfigListCondition::parse(text))
            item->conditions.push_back(*condition);
    }
    return parent.children.emplace_back(std::move(item)).get();
}

void ConfigListCoordinator::addItem(const std::u16string& name, const WideStrings& conditions,
                                    DWORD flags, const std::u16string& mode,
                                    const std::u16string& displayName) {
    loaded_ = true;
    addItemTo(*parents_.back(), name, conditions, flags, mode, displayName);
}

void ConfigListCoordinator::beginGroup(const std::u16string& name, const WideStrings& conditions,
                                       DWORD flags, const std::u16string& mode,
                                       const std::u16string& displayName) {
    parents_.push_back(addItemTo(*parents_.back(), name, conditions, flags, mode, displayName));
}

void ConfigListCoordinator::endGroup() {
    if (parents_.size() > 1)
        parents_.pop_back();
}

void ConfigListCoordinator::onInitialize() {
    if (!loaded_ && storage_) {
        const ResourceLocation location = getResourceLocation(listFileUri_);
        if (const Json::Value* entries = storage_->getDocument(location.scope, location.name))
            loadList(*entries);
    }
    render();
}

void ConfigListCoordinator::loadList(const Json::Value& entries) {
    if (!entries.isArray())
        return;
    const std::u16string usualMode = serialized_ ? u"serialized" : u"nested";
    for (const Json::Value& entry : entries) {
        if (!entry.isObject()) {
            addItem(getJsonString(entry, u"."), {}, 0, usualMode, {});
            continue;
        }
        const std::u16string name = getJsonString(entry, u".item");
        const std::u16string displayName = getJsonString(entry, u".display_name");
        DWORD flags = 0;
        if (getJsonBool(entry, u".enabled_only"))
            flags |= EnabledOnly;
        if (getJsonBool(entry, u".noblank_only"))
            flags |= NonBlankOnly;
        const WideStrings conditions = getJsonStringArray(entry, u".conditions");
        const std::u16string column = getJsonString(entry, u".collected_by");
        const std::u16string mode = column.empty() ? usualMode : collectedBy + column;
        const Json::Value* children = jsonFindMember(entry, u"children");
        if (!children || !children->isArray() || children->empty()) {
            addItem(name, conditions, flags, mode, displayName);
            continue;
        }
        beginGroup(name, conditions, flags, mode, displayName);
        loadList(*children);
        endGroup();
    }
}

void ConfigListCoordinator::onRefresh() {
    render();
}

void ConfigListCoordinator::render() {
    if (!output_ || !application())
        throw std::invalid_argument("gui or model is NULL");
    output_->clear();
    renderItem(root_, {});
    output_->finish();
}

bool ConfigListCoordinator::isVisible(const Item& item) const {
    const CDB_Item_S* description = application()->getItem(item.name);
    if (!description || description->hidden ||
        ((item.flags & EnabledOnly) && description->constrained) ||
        ((item.flags & NonBlankOnly) && textOrEmpty(description->currentValue).empty()))
        return false;
    return std::ranges::all_of(item.conditions, [this](const ConfigListCondition& condition) {
        return condition.holds(*application());
    });
}

void ConfigListCoordinator::renderItem(const Item& item, const std::u16string& parentPath) {
    const bool isRoot = &item == &root_;
    if (!isRoot && !isVisible(item))
        return;
    const CDB_Item_S* description = isRoot ? nullptr : application()->getItem(item.name);
    const bool isTable = description && isItemKind(description->kind, u"table");
    std::u16string key = item.displayName.empty() ? item.name : item.displayName;
    if (const std::u16string column = collectedColumn(item.mode); isTable && !column.empty())
        key = column;
    output_->add(parentPath, key, getItemDisplayName(settings(), key) + u": ");

    const std::u16string path = joinPath(parentPath, key);
    if (isTable) {
        renderTable(item, path);
    } else if (description) {
        const std::u16string value = textOrEmpty(description->currentValue);
        const bool isPrivate = privateFeatures_.contains(item.name);
        const std::u16string text = getDisplayText(item.name, value, isPrivate);
        output_->add(path, isPrivate ? text : value, text);
    }
    for (const std::unique_ptr<Item>& child : item.children)
        renderItem(*child, path);
}

void ConfigListCoordinator::renderTable(const Item& item, const std::u16string& path) {
    const CDB_Item_S* description = application()->getItem(item.name);
    const auto* table = static_cast<const CDB_TableInfo_S*>(description->kindData);
    const WideStrings columns = table ? parseTableRow(textOrEmpty(table->columns)) : WideStrings();
    const std::vector<WideStrings> rows =
        table ? parseTableValue(textOrEmpty(description->currentValue))
              : std::vector<WideStrings>();
    const bool isNested = item.mode == u"nested";
    const std::u16string collected = collectedColumn(item.mode);

    const bool isPrivate = privateFeatures_.contains(item.name);
    const auto show = [&](const std::u16string& column, const std::u16string& cell) {
        return getDisplayText(column, cell, isPrivate || privateFeatures_.contains(column));
    };
    WideStrings texts;
    for (const WideStrings& row : rows) {
        for (std::size_t i = 0; i < std::min(row.size(), columns.size()); ++i) {
            if (!collected.empty()) {
                if (columns[i] == collected)
                    texts.push_back(row[i]);
                continue;
            }
            const std::u16string text =
                cutBeforeColon(WordingLookup(settings()).wording(columns[i])) + u": " +
                show(columns[i], row[i]);
            if (!isNested)
                texts.push_back(text);
            else if (i == 0)
                output_->add(path, row[i], text);
            else if (!row[i].empty())
                output_->add(joinPath(path, row.front()), row[i], text);
        }
    }
    if (isNested && table)
        return;
    if (!collected.empty()) {
        sortByItem(texts, collected);
        for (std::u16string& text : texts)
            text = show(collected, text);
    }
    output_->add(path, u"value", joinStrings(texts, u", "));
}

// Options in the order of the item and once each, numbers by their size, the rest as text.
void ConfigListCoordinator::sortByItem(WideStrings& values, const std::u16string& itemName) const {
    const CDB_Item_S* item = application()->getItem(itemName);
    if (item && isItemKind(item->kind, u"pickone")) {
        WideStrings options = getPickOneElementNames(item, false);
        std::erase_if(options, [&](const std::u16string& option) {
            return std::ranges::find(values, option) == values.end();
        });
        values = std::move(options);
    } else if (limitsOf(item)) {
        std::ranges::stable_sort(values, {},
                                 [](const std::u16string& value) { return parseDouble(value, 0); });
    } else if (!item || !isItemKind(item->kind, u"range")) {
        std::ranges::sort(values);
    }
}

std::u16string ConfigListCoordinator::getDisplayText(const std::u16string& itemName,
                                                     const std::u16string& value,
                                                     bool isPrivate) const {
    if (isPrivate)
        return std::u16string(value.size(), u'*');
    const CDB_Item_S* item = application()->getItem(itemName);
    if (item && isItemKind(item->kind, u"pickone"))
        return WordingLookup(settings()).elementWording(itemName, value);
    if (const CDB_RangeInfo_S* limits = limitsOf(item))
        return formatDouble(parseDouble(value, 0), limits->magnification);
    return value;
}
