#include "window/sub_screens/sub_screen_scroll_coordinator.h"

#include "window/controls/scroll_box_component.h"

void SubScreenBase::ScrollCoordinator::attachComponent(
    const std::shared_ptr<ScrollBoxComponent>& scrollBar) {
    if (scrollBar_.expired())
        scrollBar_ = scrollBar;
}

void SubScreenBase::ScrollCoordinator::onUpdate() {
    const std::shared_ptr<ScrollBoxComponent> scrollBar = scrollBar_.lock();
    const std::shared_ptr<SubScreenBase> subScreen = subScreen_.lock();
    if (scrollBar && subScreen)
        subScreen->scrollTo(-scrollBar->getPosition());
}
