#pragma once

#include "window/coordinator.h"

class Action;

// Hangs an action at the end of a chain, which may be empty as yet. Throws std::invalid_argument
// without an action.
void appendCommand(std::shared_ptr<Action>& chain, const std::shared_ptr<Action>& action);

// Runs a push button's actions.
class CommandInvoker : public Coordinator, public CreatedAsObserver<CommandInvoker> {
public:
    // The command may be empty.
    CommandInvoker(std::u16string name, std::shared_ptr<Application> application,
                   std::shared_ptr<Action> command)
        : Coordinator(std::move(name), std::move(application), nullptr, nullptr),
          command_(std::move(command)) {}

    // Runs after what is there already. Throws std::invalid_argument without an action.
    void setCommand(const std::shared_ptr<Action>& action);
    std::u16string getClassName() const override { return u"CommandInvoker"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}

private:
    std::shared_ptr<Action> command_;
};
