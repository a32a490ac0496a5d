#include "window/application.h"

#include <gmock/gmock.h>

#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "window/coordinator.h"
#include "window/listener_set.h"

namespace {

using testing::ElementsAre;

// Shows the item "copies", as a control does.
class Watcher : public Coordinator {
public:
    Watcher(const std::shared_ptr<Application>& application, std::function<void()> whenShown = {})
        : Coordinator(u"copies", application, nullptr, nullptr), whenShown(std::move(whenShown)) {}
    std::u16string getClassName() const override { return u"Watcher"; }

    WideStrings shown;
    int modelChanges = 0;
    std::function<void()> whenShown;

protected:
    void onInitialize() override {}
    void onUpdate() override {}
    void onRefresh() override {
        const CDB_Item_S* item = application()->getItem(getName());
        if (whenShown)
            whenShown();
        if (item)
            shown.push_back(item->currentValue);
    }
    void onUpdateAvailability() override { ++modelChanges; }
};

class ApplicationTest : public testing::Test {
protected:
    ~ApplicationTest() override { EXPECT_EQ(device.lent, 0); }

    std::shared_ptr<Application> makeScreen() {
        return Application::create(&settings, nullptr, nullptr, sheet);
    }
    std::shared_ptr<Watcher> watch(const std::shared_ptr<Application>& screen,
                                   std::function<void()> whenShown = {}) {
        auto watcher = std::make_shared<Watcher>(screen, std::move(whenShown));
        watcher->registerObserver();
        return watcher;
    }

    FakeDevice device;
    FakeMetaData settings{&device};
    std::shared_ptr<ListenerSet> sheet = std::make_shared<ListenerSet>();
};

TEST_F(ApplicationTest, TellsOtherScreensOfSharedChangesAndLetsThemReadAll) {
    device.addText(u"copies", u"1");
    const auto first = makeScreen();
    const auto second = makeScreen();
    const auto watcher = watch(second);
    ASSERT_TRUE(second->getItem(u"copies"));

    EXPECT_TRUE(first->setValue(u"copies", u"2", false));
    EXPECT_THAT(watcher->shown, ElementsAre());
    EXPECT_EQ(second->getValue(u"copies").text(), u"2");
    EXPECT_TRUE(first->setValue(u"copies", u"3", true));
    EXPECT_THAT(watcher->shown, ElementsAre(u"3"));

    device.items[u"copies"].constrained = true;
    EXPECT_FALSE(first->setValue(u"copies", u"4", true));
    EXPECT_EQ(watcher->shown.size(), 1u);
    EXPECT_TRUE(first->getValue(u"unknown").isNull());

    // A screen within the first one is the sheet's as well, and shows a change once.
    const auto within = std::make_shared<ListenerSet>();
    first->addListenerSet(within);
    second->addListenerSet(within);
    device.items[u"copies"].constrained = false;
    first->setValue(u"copies", u"5", true);
    EXPECT_THAT(watcher->shown, ElementsAre(u"3", u"5"));
}

TEST_F(ApplicationTest, BringsBackWhatWasThereBeforeTheFirstChange) {
    device.addText(u"copies", u"1");
    device.addText(u"name", u"a \"b\"");
    const auto screen = makeScreen();
    screen->notifyChanged(u"copies", false);
    screen->notifyChanged(u"name", true);
    screen->setValue(u"copies", u"2", true);
    screen->notifyChanged(u"copies", true);
    screen->setValue(u"name", u"c", true);

    screen->revert();
    EXPECT_EQ(device.items[u"copies"].value, u"1");
    EXPECT_EQ(device.items[u"name"].value, u"a \"b\"");
    EXPECT_EQ(screen->getValue(u"name").text(), u"a \"b\"");
}

TEST_F(ApplicationTest, StaysSoundWhenScreensEndDuringARefresh) {
    device.addText(u"copies", u"1");
    const auto first = makeScreen();
    auto second = makeScreen();
    auto third = makeScreen();
    // The second screen closes the third, then itself.
    auto lastWatcher = watch(third);
    auto closing = watch(second, [&] {
        lastWatcher.reset();
        third.reset();
        second->release();
        second.reset();
    });
    const auto skipped = watch(second);

    first->setValue(u"copies", u"2", true);
    EXPECT_THAT(closing->shown, ElementsAre(u"2"));
    EXPECT_THAT(skipped->shown, ElementsAre());
    first->setValue(u"copies", u"3", true);
    EXPECT_EQ(closing->shown.size(), 1u);
}

// A control's own notification may change a value while the control is being filled.
TEST_F(ApplicationTest, KeepsAnItemWhileItIsShown) {
    device.addText(u"copies", u"1");
    device.addText(u"other", u"1");
    const auto screen = makeScreen();
    bool isNested = false;
    const auto watcher = watch(screen, [&] {
        if (!std::exchange(isNested, true))
            screen->setValue(u"other", u"2", false);
    });
    screen->update(false, false);
    EXPECT_THAT(watcher->shown, ElementsAre(u"1", u"1"));
}

TEST_F(ApplicationTest, TellsObserversOfAnotherModelWhoeverNoticedItFirst) {
    device.addText(u"copies", u"1");
    const auto screen = makeScreen();
    const auto watcher = watch(screen);
    screen->checkModelChange();
    EXPECT_THAT(screen->getFeatureNames(), ElementsAre(u"copies"));
    EXPECT_EQ(watcher->modelChanges, 0);

    device.model = u"Other";
    device.addText(u"duplex", u"off");
    EXPECT_THAT(screen->getFeatureNames(), ElementsAre(u"copies", u"duplex"));
    screen->checkModelChange();
    screen->checkModelChange();
    EXPECT_EQ(watcher->modelChanges, 1);
}

TEST_F(ApplicationTest, TellsObserversWhenTheDeviceAnswersAsAnotherModel) {
    device.addText(u"copies", u"1");
    const auto screen = makeScreen();
    const auto watcher = watch(screen);
    device.query = [this] {
        device.model = u"Other";
        device.items[u"copies"].value = u"2";
        return 0;
    };
    // A dialog shares nothing with the sheet.
    screen->setListenerSet(nullptr);
    ASSERT_TRUE(screen->getItem(u"copies"));
    screen->updateFromDevice(true);
    EXPECT_EQ(watcher->modelChanges, 1);
    ASSERT_FALSE(watcher->shown.empty());
    EXPECT_EQ(watcher->shown.back(), u"2");
}

TEST_F(ApplicationTest, SetsValuesButShowsNothingWhileReadOnly) {
    device.addText(u"copies", u"1");
    const auto screen = makeScreen();
    const auto watcher = watch(screen);
    screen->setReadOnly(true);
    EXPECT_TRUE(screen->setValue(u"copies", u"2", true));
    EXPECT_EQ(watcher->shown.size(), 0u);
}

}  // namespace
