#include "model/paper_settings_list_item.h"

#include <map>

#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/rechecked_table_item.h"

namespace {

constexpr std::u16string_view traysName = u"papersettings_inputtray";

class PaperSettingsListItem : public RecheckedTableItem {
public:
    PaperSettingsListItem(ItemData data, WideStrings columns,
                          std::vector<TableDefinition> definitions, const ItemTable& table)
        : RecheckedTableItem(std::move(data), std::move(columns), std::move(definitions)),
          table_(table) {
        defaultValue_ = currentValue();
    }

    bool setDefault(std::u16string_view text) override {
        setValueWithMode(text, SetNow);
        defaultValue_ = listText_;
        return true;
    }

    // The list may hold the papers of trays that the current value leaves out.
    bool resetCurrentValue() override { return setCurrentValue(defaultValue_, SetDeferred); }

    void keepOpenedValue() override {
        RecheckedTableItem::keepOpenedValue();
        openedListText_ = listText_;
    }
    void restoreOpenedValue() override {
        RecheckedTableItem::restoreOpenedValue();
        listText_ = openedListText_;
    }

private:
    bool acceptValue(std::u16string_view text, int mode) override;
    void recheck() override { setValueWithMode(std::u16string(listText_), SetNow); }

    std::vector<WideStrings> arrangeByTrays(const std::vector<WideStrings>& rows) const;

    const ItemTable& table_;
    // As it was given: a tray that can be used again gets its paper size back.
    std::u16string listText_;
    std::u16string openedListText_;
};

bool PaperSettingsListItem::acceptValue(std::u16string_view text, int mode) {
    if (mode != SetDeferred) {
        std::vector<WideStrings> rows;
        parseTableText(text, rows, columns().size());
        rows = arrangeByTrays(rows);
        if (mode == SetNow && !isValidRowCount(rows.size()))
            return true;
        storeRows(rows);
    }
    listText_ = text;
    return true;
}

std::vector<WideStrings> PaperSettingsListItem::arrangeByTrays(
    const std::vector<WideStrings>& rows) const {
    const std::u16string unspecified = u"unspecified";
    std::map<std::u16string, std::u16string> sizes;
    for (const WideStrings& row : rows)
        sizes.emplace(row[0], row[1].empty() ? unspecified : row[1]);

    std::vector<WideStrings> arranged;
    const auto* trays = findItem<PickOneItem>(table_, traysName);
    if (!trays)
        return arranged;
    for (const auto& tray : trays->elements()) {
        if (tray->isConstrained())
            continue;
        const auto size = sizes.find(tray->name());
        arranged.push_back({tray->name(), size == sizes.end() ? unspecified : size->second});
    }
    return arranged;
}

}  // namespace

std::unique_ptr<CapsItem> createPaperSettingsListItem(const ItemTable& table) {
    const auto* trays = findItem<PickOneItem>(table, traysName);
    if (!trays)
        return nullptr;
    return std::make_unique<PaperSettingsListItem>(
        ItemData{.name = u"papersettings_list", .category = u"feature", .priority = 0},
        WideStrings{std::u16string(traysName), u"papersettings_papersize"},
        upToRows(static_cast<DWORD>(trays->elements().size())), table);
}
