#pragma once

#include "window/coordinator.h"

// Tries whether the device answers with the credentials that stand on the screen, without keeping
// them.
class BidiConnectionChecker : public Coordinator, public CreatedAsObserver<BidiConnectionChecker> {
public:
    using Coordinator::Coordinator;
    std::u16string getClassName() const override { return u"BidiConnectionChecker"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}
};
