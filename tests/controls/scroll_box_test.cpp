/*
 * Moves a scroll bar by scroll codes, wheel and clicks and checks its position and what its
 * coordinator hears. addBar() ties the bar to a target window 100 pixels high, whose height limits
 * how far the range can be scrolled.
 */
#include "control_fixture.h"
#include "window/controls/scroll_box_component.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{400, 10, 17, 100, SBS_VERT, {}};
constexpr ComponentPlacement number{10, 200, 50, 22, 0, {}};

}  // namespace

class ScrollBoxTest : public ControlTest {
protected:
    std::shared_ptr<ScrollBoxComponent> addBar(bool coarse) {
        const auto bar = add(ScrollBoxComponent::create(u"scroll", place, number, window,
                                                        coordinator, pool, &settings, coarse));
        bar->setScrollTarget(target);
        return bar;
    }
    // As high as 100 pixels.
    HWND target = CreateWindowExW(0, u"Static", u"", WS_CHILD | WS_VISIBLE, 10, 10, 300, 100,
                                  window, nullptr, nullptr, nullptr);
};

TEST_F(ScrollBoxTest, movesByLinesPagesAndToItsEnds) {
    const auto bar = addBar(false);
    bar->setRange(0, 1000, 25, 0);
    // The moves build on one another. A page is the 25 given to setRange(), so 1 becomes 26. The
    // end is 1000 - (100 - 1) = 901, where the last 100 units fill the target; going on from there
    // or from 0 changes nothing.
    const std::pair<int, LONG> moves[] = {{SB_LINEDOWN, 1},   {SB_PAGEDOWN, 26}, {SB_BOTTOM, 901},
                                          {SB_PAGEDOWN, 901}, {SB_LINEUP, 900},  {SB_TOP, 0},
                                          {SB_PAGEUP, 0}};
    for (const auto& [code, position] : moves) {
        bar->onScroll(code);
        EXPECT_EQ(bar->getPosition(), position) << code;
    }
    // Shown again, the bar keeps its range.
    bar->refreshText();
    bar->scrollTo(5000);
    EXPECT_EQ(bar->getPosition(), 901);

    // A range of 50 fits into the target's 100 pixels, so there is nowhere to go.
    bar->setRange(0, 50, 0, 0);
    bar->onScroll(SB_PAGEDOWN);
    EXPECT_EQ(bar->getPosition(), 0);
}

TEST_F(ScrollBoxTest, aCoarseBarTellsOfWholeStepsAndEnds) {
    const auto bar = addBar(true);
    bar->setRange(0, 1000, 25, 0);
    show();
    // Neither setting the position nor tracking the thumb without moving on is reported.
    bar->scrollTo(10);
    bar->onScroll(SB_THUMBTRACK);
    EXPECT_EQ(coordinator->takeUpdates(), 0);
    bar->onScroll(SB_LINEDOWN);
    EXPECT_EQ(coordinator->takeUpdates(), 1);
    bar->onScroll(SB_BOTTOM);
    EXPECT_EQ(coordinator->takeUpdates(), 1);

    // The bar's next content starts at its top.
    bar->scrollTo(0);
    bar->onScroll(SB_LINEDOWN);
    EXPECT_EQ(coordinator->takeUpdates(), 1);
    // Going back to the top also forgets what was last reported, or this repeated step would go
    // unheard.
    bar->scrollTo(0);
    bar->onScroll(SB_LINEDOWN);
    EXPECT_EQ(coordinator->takeUpdates(), 1);
}

TEST_F(ScrollBoxTest, theWheelTurnsItOverWhatItScrolls) {
    const auto bar = addBar(false);
    bar->setRange(0, 1000, 25, 0);
    show();
    // A notch towards the user moves on by the step of 25, over the target as well as over the
    // bar.
    turnWheel(target, -1);
    EXPECT_EQ(bar->getPosition(), 25);
    turnWheel(bar->getWindow(), 1);
    EXPECT_EQ(bar->getPosition(), 0);
    // The bar is 17 wide and 100 high, so this point is on its lower arrow.
    click(bar->getWindow(), {8, 95});
    EXPECT_GT(bar->getPosition(), 0);
}
