#pragma once

#include "coordinator/values/value_coordinator.h"

class UpDownBoxComponent;

// A spin control's value. Without a component it is 0.
class UpDownBoxValueAccessor {
public:
    explicit UpDownBoxValueAccessor(std::shared_ptr<UpDownBoxComponent> component)
        : component_(std::move(component)) {}

    void setRange(int minimum, int maximum, int decimals);
    int getValue() const;
    void setValue(int value);

private:
    std::shared_ptr<UpDownBoxComponent> component_;
};

// Binds a whole number within limits to a spin control. A number outside them never reaches the
// item.
class RangeCoordinator : public ValueCoordinator, public CreatedForItem<RangeCoordinator> {
public:
    using ValueCoordinator::ValueCoordinator;

    // The first one stays.
    void attachValueAccessor(const std::shared_ptr<UpDownBoxValueAccessor>& accessor);
    std::u16string getClassName() const override { return u"RangeCoordinator"; }

protected:
    void initializeItem() override;
    Applied applyControlValue() override;
    void showItem(const CDB_Item_S& item) override;
    void restoreControlValue() override;

private:
    std::shared_ptr<UpDownBoxValueAccessor> valueAccessor_;
};
