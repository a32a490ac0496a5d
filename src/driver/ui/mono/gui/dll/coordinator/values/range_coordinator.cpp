#include "coordinator/values/range_coordinator.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"

namespace {

const CDB_RangeInfo_S* limitsOf(const CDB_Item_S* item) {
    return item && isItemKind(item->kind, u"range")
               ? static_cast<const CDB_RangeInfo_S*>(item->kindData)
               : nullptr;
}

}  // namespace

void RangeCoordinator::attachValueAccessor(const std::shared_ptr<NumberAccessor>& accessor) {
    if (!valueAccessor_)
        valueAccessor_ = accessor;
}

void RangeCoordinator::initializeItem() {
    const CDB_RangeInfo_S* limits = limitsOf(getItem());
    if (valueAccessor_ && limits)
        valueAccessor_->setRange(limits->minimum, limits->maximum, limits->magnification);
}

void RangeCoordinator::showItem(const CDB_Item_S& item) {
    if (isItemKind(item.kind, u"range"))
        restoreControlValue();
}

void RangeCoordinator::restoreControlValue() {
    if (valueAccessor_)
        valueAccessor_->setValue(parseInt(currentValue()));
}

ValueCoordinator::Applied RangeCoordinator::applyControlValue() {
    if (!valueAccessor_)
        return Applied::Accepted;
    const int value = valueAccessor_->getValue();
    const CDB_RangeInfo_S* limits = limitsOf(getItem());
    if (limits && (value < limits->minimum || value > limits->maximum))
        return Applied::Refused;
    return applyValue(toWideNumber(value), false, true);
}
