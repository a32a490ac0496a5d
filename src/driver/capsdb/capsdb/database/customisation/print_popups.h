#pragma once

class CustomizationFile;
class ItemTable;
class PrinterInfoAccessor;

// The popups that ask for job data before a document prints: adds the items that tell which there
// are and how their fields begin, and lets the user into the fields. `printTime`: a document is
// being printed. Answers whether the administrator asked for any.
bool applyPopups(ItemTable& table, const CustomizationFile& file,
                 const PrinterInfoAccessor& printer, bool printTime);
