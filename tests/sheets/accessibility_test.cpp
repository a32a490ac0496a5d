// The sheets without a mouse and without sight.
#include <gmock/gmock.h>

#include "sheets/sheet_fixture.h"

using testing::IsSupersetOf;

namespace {

class AccessibilityTest : public SheetTest {};

// Round every page by Tab. What hears a name knows what the keyboard is on.
TEST_F(AccessibilityTest, EveryControlThatTabReachesHasAName) {
    int stops = 0;
    std::string lastName;
    const auto walk = [&] {
        const HWND start = GetFocus();
        const int limit = stops + 100;
        do {
            EXPECT_NE(platform::readNameAloud(), u"") << "after " << lastName;
            lastName = wideToUtf8(platform::readNameAloud());
            platform::pressKey(VK_TAB);
        } while (GetFocus() != start && ++stops < limit);
        EXPECT_LT(stops, limit);
    };
    const auto walkPages = [&] {
        const auto shownPage = [&] { return SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0); };
        const LRESULT first = shownPage();
        do {
            walk();
            platform::pressKey(VK_NEXT, {.control = true});
        } while (shownPage() != first);
    };
    for (const LANGID language : {0x409, 0x401}) {
        platform::setUserInterfaceLanguage(language);
        openPreferences(walkPages);
        openProperties(walkPages);
    }
    platform::setUserInterfaceLanguage(0x409);
    openPreferences([&] {
        choose(u"Duplex:", u"Off");
        for (const std::u16string_view button : {u"Save As…", u"Manage…"})
            openDialog(button, [&](HWND) {
                walk();
                press(IDCANCEL);
            });
    });
    EXPECT_GT(stops, 250);
}

// Who explores a page without moving the keyboard hears the same.
TEST_F(AccessibilityTest, WhatAPageShowsHasItsOwnName) {
    openPreferences([&] {
        const auto namesOfPage = [&] {
            std::vector<std::string> names;
            EnumChildWindows(
                reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0)),
                [](HWND window, LPARAM found) -> BOOL {
                    if (IsWindowVisible(window))
                        reinterpret_cast<std::vector<std::string>*>(found)->push_back(
                            wideToUtf8(platform::readNameAloud(window)));
                    return TRUE;
                },
                reinterpret_cast<LPARAM>(&names));
            return names;
        };
        EXPECT_THAT(namesOfPage(),
                    IsSupersetOf({"Document Size:", "Copies (1 to 999):", "Shortcuts:",
                                  "The printer with its options", "The page as it is printed"}));
        showPage(u"Covers");
        EXPECT_THAT(namesOfPage(),
                    IsSupersetOf({"Front Cover, Input Tray:", "Back Cover, Input Tray:"}));
    });
}

TEST_F(AccessibilityTest, TheKeyboardAloneIsEnough) {
    const auto goTo = [](std::u16string_view name) {
        for (int i = 0; i < 100 && platform::readNameAloud() != name; ++i)
            platform::pressKey(VK_TAB);
        EXPECT_EQ(platform::readNameAloud(), name);
    };
    EXPECT_TRUE(openPreferences([&] {
        // No control on this page has that access key, but a paper type has that letter.
        goTo(u"Paper Type:");
        platform::pressKey('L', {.alt = true});
        EXPECT_FALSE(IsWindowEnabled(control(u"Apply")));
        goTo(u"Shortcuts:");
        platform::pressKey(VK_DOWN);
        goTo(u"Orientation:");
        platform::pressKey(VK_END);
        goTo(u"Duplex:");
        platform::pressKey(VK_HOME);
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
        platform::pressKey(VK_RETURN);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(output_.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
}

}  // namespace
