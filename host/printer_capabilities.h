#pragma once

#include <iosfwd>

#include "printer_driver.h"

// What the driver tells programs about its printer, a line each.
void describeCapabilities(const PrinterDriver& driver, std::ostream& output);
