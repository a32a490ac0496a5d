/*
 * Checks the text form of tables, in which a colon separates cells, a semicolon ends a row and a
 * backslash introduces an escape, and then the model that edits such a table. The fixture's table
 * has two columns, takes at most 4 rows and keeps at least 1, and a row's first cell is its key.
 * Tests fill it with setText or addRow, change it by key and compare toText.
 */
#include "foundation/capabilities/table_values.h"

#include <gmock/gmock.h>

#include "foundation/capabilities/table_value_model.h"

namespace {

using testing::ElementsAre;

TEST(TableValues, CellsSurviveTheirEscapes) {
    EXPECT_EQ(escapeTableCell(u"a:b;c\\d"), u"a\\cb\\rc\\\\d");
    EXPECT_EQ(unescapeTableCell(u"a\\cb\\rc\\\\d"), u"a:b;c\\d");
    // The unknown escape \x and the backslash at the very end both yield nothing, which leaves a
    // and b.
    EXPECT_EQ(unescapeTableCell(u"a\\xb\\"), u"ab");
}

TEST(TableValues, ReadsRowsAndTables) {
    EXPECT_EQ(parseTableRow(u""), WideStrings{u""});
    EXPECT_EQ(parseTableRow(u"a::"), (WideStrings{u"a", u"", u""}));
    // A row ends at its first semicolon, and what follows is ignored.
    EXPECT_EQ(parseTableRow(u"a;b"), WideStrings{u"a"});
    EXPECT_EQ(parseTableRow(u"a\\cb:c;"), (WideStrings{u"a:b", u"c"}));
    EXPECT_TRUE(parseTableValue(u"").empty());
    EXPECT_THAT(parseTableValue(u"a:b;;c:d;"),
                ElementsAre(WideStrings{u"a", u"b"}, WideStrings{u""}, WideStrings{u"c", u"d"}));
}

class TableValueModelTest : public testing::Test {
protected:
    TableValueModel table_{{u"pages", u"tray"}, 4, 1};
};

TEST_F(TableValueModelTest, TakesATextAsItComesOrNotAtAll) {
    table_.setText(u"a:b;a:c;x\\cy:;");
    EXPECT_EQ(table_.toText(), u"a:b;a:c;x\\cy:;");
    EXPECT_EQ(table_.rowByKey(u"x:y"), (WideStrings{u"x:y", u""}));
    // setText takes a key twice, unlike addRow, and a lookup then finds the first of the rows.
    EXPECT_EQ(table_.indexOfKey(u"a"), 0);
    // The second row has three cells for two columns, so the whole text is refused and the earlier
    // rows are gone too.
    table_.setText(u"a:b;c:d:e;");
    EXPECT_EQ(table_.toText(), u"");
}

TEST_F(TableValueModelTest, AddsRowsWithinItsRules) {
    EXPECT_EQ(table_.addRow({u"x:y", u"1"}), 0);
    EXPECT_EQ(table_.addRow({u"x:y", u"2"}), TableValueModel::noRow);
    EXPECT_EQ(table_.addRow({u"", u"2"}), TableValueModel::noRow);
    EXPECT_EQ(table_.addRow({u"z"}), TableValueModel::noRow);
    // With "x:y" already there, these three bring the table to its limit of 4, and "e" has no
    // room.
    for (const char16_t* key : {u"b", u"c", u"d"})
        EXPECT_NE(table_.addRow({key, u""}), TableValueModel::noRow);
    EXPECT_EQ(table_.addRow({u"e", u""}), TableValueModel::noRow);
    EXPECT_EQ(table_.toText(), u"x\\cy:1;b:;c:;d:;");
}

TEST_F(TableValueModelTest, ModifiesARowUnderItsOldOrItsNewKey) {
    table_.setText(u"a:1;b:2;");
    // "b" is the key of another row, so "a" can't be renamed to it.
    EXPECT_EQ(table_.modifyRow(u"a", {u"b", u"3"}, true), TableValueModel::noRow);
    EXPECT_EQ(table_.modifyRow(u"z", {u"y", u"3"}, true), TableValueModel::noRow);
    EXPECT_EQ(table_.modifyRow({u"b", u"3"}), 1);
    EXPECT_EQ(table_.modifyRow(u"a", {u"c", u"4"}, true), 0);
    EXPECT_EQ(table_.toText(), u"c:4;b:3;");
    EXPECT_EQ(table_.indexOfKey(u"c"), 0);
    // With false the row is still looked up by its old key, so "c" finds it and "d" doesn't.
    EXPECT_EQ(table_.modifyRow(u"c", {u"d", u"5"}, false), 0);
    EXPECT_EQ(table_.indexOfKey(u"c"), 0);
    EXPECT_EQ(table_.indexOfKey(u"d"), TableValueModel::noRow);
}

TEST_F(TableValueModelTest, KeepsItsLeastNumberOfRows) {
    table_.setText(u"a:;b:;");
    EXPECT_FALSE(table_.deleteAll());
    // Deleting an unknown key counts as done, while deleting the last row is refused.
    EXPECT_TRUE(table_.deleteRow(u"unknown"));
    EXPECT_TRUE(table_.deleteRow(u"a"));
    EXPECT_FALSE(table_.deleteRow(u"b"));
    EXPECT_EQ(table_.toText(), u"b:;");
}

TEST_F(TableValueModelTest, KeepsPagesOfARangeColumnApart) {
    table_.addValueRangeColumn(u"tray");
    const auto accepts = [&](std::initializer_list<const char16_t*> values) {
        table_.setText(u"");
        char16_t key = u'a';
        for (const char16_t* value : values)
            if (table_.addRow({std::u16string(1, key++), value}) == TableValueModel::noRow)
                return false;
        return true;
    };
    EXPECT_TRUE(accepts({u"1-3", u"4-5"}));
    // Equal pages may stand in neighbouring rows. With a 5 between them, as below, the second 2 is
    // refused.
    EXPECT_TRUE(accepts({u"2", u"2"}));
    EXPECT_TRUE(accepts({u"2", u"abc", u"abc"}));
    EXPECT_FALSE(accepts({u"2", u"5", u"2"}));
    // Page 3 lies in both ranges, so the second row is refused and only the first remains.
    EXPECT_FALSE(accepts({u"1-3", u"3-5"}));
    EXPECT_EQ(table_.toText(), u"a:1-3;");
    EXPECT_EQ(table_.addRow({u"b", u"4"}), 1);
    EXPECT_EQ(table_.modifyRow({u"b", u"2"}), TableValueModel::noRow);
    EXPECT_EQ(table_.toText(), u"a:1-3;b:4;");
}

TEST_F(TableValueModelTest, CollapsesOnlyNeighbouringRepeats) {
    table_.setText(u"1:a;2:a;3:b;4:a;");
    EXPECT_THAT(table_.columnValues(u"tray", true), ElementsAre(u"a", u"b", u"a"));
    EXPECT_EQ(table_.columnValues(u"tray", false).size(), 4u);
    EXPECT_TRUE(table_.columnValues(u"other", false).empty());
}

TEST_F(TableValueModelTest, SortsByTextNumberOrPage) {
    table_.setText(u"9:;10:;2.6:;");
    table_.sortRowsAsValue();
    EXPECT_EQ(table_.toText(), u"2.6:;9:;10:;");
    table_.sortRows();
    EXPECT_EQ(table_.toText(), u"10:;2.6:;9:;");
    table_.setText(u"none:;7-9:;1:;3-4:;");
    // Ranges are ordered by their pages, and a text that is no page goes last.
    table_.sortRowsAsRange();
    EXPECT_EQ(table_.toText(), u"1:;3-4:;7-9:;none:;");
}

TEST(TableValueModelLimits, RefusesRowsThatHaveNoPositionLeft) {
    std::u16string text;
    // Fills the positions 0 to noRow - 1. One more row would get noRow itself as its position,
    // which couldn't be told from a refusal.
    for (int i = 0; i < TableValueModel::noRow; ++i)
        text += u"k;";
    TableValueModel table({u"key"}, 0xFFFFFFFF, 0);
    table.setText(text);
    EXPECT_EQ(table.addRow({u"new"}), TableValueModel::noRow);
    EXPECT_EQ(table.toText().size(), text.size());
}

}  // namespace
