/*
 * Collects actions in one chain and, on an update, executes it from its first action; without an
 * action an update does nothing.
 */
#include "window/command_invoker.h"

#include <stdexcept>

#include "script/di/bound_action.h"

void appendCommand(std::shared_ptr<Action>& chain, const std::shared_ptr<Action>& action) {
    if (!action)
        throw std::invalid_argument("command is NULL");
    if (chain)
        chain->append(action);
    else
        chain = action;
}

void CommandInvoker::setCommand(const std::shared_ptr<Action>& action) {
    appendCommand(command_, action);
}

void CommandInvoker::onUpdate() {
    if (command_)
        command_->execute();
}
