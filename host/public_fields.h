// The public fields of a DEVMODE, by the names that the command line has for them.
#pragma once

#include "printer_driver.h"

// "<field>=<value>", the value as text or number. Answers the field's flag. Throws a UsageError for
// an unknown field, and when the field has no such value.
DWORD setField(DEVMODEW& settings, std::u16string_view setting, const PrinterDriver& driver);
// A line for each field that counts. Where the driver made something else of a wished field, the
// line tells both.
void printFields(const DEVMODEW& settings, const DEVMODEW& wish, DWORD wishedFields,
                 const PrinterDriver& driver);
// The fields of a mask, separated by commas.
std::string listFields(DWORD fields);
