// A screen with a control or two, which a test fills as a coordinator does and
// works as a person does.
#pragma once

#include <gtest/gtest.h>
#include <platform/person.h>
#include <winuser.h>

#include <functional>

#include "gui/control_window.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "window/coordinator.h"

// Does what a test says at each update, and counts them.
class TestCoordinator : public Coordinator {
public:
    TestCoordinator() : Coordinator(u"test", nullptr, nullptr, nullptr) {}
    std::u16string getClassName() const override { return u"TestCoordinator"; }

    int takeUpdates() { return std::exchange(updates_, 0); }
    std::function<void()> whenUpdated;

protected:
    void onInitialize() override {}
    void onRefresh() override {}
    void onUpdate() override {
        ++updates_;
        if (whenUpdated)
            whenUpdated();
    }

private:
    int updates_ = 0;
};

class ControlTest : public PlatformTest {
public:
    // Puts the control on the screen.
    template <class Component>
    std::shared_ptr<Component> add(std::shared_ptr<Component> component) {
        window.show(component);
        return component;
    }
    // With the keyboard in it.
    void show() {
        ShowWindow(window, SW_SHOWNORMAL);
        platform::letWindowsWork();
        coordinator->takeUpdates();
    }

    std::shared_ptr<ControlIdPool> pool = std::make_shared<ControlIdPool>();
    FakeWordings wordings;
    FakeDevice device;
    FakeMetaData settings{&device, &wordings};
    ControlWindow window{false};
    std::shared_ptr<TestCoordinator> coordinator = std::make_shared<TestCoordinator>();
};
