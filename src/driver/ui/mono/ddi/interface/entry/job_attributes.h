#pragma once

#include <winspool.h>

// Tells the spooler that the device does all the job-level work. `info` is the ATTRIBUTE_INFO of
// that level, from 1 to 4; for any other nothing is written.
void fillJobAttributes(const DEVMODEW& devmode, DWORD level, BYTE* info);
