#pragma once

#include <windef.h>

enum class DeviceStatus : DWORD {
    Success = 0,
    Transient = 1,  // a later try may succeed
    Failure = 2,
    NoAddress = 3,
};
