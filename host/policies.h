#pragma once

#include "capabilities.h"

// Has the model follow the group policies of the current user, and lists them. A user who has none
// gets a sample of each sort.
void followPolicies(StoredValues& storedValues);
