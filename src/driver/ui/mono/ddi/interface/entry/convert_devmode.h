// DEVMODEs of this driver for the spooler. Both functions answer an error code of the system.
// `size` is the room at `output`; it receives what is needed there.
#pragma once

#include <wingdi.h>

#include "entry/driver_call.h"

DWORD convertDevmode(const DriverCall& call, const DEVMODEW* input, DEVMODEW* output, LONG* size);
// Asked again by the same thread for the same printer, the answer is a copy.
DWORD getDriverDefault(const DriverCall& call, DEVMODEW* output, LONG* size);
