#pragma once

#include <windef.h>

#include <string>

// What the spooler tells of a printer; empty when it tells nothing.
std::u16string dumpPrinterInfo2(HANDLE printer);
