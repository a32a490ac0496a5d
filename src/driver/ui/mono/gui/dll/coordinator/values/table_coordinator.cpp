#include "coordinator/values/table_coordinator.h"

#include <windows.h>

#include <algorithm>

#include "coordinator/displays/balloon_coordinator.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/page_ranges.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "script/di/bound_action.h"
#include "script/lua/lua_env.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_table_reader.h"
#include "script/native/native_module.h"
#include "window/application.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/text/range_edit_box_component.h"
#include "window/gui_container.h"
#include "window/messages.h"
#include "window/screen.h"
#include "window/wordings.h"

namespace {

const CDB_TableInfo_S* tableOf(const CDB_Item_S* item) {
    return item && isItemKind(item->kind, u"table")
               ? static_cast<const CDB_TableInfo_S*>(item->kindData)
               : nullptr;
}

std::u16string toText(const PageRange& range) {
    return range.from == range.to ? toWideNumber(range.from)
                                  : toWideNumber(range.from) + u"-" + toWideNumber(range.to);
}

bool isDeleteKeyUp(UINT message, WPARAM wParam, LPARAM) {
    return message == WM_KEYUP && wParam == VK_DELETE;
}

}  // namespace

TableCoordinator::TableCoordinator(std::u16string name, std::shared_ptr<Application> application,
                                   HWND window, MetaDataIF* settings,
                                   const std::u16string& sortMode, const std::u16string& filterUri,
                                   const std::shared_ptr<LocalStorage>& storage)
    : ValueCoordinator(std::move(name), std::move(application), window),
      wordingSettings_(settings),
      sorting_(sortMode == u"sort"            ? Sorting::ByText
               : sortMode == u"sort_as_value" ? Sorting::ByValue
               : sortMode == u"sort_as_range" ? Sorting::ByRange
                                              : Sorting::None) {
    readStructure();
    if (!filterUri.empty() && storage)
        openFilterScript(filterUri, storage);
}

TableCoordinator::~TableCoordinator() = default;

void TableCoordinator::readStructure() {
    const CDB_TableInfo_S* table = tableOf(getItem());
    if (!table)
        return;
    columns_ = parseTableRow(textOrEmpty(table->columns));
    model_ = std::make_unique<TableValueModel>(columns_, table->maximumRows, table->minimumRows);
    for (const std::u16string& column : valueRangeColumns_)
        model_->addValueRangeColumn(column);
    columnDecimals_.clear();
    choiceColumns_.clear();
    for (const std::u16string& column : columns_) {
        const CDB_Item_S* item = this->application()->getItem(column);
        const bool isNumber = item && isItemKind(item->kind, u"range") && item->kindData;
        columnDecimals_.push_back(
            isNumber ? static_cast<const CDB_RangeInfo_S*>(item->kindData)->magnification : 0);
        if (item && isItemKind(item->kind, u"pickone"))
            choiceColumns_.insert(column);
    }
}

void TableCoordinator::openFilterScript(const std::u16string& filterUri,
                                        const std::shared_ptr<LocalStorage>& storage) {
    scriptEnvironment_ = std::make_shared<LuaEnv>(storage);
    scriptEnvironment_->open();
    scriptEnvironment_->addModule(createNativeModule());
    if (!isResourceUri(filterUri))
        return;
    const ResourceLocation location = getResourceLocation(filterUri);
    if (!scriptEnvironment_->requireModule(location.scope, location.name))
        scriptEnvironment_->showErrors(nullptr);
}

// Cells stay as they are when the script has no such function, or fails.
void TableCoordinator::applyFilter(WideStrings& cells) const {
    lua_State* const state = scriptEnvironment_ ? scriptEnvironment_->state() : nullptr;
    if (!state)
        return;
    const ScopeGuard restoreStack([state, top = lua_gettop(state)] { lua_settop(state, top); });
    const LuaGlobalFunction filter(state, "filter");
    if (!filter.isValid)
        return;
    pushLuaStringArray(state, cells);
    if (lua_pcall(state, 1, 1, 0) != 0 || !lua_istable(state, -1))
        return;
    std::vector<std::string> texts;
    luaTableToStringList(state, texts);
    cells.clear();
    std::ranges::transform(texts, std::back_inserter(cells), utf8ToWide);
}

void TableCoordinator::addValueRangeColumn(const std::u16string& name) {
    valueRangeColumns_.insert(name);
    if (model_)
        model_->addValueRangeColumn(name);
}

void TableCoordinator::attachListView(const std::shared_ptr<ListViewComponent>& component) {
    if (listView_ || !component)
        return;
    listView_ = component;
    deleteHandler_ = makeBoundAction(std::static_pointer_cast<TableCoordinator>(shared_from_this()),
                                     &TableCoordinator::deleteRow);
    listView_->addMessageHandler(isDeleteKeyUp, deleteHandler_);
}

void TableCoordinator::addCommandButton(const std::u16string& role,
                                        const std::shared_ptr<GuiComponent>& component) {
    if (component)
        commandButtons_.emplace(role, component);
}

void TableCoordinator::initializeItem() {
    readStructure();
    reload();
    select({});
}

void TableCoordinator::showItem(const CDB_Item_S& item) {
    if (model_ && textOrEmpty(item.currentValue) != model_->toText())
        reload();
    else
        updateCommandButtons();
}

void TableCoordinator::restoreControlValue() {
    reload();
}

void TableCoordinator::reload() {
    const CDB_Item_S* item = getItem();
    if (listView_ && model_ && item) {
        model_->setText(textOrEmpty(item->currentValue));
        fillListView();
        select(selectedKey_);
    }
    updateCommandButtons();
}

void TableCoordinator::fillListView() {
    const std::vector<WideStrings> rows = model_->rows();
    const auto rowCount = static_cast<LONG>(rows.size());
    while (listView_->itemCount() > rowCount)
        listView_->removeLastItem();
    for (LONG i = 0; i < rowCount; ++i) {
        WideStrings cells = rows[i];
        for (std::size_t column = 0; column < std::min(cells.size(), columns_.size()); ++column)
            cells[column] = displayText(column, cells[column]);
        applyFilter(cells);
        const std::u16string key = toWideNumber(i);
        if (i >= listView_->itemCount())
            listView_->addItem(key, cells, {}, false);
        else if (listView_->itemStrings(key) != cells)
            listView_->updateItemTexts(key, cells);
    }
}

std::u16string TableCoordinator::displayText(std::size_t column, const std::u16string& cell) const {
    if (choiceColumns_.contains(columns_[column])) {
        const std::u16string text = getElementWording(wordingSettings_, columns_[column], cell);
        return text.empty() ? cell : text;
    }
    const auto number = parseWholeNumber<LONG>(cell);
    return columnDecimals_[column] > 0 && number ? formatDouble(*number, columnDecimals_[column])
                                                 : cell;
}

void TableCoordinator::select(const std::u16string& key) {
    if (!listView_ || !model_)
        return;
    selectedKey_ = key;
    listView_->setValue(toWideNumber(findRow(key)));
}

std::size_t TableCoordinator::findRow(const std::u16string& key) const {
    const WORD position = model_->indexOfKey(key);
    if (position != TableValueModel::noRow)
        return position;
    if (!hasPageColumn())
        return 0;
    // The item may have written the pages out, a row for each.
    const WideStrings rows = model_->columnValues(columns_.front(), false);
    const auto row =
        std::ranges::find_if(rows, [pages = PageRangeSet(key)](const std::u16string& text) {
            return PageRangeSet(text).overlaps(pages);
        });
    return row == rows.end() ? 0 : row - rows.begin();
}

WideStrings TableCoordinator::selectedCells() const {
    const auto position = parseWholeNumber<std::size_t>(listView_->getValue());
    const std::vector<WideStrings> rows = model_->rows();
    return position && *position < rows.size() ? rows[*position] : WideStrings();
}

// The user selected a row: its cells go to the columns' own controls.
ValueCoordinator::Applied TableCoordinator::applyControlValue() {
    if (!listView_ || !model_)
        return Applied::Unchanged;
    const WideStrings cells = selectedCells();
    if (cells.empty())
        return Applied::Unchanged;
    selectedKey_ = cells.front();
    for (std::size_t i = 0; i < std::min(cells.size(), columns_.size()); ++i)
        application()->setValue(columns_[i], cells[i], true);
    return Applied::Unchanged;
}

std::u16string TableCoordinator::columnValue(const std::u16string& column) const {
    const CDB_Item_S* item = application()->getItem(column);
    return item ? textOrEmpty(item->currentValue) : std::u16string();
}

bool TableCoordinator::hasPageColumn() const {
    return !columns_.empty() && valueRangeColumns_.contains(columns_.front());
}

bool TableCoordinator::hasTextColumn() const {
    const CDB_Item_S* first = columns_.empty() ? nullptr : application()->getItem(columns_.front());
    return first && isItemKind(first->kind, u"string");
}

bool TableCoordinator::addRows(WideStrings cells) {
    if (!hasPageColumn())
        return model_->addRow(cells) != TableValueModel::noRow;
    const PageRangeSet pages(cells.front());
    WideStrings added;
    for (const PageRange& range : pages.ranges()) {
        cells.front() = toText(range);
        if (model_->addRow(cells) == TableValueModel::noRow) {
            for (const std::u16string& key : added)
                model_->deleteRow(key);
            return false;
        }
        added.push_back(cells.front());
    }
    return !added.empty();
}

bool TableCoordinator::storeRows() {
    switch (sorting_) {
        case Sorting::ByText:
            model_->sortRows();
            break;
        case Sorting::ByValue:
            model_->sortRowsAsValue();
            break;
        case Sorting::ByRange:
            model_->sortRowsAsRange();
            break;
        case Sorting::None:
            break;
    }
    if (!application()->setValue(getName(), model_->toText(), true))
        return false;
    notifyPageChanged(window());
    return true;
}

bool TableCoordinator::refuse(const std::u16string& operation) {
    showWarning(window(), wordingSettings_,
                getWording(wordingSettings_, u"warning_" + getName() + operation));
    reload();
    return false;
}

bool TableCoordinator::confirm(const std::u16string& operation) const {
    return askUser(window(), wordingSettings_,
                   getWording(wordingSettings_, u"ask_" + getName() + operation));
}

bool TableCoordinator::add() {
    if (!listView_ || !model_)
        return false;
    WideStrings cells;
    for (const std::u16string& column : columns_)
        cells.push_back(columnValue(column));
    if (!addRows(cells) || !storeRows())
        return refuse(u"_add");
    fillListView();
    select(cells.front());
    updateCommandButtons();
    return true;
}

bool TableCoordinator::modify() {
    const WideStrings selected = listView_ && model_ ? selectedCells() : WideStrings();
    if (selected.empty())
        return false;
    WideStrings cells;
    for (const std::u16string& column : columns_)
        cells.push_back(columnValue(column));
    // Pages and choices tell which row is meant; a name is the selected row's new one.
    const bool hasNames = hasTextColumn() && !hasPageColumn();
    const bool isModified =
        (!hasNames && model_->modifyRow(cells) != TableValueModel::noRow) ||
        model_->modifyRow(selected.front(), cells, true) != TableValueModel::noRow;
    if (!isModified || !storeRows())
        return refuse(u"_modify");
    fillListView();
    select(cells.front());
    updateCommandButtons();
    return true;
}

bool TableCoordinator::deleteRow() {
    if (!listView_ || !model_ || !commandButtons_.contains(u"delete") || !confirm(u"_delete"))
        return false;
    const WideStrings selected = selectedCells();
    if (selected.empty())
        return false;
    const WORD position = model_->indexOfKey(selected.front());
    if (!model_->deleteRow(selected.front()) || !storeRows())
        return refuse(u"_delete");
    fillListView();
    if (const std::vector<WideStrings> rows = model_->rows(); !rows.empty())
        select(rows[std::min<std::size_t>(position, rows.size() - 1)].front());
    updateCommandButtons();
    applyControlValue();
    return true;
}

bool TableCoordinator::deleteAll() {
    if (!listView_ || !model_ || !confirm(u"_deleteall"))
        return false;
    if (!model_->deleteAll() || !storeRows())
        return refuse(u"_deleteall");
    fillListView();
    updateCommandButtons();
    return true;
}

// While a user types pages, the buttons tell what can be done with them: they must not be put in
// order only when the field is left.
void TableCoordinator::findFirstColumnEditor() {
    if (firstColumnEditor_)
        return;
    std::shared_ptr<GuiComponent> top = listView_;
    while (const std::shared_ptr<GuiContainer> parent = top->getParentContainer())
        top = parent;
    firstColumnEditor_ = std::dynamic_pointer_cast<RangeEditBoxComponent>(
        top->findComponent(u"RangeEditBoxComponent", columns_.front()));
    if (firstColumnEditor_)
        firstColumnEditor_->setNormalizeOnLeave(false);
}

TableCoordinator::KeyState TableCoordinator::examineTypedKey() {
    KeyState state;
    if (columns_.empty() || !model_)
        return state;
    const std::u16string key = columnValue(columns_.front());
    state.exists = !key.empty() && model_->indexOfKey(key) != TableValueModel::noRow;
    if (!hasPageColumn())
        return state;
    findFirstColumnEditor();
    const PageRangeSet typed = firstColumnEditor_ ? PageRangeSet(key, firstColumnEditor_->minimum(),
                                                                 firstColumnEditor_->maximum())
                                                  : PageRangeSet(key);
    state.isNew = true;
    state.overlaps = typed.empty() || typed.flags() != 0;
    if (state.overlaps)
        return state;
    for (const std::u16string& text : model_->columnValues(columns_.front(), true)) {
        const PageRangeSet stored(text);
        state.overlaps = state.overlaps || stored.overlaps(typed);
        state.isNew = state.isNew && stored.toText() != typed.toText();
    }
    return state;
}

void TableCoordinator::updateCommandButtons() {
    if (!listView_)
        return;
    const KeyState key = examineTypedKey();
    const bool isText = hasTextColumn();
    const bool hasRows = !model_ || !model_->rows().empty();
    const std::map<std::u16string_view, bool> usable = {
        {u"add", (isText || !key.exists) && !key.overlaps},
        {u"modify", (isText || key.exists) && !key.isNew},
        {u"delete", hasRows},
        {u"deleteall", hasRows},
    };
    const bool isEnabled = listView_->isEnabled();
    for (const auto& [role, button] : commandButtons_) {
        const auto use = usable.find(role);
        if (!listView_->isActive())
            button->hide();
        else if (isEnabled && use != usable.end() && use->second)
            button->enable();
        else
            button->disable();
        // A button of a disabled table tells why the table is.
        if (const auto balloon = std::dynamic_pointer_cast<BalloonCoordinator>(
                button->findCoordinator(u"BalloonCoordinator", {})))
            balloon->setTargetItem(isEnabled ? std::u16string() : getName());
    }
}
