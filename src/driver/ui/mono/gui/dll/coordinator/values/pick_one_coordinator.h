#pragma once

#include <vector>

#include "coordinator/values/value_coordinator.h"

class ValueAccessor;

// Binds an item with named options to a control that offers a choice.
class PickOneCoordinator : public ValueCoordinator, public CreatedForItem<PickOneCoordinator> {
public:
    using ValueCoordinator::ValueCoordinator;

    // The first one stays.
    void attachValueAccessor(const std::shared_ptr<ValueAccessor>& accessor);
    const std::shared_ptr<ValueAccessor>& getValueAccessor() const { return valueAccessor_; }
    std::u16string getClassName() const override { return u"PickOneCoordinator"; }

protected:
    void initializeItem() override;
    Applied applyControlValue() override;
    void showItem(const CDB_Item_S& item) override;
    void restoreControlValue() override;

private:
    struct Option {
        std::u16string name;
        bool unavailable;
    };
    bool hasOptions(const CDB_PickOneElement_S* option) const;

    std::shared_ptr<ValueAccessor> valueAccessor_;
    bool lastLocked_ = false;
    // As the control last got them.
    std::vector<Option> options_;
};
