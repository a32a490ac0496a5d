// The blocks of a record that show what a call was given and what it answered.
#pragma once

#include <string>

#include "services/log/call_table.h"

// What the call's outputs hold is shown on the way out: before, it is nothing yet.
std::u16string dumpArguments(const LoggedCall& call, LogArguments arguments, bool isWayOut);
std::u16string dumpResult(const LoggedCall& call, LogArgument result);
