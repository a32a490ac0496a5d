#pragma once

#include <deque>

#include "snmp_device.h"

// What the objects that all makers' printers have tell of a printer's equipment, as the device
// management functions hand it out.
class PrinterInformation : public PMDevInformation {
public:
    static constexpr DWORD knownCategories = PMDevTrays | PMDevSystemMemory;

    // What the printer doesn't tell stays null.
    PrinterInformation(SnmpDevice& printer, DWORD categories);
    PrinterInformation(const PrinterInformation&) = delete;
    PrinterInformation& operator=(const PrinterInformation&) = delete;

private:
    void readTrays(SnmpDevice& printer);
    void readMemory(SnmpDevice& printer);

    // The records refer to one another: they keep their places.
    std::deque<std::string> names_;
    std::deque<PMDevTray> trayRecords_;
    std::vector<const PMDevTray*> trayPointers_;
    PMDevList<PMDevTray> trayList_{};
    PMDevMemory memoryRecord_{};
};
