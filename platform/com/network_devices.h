#pragma once

#include <platform/control.h>

namespace platform {

std::vector<NetworkDevice> networkDevices();
// The identity of the device behind a local port; empty for none.
std::u16string deviceBehindPort(std::u16string_view port);

}  // namespace platform
