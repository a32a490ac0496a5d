#pragma once

#include <string>

#include "entry/driver_call.h"

// Names the printer's model as the calling user has it: the model that the printer is, the
// descriptions that it comes from, what is installed in the printer, its customisation, and the
// user's group policies. What was worked out from a model is of use as long as this text stays the
// same.
std::u16string readModelState(const DriverCall& call);
