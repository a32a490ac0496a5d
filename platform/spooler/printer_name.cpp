/*
 * Splits a printer's name as callers write it into server, printer and suffix, and refuses the
 * splitting characters inside a printer's own name, so that server and printer joined by a
 * backslash can be parsed again.
 */
#include "spooler/printer_name.h"

#include "text/fold_name.h"

namespace platform::spooler {

std::u16string_view PrinterName::suffixArgument(std::u16string_view word) const {
    std::u16string_view text = suffix;
    // The length test comes first and keeps the index in range. The result points into suffix and
    // must not outlive it.
    if (text.size() <= word.size() || text[word.size()] != u' ' ||
        !sameName(text.substr(0, word.size()), word))
        return {};
    return text.substr(word.size() + 1);
}

PrinterName parsePrinterName(std::u16string_view text) {
    PrinterName name;
    // Without a server's name behind them the backslashes make an impossible printer's name.
    if (text.starts_with(u"\\\\") && text.find_first_of(u"\\,", 2) != 2) {
        // In "\\srv\Laser,Extra" the server ends at 5. A comma may end it too and is left in
        // place, so "\\srv,Extra" gives an empty printer and the suffix "Extra".
        std::size_t end = std::min(text.find_first_of(u"\\,", 2), text.size());
        name.server = text.substr(0, end);
        text.remove_prefix(end);
        if (text.starts_with(u'\\'))
            text.remove_prefix(1);
    }
    std::size_t comma = text.find(u',');
    name.printer = text.substr(0, comma);
    if (comma != text.npos)
        name.suffix = text.substr(comma + 1);
    return name;
}

bool isValidPrinterName(std::u16string_view name) {
    return !name.empty() && name.size() <= 220 && name.find_first_of(u"\\,!") == name.npos;
}

}  // namespace platform::spooler
