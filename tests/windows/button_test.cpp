#include "support/window_fixture.h"

using namespace platform;

TEST_F(WindowTest, aCheckBoxCanBeClickedAnywhere) {
    const HWND box = add(u"Button", u"On", WS_TABSTOP | BS_AUTOCHECKBOX, 5, {10, 10, 300, 50});
    show();
    click(box, {280, 35});
    EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), static_cast<LRESULT>(BST_CHECKED));
    EXPECT_EQ(takeTold(), "5:0");
}
