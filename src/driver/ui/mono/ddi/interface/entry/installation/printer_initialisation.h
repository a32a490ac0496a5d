#pragma once

#include "entry/driver_call.h"

// Prepares everything that later calls expect of a printer: when it is new, and again whenever its
// driver is upgraded. The answer is whether the package's values were taken over.
bool initialisePrinter(const DriverCall& call);
