/*
 * Checks the registry helpers and, on top of them, the storage that keeps a user's settings in one
 * directory for each printer. The storage tests write through UserRegistoryStorage and then read
 * the raw keys, to see which printer owns a directory and whether old values were cleared. A
 * directory's values may go only when no other printer uses it, and several tests set up such
 * other users in different ways.
 */
#include "foundation/storage/registry.h"

#include <winreg.h>

#include <gmock/gmock.h>
#include <platform/control.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/storage_names.h"
#include "foundation/storage/user_registory_storage.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using RegistryTest = PlatformTest;

TEST_F(RegistryTest, ValuesComeBackWholeAndOfTheirTypeOnly) {
    const HKEY user = HKEY_CURRENT_USER;
    std::u16string text;
    Bytes bytes;
    EXPECT_FALSE(readRegistryString(user, u"Software\\a", u"text", text));
    EXPECT_TRUE(writeRegistryString(user, u"Software\\a", u"text", u"abc"));
    // A trailing backslash on the key and another case in the value name make no difference.
    EXPECT_TRUE(readRegistryString(user, u"Software\\a\\", u"TEXT", text));
    EXPECT_EQ(text, u"abc");
    // The value exists but is text, and reading it as binary fails instead of converting it.
    EXPECT_FALSE(readRegistryBinary(user, u"Software\\a", u"text", bytes));

    EXPECT_TRUE(writeRegistryBytes(user, u"Software\\a", u"bytes", {1, 2, 3}));
    EXPECT_TRUE(readRegistryBinary(user, u"Software\\a", u"bytes", bytes));
    EXPECT_EQ(bytes, (Bytes{1, 2, 3}));
    // Empty data and an empty key path are both refused.
    EXPECT_FALSE(writeRegistryBytes(user, u"Software\\a", u"bytes", {}));
    EXPECT_FALSE(writeRegistryString(user, u"", u"text", u"abc"));

    WideStrings names;
    EXPECT_TRUE(listRegistryValueNames(user, u"Software\\a", names));
    // ElementsAre also checks the order, which here is that of writing.
    EXPECT_THAT(names, testing::ElementsAre(u"text", u"bytes"));
    EXPECT_TRUE(deleteRegistryValue(user, u"Software\\a", u"text"));
    EXPECT_FALSE(deleteRegistryValue(user, u"Software\\a", u"text"));
}

TEST_F(RegistryTest, ATreeIsDeletedWithEverythingBelow) {
    const HKEY user = HKEY_CURRENT_USER;
    // Key 1 goes three levels deep, and 4 and 5 are its siblings. Deleting a subkey moves up those
    // after it, so a walk that counted its index up while deleting would miss some.
    for (const char16_t* key : {u"t\\1\\2\\3", u"t\\4", u"t\\5"})
        ASSERT_TRUE(writeRegistryString(user, key, u"v", u"x"));
    // The plain delete refuses a key that still has subkeys.
    EXPECT_FALSE(deleteRegistryKey(user, u"t"));
    EXPECT_TRUE(deleteRegistryTree(user, u"t"));
    EXPECT_FALSE(deleteRegistryTree(user, u"t"));
}

class UserStorageTest : public PlatformTest {
protected:
    static bool store(const char16_t* printer, const char16_t* directory) {
        return UserRegistoryStorage::create(u"Driver", printer, directory)
            ->setValue(u"gui", u"value", {7});
    }
    // Gives the directory recorded for a printer, or an empty text if there is no record.
    static std::u16string codeOf(const std::u16string& printer) {
        std::u16string code;
        readRegistryString(HKEY_CURRENT_USER, driverKey, u"printer_icon_code::" + printer, code);
        return code;
    }
    // Looks for the value written by store() straight in the registry, whichever printer owns the
    // directory.
    static bool hasValue(const std::u16string& directory) {
        Bytes bytes;
        return readRegistryBinary(HKEY_CURRENT_USER, driverKey + u"\\" + directory + u"\\gui",
                                  u"value", bytes);
    }
    inline static const std::u16string driverKey = u"SOFTWARE\\MORVA\\MORVA_DRV\\Driver";
};

TEST_F(UserStorageTest, KeepsOneDirectoryForEachPrinter) {
    EXPECT_FALSE(UserRegistoryStorage::create(u"Driver", u"A", u""));
    EXPECT_TRUE(store(u"A", u"X"));
    EXPECT_EQ(codeOf(u"A"), u"X");

    // Another printer takes the directory over.
    EXPECT_TRUE(store(u"B", u"X"));
    // X can belong to one printer only, so A's record is removed when B takes it.
    EXPECT_EQ(codeOf(u"A"), u"");
    EXPECT_EQ(codeOf(u"B"), u"X");

    // Its old values go when it moves and nobody else uses them.
    EXPECT_TRUE(store(u"B", u"Y"));
    EXPECT_FALSE(hasValue(u"X"));
    EXPECT_TRUE(hasValue(u"Y"));

    // A record for C written by hand makes Y shared, so B's move to Z must leave the values in Y.
    ASSERT_TRUE(writeRegistryString(HKEY_CURRENT_USER, driverKey, u"printer_icon_code::C", u"Y"));
    EXPECT_TRUE(store(u"B", u"Z"));
    EXPECT_TRUE(hasValue(u"Y"));
}

// A renamed printer keeps its directory, and a user's registry comes along to other machines, which
// have printers of the same names.
TEST_F(UserStorageTest, ValuesStayWhileTheirPrinterIsInstalledSomewhere) {
    // Adds a printer whose own data names its directory. The printer data, not the user's
    // registry, then shows that the directory is in use.
    const auto install = [](const std::u16string& name, const std::u16string& directory) {
        addTestPrinter(name, u"Driver");
        const auto printer = PrinterHandle::create(name.c_str(), 1, 0);
        PrinterDataStore(printer.get(), nullptr)
            .setStringValue(u"PrinterDirectoryName", directory, u"common_scope");
    };
    EXPECT_TRUE(store(u"Office", u"X"));
    // Front now carries X, as if Office had been renamed, so X survives although Office moves on
    // to Y.
    install(u"Front", u"X");
    install(u"Office", u"Y");
    EXPECT_TRUE(store(u"Office", u"Y"));
    EXPECT_TRUE(hasValue(u"X"));

    // Under another computer name the move from Y to Z keeps Y. Z was first used on this machine
    // and no installed printer names it, so the move to Z2 clears it.
    platform::setComputerName(u"LAPTOP");
    EXPECT_TRUE(store(u"Office", u"Z"));
    EXPECT_TRUE(hasValue(u"Y"));
    EXPECT_TRUE(store(u"Office", u"Z2"));
    EXPECT_FALSE(hasValue(u"Z"));
}

TEST_F(UserStorageTest, AFileStandsInForAMissingValue) {
    const auto storage = UserRegistoryStorage::create(u"Driver", u"A", u"X");
    const std::u16string folder = makePrinterDataFolderPath(u"Driver", u"X", false);
    // Two files that differ only in the extension show which one is read: "json" gives 1 and no
    // extension gives 2.
    ASSERT_TRUE(writeFileLocked(folder + u"gui\\value.json", {1}));
    ASSERT_TRUE(writeFileLocked(folder + u"gui\\value", {2}));
    Bytes bytes;
    EXPECT_TRUE(storage->getValue(u"gui", u"value", bytes, u"gui", u"json"));
    EXPECT_EQ(bytes, Bytes{1});
    EXPECT_TRUE(storage->getValue(u"gui", u"value", bytes, u"gui", u""));
    EXPECT_EQ(bytes, Bytes{2});
    // Once the registry has the value, it wins over the file, which is still there.
    EXPECT_TRUE(storage->setValue(u"gui", u"value", {3}));
    EXPECT_TRUE(storage->getValue(u"gui", u"value", bytes, u"gui", u"json"));
    EXPECT_EQ(bytes, Bytes{3});
    EXPECT_TRUE(storage->deleteValue(u"gui", u"value"));
    // This name has neither a registry value nor a file to stand in for it.
    EXPECT_FALSE(storage->getValue(u"gui", u"other", bytes, u"gui", u"json"));
}

TEST_F(UserStorageTest, TheSystemAccountStoresNothing) {
    // Under this account the write fails and no directory is recorded for the printer either.
    platform::setProcessUser(u"SYSTEM");
    EXPECT_FALSE(store(u"A", u"X"));
    EXPECT_EQ(codeOf(u"A"), u"");
}

}  // namespace
