#pragma once

#include <windef.h>

class CapsDatabase;

// Loads the model that the settings or the device ask for and, when the device is queried, writes
// its answers into the items. Answers
//   0  when the model was kept,
//   1  when another was loaded; the user's settings go with it,
//   2  when the generic model is in use,
//   5  when the device didn't answer but may do so later, or 6: nothing changed.
// While the item "connection_test" is on, the device is only asked for its model: 0 when it is the
// one in use, else 1.
DWORD updateFromDevice(CapsDatabase& database, bool queryDevice);
