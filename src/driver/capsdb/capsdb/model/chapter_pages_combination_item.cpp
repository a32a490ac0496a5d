/*
 * Holds the distinct pairs of print mode and input tray that a chapter page list uses. An incoming
 * text is parsed and reduced by mergeCombinations before its rows are counted and stored, so the
 * row limit applies to the merged pairs and not to the given ones. A recheck works nothing out
 * here but goes through the list.
 */
#include <map>

#include "model/chapter_pages.h"
#include "model/item_table.h"
#include "model/rechecked_table_item.h"

namespace {

// Each way to print a tray's pages once. Blank pages count only where the tray prints no others.
std::vector<WideStrings> mergeCombinations(const std::vector<WideStrings>& rows) {
    std::vector<WideStrings> merged;
    // Maps each kept pair to its index in the result, which stays in order of first appearance.
    // Mode and tray are read by index, so each row needs two cells.
    std::map<WideStrings, std::size_t> places;
    for (const WideStrings& row : rows) {
        const std::u16string& mode = row[0];
        const std::u16string& tray = row[1];
        if (mode == u"leadchapterpage" || places.contains(row))
            continue;
        if (mode == u"leaveblank" &&
            (places.contains({u"oneside", tray}) || places.contains({u"bothsides", tray})))
            continue;
        if (mode == u"oneside" || mode == u"bothsides") {
            // The printed pair takes over the place of the tray's blank one: the map node keeps
            // its index and only its key changes. For one tray, leaveblank, oneside and bothsides
            // in this order end as oneside at 0 and bothsides at 1.
            if (auto blank = places.extract({u"leaveblank", tray})) {
                merged[blank.mapped()] = row;
                blank.key() = row;
                places.insert(std::move(blank));
                continue;
            }
        }
        places.emplace(row, merged.size());
        merged.push_back(row);
    }
    return merged;
}

class ChapterPagesCombinationItem : public RecheckedTableItem {
public:
    ChapterPagesCombinationItem(ItemData data, WideStrings columns,
                                std::vector<TableDefinition> definitions, const ItemTable& table)
        : RecheckedTableItem(std::move(data), std::move(columns), std::move(definitions)),
          table_(table) {}

private:
    bool acceptValue(std::u16string_view text, int mode) override {
        std::vector<WideStrings> rows;
        if (!parseTableText(text, rows, columns().size()))
            return false;
        rows = mergeCombinations(rows);
        if (mode == SetNow && !isValidRowCount(rows.size()))
            return false;
        storeRows(rows);
        return true;
    }

    // The list sets this item whenever it is read.
    void recheck() override {
        if (const CapsItem* list = table_.find(u"chapterpages_setting"))
            list->currentValue();
    }

    const ItemTable& table_;
};

}  // namespace

std::unique_ptr<CapsItem> createChapterPagesCombinationItem(const ItemTable& table) {
    if (!table.find(u"chapterpages"))
        return nullptr;
    ItemData data{.name = u"chapterpages_combination",
                  .category = u"feature",
                  .declaredHidden = true,
                  .priority = 0};
    return std::make_unique<ChapterPagesCombinationItem>(
        std::move(data), WideStrings{u"chapterpages_printmode", u"chapterpages_inputtray"},
        upToRows(readRowLimit(table, u"chapterpages_combinationnumber", 100)), table);
}
