#pragma once

#include <string>

// The network address of the device behind a printer; empty when it isn't known.
std::u16string findDeviceAddress(const std::u16string& printerName);
