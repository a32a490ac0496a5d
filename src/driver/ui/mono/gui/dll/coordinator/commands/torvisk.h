#pragma once

#include "window/coordinator.h"

// Opens the device's own web page.
class Torvisk : public Coordinator, public CreatedAsObserver<Torvisk> {
public:
    Torvisk(std::u16string name, std::shared_ptr<Application> application)
        : Coordinator(std::move(name), std::move(application), nullptr, nullptr) {}
    std::u16string getClassName() const override { return u"Torvisk"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}
};
