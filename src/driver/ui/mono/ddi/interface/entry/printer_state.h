#pragma once

#include "entry/driver_call.h"

// What the driver's answers about DEVMODEs rest on beside the DEVMODE itself, for the calling user.
// A thread may keep for its next call only what was worked out from an equal state.
struct PrinterState {
    static PrinterState read(const DriverCall& call);
    bool operator==(const PrinterState&) const = default;

    std::u16string userName;
    std::u16string printerName;
    std::u16string model;
    Bytes jobCode;
    Bytes defaultDevmode;
};
