/*
 * Sets up two printers of the same model, loads the user interface module and opens the first
 * printer, so that tests can call the module's exports as the print system would. CALL looks an
 * export up in module_ at the time of the call, so a test may unload the module and load it again.
 * The destructor closes the printer and then frees the module, after a derived fixture has
 * released its own objects.
 */
#pragma once

#include <libloaderapi.h>
#include <winddiui.h>

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "services/record/drv_devmode.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

// The loaded module's export of that name: CALL(DrvConvertDevMode)(name, ...).
#define CALL(function) reinterpret_cast<decltype(&function)>(GetProcAddress(module_, #function))

// A printer of the sample package and lumbexui as its host sees it.
class PrinterInterfaceTest : public PlatformTest {
protected:
    PrinterInterfaceTest() {
        for (const std::u16string& name : {printerName_, otherPrinterName_}) {
            addTestPrinter(name, u"Lumbex Printer Driver");
            setModel(name, u"MORVA M 4520MF");
        }
        module_ = LoadLibraryW((getModuleFolder(nullptr) + u"lumbexui.dll").c_str());
        printer_ = openPrinter(printerName_);
    }
    ~PrinterInterfaceTest() override {
        ClosePrinter(printer_);
        // Looks for lost memory, too.
        FreeLibrary(module_);
    }

    static void setModel(const std::u16string& printerName, const std::u16string& model) {
        const auto printer = PrinterHandle::create(printerName.c_str(), 1, 0);
        PrinterDataStore(printer.get(), nullptr)
            .setStringValue(u"PrinterModelName", model, u"common_scope");
    }
    static void setDirectory(const std::u16string& printerName, const std::u16string& directory) {
        const auto printer = PrinterHandle::create(printerName.c_str(), 1, 0);
        PrinterDataStore(printer.get(), nullptr)
            .setStringValue(u"PrinterDirectoryName", directory, u"common_scope");
    }
    static HANDLE openPrinter(const std::u16string& name) {
        // Full access, so that tests may also change the printer through the handle.
        PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
        HANDLE printer = nullptr;
        EXPECT_TRUE(OpenPrinterW(name.c_str(), &printer, &defaults));
        return printer;
    }

    // As applications ask through DocumentProperties.
    LONG documentProperties(HANDLE printer, const DEVMODEW* input, DrvDevmode_S* output,
                            DWORD mode) {
        DOCUMENTPROPERTYHEADER header{};
        header.cbSize = sizeof header;
        header.hPrinter = printer;
        // The header has no const member for the input, hence the cast.
        header.pdmIn = const_cast<DEVMODEW*>(input);
        header.pdmOut = output ? &output->dmPublic : nullptr;
        header.fMode = mode;
        const LONG result =
            CALL(DrvDocumentPropertySheets)(nullptr, reinterpret_cast<LPARAM>(&header));
        // The size must be reported even if the caller passes no output buffer.
        EXPECT_EQ(header.cbOut, drvDevmodeSize);
        return result;
    }
    DrvDevmode_S defaultDevmode(HANDLE printer) {
        DrvDevmode_S devmode{};
        // With no input and DM_OUT_BUFFER alone, the module fills in the printer's defaults.
        EXPECT_EQ(documentProperties(printer, nullptr, &devmode, DM_OUT_BUFFER), IDOK);
        return devmode;
    }
    static bool isSound(const DrvDevmode_S& devmode) {
        // The size comes first, because the signature and checksums are to be read only from a
        // DEVMODE of the driver's size.
        return isDriverDevmodeSize(&devmode.dmPublic) && devmode.signature == drvDevmodeSignature &&
               verifyPublicDevmodeChecksum(&devmode) && verifyPrivateDevmodeChecksum(&devmode);
    }

    // Initialized before the constructor's body runs, which already needs both names.
    std::u16string printerName_ = u"Office";
    std::u16string otherPrinterName_ = u"Workshop";
    HMODULE module_ = nullptr;
    HANDLE printer_ = nullptr;
};
