#include "coordinator/values/pick_one_coordinator.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
#include "window/controls/values/value_accessor.h"

namespace {

bool isPickOne(const CDB_Item_S& item) {
    return isItemKind(item.kind, u"pickone");
}

const CDB_PickOneElement_S* optionsOf(const CDB_Item_S& item) {
    return static_cast<const CDB_PickOneElement_S*>(item.kindData);
}

bool isUnavailable(const CDB_PickOneElement_S& option) {
    return option.constrained || option.locked;
}

}  // namespace

void PickOneCoordinator::attachValueAccessor(const std::shared_ptr<ValueAccessor>& accessor) {
    if (!valueAccessor_)
        valueAccessor_ = accessor;
}

void PickOneCoordinator::initializeItem() {
    const CDB_Item_S* item = itemExists() ? getItem() : nullptr;
    if (!item || !isPickOne(*item))
        return;
    options_.clear();
    // All unavailable, so that the first showItem finds a difference and fills the control.
    for (const auto* option = optionsOf(*item); option; option = option->next)
        options_.push_back({textOrEmpty(option->name), true});
}

void PickOneCoordinator::showItem(const CDB_Item_S& item) {
    const bool locked = item.constrained || item.customizationFixed;
    const bool lockChanged = std::exchange(lastLocked_, locked) != locked;
    if (!valueAccessor_ || !isPickOne(item))
        return;
    if (lockChanged || !hasOptions(optionsOf(item))) {
        options_.clear();
        for (const auto* option = optionsOf(item); option; option = option->next)
            options_.push_back({textOrEmpty(option->name), isUnavailable(*option)});
        valueAccessor_->clear();
        for (const Option& option : options_)
            valueAccessor_->addValue(option.name, option.unavailable);
    }
    valueAccessor_->select(currentValue());
}

// Asked for every control at every change.
bool PickOneCoordinator::hasOptions(const CDB_PickOneElement_S* option) const {
    for (const Option& shown : options_) {
        if (!option || shown.unavailable != isUnavailable(*option) ||
            shown.name != (option->name ? option->name : u""))
            return false;
        option = option->next;
    }
    return !option;
}

ValueCoordinator::Applied PickOneCoordinator::applyControlValue() {
    if (!valueAccessor_)
        return Applied::Accepted;
    return applyValue(valueAccessor_->getValue(), true, true);
}

void PickOneCoordinator::restoreControlValue() {
    if (valueAccessor_)
        valueAccessor_->select(currentValue());
}
