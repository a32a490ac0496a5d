// What the spooler and a printer's port know of the device, without asking it.
#pragma once

#include <string>

// The network address of the device behind a printer; empty when it isn't known.
std::u16string findDeviceAddress(const std::u16string& printerName);
// The community with which SNMP reads from the device; the usual one unless another is set.
std::u16string findSnmpCommunity(const std::u16string& printerName);
