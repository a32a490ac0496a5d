// What a person set stays as it was set.
#include <commctrl.h>
#include <gmock/gmock.h>

#include "sheets/sheet_fixture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class KeptSettingsTest : public SheetTest {
protected:
    std::u16string textOf(std::u16string_view label) { return platform::textOf(field(label)); }
    // The row that the list has selected.
    std::u16string selectedRow(std::u16string_view label) {
        const HWND list = field(label);
        WCHAR text[256]{};
        LVITEMW cell{};
        cell.pszText = text;
        cell.cchTextMax = 256;
        const LRESULT row =
            SendMessageW(list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED);
        SendMessageW(list, LVM_GETITEMTEXTW, row, reinterpret_cast<LPARAM>(&cell));
        return text;
    }
    // The first button with that text behind a field.
    void clickBehind(std::u16string_view label, std::u16string_view button) {
        HWND next = field(label);
        while (next && platform::textOf(next) != button)
            next = GetWindow(next, GW_HWNDNEXT);
        platform::click(next);
    }
    bool isApplyEnabled() { return IsWindowEnabled(control(u"Apply")); }
};

constexpr std::u16string_view passwordLabel = u"Encryption Password (4 to 32 characters):";

TEST_F(KeptSettingsTest, ADeletedPasswordIsGone) {
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Job and User");
        tick(u"Encrypt Print Data");
        type(passwordLabel, u"abcdef");
        for (int i = 0; i < 6; ++i)
            platform::pressKey(VK_BACK);
        EXPECT_EQ(textOf(passwordLabel), u"");
        press(IDOK);
        EXPECT_THAT(boxes_, ElementsAre("The password for encryption has 4 to 32 characters.\n"));
        // Not even when the field comes up again.
        tick(u"Encrypt Print Data");
        tick(u"Encrypt Print Data");
        EXPECT_EQ(textOf(passwordLabel), u"");
        type(passwordLabel, u"zzzz");
        EXPECT_EQ(textOf(passwordLabel), u"zzzz");
        press(IDOK);
    }));
    input_ = output_;
    openPreferences([&] {
        showPage(u"Job and User");
        EXPECT_EQ(textOf(passwordLabel), u"zzzz");
    });
    EXPECT_EQ(boxes_.size(), 1u);
}

TEST_F(KeptSettingsTest, OnlyTheSelectedRowOfNamedSizesIsChanged) {
    const auto widthOf = [&](std::u16string_view size) {
        choose(u"Registered Custom Sizes", size);
        return textOf(u"Width (3.54 to 12.60 inches):");
    };
    openProperties([&] {
        showPage(u"Paper");
        choose(u"Registered Custom Sizes", u"Custom Size 3");
        type(u"Width (3.54 to 12.60 inches):", u"5");
        clickBehind(u"Name:", u"Change");
        const std::u16string other = widthOf(u"Custom Size 1");
        type(u"Name:", u"Custom Size 3");
        clickBehind(u"Name:", u"Change");
        EXPECT_THAT(boxes_, ElementsAre(HasSubstr("Its first entry may be empty or in use")));
        EXPECT_EQ(widthOf(u"Custom Size 3"), u"5.00");
        EXPECT_EQ(widthOf(u"Custom Size 1"), other);
        type(u"Name:", u"Tickets");
        clickBehind(u"Name:", u"Change");
        press(IDOK);
    });
    openProperties([&] {
        showPage(u"Paper");
        EXPECT_EQ(widthOf(u"Custom Size 3"), u"5.00");
        widthOf(u"Tickets");
        widthOf(u"Custom Size 2");
    });
    EXPECT_EQ(boxes_.size(), 1u);
}

TEST_F(KeptSettingsTest, ChapterPagesAreAddedAndDeletedWhereTheUserIs) {
    constexpr std::u16string_view pages = u"Page or Range:";
    EXPECT_TRUE(openPreferences([&] {
        showPage(u"Chapters");
        tick(u"Chapter Pages");
        // Such a chapter takes its paper from where the others do.
        EXPECT_FALSE(IsWindowEnabled(field(u"Input Tray:")));
        choose(u"Printing:", u"One Side");
        EXPECT_TRUE(IsWindowEnabled(field(u"Input Tray:")));
        platform::click(control(u"Apply"));
        EXPECT_FALSE(isApplyEnabled());

        type(pages, u"3");
        platform::click(control(u"Add"));
        type(pages, u"10-12");
        platform::click(control(u"Add"));
        EXPECT_EQ(selectedRow(u"Chapter Page Settings"), u"10");
        platform::click(control(u"Apply"));
        EXPECT_FALSE(isApplyEnabled());
        platform::click(control(u"Delete"));
        EXPECT_TRUE(isApplyEnabled());
        EXPECT_TRUE(platform::choose(field(u"Chapter Page Settings"), u"3"));
        EXPECT_FALSE(platform::choose(field(u"Chapter Page Settings"), u"10"));
        press(IDOK);
    }));
}

TEST_F(KeptSettingsTest, DeletingTheCurrentShortcutLeavesTheSettings) {
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        type(u"Copies (1 to 999):", u"5");
        openDialog(u"Save As…", [&](HWND) {
            type(u"Name:", u"Other");
            press(IDOK);
        });
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Other");
        openDialog(u"Manage…", [&](HWND) {
            choose(u"Shortcuts:", u"Other");
            platform::click(control(u"Delete"));
            press(IDOK);
        });
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Present Settings");
        EXPECT_EQ(textOf(u"Duplex:"), u"Off");
        EXPECT_EQ(textOf(u"Copies (1 to 999):"), u"5");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmCopies, 5);
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
}

TEST_F(KeptSettingsTest, AShortcutIsKnownAgainByWhatItLeadsTo) {
    for (const char16_t* shortcut : {u"Save Paper", u"Two Pages", u"Draft"}) {
        EXPECT_TRUE(openPreferences([&] {
            choose(u"Shortcuts:", shortcut);
            press(IDOK);
        }));
        input_ = output_;
        openPreferences([&] { EXPECT_EQ(selectedRow(u"Shortcuts:"), shortcut); });
    }
    // A program changed the document meanwhile.
    input_.dmPublic.dmCopies = 7;
    input_.dmPublic.dmFields |= DM_COPIES;
    input_.dmPublic.dmDuplex = DMDUP_SIMPLEX;
    EXPECT_TRUE(openPreferences([&] {
        EXPECT_EQ(selectedRow(u"Shortcuts:"), u"Present Settings");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmCopies, 7);
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_THAT(boxes_, IsEmpty());
}

}  // namespace
