#include <iostream>

#include "commands.h"
#include "driver.h"
#include "text.h"

void install(Arguments& arguments) {
    std::optional<std::u16string> model = arguments.takeOption("model");
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    installDriver();

    std::u16string driver = driverName;
    std::u16string port = u"LPT1:";
    PRINTER_INFO_2W info{};
    info.pPrinterName = name.data();
    info.pPortName = port.data();
    info.pDriverName = driver.data();
    Printer printer(info);
    if (model) {
        auto size = static_cast<DWORD>((model->size() + 1) * sizeof(WCHAR));
        DWORD code = SetPrinterDataW(printer.handle(), u"common_scope::PrinterModelName", REG_SZ,
                                     reinterpret_cast<const BYTE*>(model->c_str()), size);
        if (code != ERROR_SUCCESS)
            throw systemError("can't set the model", code);
    }
    sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE);
    std::cout << "Installed " << toUtf8(name) << ".\n";
}
