#pragma once

#include <memory>

#include "services/printer_environment.h"
#include "services/record/drv_devmode.h"

// The DEVMODEs from which all settings start.
class DeviceDBIF {
public:
    virtual ~DeviceDBIF() = default;
    virtual DWORD getDevmodeSize() = 0;
    // The printer's default as the spooler keeps it: the present user's own, if there is one, or
    // the one for everybody. Leaves the buffer alone when there is none.
    virtual bool getPrinterDevmode(DrvDevmode_S* devmode) = 0;
    // Read from the driver's archive once.
    virtual bool getFactoryDevmode(DrvDevmode_S* devmode) = 0;
};

class DeviceDB : public DeviceDBIF {
public:
    static std::unique_ptr<DeviceDB> create(const PrinterEnvironment& environment,
                                            bool isForEverybody = false);
};
