#pragma once

#include <windef.h>

// Handles one of DRIVER_EVENT_* for the driver that `info`, a DRIVER_INFO of that level, names.
void handleDriverEvent(DWORD event, DWORD level, const BYTE* info);
