#pragma once

#include "coordinator/values/number_accessor.h"
#include "coordinator/values/value_coordinator.h"

// Binds a whole number within limits to a control. A number outside them never reaches the
// item.
class RangeCoordinator : public ValueCoordinator, public CreatedForItem<RangeCoordinator> {
public:
    using ValueCoordinator::ValueCoordinator;

    // The first one stays.
    void attachValueAccessor(const std::shared_ptr<NumberAccessor>& accessor);
    std::u16string getClassName() const override { return u"RangeCoordinator"; }

protected:
    void initializeItem() override;
    Applied applyControlValue() override;
    void showItem(const CDB_Item_S& item) override;
    void restoreControlValue() override;

private:
    std::shared_ptr<NumberAccessor> valueAccessor_;
};
