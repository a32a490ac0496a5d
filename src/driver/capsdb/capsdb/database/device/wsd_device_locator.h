#pragma once

#include <string>

// The IP address of a device that announces itself on the network and stands behind a local port;
// empty when there is none.
std::u16string wsdDeviceAddress(const std::u16string& portName);
