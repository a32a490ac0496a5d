/*
 * Checks access to a printer and to the values stored with it. The first fixture covers
 * PrinterHandle: opening, names, and who closes the handle. The second opens one printer with
 * write access and runs PrinterDataStore and DriverInfo on it. Some values are written straight
 * through the spooler calls, so that the readers meet data the store's own setters might not
 * produce.
 */
#include "foundation/storage/printer_data_store.h"

#include <gmock/gmock.h>
#include <winerror.h>
#include <winreg.h>
#include <winspool.h>

#include "foundation/printer/driver_info.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using testing::ElementsAre;

class PrinterHandleTest : public PlatformTest {
protected:
    // Stores the name the directory service would publish for a printer. The size counts the
    // characters only, so the value has no terminating zero and readers have to add their own.
    static void publish(const std::u16string& printer, std::u16string name) {
        // The 1 asks for full access, without which the value couldn't be written.
        const auto handle = PrinterHandle::create(printer.c_str(), 1, 0);
        ASSERT_TRUE(handle);
        ASSERT_EQ(SetPrinterDataExW(handle->getHandle(), u"dsspooler", u"printerName", REG_SZ,
                                    reinterpret_cast<const BYTE*>(name.data()),
                                    static_cast<DWORD>(name.size() * sizeof(WCHAR))),
                  ERROR_SUCCESS);
    }
};

TEST_F(PrinterHandleTest, OpensAPrinterAndNamesIt) {
    addTestPrinter(u"Office", u"Sample Driver");
    // A null, empty or unknown name gives no object, so callers must test the result before using
    // it.
    EXPECT_FALSE(PrinterHandle::create(nullptr, 0, 0));
    EXPECT_FALSE(PrinterHandle::create(u"", 0, 0));
    EXPECT_FALSE(PrinterHandle::create(u"Missing", 0, 0));

    // The part from the comma on is cut from the printer name but kept in the given name.
    const auto printer = PrinterHandle::create(u"Office,LocalOnly", 0, 1);
    ASSERT_TRUE(printer);
    EXPECT_EQ(printer->getPrinterName(), std::u16string(u"Office"));
    EXPECT_EQ(printer->getGivenName(), std::u16string(u"Office,LocalOnly"));
    EXPECT_EQ(printer->getDriverName(), std::u16string(u"Sample Driver"));
    // Nothing has been published for this printer, so both calls fall back to its own name.
    EXPECT_EQ(printer->getDsPrinterName(), std::u16string(u"Office"));
    EXPECT_EQ(printer->getDsPrinterNameOfShare(), std::u16string(u"Office"));
    EXPECT_FALSE(printer->isFullAccess());
}

TEST_F(PrinterHandleTest, ABorrowedHandleStaysOpen) {
    addTestPrinter(u"First");
    addTestPrinter(u"Second");
    HANDLE first = nullptr;
    HANDLE second = nullptr;
    ASSERT_TRUE(OpenPrinterW(u"First", &first, nullptr));
    ASSERT_TRUE(OpenPrinterW(u"Second", &second, nullptr));
    {
        // A handle passed to the constructor still belongs to the caller, and attachHandle swaps
        // it for another without closing either.
        PrinterHandle printer(first, 0, 0);
        EXPECT_EQ(printer.getPrinterName(), std::u16string(u"First"));
        printer.attachHandle(second);
        EXPECT_EQ(printer.getPrinterName(), std::u16string(u"Second"));
    }
    // Closing succeeds only because the PrinterHandle left the handle open when it went out of
    // scope.
    EXPECT_TRUE(ClosePrinter(first));

    const auto own = PrinterHandle::create(u"First", 0, 0);
    // An object that opened its own handle ignores attachHandle and goes on naming First.
    own->attachHandle(second);
    EXPECT_EQ(own->getPrinterName(), std::u16string(u"First"));
    EXPECT_TRUE(ClosePrinter(second));
}

TEST_F(PrinterHandleTest, ASharedPrinterHasItsPublishedName) {
    const std::u16string share = u"\\\\Srv\\Share";
    addTestPrinter(share, u"Sample Driver", u"Share");
    // Made before the name is published, so it can only answer with the share's own path.
    const auto before = PrinterHandle::create(share.c_str(), 0, 0);
    EXPECT_EQ(before->getDsPrinterNameOfShare(), share);
    publish(share, u"Office Printer");
    const auto after = PrinterHandle::create(share.c_str(), 0, 0);
    // The published name replaces the share but keeps the server: \\Srv\Share becomes \\Srv\Office
    // Printer. getDsPrinterName still gives the share path.
    EXPECT_EQ(after->getDsPrinterNameOfShare(), std::u16string(u"\\\\Srv\\Office Printer"));
    EXPECT_EQ(after->getDsPrinterName(), share);

    // For a name of this form getDsPrinterName does use the published name, and the server is what
    // follows the bar: CSR|Srv becomes Srv.
    const std::u16string rendered = u"\\\\CSR|Srv\\Office";
    addTestPrinter(rendered);
    // Fills the value's last byte: no terminating zero is stored.
    const std::u16string longName(512, u'n');
    publish(rendered, longName);
    EXPECT_EQ(PrinterHandle::create(rendered.c_str(), 0, 0)->getDsPrinterName(),
              u"\\\\Srv\\" + longName);
}

class PrinterDataTest : public PlatformTest {
protected:
    PrinterDataTest() {
        addTestPrinter(u"Office");
        // Opened with full access, since nearly every test below writes values.
        printer_ = PrinterHandle::create(u"Office", 1, 0);
        lock_.initialize();
    }
    ~PrinterDataTest() override { lock_.destroy(); }

    // Bypasses the store and writes exactly the characters given, so a value ends in a zero only
    // if the text itself does.
    void setText(const std::u16string& valueName, DWORD type, std::u16string_view text) {
        ASSERT_EQ(SetPrinterDataW(printer_->getHandle(), valueName.c_str(), type,
                                  reinterpret_cast<const BYTE*>(text.data()),
                                  static_cast<DWORD>(text.size() * sizeof(WCHAR))),
                  ERROR_SUCCESS);
    }

    CriticalSection lock_;
    std::unique_ptr<PrinterHandle> printer_;
};

TEST_F(PrinterDataTest, KeepsTypedValuesUnderTheirScope) {
    PrinterDataStore store(printer_.get(), &lock_);
    // The 5 shows that a failed read leaves the caller's number as it was.
    DWORD number = 5;
    EXPECT_FALSE(store.getDword(u"n", number, u"ui_scope"));
    EXPECT_EQ(number, 5u);
    EXPECT_FALSE(store.hasValue(u"n", u"ui_scope"));
    EXPECT_TRUE(store.setDword(u"n", 7, u"ui_scope"));
    EXPECT_TRUE(store.getDword(u"n", number, u"ui_scope"));
    EXPECT_EQ(number, 7u);
    // A scope is just a prefix: n in ui_scope is the same value as ui_scope::n with no scope.
    EXPECT_TRUE(store.hasValue(u"ui_scope::n", u""));
    EXPECT_FALSE(store.hasValue(u"n", u"common_scope"));

    Bytes bytes;
    // An empty value is refused, as is the deletion of an empty name below.
    EXPECT_FALSE(store.setBytes(u"b", {}, u""));
    EXPECT_TRUE(store.setBytes(u"b", {1, 2, 3, 4, 5}, u""));
    EXPECT_TRUE(store.getBinary(u"b", bytes, u""));
    EXPECT_EQ(bytes, (Bytes{1, 2, 3, 4, 5}));
    // Too long for a number.
    EXPECT_FALSE(store.getDword(u"b", number, u""));

    EXPECT_TRUE(store.deleteValue(u"b", u""));
    EXPECT_FALSE(store.hasValue(u"b", u""));
    EXPECT_FALSE(store.deleteValue(u"", u""));
}

// The third argument picks another key of the same printer. The name n can then exist in one and
// not the other. A null lock is accepted here.
TEST_F(PrinterDataTest, OtherKeysAreApart) {
    PrinterDataStore driver(printer_.get(), nullptr);
    PrinterDataStore device(printer_.get(), nullptr, u"Device");
    EXPECT_TRUE(device.setDword(u"n", 1, u""));
    EXPECT_TRUE(device.hasValue(u"n", u""));
    EXPECT_FALSE(driver.hasValue(u"n", u""));
    EXPECT_TRUE(device.deleteValue(u"n", u""));
    EXPECT_FALSE(device.hasValue(u"n", u""));
}

TEST_F(PrinterDataTest, ReadsTextsThatLackTheirEnd) {
    using namespace std::string_view_literals;
    PrinterDataStore store(printer_.get(), nullptr);
    std::u16string text;
    // Three characters are stored without a zero, and the reader must neither lose the last one
    // nor run past it.
    setText(u"text", REG_SZ, u"abc"sv);
    EXPECT_TRUE(store.getString(u"text", text, u""));
    EXPECT_EQ(text, u"abc");

    // The lists are a properly ended one, one holding a single empty text, and one without any
    // end. The sv suffix keeps the zeros inside, where a plain pointer would stop at the first.
    const std::pair<std::u16string_view, WideStrings> lists[] = {
        {u"a\0b\0\0"sv, {u"a", u"b"}}, {u"\0\0"sv, {u""}}, {u"a\0b"sv, {u"a", u"b"}}};
    for (const auto& [stored, expected] : lists) {
        // The old entry shows that a read replaces the list and doesn't add to it.
        WideStrings list{u"old"};
        setText(u"list", REG_MULTI_SZ, stored);
        EXPECT_TRUE(store.getStringList(u"list", list, u""));
        EXPECT_EQ(list, expected);
    }
}

// Both a plain and an Upgrade_Bidi value are stored for the model and the settings. Callers ask
// for the plain name each time, and Upgrade_Bidi_Worked decides which one answers: 0 gives
// "shipped" and {1}, 1 gives "found" and {2}.
TEST_F(PrinterDataTest, AnUpdatedDeviceAnswersWithWhatWasFound) {
    PrinterDataStore store(printer_.get(), nullptr);
    setText(u"common_scope::PrinterModelName", REG_SZ, u"shipped");
    setText(u"common_scope::Upgrade_Bidi_ModelName", REG_SZ, u"found");
    ASSERT_TRUE(store.setBytes(u"Device_Settings", {1}, u"ui_scope"));
    ASSERT_TRUE(store.setBytes(u"Upgrade_Bidi_Settings", {2}, u"ui_scope"));
    std::u16string model;
    Bytes settings;
    for (const DWORD worked : {0u, 1u}) {
        ASSERT_TRUE(store.setDword(u"Upgrade_Bidi_Worked", worked, u"common_scope"));
        EXPECT_TRUE(store.getString(u"PrinterModelName", model, u"common_scope"));
        EXPECT_EQ(model, worked ? u"found" : u"shipped");
        EXPECT_TRUE(store.getBinary(u"Device_Settings", settings, u"ui_scope"));
        EXPECT_EQ(settings, Bytes{static_cast<BYTE>(worked ? 2 : 1)});
    }
}

TEST_F(PrinterDataTest, WithoutAPrinterEverythingFails) {
    // An object around a null handle has to behave like no object at all.
    PrinterHandle missing(nullptr, 0, 0);
    for (PrinterHandle* printer : {static_cast<PrinterHandle*>(nullptr), &missing}) {
        PrinterDataStore store(printer, nullptr);
        Bytes bytes;
        EXPECT_FALSE(store.setDword(u"n", 1, u""));
        EXPECT_FALSE(store.getBinary(u"n", bytes, u""));
        EXPECT_FALSE(store.hasValue(u"n", u""));
        EXPECT_FALSE(store.deleteValue(u"n", u""));
    }
}

TEST_F(PrinterDataTest, TheDriverAsksForRightsByWriting) {
    const auto info = DriverInfo::create(&lock_, nullptr, printer_.get());
    EXPECT_EQ(info->getPrinterName(), u"Office");
    // The rights are found out by trying: creating the DriverInfo writes Registry_Writable as 1,
    // and the value stays behind.
    EXPECT_TRUE(info->isRegistryWritable());
    DWORD written = 0;
    EXPECT_TRUE(info->getPrinterDataDword(u"Registry_Writable", written, u"ui_scope"));
    EXPECT_EQ(written, 1u);
    // That 1 is still stored, yet a handle without full access reports false, so the outcome of
    // the write counts and not the value found.
    const auto reader = PrinterHandle::create(u"Office", 0, 0);
    EXPECT_FALSE(DriverInfo::create(&lock_, nullptr, reader.get())->isRegistryWritable());
}

}  // namespace
