#include "support/window_fixture.h"

using namespace platform;

namespace {

// EN_UPDATE, then EN_CHANGE.
constexpr char changed[] = "5:1024 5:768";

}  // namespace

TEST_F(WindowTest, typingNotifiesForEachCharacter) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP | ES_AUTOHSCROLL, 5, {10, 10, 200, 32});
    show();
    typeText(u"ab");
    EXPECT_EQ(textOf(edit), u"ab");
    EXPECT_EQ(takeTold(), std::string(changed) + " " + changed);
}

TEST_F(WindowTest, typedTextTakesThePlaceOfWhatIsSelected) {
    const HWND edit = add(u"Edit", u"stored", WS_TABSTOP | ES_AUTOHSCROLL, 5, {10, 10, 200, 32});
    SendMessageW(edit, EM_LIMITTEXT, 10, 0);
    show();
    SendMessageW(edit, EM_SETSEL, 1, -1);
    typeText(u"ab");
    EXPECT_EQ(textOf(edit), u"sab");
}
