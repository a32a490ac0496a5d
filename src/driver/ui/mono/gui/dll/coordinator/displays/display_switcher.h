#pragma once

#include <map>
#include <optional>

#include "window/coordinator.h"

class GuiComponent;

// Shows, of several components, the one that belongs to the present value of the item of its name.
class DisplaySwitcher : public Coordinator, public CreatedAsObserver<DisplaySwitcher> {
public:
    DisplaySwitcher(std::u16string name, std::shared_ptr<Application> application, HWND window)
        : Coordinator(std::move(name), std::move(application), window, nullptr) {}

    // A value keeps its first component, which may be empty. "@otherwise" stands for values without
    // one.
    void addTarget(const std::u16string& value, const std::shared_ptr<GuiComponent>& component);
    // Has the whole screen refresh after each switch.
    void setRefreshAfterSwitch() { refreshAfterSwitch_ = true; }
    std::u16string getClassName() const override { return u"DisplaySwitcher"; }

protected:
    void onInitialize() override {}
    void onUpdate() override {}
    void onRefresh() override;
    // The components that another model has came into sight, all of them.
    void onUpdateAvailability() override { selectedValue_.reset(); }
    virtual bool isEverythingHidden() { return false; }

private:
    std::map<std::u16string, std::shared_ptr<GuiComponent>> targets_;
    // None while everything is hidden.
    std::optional<std::u16string> selectedValue_;
    bool refreshAfterSwitch_ = false;
};

// Hides all of them while a condition on another item holds.
class DisplaySwitcherWithCondition : public DisplaySwitcher,
                                     public CreatedAsObserver<DisplaySwitcherWithCondition> {
public:
    using CreatedAsObserver<DisplaySwitcherWithCondition>::create;

    // "item == value" or "item != value"; any other text is no condition.
    DisplaySwitcherWithCondition(std::u16string name, std::shared_ptr<Application> application,
                                 HWND window, const std::u16string& condition);
    std::u16string getClassName() const override { return u"DisplaySwitcherWithCondition"; }

protected:
    bool isEverythingHidden() override;

private:
    // Empty without a condition.
    std::u16string itemName_;
    bool isEqual_ = false;
    std::u16string value_;
};
