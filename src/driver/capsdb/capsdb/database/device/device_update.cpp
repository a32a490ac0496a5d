#include "database/device/device_update.h"

DWORD updateFromDevice(CapsDatabase&, bool) {
    return 0;
}
