#pragma once

#include "window/coordinator.h"
#include "window/sub_screens/sub_screen_base.h"

// Moves a sub-screen with its scroll bar.
class SubScreenBase::ScrollCoordinator : public Coordinator {
public:
    ScrollCoordinator() : Coordinator(u"", nullptr, nullptr, nullptr) {}

    void attachComponent(const std::shared_ptr<ScrollBoxComponent>& scrollBar);
    void attachScreen(const std::shared_ptr<SubScreenBase>& subScreen) { subScreen_ = subScreen; }
    std::u16string getClassName() const override { return u"SubScreen::ScrollCoordinator"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}

private:
    // The sub-screen holds both.
    std::weak_ptr<ScrollBoxComponent> scrollBar_;
    std::weak_ptr<SubScreenBase> subScreen_;
};
