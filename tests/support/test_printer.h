#pragma once

#include <wingdi.h>

#include <string>
#include <string_view>

// Installs a driver and a printer of it, on this machine or ("\\server\name") on another.
void addTestPrinter(const std::u16string& name, const std::u16string& driver = u"Sample Driver",
                    const std::u16string& shareName = u"", const std::u16string& port = u"LPT1:");

// What the spooler keeps as the printer's default.
void setPrinterDevmode(const std::u16string& printerName, const DEVMODEW& devmode);

// A driver whose only file has this name and these contents.
void addTestDriver(const std::u16string& name, const std::string& file = "sample.dll",
                   const std::string& contents = "driver");

// A standard TCP/IP port of this machine or, named "\\\\server\\", of another.
void addNetworkPort(const std::u16string& server, std::u16string_view name,
                    std::u16string_view address, std::u16string_view community = u"public");

// A port that is only a name.
void addLocalPort(const std::u16string& name);
