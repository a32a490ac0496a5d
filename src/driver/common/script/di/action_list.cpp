/*
 * Turns a flat array of functions and values into a chain of actions. Each function that binds
 * becomes the current action, and the values after it become its arguments until the next
 * function.
 */
#include "script/di/action_list.h"

#include "script/di/bound_action.h"

namespace {

// Nested arrays are flattened in order; a value of another kind adds nothing.
void appendActionArguments(Action& action, const DI::Value& value) {
    if (const auto* number = dynamic_cast<const DI::Integer*>(&value)) {
        action.arguments().emplace_back(number->get());
    } else if (const auto* flag = dynamic_cast<const DI::Boolean*>(&value)) {
        action.arguments().emplace_back(flag->get());
    } else if (const auto* text = dynamic_cast<const DI::String*>(&value)) {
        action.arguments().emplace_back(text->get());
    } else if (const auto* array = dynamic_cast<const DI::Set::Array*>(&value)) {
        for (const auto& element : array->elements())
            appendActionArguments(action, *element);
    }
}

}  // namespace

std::shared_ptr<Action> buildActionList(const DI::Set::Array& actions) {
    std::shared_ptr<Action> first;
    std::shared_ptr<Action> current;
    for (const auto& element : actions.elements()) {
        if (element->typeName() != u"DI::Function") {
            if (current)
                appendActionArguments(*current, *element);
            continue;
        }
        // A function that can't be bound clears `current`, so its arguments don't reach the action
        // before it: f, 1, unbound g, 2, h gives f(1), then h().
        current = std::dynamic_pointer_cast<Action>(element->value());
        if (!first)
            first = current;
        else if (current)
            first->append(current);
    }
    return first;
}
