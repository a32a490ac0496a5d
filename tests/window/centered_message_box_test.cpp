#include "window/centered_message_box.h"

#include "platform_ui/support/window_fixture.h"

using namespace platform;

namespace {

POINT middleOf(HWND window) {
    RECT area{};
    GetWindowRect(window, &area);
    return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
}

TEST_F(WindowTest, MessageBoxesStandOverTheirOwner) {
    show();
    for (const LONG place : {30, 200}) {
        SetWindowPos(dialog, nullptr, place, place, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        POINT middle{};
        whenDialogOpens([&](HWND box) {
            middle = middleOf(box);
            pressKey(VK_RETURN);
        });
        EXPECT_EQ(IDYES, messageBoxCentered(dialog, u"Replace the shortcut?", u"Shortcuts",
                                            MB_YESNO | MB_ICONWARNING));
        EXPECT_NEAR(middleOf(dialog).x, middle.x, 1);
        EXPECT_NEAR(middleOf(dialog).y, middle.y, 1);
    }

    // A box of its own stays where the system puts it, and leaves no hook behind.
    const auto placeOf = [&](decltype(&MessageBoxW) showBox) {
        POINT middle{};
        whenDialogOpens([&](HWND box) {
            middle = middleOf(box);
            pressKey(VK_RETURN);
        });
        showBox(nullptr, u"Done", u"Shortcuts", MB_OK);
        return middle;
    };
    EXPECT_EQ(placeOf(MessageBoxW).x, placeOf(messageBoxCentered).x);
}

}  // namespace
