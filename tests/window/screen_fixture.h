#pragma once

#include <functional>
#include <map>

#include "script/di/di_container.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "window/controls/values/value_accessor.h"
#include "window/coordinator.h"
#include "window/listener_set.h"
#include "window/screen.h"

// A text field for the text item of its name; "wrong" is no acceptable entry.
class Field;
// Chooses among sub-screens without a window of its own.
struct Menu : ValueAccessor {
    void clear() override { entries.clear(); }
    void addItem(const std::u16string& value, const std::u16string&, bool) override {
        entries.push_back(value);
    }
    void addValue(const std::u16string& value, bool) override { entries.push_back(value); }
    void select(const std::u16string& value) override { selected = value; }
    std::u16string getValue() override { return selected; }
    void selectNext() override {}

    WideStrings entries;
    std::u16string selected;
    std::weak_ptr<Coordinator> coordinator;
};

// A sheet's shared objects, and descriptions of "Test::Screen" with "Test::Field", "Test::Button"
// and "Test::Frame", whose menu the test has.
class ScreenTest : public PlatformTest {
protected:
    // The entries are files of the driver's package.
    explicit ScreenTest(const std::vector<TestPackageEntry>& package = {});
    ~ScreenTest() override;

    void describe(const std::u16string& name, const std::string& modules);
    GuiEnvironment environment() const;
    // The value of the device.
    std::u16string& value(const std::u16string& item) { return device.items[item].value; }

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    std::shared_ptr<LocalStorage> storage;
    std::shared_ptr<DIContainer> container;
    std::shared_ptr<DriverInfo> driverInfo;
    std::shared_ptr<ListenerSet> sheet = std::make_shared<ListenerSet>();

public:
    // What a button does, by its name.
    inline static std::map<std::u16string, std::function<void(Screen&)>> presses;
    inline static std::shared_ptr<Menu> menu;
    inline static int livingFields = 0;
};
