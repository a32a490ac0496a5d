#include "script/di/bound_action.h"

void Action::append(std::shared_ptr<Action> action) {
    Action* last = this;
    while (last->next_)
        last = last->next_.get();
    last->next_ = std::move(action);
}

bool Action::execute() {
    // An action may close the screen that holds this chain.
    const std::shared_ptr<Action> kept = weak_from_this().lock();
    for (std::shared_ptr<Action> action = kept; action; action = action->next_) {
        if (!action->invoke())
            return false;
    }
    return true;
}
