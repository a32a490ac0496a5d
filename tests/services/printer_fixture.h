/*
 * Sets up what tests of a printer's files share: an installed printer, an open handle, an
 * initialised lock and the stored folder name from which printerFolder_ follows.
 */
#pragma once

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

// A printer with a data folder, and the module's lock.
class PrinterTest : public PlatformTest {
protected:
    PrinterTest() {
        addTestPrinter(u"Printer", u"Driver");
        lock_.initialize();
        printer_ = PrinterHandle::create(u"Printer", 1, 0);
        data().setStringValue(u"PrinterDirectoryName", u"folder", scope_);
    }
    ~PrinterTest() override { lock_.destroy(); }

    // Built anew on each call, so it follows a test that replaces printer_.
    PrinterDataStore data() { return {printer_.get(), &lock_}; }
    // A missing file reads as an empty text.
    static std::string readText(const std::u16string& path) {
        Bytes bytes;
        readFileLocked(path, bytes);
        return {bytes.begin(), bytes.end()};
    }

    const std::u16string scope_ = u"common_scope";
    const std::u16string printerFolder_ = u"C:\\ProgramData\\MORVA_DRV\\Driver\\folder\\";
    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
};
