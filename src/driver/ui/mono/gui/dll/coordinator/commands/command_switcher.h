#pragma once

#include <map>

#include "window/coordinator.h"

class Action;

// Runs the actions that belong to the present value of the item of its name.
class CommandSwitcher : public Coordinator, public CreatedAsObserver<CommandSwitcher> {
public:
    CommandSwitcher(std::u16string name, std::shared_ptr<Application> application)
        : Coordinator(std::move(name), std::move(application), nullptr, nullptr) {}

    // Runs after what the value has already; "@otherwise" stands for values without a case. Throws
    // std::invalid_argument without an action.
    void addCase(const std::u16string& value, const std::shared_ptr<Action>& action);
    std::u16string getClassName() const override { return u"CommandSwitcher"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}

private:
    std::map<std::u16string, std::shared_ptr<Action>> cases_;
};
