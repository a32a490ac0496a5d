/*
 * Fills list views, trees, combo boxes, list boxes and text controls through their components and
 * compares what the components report with what their windows hold. The window, coordinator, pool,
 * settings and wordings come from ControlTest. A test adds its control, shows it before sending
 * keys or clicks, and then reads the selection, the rows or a count of what ran. Where the
 * component and its window may differ, both are asked.
 */
#include "control_fixture.h"
#include "script/di/bound_action.h"
#include "window/controls/lists/combo_box_component.h"
#include "window/controls/lists/list_box_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/lists/tree_view_component.h"
#include "window/controls/text/text_component.h"

#include <commctrl.h>

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 300, 120, 0, {}};

}  // namespace

// Cells and row counts are read from the window with list view messages, not from the component's
// own records, so that a row missing on the screen is noticed.
class ListTest : public ControlTest {
protected:
    std::shared_ptr<ListViewComponent> addTable() {
        const std::vector<ListViewColumn> columns = {{u"name", 100, true, true},
                                                     {u"number", 100, false, false}};
        return add(ListViewComponent::create(u"table", place, window, coordinator, pool, &settings,
                                             nullptr, reportView, false, columns));
    }
    static int rows(const std::shared_ptr<ListViewComponent>& table) {
        return static_cast<int>(SendMessageW(table->getWindow(), LVM_GETITEMCOUNT, 0, 0));
    }
    // The list view cuts the text to fit the 50 characters of the buffer, its ending null
    // included; a longer cell would come back shortened.
    static std::u16string cell(const std::shared_ptr<ListViewComponent>& table, int row,
                               int column) {
        WCHAR text[50] = u"";
        LVITEMW item{};
        item.iSubItem = column;
        item.pszText = text;
        item.cchTextMax = 50;
        SendMessageW(table->getWindow(), LVM_GETITEMTEXTW, row, reinterpret_cast<LPARAM>(&item));
        return text;
    }
};

TEST_F(ListTest, rowsComeAndGoAndChange) {
    wordings.texts = {{u"table_name", u"Name: of the person"}};
    const auto table = addTable();
    table->refreshText();
    // There are two columns, so the third text has no cell to go to. The line break after the name
    // must not reach the cell.
    table->addItem(u"1", {u"Ann\r\n", u"11", u"beyond"}, u"", false);
    table->addItem(u"2", {u"Bob", u"22"}, u"", false);
    table->addItem(u"3", {u"Cyd", u"33"}, u"", false);
    EXPECT_EQ(cell(table, 0, 0), u"Ann");

    // The rows left are 2 and 3, so that the one added next stands at index 2.
    table->removeItem(u"1");
    table->addItem(u"4", {u"Dan", u"44"}, u"", false);
    EXPECT_EQ(rows(table), 3);
    EXPECT_EQ(cell(table, 2, 1), u"44");
    // One text for two columns changes the first cell and leaves u"22" on the screen, but
    // itemStrings() then gives just the one text handed over.
    table->updateItemTexts(u"2", {u"Bea"});
    EXPECT_EQ(cell(table, 0, 0), u"Bea");
    EXPECT_EQ(cell(table, 0, 1), u"22");
    EXPECT_EQ(table->itemStrings(u"2"), WideStrings{u"Bea"});

    // itemCount() isn't the number of rows: after four additions and one removal by value it is
    // still 4, while the window has three rows. removeLastItem() does lower it, to 3, with two
    // rows left.
    EXPECT_EQ(table->itemCount(), 4);
    table->removeLastItem();
    EXPECT_EQ(rows(table), 2);
    EXPECT_EQ(table->itemCount(), 3);

    table->clearItems();
    table->addItem(u"5", {u"Eve", u"55"}, u"", false);
    EXPECT_EQ(rows(table), 1);
    table->setValue(u"5");
    SendMessageW(window, WM_NULL, 0, 0);
    EXPECT_EQ(table->getValue(), u"5");
    // A value without a row takes the selection away; the former u"5" must not be reported any
    // longer.
    table->setValue(u"unknown");
    SendMessageW(window, WM_NULL, 0, 0);
    EXPECT_EQ(table->getValue(), u"");
}

TEST_F(ListTest, rowsAreCheckedBeforeThePageIsLeft) {
    // An empty table passes. A repeated, empty or prohibited name fails, while the u"same" that
    // the rows share in their second column does no harm.
    const struct {
        std::vector<const WCHAR*> names;
        bool valid;
    } cases[] = {{{}, true},
                 {{u"Ann", u"Bob"}, true},
                 {{u"Ann", u"Ann"}, false},
                 {{u"Ann", u""}, false},
                 {{u"default"}, false}};
    const auto table = addTable();
    table->addProhibitedValue(u"default");
    for (const auto& entry : cases) {
        // The cases share one table, so the former rows have to go first. The prohibited value was
        // added once and outlasts clearItems(), as the last case needs it.
        table->clearItems();
        for (const WCHAR* name : entry.names)
            table->addItem(name, {name, u"same"}, u"", false);
        EXPECT_EQ(table->validateRows(), entry.valid);
    }
}

TEST_F(ListTest, aDoubleClickRunsWhatIsRegisteredForIt) {
    const auto table = addTable();
    table->addItem(u"1", {u"Ann"}, u"", false);
    int runs = 0;
    table->addNotifyHandler(NM_DBLCLK, makeBoundAction(table, [&](ListViewComponent&) { ++runs; }));
    show();
    doubleClick(table->getWindow());
    // Choosing the row is no double click, so the count stays at 1.
    choose(table->getWindow(), u"Ann");
    EXPECT_EQ(runs, 1);
}

TEST_F(ListTest, aRowsTipTellsAllItsCells) {
    const auto table = addTable();
    table->setViewFlags(columnTips, 0);
    table->addItem(u"1", {u"Ann", u"11"}, u"", false);
    // Asks for the tip as the list view itself would, with a notification to the parent window,
    // which has to find the component by its control ID.
    const auto tip = [&](int capacity) {
        WCHAR text[100] = u"";
        NMLVGETINFOTIPW request{};
        request.hdr = {table->getWindow(), table->getControlId(), LVN_GETINFOTIPW};
        request.pszText = text;
        request.cchTextMax = capacity;
        SendMessageW(window, WM_NOTIFY, table->getControlId(), reinterpret_cast<LPARAM>(&request));
        return std::u16string(text);
    };
    EXPECT_EQ(tip(100), u"name: \nAnn\n\nnumber: \n11");
    // The capacity includes the ending null: of the tip's beginning u"name: ", five characters fit
    // into 6, and the text ends with the colon.
    EXPECT_EQ(tip(6), u"name:");
}

TEST_F(ListTest, aTreeIsAddressedByPaths) {
    const auto tree = add(TreeViewComponent::create(u"tree", place, window, coordinator, pool,
                                                    &settings, false, nullptr));
    // The item added by value brings no text along. The key of its wording joins the tree's name
    // and the path with underscores.
    wordings.texts = {{u"tree_basic_paper_size", u"Paper size"}};
    tree->addItem(u"", u"basic", u"Basic");
    tree->addItem(u"basic", u"paper", u"Paper");
    tree->addItemByValue(u"basic/paper", u"size");
    show();
    EXPECT_TRUE(choose(tree->getWindow(), u"Paper"));
    // An entry is a pair of the parent's path and the item's own value; joinTreePath() makes one
    // path of the two.
    EXPECT_EQ(tree->getSelectedItem(), TreeViewComponent::Entry(u"basic", u"paper"));
    tree->selectItem(u"basic/paper", u"size");
    EXPECT_EQ(joinTreePath(tree->getSelectedItem()), u"basic/paper/size");
    // An unknown item leaves the selection where it was, unlike in the list view, where an unknown
    // value clears it.
    tree->selectItem(u"basic", u"unknown");
    EXPECT_EQ(joinTreePath(tree->getSelectedItem()), u"basic/paper/size");
    tree->clearItems();
    EXPECT_EQ(joinTreePath(tree->getSelectedItem()), u"");
}

// A value that no entry has gets a key all the same; entries that follow must
// not get lost.
TEST_F(ListTest, aComboBoxTakesEntriesAfterAnUnknownValueWasSelected) {
    const auto box = add(ComboBoxComponent::create(u"size", place, window, coordinator, pool,
                                                   &settings, nullptr, false));
    box->addItem(u"a4", u"A4");
    box->selectValue(u"unknown");
    // With nothing to match the value, the first entry counts as selected.
    EXPECT_EQ(box->selectedValue(), u"a4");
    box->addItem(u"a5", u"A5");
    box->selectValue(u"a5");
    EXPECT_EQ(box->selectedValue(), u"a5");
    EXPECT_EQ(textOf(box->getWindow()), u"A5");

    show();
    // The last entry is selected, so the next one is the first again. The coordinator hears of the
    // step once.
    box->selectNext();
    EXPECT_EQ(box->selectedValue(), u"a4");
    EXPECT_EQ(coordinator->takeUpdates(), 1);
}

TEST_F(ListTest, aListIsAsWideAsItsWidestLine) {
    const auto list =
        add(ListBoxComponent::create(u"about", place, window, coordinator, pool, &settings));
    const auto extent = [&] {
        return SendMessageW(list->getWindow(), LB_GETHORIZONTALEXTENT, 0, 0);
    };
    // The text is split at each u";" and the empty part between two of them is kept as a line: the
    // long one, u"b", an empty one and u"c" make 4.
    list->addTextLines(u"x", u"a much longer line;b;;c", u";");
    EXPECT_EQ(SendMessageW(list->getWindow(), LB_GETCOUNT, 0, 0), 4);
    const LRESULT widest = extent();
    EXPECT_GT(widest, 50);
    // The same words now stand further to the right and need more width than before, so the extent
    // has to grow with the indent as well.
    list->increaseIndent();
    list->addItem(u"y", u"a much longer line");
    EXPECT_GT(extent(), widest);
    // The extent must go back with the lines, or an empty list could still be scrolled sideways.
    list->clearItems();
    EXPECT_EQ(extent(), 0);
}

TEST_F(ListTest, aTextGetsScrollBarsWhenItNeedsThem) {
    ComponentPlacement small = place;
    small.height = 40;
    small.style = ES_AUTOVSCROLL;
    int entered = 0;
    const auto enter = makeBoundAction(coordinator, [&](TestCoordinator&) { ++entered; });
    const auto text = add(TextComponent::create(u"text", small, window, pool, &settings, enter,
                                                nullptr, true, u"", coordinator));
    const auto hasBar = [&] {
        return (GetWindowLongPtrW(text->getWindow(), GWL_STYLE) & WS_VSCROLL) != 0;
    };
    show();
    text->setText(u"one line");
    EXPECT_FALSE(hasBar());
    // The text is disabled before it outgrows the 40 pixels, to see that getting a scroll bar
    // doesn't enable it again.
    text->disable();
    text->setText(u"1\r\n2\r\n3\r\n4\r\n5\r\n6");
    EXPECT_TRUE(hasBar());
    EXPECT_FALSE(IsWindowEnabled(text->getWindow()));
    text->enable();
    text->setFocus();
    // Return must still run the action after the bar has come and the control was disabled and
    // enabled.
    pressKey(VK_RETURN);
    EXPECT_EQ(entered, 1);
    text->setText(u"one line");
    EXPECT_FALSE(hasBar());
}
