// The sheets that people open from the printers folder.
#include <winddiui.h>

#include <iostream>

#include "commands.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/text_conversion.h"
#include "language.h"
#include "printer_driver.h"
#include "sheets/sheet_module.h"

namespace {

// Runs the sheet and tells on the console how it ended. The request is taken by value, so that the
// picture folder, which the callers leave empty, can be filled in here.
bool show(SheetRequest request, const std::optional<std::u16string>& pictureFolder) {
    if (pictureFolder)
        request.pictureFolder = wideToUtf8(*pictureFolder);
    // It stays: windows that the system still knows lead into it.
    static const Module windows(getModuleFolder(nullptr) + u"printhost_sheets.dll");
    // With a picture folder showSheet cancels the sheet itself, so callers then have nothing to
    // store.
    const bool applied = windows.get<decltype(showSheet)>("showSheet")(request);
    if (pictureFolder)
        std::cout << "The pages' pictures lie in " << request.pictureFolder << ".\n";
    else
        std::cout << (applied ? "The settings were taken over.\n" : "Nothing was changed.\n");
    return applied;
}

// What the user may have: those without the right to change the printer only look at it.
DWORD findAccess(const std::u16string& printerName) {
    // Opening the printer is the test, and the temporary ends with its statement. Any failure
    // counts as a missing right, so other trouble is left to show when PrinterDriver opens the
    // printer.
    try {
        Printer(printerName, PRINTER_ALL_ACCESS);
        return PRINTER_ALL_ACCESS;
    } catch (const std::exception&) {
        return PRINTER_ACCESS_USE;
    }
}

}  // namespace

void showPreferences(Arguments& arguments) {
    const auto pictureFolder = arguments.takeOption("pictures");
    if (const auto language = arguments.takeOption("language"))
        setLanguage(*language);
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    const PrinterDriver driver(name);
    Devmode settings = driver.defaultSettings();
    // A copy, so that the output buffer is as large as the driver's DEVMODE and holds settings
    // before the driver writes to it.
    Devmode output = settings;
    DOCUMENTPROPERTYHEADER header{};
    header.cbSize = sizeof header;
    header.hPrinter = driver.printer().handle();
    header.pszPrinterName = name.data();
    // The header only points to name, settings and output, so they must live until show returns.
    header.pdmIn = settings.get();
    header.pdmOut = output.get();
    // The driver starts from pdmIn, shows its pages and writes what was chosen to pdmOut.
    header.fMode = DM_IN_BUFFER | DM_IN_PROMPT | DM_OUT_BUFFER | DM_USER_DEFAULT;
    const bool applied =
        show({name + u" Printing Preferences",
              driver.module().get<decltype(DrvDocumentPropertySheets)>("DrvDocumentPropertySheets"),
              reinterpret_cast<LPARAM>(&header),
              {}},
             pictureFolder);
    // After a cancelled sheet output is dropped, and the user's settings stay as they were.
    if (applied)
        driver.printer().setUserSettings(*output.get());
}

void showProperties(Arguments& arguments) {
    const auto pictureFolder = arguments.takeOption("pictures");
    if (const auto language = arguments.takeOption("language"))
        setLanguage(*language);
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    const PrinterDriver driver(name, findAccess(name));
    DEVICEPROPERTYHEADER header{};
    header.cbSize = sizeof header;
    header.hPrinter = driver.printer().handle();
    header.pszPrinterName = name.data();
    // The answer isn't needed: this header has no output DEVMODE, so the host has nothing to
    // store.
    show({name + u" Properties",
          driver.module().get<decltype(DrvDevicePropertySheets)>("DrvDevicePropertySheets"),
          reinterpret_cast<LPARAM>(&header),
          {}},
         pictureFolder);
}
