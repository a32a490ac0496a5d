#pragma once

#include <string>
#include <string_view>

namespace platform::spooler {

// "[\\server\]printer[,suffix]". Without a printer it names the server; the suffix asks for
// something special: a channel to a port, or only the local printer.
struct PrinterName {
    std::u16string server;  // with its backslashes; empty for this machine
    std::u16string printer;
    std::u16string suffix;

    // What follows "<word> " in the suffix, or nothing.
    std::u16string_view suffixArgument(std::u16string_view word) const;
};

PrinterName parsePrinterName(std::u16string_view text);

// Whether a printer can be given this name.
bool isValidPrinterName(std::u16string_view name);

}  // namespace platform::spooler
