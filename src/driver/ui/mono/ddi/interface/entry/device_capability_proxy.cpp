#include "entry/device_capability_proxy.h"

// Nothing is known of the capabilities so far.

bool DeviceCapabilityProxy::query(WORD, void*, DWORD&) {
    return false;
}

bool DeviceCapabilityProxy::refreshCache() {
    return false;
}
