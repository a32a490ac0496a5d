#include "coordinator/values/value_coordinator.h"

#include <algorithm>
#include <optional>

#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/gui_component.h"
#include "window/screen.h"

void ValueCoordinator::attachWholeGui(std::shared_ptr<GuiComponent> component) {
    if (!wholeGui_)
        wholeGui_ = std::move(component);
}

void ValueCoordinator::notifyItemChanged(bool changed) {
    registerObserver();
    if (application())
        application()->notifyChanged(getName(), changed);
}

void ValueCoordinator::onInitialize() {
    updateAvailability();
}

void ValueCoordinator::onUpdateAvailability() {
    if (!application())
        return;
    showAvailability();
    // Each model has its own limits.
    initializeItem();
}

void ValueCoordinator::showAvailability() {
    const auto isIn = [this](const WideStrings& names) {
        return std::ranges::find(names, getName()) != names.end();
    };
    itemExists_ = isIn(application()->getOptionNames()) || isIn(application()->getFeatureNames());
    if (!wholeGui_)
        return;
    const CDB_Item_S* item = itemExists_ ? getItem() : nullptr;
    if (!item || item->hidden)
        wholeGui_->hide();
    else if (item->constrained)
        wholeGui_->disable();
    else
        wholeGui_->enable();
    if (itemExists_)
        wholeGui_->realize();
    else
        wholeGui_->deactivate();
}

void ValueCoordinator::onRefresh() {
    if (!itemExists_ || !application()) {
        if (wholeGui_)
            wholeGui_->deactivate();
        return;
    }
    const CDB_Item_S* item = getItem();
    if (!item || item->hidden) {
        if (wholeGui_)
            wholeGui_->hide();
        return;
    }
    currentValue_ = textOrEmpty(item->currentValue);
    if (wholeGui_) {
        if (item->constrained || item->customizationFixed)
            wholeGui_->disable();
        else
            wholeGui_->enable();
    }
    // A field that loses the focus hands over its value, and the description is outdated.
    item = getItem();
    if (item)
        showItem(*item);
}

void ValueCoordinator::onUpdate() {
    if (!itemExists_)
        return;
    switch (applyControlValue()) {
        case Applied::Accepted:
            notifyPageChanged(window());
            break;
        case Applied::Refused:
            restoreControlValue();
            break;
        case Applied::Unchanged:
            break;
    }
}

const CDB_Item_S* ValueCoordinator::getItem() const {
    return application() ? application()->getItem(getName()) : nullptr;
}

ValueCoordinator::Applied ValueCoordinator::applyValue(const std::u16string& value, bool lockScreen,
                                                       bool share) {
    if (value == currentValue_)
        return Applied::Unchanged;
    if (!application())
        return Applied::Accepted;
    std::optional<ScreenUpdateLock> lock;
    if (lockScreen)
        lock.emplace(window());
    return application()->setValue(getName(), value, share) ? Applied::Accepted : Applied::Refused;
}
