/*
 * Applies settings from the command line to a DEVMODE, has the driver merge them and prints what
 * came of it.
 */
#include "commands.h"
#include "files.h"
#include "public_fields.h"

void changeSettings(Arguments& arguments) {
    const auto input = arguments.takeOption("in");
    const auto output = arguments.takeOption("out");
    const PrinterDriver driver(arguments.take("PRINTER"));

    Devmode wish = input ? Devmode(readFile(*input)) : driver.defaultSettings();
    DWORD wishedFields = 0;
    for (const std::u16string& setting : arguments.takeRest())
        wishedFields |= setField(*wish.get(), setting, driver);
    // merge takes a copy, so wish still holds what was asked and printFields can show the
    // difference.
    const Devmode settings = driver.merge(wish);
    printFields(*settings, *wish, wishedFields, driver);
    if (output)
        writeFile(*output, settings.bytes());
}
