#pragma once

#include <map>
#include <set>
#include <vector>

#include "coordinator/values/value_coordinator.h"
#include "foundation/capabilities/table_value_model.h"

class ListViewComponent;
class LocalStorage;
class LuaEnv;
class RangeEditBoxComponent;

// Binds a table item to a list view. Each column is an item of its own, with a control on the same
// screen: together these are the entry fields for one row, which buttons add, change and delete.
class TableCoordinator : public ValueCoordinator, public CreatedForItem<TableCoordinator> {
public:
    // `sortMode` is "sort", "sort_as_value", "sort_as_range", or anything else for no order. The
    // script at `filterUri` may rewrite the cells that are shown.
    TableCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                     MetaDataIF* settings, const std::u16string& sortMode,
                     const std::u16string& filterUri, const std::shared_ptr<LocalStorage>& storage);
    ~TableCoordinator() override;

    const WideStrings& getColumns() const { return columns_; }
    // The column's cells are page ranges, and no two rows may share a page.
    void addValueRangeColumn(const std::u16string& name);
    // The first one stays.
    void attachListView(const std::shared_ptr<ListViewComponent>& component);
    // Roles: "add", "modify", "delete", "deleteall". A role keeps its first button.
    void addCommandButton(const std::u16string& role,
                          const std::shared_ptr<GuiComponent>& component);

    // True when the table changed. Why it didn't, the user was told.
    bool add();
    bool modify();
    bool deleteRow();
    bool deleteAll();

    std::u16string getClassName() const override { return u"TableCoordinator"; }

protected:
    void initializeItem() override;
    Applied applyControlValue() override;
    void showItem(const CDB_Item_S& item) override;
    void restoreControlValue() override;

private:
    enum class Sorting { None, ByText, ByValue, ByRange };

    void openFilterScript(const std::u16string& filterUri,
                          const std::shared_ptr<LocalStorage>& storage);
    void applyFilter(WideStrings& cells) const;
    // Each model has its own columns and limits.
    void readStructure();
    // Takes the rows that the item has.
    void reload();
    void fillListView();
    std::u16string displayText(std::size_t column, const std::u16string& cell) const;
    void select(const std::u16string& key);
    // The first row when none has the key.
    std::size_t findRow(const std::u16string& key) const;
    // The stored cells of the row that the list has selected; none without one.
    WideStrings selectedCells() const;
    std::u16string columnValue(const std::u16string& column) const;

    bool hasPageColumn() const;
    bool hasTextColumn() const;
    // Adds a row for each of the first cell's ranges, or none.
    bool addRows(WideStrings cells);
    // Hands the rows to the item.
    bool storeRows();
    bool refuse(const std::u16string& operation);
    bool confirm(const std::u16string& operation) const;

    struct KeyState {
        bool exists = false;
        // Of page columns: some of the pages have a row, or none has exactly these.
        bool overlaps = false;
        bool isNew = false;
    };
    KeyState examineTypedKey();
    void findFirstColumnEditor();
    void updateCommandButtons();

    MetaDataIF* wordingSettings_;
    std::shared_ptr<ListViewComponent> listView_;
    // The list keeps it weakly.
    std::shared_ptr<Updatable> deleteHandler_;
    std::map<std::u16string, std::shared_ptr<GuiComponent>> commandButtons_;
    std::shared_ptr<RangeEditBoxComponent> firstColumnEditor_;
    WideStrings columns_;
    std::set<std::u16string> valueRangeColumns_;
    // Of the columns that hold numbers, else 0.
    std::vector<int> columnDecimals_;
    // Their cells are names of options, which people see in their own language.
    std::set<std::u16string> choiceColumns_;
    std::unique_ptr<TableValueModel> model_;
    std::shared_ptr<LuaEnv> scriptEnvironment_;
    Sorting sorting_;
    // The first cell of the selected row. The list names its rows by their positions.
    std::u16string selectedKey_;
};
