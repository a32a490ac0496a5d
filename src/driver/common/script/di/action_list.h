#pragma once

#include "script/di/set.h"

class Action;

// The chain of an "actions" parameter: methods, each followed by its arguments. Empty when no
// method could be bound; arguments without a bound method before them are dropped.
std::shared_ptr<Action> buildActionList(const DI::Set::Array& actions);
