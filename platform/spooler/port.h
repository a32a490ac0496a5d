#pragma once

#include <winspool.h>

#include <memory>
#include <string>

#include "spooler/printer_name.h"
#include "system/kernel_object.h"

namespace platform::spooler {

// A way to the monitor of a port, or to a monitor itself.
class PortChannel : public KernelObject {
public:
    // Answers an error code.
    virtual DWORD request(std::u16string_view dataName, const BYTE* input, DWORD inputSize,
                          BYTE* output, DWORD outputSize, DWORD* needed) = 0;
};

// Both are called inside a transaction of the registry. Null for an unknown port or monitor.
std::shared_ptr<PortChannel> openPortChannel(const PrinterName& name, DWORD access);
bool portExists(std::u16string_view server, std::u16string_view port);

}  // namespace platform::spooler
