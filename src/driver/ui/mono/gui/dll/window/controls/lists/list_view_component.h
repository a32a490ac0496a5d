#pragma once

#include <map>
#include <set>
#include <vector>

#include "foundation/system/basic_types.h"
#include "window/controls/items/item_image_holder.h"
#include "window/controls/items/item_key_map.h"
#include "window/controls/items/wording_lookup.h"
#include "window/gui_component.h"

struct ListViewColumn {
    // The wording key of its title, and the element to which its cells' wordings belong.
    std::u16string name;
    // In layout units.
    LONG width = 0;
    // Takes part in the check of the rows, and must be filled then.
    bool validated = false;
    bool required = false;
};

enum ListViewFlag : DWORD {
    reportView = 1,
    iconView = 2,
    // A row's tip tells all its cells.
    columnTips = 4,
};

// A table, or a grid of icons. Each row stands for a value, and its cells show texts.
class ListViewComponent : public GuiComponent {
public:
    static std::shared_ptr<ListViewComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, DWORD viewFlags, bool rightToLeft,
        std::vector<ListViewColumn> columns);
    ListViewComponent(const std::u16string& name, const ComponentPlacement& placement,
                      WORD controlId, HWND parentWindow,
                      const std::shared_ptr<Coordinator>& coordinator,
                      const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
                      const std::shared_ptr<LocalStorage>& storage, DWORD viewFlags,
                      bool rightToLeft, std::vector<ListViewColumn> columns);

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void refreshText() override;
    // With the flag the list stays usable.
    void disable(bool flag = false) override;
    // False when a required cell is empty, a first cell prohibited, or two rows are the same.
    bool validateRows() override;
    std::u16string getClassName() const override { return u"ListViewComponent"; }

    void clearItems();
    // The cells are the wordings of the keys, each as an option of its column.
    void addItemWithKeys(const std::u16string& value, const WideStrings& keys,
                         const std::u16string& imageName);
    // The cells are the wordings of the value and of "value_column".
    void addItemByValue(const std::u16string& value, const std::u16string& imageName);
    // With `recordOnly` the value is known, and counted, without a row.
    void addItem(const std::u16string& value, const WideStrings& texts,
                 const std::u16string& imageName, bool recordOnly);
    // The count of items stays.
    void removeItem(const std::u16string& value);
    void removeLastItem();
    void updateItemKeys(const std::u16string& value, const WideStrings& keys);
    void updateItemTexts(const std::u16string& value, const WideStrings& texts);
    // The keys or texts with which the value was added or last updated.
    WideStrings itemStrings(const std::u16string& value) const;
    // Of all that were added, whether they have a row or not.
    LONG itemCount() const { return itemCount_; }

    // Selects the value's row when the parent next handles a message.
    void setValue(const std::u16string& value) { pendingValue_ = value; }
    // Of the selected row.
    std::u16string getValue() const;

    // Of ListViewFlag.
    void setViewFlags(DWORD set, DWORD clear);
    // The size of the icons and how many stand side by side and one above the other; 0 keeps what
    // there is.
    void setIconLayout(DWORD imageWidth, DWORD imageHeight, DWORD columns, DWORD rows);

    // A text that the first column must not hold.
    void addProhibitedValue(const std::u16string& value) { prohibitedValues_.insert(value); }
    // Runs the handler at each notification with the code, such as NM_DBLCLK.
    void addNotifyHandler(UINT code, const std::shared_ptr<Updatable>& handler);

protected:
    HWND createWindow() override;

private:
    struct ItemRecord {
        std::u16string value;
        WideStrings strings;
        bool hasRow = true;
    };

    bool onNotify(LPARAM notification, LRESULT& result);
    bool onItemChanged(const NMLISTVIEW& change);
    void showTip(NMLVGETINFOTIPW& tip) const;
    LRESULT onCustomDraw(NMLVCUSTOMDRAW& draw) const;
    void insertColumns();
    void applyIconSpacing();
    void applyPendingValue();

    ItemRecord* findRecord(const std::u16string& value);
    WideStrings wordingsOf(const WideStrings& keys) const;
    void insertRow(const std::u16string& value, const WideStrings& texts,
                   const std::u16string& imageName);
    void setCells(int row, const WideStrings& texts);
    int getImageIndex(const std::u16string& value, const std::u16string& imageName);
    int rowCount() const;
    // -1 when there is none.
    int selectedRow() const;
    LONG keyOfRow(int row) const;
    std::vector<int> rowsOf(LONG key) const;
    std::u16string cellText(int row, int column, int capacity) const;

    ItemKeyMap keys_;
    WordingLookup wordings_;
    ItemImageHolder largeImages_;
    ItemImageHolder smallImages_;
    std::vector<ListViewColumn> columns_;
    WideStrings columnTitles_;
    std::set<std::u16string> prohibitedValues_;
    std::vector<ItemRecord> records_;
    DWORD viewFlags_;
    LONG itemCount_ = 0;
    std::u16string pendingValue_;
    DWORD iconColumns_ = 0;
    DWORD iconRows_ = 0;
    std::map<UINT, std::vector<std::weak_ptr<Updatable>>> notifyHandlers_;
    // A coordinator isn't kept: it usually holds the component.
    std::vector<std::shared_ptr<Action>> keptActions_;
    // The system draws a selected row too faintly without the focus.
    bool classicLook_;
};
