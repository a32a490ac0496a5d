// The public fields of a DEVMODE, by the names that the command line has for them.
#pragma once

#include "printer_driver.h"

// "<field>=<value>", the value as text or number. Throws a UsageError for an unknown field, and
// when the field has no such value.
void setField(Devmode& settings, std::u16string_view setting, const PrinterDriver& driver);
// A line for each field that counts.
void printFields(const DEVMODEW& settings, const PrinterDriver& driver);
// The fields of a mask, separated by commas.
std::string listFields(DWORD fields);
