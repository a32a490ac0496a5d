#pragma once

#include "script/di/bound_action.h"

// One method that descriptions and scripts may name, registered for a type.
class MethodAdapter {
public:
    virtual ~MethodAdapter() = default;
    // An empty or unfitting target gives an action that answers false.
    virtual std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>& target) const = 0;
};
