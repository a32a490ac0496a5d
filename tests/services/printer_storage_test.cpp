/*
 * Checks how printers get their data folders below the driver's folder, and how these go again.
 * Setup creates the common folders and stores a new folder name for the printer; the clean-up and
 * the deletion then work on the same tree. The tests add folders of their own beside it and look
 * at which ones are left.
 */
#include "services/printer_storage.h"

#include <platform/control.h>
#include <windows.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

class PrinterStorageTest : public PlatformTest {
protected:
    PrinterStorageTest() {
        addTestPrinter(u"Printer", u"Driver");
        printer_ = PrinterHandle::create(u"Printer", 1, 0);
        lock_.initialize();
    }
    ~PrinterStorageTest() override { lock_.destroy(); }

    std::u16string setup() { return setupPrinterStorageFolder(u"Driver", printer_.get(), &lock_); }
    // Builds the folder with its subfolders down to "gui"; the file decides whether a clean-up may
    // regard the folder as empty.
    std::u16string addFolder(const std::u16string& name, bool withFile) {
        const std::u16string folder = driverFolder_ + name + u"\\";
        EXPECT_TRUE(createDirectoryLocked(folder + u"tester\\gui"));
        EXPECT_TRUE(!withFile || writeFileLocked(folder + u"tester\\gui\\a.json", {1}));
        return folder;
    }

    const std::u16string root_ = u"C:\\ProgramData\\MORVA_DRV\\";
    const std::u16string driverFolder_ = root_ + u"Driver\\";
    const std::u16string marker_ = driverFolder_ + u"do_not_delete_folders";
    std::unique_ptr<PrinterHandle> printer_;
    CriticalSection lock_;
};

TEST_F(PrinterStorageTest, EveryPrinterGetsAFolderName) {
    // Without a driver name there is neither a folder name nor any folder on the disk.
    EXPECT_EQ(setupPrinterStorageFolder(u"", printer_.get(), &lock_), u"");
    EXPECT_FALSE(directoryExistsLocked(root_));
    // Without a printer no name is given or stored, yet the driver's folder is made; a later test
    // sets up "Other" this way.
    EXPECT_EQ(setupPrinterStorageFolder(u"Driver", nullptr, nullptr), u"");
    EXPECT_EQ(getPrinterDirectoryName(printer_.get(), &lock_), u"");

    const std::u16string first = setup();
    EXPECT_NE(first, u"");
    EXPECT_EQ(getPrinterDirectoryName(printer_.get(), &lock_), first);
    // Setting up again gives a new name instead of repeating the stored one.
    EXPECT_NE(setup(), first);
    // A missing path answers with all bits set, the hidden one included, so it has to be ruled out
    // first.
    for (const std::u16string& path : {root_, driverFolder_, driverFolder_ + u"_common\\", marker_,
                                       getDriverDataFolder(u"Driver")})
        EXPECT_TRUE(GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES &&
                    GetFileAttributesW(path.c_str()) & FILE_ATTRIBUTE_HIDDEN);
}

TEST_F(PrinterStorageTest, CleaningKeepsFoldersWithFiles) {
    setup();
    const std::u16string full = addFolder(u"full", true);
    const std::u16string empty = addFolder(u"empty", false);
    // With true, a file is enough to keep a folder, even if no printer uses it. With false, as in
    // the next test, the folder must belong to a printer.
    startObsoleteStorageCleanup(u"Driver", &lock_, true);
    EXPECT_TRUE(directoryExistsLocked(full));
    EXPECT_FALSE(directoryExistsLocked(empty));
    EXPECT_TRUE(directoryExistsLocked(driverFolder_ + u"_common"));
    EXPECT_TRUE(fileExistsLocked(marker_));
}

TEST_F(PrinterStorageTest, CleaningKeepsTheFoldersOfPrinters) {
    // Uses the name that setup has just stored for the printer, which is what keeps this folder.
    const std::u16string used = addFolder(setup(), true);
    const std::u16string obsolete = addFolder(u"obsolete", true);
    {
        // Holding the mutex of this name looks like a clean-up at work, so the call must leave
        // everything as it is. It is closed before the next call, which would otherwise do nothing
        // either.
        const HANDLE marker = createGlobalMutex(u"DeleteObsoleterLocalStorageThread:Driver");
        startObsoleteStorageCleanup(u"Driver", &lock_, false);
        EXPECT_TRUE(directoryExistsLocked(obsolete)) << "another clean-up runs";
        CloseHandle(marker);
    }
    startObsoleteStorageCleanup(u"Driver", &lock_, false);
    EXPECT_TRUE(directoryExistsLocked(used));
    EXPECT_FALSE(directoryExistsLocked(obsolete));
}

TEST_F(PrinterStorageTest, OnlyTheDriversOwnFoldersGo) {
    setup();
    setupPrinterStorageFolder(u"Other", nullptr, nullptr);
    const std::u16string printerFolder = addFolder(u"printer", true);
    // Joined to the root, these would mean the root itself or the folder above it. Windows drops
    // blanks at the end of a name, so the last one is ".." too.
    for (const char16_t* name : {u"", u".", u"..", u".. "})
        deleteDriverStorage(name, u"");
    // Here ".." would lead from the driver's folder to the root with all drivers.
    deleteDriverStorage(u"Driver", u"..");
    EXPECT_TRUE(directoryExistsLocked(driverFolder_));

    deleteDriverStorage(u"Driver", u"printer");
    EXPECT_FALSE(directoryExistsLocked(printerFolder));
    EXPECT_TRUE(fileExistsLocked(marker_));
    // An empty printer folder means the whole driver, with its marker and its data folder, but no
    // other driver.
    deleteDriverStorage(u"Driver", u"");
    EXPECT_FALSE(directoryExistsLocked(driverFolder_));
    EXPECT_FALSE(directoryExistsLocked(getDriverDataFolder(u"Driver")));
    EXPECT_TRUE(directoryExistsLocked(root_ + u"Other"));
}

}  // namespace
