#pragma once

#include <libloaderapi.h>

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "support/test_printer.h"

// A printer of the sample package's largest model.
inline void addBenchPrinter(const std::u16string& name) {
    addTestPrinter(name, u"Lumbex Printer Driver");
    PrinterDataStore(PrinterHandle::create(name.c_str(), 1, 0).get(), nullptr)
        .setStringValue(u"PrinterModelName", u"MORVA M 4520MF", u"common_scope");
}

// The module stays loaded between the runs, as in an application.
inline HMODULE printerInterface() {
    static const HMODULE module =
        LoadLibraryW((getModuleFolder(nullptr) + u"lumbexui.dll").c_str());
    return module;
}
