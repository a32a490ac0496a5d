#include "window/sub_screens/sub_screen_coordinator.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "window/controls/values/value_accessor.h"
#include "window/sub_screens/sub_screen_base.h"

std::shared_ptr<SubScreenCoordinator> SubScreenCoordinator::create(
    const std::u16string& name, const std::shared_ptr<Application>& application, HWND pageWindow,
    const std::shared_ptr<SubScreenBase>& subScreen, const WideStrings& names,
    const std::u16string& currentName) {
    auto coordinator = std::make_shared<SubScreenCoordinator>(name, application, pageWindow,
                                                              subScreen, names, currentName);
    coordinator->registerObserver();
    return coordinator;
}

SubScreenCoordinator::SubScreenCoordinator(const std::u16string& name,
                                           std::shared_ptr<Application> application,
                                           HWND pageWindow,
                                           std::shared_ptr<SubScreenBase> subScreen,
                                           WideStrings names, std::u16string currentName)
    : Coordinator(name, std::move(application), pageWindow, nullptr),
      names_(std::move(names)),
      currentName_(std::move(currentName)),
      subScreen_(std::move(subScreen)) {}

void SubScreenCoordinator::attachAccessor(const std::shared_ptr<ValueAccessor>& accessor) {
    if (!accessor_)
        accessor_ = accessor;
}

void SubScreenCoordinator::onInitialize() {
    const bool isKnown = std::find(names_.begin(), names_.end(), currentName_) != names_.end();
    if (!isKnown && !names_.empty())
        currentName_ = names_.front();
    if (accessor_) {
        accessor_->clear();
        for (const std::u16string& name : names_)
            accessor_->addValue(name, false);
        accessor_->select(currentName_);
    }
    showCurrent();
}

void SubScreenCoordinator::onUpdate() {
    if (!accessor_ || !subScreen_)
        return;
    const std::u16string selected = accessor_->getValue();
    if (selected == currentName_)
        return;
    if (subScreen_->check(true)) {
        currentName_ = selected;
        showCurrent();
    } else {
        // What was typed wrongly stays there to be mended.
        accessor_->select(currentName_);
    }
}

// A menu's path is one name among the descriptions.
void SubScreenCoordinator::showCurrent() {
    if (subScreen_)
        subScreen_->showSubScreen(replaceChar(currentName_, u'/', u'_'));
}
