#pragma once

#include <winspool.h>

#include <string>

// Adds a printer with a driver and files for it. `server` is "\\name" for a printer of another
// machine.
void addTestPrinter(const std::u16string& name, const std::u16string& driver = u"Test Driver",
                    const std::u16string& port = u"LPT1:", const std::u16string& server = u"");

// A driver whose only file is `file`, with the given contents.
void addTestDriver(const std::u16string& name, const std::string& file = "testdriver.dll",
                   const std::string& contents = "driver");
