// Plays the spooler and an application: loads the driver's modules as they do and calls their
// exports.
#include <algorithm>
#include <iostream>
#include <string_view>

#include "commands.h"
#include "errors.h"
#include "foundation/text/text_conversion.h"

namespace {

// The words after the command's name reach run as its Arguments; the other members serve the
// lookup and the usage text.
struct Command {
    std::string_view name;
    std::string_view arguments;
    std::string_view summary;
    void (*run)(Arguments&);
};

// The lookup in main and the usage text both read this table, so a command without a row here
// can't be run. Usage lists the rows in this order.
constexpr Command commands[] = {
    {"capabilities", "PRINTER", "show what the driver tells programs about a printer",
     showCapabilities},
    {"install", "PRINTER [--model NAME] [--address HOST:PORT]",
     "install the driver and a printer that uses it, or upgrade both", install},
    {"items", "MODEL [--language CODE] [--policy] [--customisation FILE] [NAME=VALUE ...]",
     "show what a printer model offers, or what follows when items are set", items},
    {"preferences", "PRINTER [--pictures FOLDER] [--language CODE]",
     "open the user's printing preferences, or save a picture of each page", showPreferences},
    {"printers", "", "list the printers", listPrinters},
    {"properties", "PRINTER [--pictures FOLDER] [--language CODE]",
     "open the printer's properties, or save a picture of each page", showProperties},
    {"remove", "PRINTER", "remove a printer, and the driver with its last one", removePrinter},
    {"settings", "PRINTER [FIELD=VALUE ...] [--in FILE] [--out FILE]",
     "change settings of a document, as programs do, and show what the driver makes of them",
     changeSettings},
    {"ticket", "PRINTER [FIELD=VALUE ...] [--capabilities]",
     "show the print ticket of a document's settings, or what can be set with these", showTicket},
    {"update", "PRINTER [--address HOST:PORT]",
     "ask a printer what it is and what is installed in it", updatePrinter},
};

// A command without arguments gets no trailing space: "printhost printers".
std::string usageLine(const Command& command) {
    std::string line = "printhost " + std::string(command.name);
    return command.arguments.empty() ? line : line + " " + std::string(command.arguments);
}

void printUsage(std::ostream& output) {
    output << "Plays the spooler and an application for the printer driver.\n\n";
    for (const Command& command : commands)
        output << "  " << usageLine(command) << "\n      " << command.summary << "\n";
    output << "\nThe printers live in ~/.local/share/print-platform, or in the folder that\n"
              "PLATFORM_ROOT names.\n";
}

}  // namespace

int main(int argc, char** argv) {
    // Without a command the name is empty, which matches no row: the usage then goes to the error
    // stream with status 2, but without the complaint about an unknown command.
    std::string_view name = argc > 1 ? argv[1] : "";
    if (name == "help" || name == "--help" || name == "-h") {
        printUsage(std::cout);
        return 0;
    }
    const Command* command = std::find_if(std::begin(commands), std::end(commands),
                                          [&](const Command& one) { return one.name == name; });
    if (command == std::end(commands)) {
        if (!name.empty())
            std::cerr << "printhost: unknown command " << name << "\n\n";
        printUsage(std::cerr);
        return 2;
    }
    try {
        std::vector<std::u16string> words;
        // A row was found, so argv[1] exists and argv + 2 is at most the end of the array; a
        // command given alone yields no words. The conversion sits inside the try, so an exception
        // from it is reported like one from the command.
        std::transform(argv + 2, argv + argc, std::back_inserter(words), utf8ToWide);
        Arguments arguments(std::move(words));
        command->run(arguments);
        // Output may still be in the buffer; flushing first lets a failed write, as to a full
        // disk, show in the stream's state and turn the status into 1.
        std::cout.flush();
        return std::cout ? 0 : 1;
    } catch (const UsageError& error) {
        std::cerr << "printhost: " << error.what() << "\nusage: " << usageLine(*command) << "\n";
        return 2;
    } catch (const std::exception& error) {
        // Puts what the command has already printed ahead of the message when both streams go to
        // the same place.
        std::cout.flush();
        std::cerr << "printhost: " << error.what() << "\n";
        return 1;
    }
}
