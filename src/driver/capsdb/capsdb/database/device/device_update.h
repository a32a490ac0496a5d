#pragma once

#include <windef.h>

class CapsDatabase;

// Loads the model that the settings or the device ask for and, when the device is queried, writes
// its answers into the items. Answers 0 when the model was kept.
DWORD updateFromDevice(CapsDatabase& database, bool queryDevice);
