/*
 * Turns the user's list of chapter pages into a table with one row per page, except for rows that
 * are to stay whole. A new text runs through readRows, which drops unusable rows, and then through
 * the page and row limits. The print modes and trays go to the combination item before the table
 * is stored. A deferred text skips all this and is kept as given until a recheck sets it again
 * with SetNow.
 */
#include <algorithm>
#include <limits>
#include <map>

#include "foundation/capabilities/page_ranges.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "model/chapter_pages.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"
#include "model/rechecked_table_item.h"
#include "model/string_list.h"

namespace {

// Indexes into a row's cells. They must match the order of the column names in
// createChapterPagesSettingItem.
enum Column { Pages, PrintMode, InputTray };

struct ChapterRow {
    PageRange pages;
    WideStrings cells;

    // Pages that are printed alike stay together only where the user says so.
    bool staysWhole() const { return cells[PrintMode] == u"multipages"; }
    // Both ends count: pages 3 to 7 make 5 rows, or a single one for multipages.
    std::size_t finalCount() const { return staysWhole() ? 1 : pages.to - pages.from + 1; }
};

class ChapterPagesSettingItem : public RecheckedTableItem {
public:
    ChapterPagesSettingItem(ItemData data, WideStrings columns,
                            std::vector<TableDefinition> definitions, ItemTable& table)
        : RecheckedTableItem(std::move(data), std::move(columns), std::move(definitions)),
          table_(table) {}

private:
    bool acceptValue(std::u16string_view text, int mode) override;
    void recheck() override;

    std::vector<ChapterRow> readRows(std::u16string_view text) const;
    bool trayTakes(const std::u16string& tray, const std::u16string& printMode) const;
    bool excludes(const ConstraintRule& rule, const std::u16string& printMode) const;
    unsigned long maximumPage() const;

    ItemTable& table_;
};

void ChapterPagesSettingItem::recheck() {
    // Passed as a copy, because accepting a value may overwrite currentValue_ while the text is
    // still being read. A list that is refused by now, such as after the page limit went down,
    // gives way to an empty one.
    if (!setValueWithMode(std::u16string(currentValue_), SetNow))
        setValueWithMode({}, SetNow);
}

bool ChapterPagesSettingItem::acceptValue(std::u16string_view text, int mode) {
    if (mode == SetDeferred) {
        currentValue_ = text;
        return true;
    }
    // Everything that may refuse the list comes before its pages are written out.
    const std::vector<ChapterRow> given = readRows(text);
    const unsigned long lastPage = maximumPage();
    std::size_t count = 0;
    for (const ChapterRow& row : given) {
        if (row.pages.to > lastPage)
            return false;
        count += row.finalCount();
    }
    // The general bound holds in each mode that gets this far, isValidRowCount only for SetNow.
    if (count > largestRowCount || (mode == SetNow && !isValidRowCount(count)))
        return false;

    std::vector<WideStrings> rows;
    rows.reserve(count);
    for (const ChapterRow& row : given) {
        for (std::size_t i = 0; i < row.finalCount(); ++i) {
            rows.push_back(row.cells);
            // Pages 3 to 5 become rows 3, 4 and 5 with the same mode and tray. A multipages row
            // keeps its page text as given.
            if (!row.staysWhole())
                rows.back()[Pages] = toWideNumber(row.pages.from + i);
        }
    }

    // This comes before storeRows, so that a refusal leaves the list's own rows as they were. The
    // given rows are enough, since the single pages of a row share its mode and tray.
    if (CapsItem* combination = table_.find(u"chapterpages_combination")) {
        std::vector<WideStrings> combinations;
        for (const ChapterRow& row : given)
            combinations.push_back({row.cells[PrintMode], row.cells[InputTray]});
        if (!combination->setCurrentValue(writeStringList(combinations), mode))
            return false;
    }
    storeRows(rows);
    return true;
}

// Without the rows that name no page or a tray that can't be used.
std::vector<ChapterRow> ChapterPagesSettingItem::readRows(std::u16string_view text) const {
    std::vector<WideStrings> cells;
    parseTableText(text, cells, columns().size());
    // Remembers the answer of trayTakes for each tray and print mode, so that rows with the same
    // pair don't go through the tray's rules again.
    std::map<std::pair<std::u16string, std::u16string>, bool> usable;
    std::vector<ChapterRow> rows;
    for (WideStrings& row : cells) {
        if (row[PrintMode] == u"leadchapterpage") {
            // Such a row needs no tray: the cell is emptied whatever it held, and the tray test is
            // skipped.
            row[InputTray].clear();
        } else {
            const auto [use, isNew] = usable.try_emplace({row[InputTray], row[PrintMode]});
            if (isNew)
                use->second = trayTakes(row[InputTray], row[PrintMode]);
            if (!use->second)
                continue;
        }
        const PageRangeSet pages(row[Pages]);
        // Only the first range of the set is kept. The cells can be moved away, as their page text
        // has been read.
        if (!pages.empty())
            rows.push_back({pages.ranges().front(), std::move(row)});
    }
    return rows;
}

bool ChapterPagesSettingItem::trayTakes(const std::u16string& tray,
                                        const std::u16string& printMode) const {
    // An unknown tray is refused. Without the tray item that goes for all trays, and only
    // leadchapterpage rows get through readRows.
    const auto* trays = findItem<PickOneItem>(table_, u"chapterpages_inputtray");
    const OptionElement* option = trays ? trays->findOption(tray) : nullptr;
    return option && std::ranges::none_of(option->detailAllRules().rules, [&](const auto& rule) {
               return excludes(rule, printMode);
           });
}

// The rule's conditions on the print mode mean the row's, not the one that is set now.
bool ChapterPagesSettingItem::excludes(const ConstraintRule& rule,
                                       const std::u16string& printMode) const {
    // A rule excludes the tray when all its conditions hold, so one without conditions does so for
    // each print mode.
    return std::ranges::all_of(rule.conditions, [&](const OptionInfo& condition) {
        ItemReference reference(table_, condition.itemName, condition.operation, condition.value,
                                false);
        return condition.itemName == u"chapterpages_printmode" ? reference.test(printMode)
                                                               : reference.evaluate();
    });
}

// Throws when the model's value is no number.
unsigned long ChapterPagesSettingItem::maximumPage() const {
    const CapsItem* item = table_.find(u"chapterpages_maxpage");
    // Without the item no page number is too high.
    return item ? std::stoul(wideToUtf8(item->currentValue()))
                : std::numeric_limits<unsigned long>::max();
}

}  // namespace

std::unique_ptr<CapsItem> createChapterPagesSettingItem(ItemTable& table) {
    const CapsItem* chapterPages = table.find(u"chapterpages");
    if (!chapterPages)
        return nullptr;
    // Added later than the switch and as urgent, it is evaluated right after it.
    ItemData data{.name = u"chapterpages_setting",
                  .category = u"feature",
                  .priority = chapterPages->priority()};
    data.conditions.emplace_back(
        table, nullptr, XmlValue(), XmlValue(),
        std::vector{ItemReference(table, u"chapterpages", u"!=", u"on", false)});
    return std::make_unique<ChapterPagesSettingItem>(
        std::move(data),
        WideStrings{u"chapterpages_pagenumber", u"chapterpages_printmode",
                    u"chapterpages_inputtray"},
        upToRows(readRowLimit(table, u"chapterpages_maxentries", 100)), table);
}
