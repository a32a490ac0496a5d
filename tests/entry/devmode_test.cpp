// DEVMODEs as applications and the spooler get them.
#include <errhandlingapi.h>
#include <winerror.h>
#include <winuser.h>

#include <cstring>
#include <thread>

#include "devmode/legacy/legacy_devmode_layouts.h"
#include "printer_interface_fixture.h"
#include "support/old_devmode.h"

namespace {

using DevmodeTest = PrinterInterfaceTest;

// Compares every byte, private part and padding included, so two DEVMODEs are equal only if the
// driver filled all of them alike.
bool operator==(const DrvDevmode_S& a, const DrvDevmode_S& b) {
    return std::memcmp(&a, &b, sizeof a) == 0;
}

TEST_F(DevmodeTest, ApplicationsGetAndChangeSettings) {
    // Without buffers and with mode 0 the call only tells how many bytes a DEVMODE needs.
    EXPECT_EQ(documentProperties(printer_, nullptr, nullptr, 0), LONG{drvDevmodeSize});
    DrvDevmode_S devmode = defaultDevmode(printer_);
    EXPECT_TRUE(isSound(devmode));

    // A public field counts only when its bit in dmFields is set, so the bits go in together with
    // the values.
    devmode.dmPublic.dmFields |= DM_COPIES | DM_ORIENTATION;
    devmode.dmPublic.dmCopies = 3;
    devmode.dmPublic.dmOrientation = DMORIENT_LANDSCAPE;
    // In place, as many applications do it.
    EXPECT_EQ(
        documentProperties(printer_, &devmode.dmPublic, &devmode, DM_IN_BUFFER | DM_OUT_BUFFER),
        IDOK);
    // The input was changed without signDevmode, so a sound result means that the driver completed
    // its output anew.
    EXPECT_TRUE(isSound(devmode));
    EXPECT_EQ(devmode.dmPublic.dmCopies, 3);
    EXPECT_EQ(devmode.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);

    DrvDevmode_S again{};
    EXPECT_EQ(documentProperties(printer_, &devmode.dmPublic, &again, DM_IN_BUFFER | DM_OUT_BUFFER),
              IDOK);
    // Settings that have been through the driver once must come out of a second pass without a
    // single changed byte.
    EXPECT_TRUE(again == devmode);
}

TEST_F(DevmodeTest, AThreadServesItsPrintersInTurn) {
    const HANDLE other = openPrinter(otherPrinterName_);
    DrvDevmode_S stored = defaultDevmode(printer_);
    stored.dmPublic.dmFields |= DM_COPIES;
    stored.dmPublic.dmCopies = 7;
    // Signing has to follow the last change, because the signature is meant for the contents as
    // they are stored.
    signDevmode(stored);
    setPrinterDevmode(otherPrinterName_, stored.dmPublic);

    // The thread goes from one printer to the other and back. The expected 1, 7 and 1 show that
    // neither is served with what was loaded for the other.
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmCopies, 1);
    EXPECT_EQ(defaultDevmode(other).dmPublic.dmCopies, 7);
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmCopies, 1);
    // The printer's default is asked for anew each time.
    stored.dmPublic.dmCopies = 8;
    signDevmode(stored);
    setPrinterDevmode(printerName_, stored.dmPublic);
    EXPECT_EQ(defaultDevmode(printer_).dmPublic.dmCopies, 8);
    ClosePrinter(other);
}

TEST_F(DevmodeTest, TheDriversDefaultFollowsThePrinter) {
    // Only the printer's name is passed, no handle, and each call starts with a zeroed DEVMODE so
    // that nothing from an earlier one can pass for a result.
    const auto driverDefault = [&] {
        DrvDevmode_S devmode{};
        LONG size = sizeof devmode;
        EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(), nullptr, &devmode.dmPublic, &size,
                                            CDM_DRIVER_DEFAULT));
        return devmode;
    };
    const DrvDevmode_S before = driverDefault();
    setModel(printerName_, u"MORVA P 3100");
    const DrvDevmode_S used = driverDefault();
    EXPECT_FALSE(used == before);
    // A new thread must get the same bytes as this one, which has already asked for both models.
    // It is joined at once, as it uses locals by reference.
    std::thread([&] { EXPECT_TRUE(driverDefault() == used); }).join();
}

TEST_F(DevmodeTest, ASessionOutlivesTheHandleOfItsCaller) {
    const DrvDevmode_S first = defaultDevmode(printer_);
    // Whatever the driver keeps from the first call must not depend on this handle. The member
    // gets a new one, since the fixture goes on using it.
    ClosePrinter(printer_);
    printer_ = openPrinter(printerName_);
    EXPECT_TRUE(defaultDevmode(printer_) == first);
}

TEST_F(DevmodeTest, TheSpoolerGetsTheDriversDefault) {
    DrvDevmode_S first{}, second{};
    LONG size = sizeof first;
    const auto convert = CALL(DrvConvertDevMode);
    ASSERT_TRUE(convert(printerName_.data(), nullptr, &first.dmPublic, &size, CDM_DRIVER_DEFAULT));
    // The size goes both ways: the room offered on the way in, the bytes of a DEVMODE on the way
    // out. That is why the second call can use it as it stands.
    EXPECT_EQ(size, LONG{drvDevmodeSize});
    EXPECT_TRUE(isSound(first));
    ASSERT_TRUE(convert(printerName_.data(), nullptr, &second.dmPublic, &size, CDM_DRIVER_DEFAULT));
    EXPECT_TRUE(second == first);
}

TEST_F(DevmodeTest, TheSpoolerGetsDevmodesConverted) {
    // Returns the converted copy and leaves the input as it was. The cast is needed because the
    // entry point takes a pointer to non-const.
    const auto convert = [&](const DrvDevmode_S& input) {
        DrvDevmode_S output{};
        LONG size = sizeof output;
        EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(),
                                            const_cast<DEVMODEW*>(&input.dmPublic),
                                            &output.dmPublic, &size, CDM_CONVERT));
        EXPECT_EQ(size, LONG{drvDevmodeSize});
        EXPECT_TRUE(isSound(output));
        return output;
    };
    DrvDevmode_S valid = defaultDevmode(printer_);
    valid.dmPublic.dmFields |= DM_COPIES;
    valid.dmPublic.dmCopies = 5;
    signDevmode(valid);
    // A signed DEVMODE of the present layout passes through without a changed byte.
    EXPECT_TRUE(convert(valid) == valid);

    DrvDevmode_S changed = valid;
    // A program changed a public field without signing. The driver has to take the new value of 6
    // and not fall back to its defaults.
    changed.dmPublic.dmCopies = 6;
    EXPECT_EQ(convert(changed).dmPublic.dmCopies, 6);

    DrvDevmode_S damaged = valid;
    // Only the private part is overwritten, so the public settings survive and the copies stay at
    // 5.
    std::memset(damaged.core, 0xA5, sizeof damaged.core);
    EXPECT_EQ(convert(damaged).dmPublic.dmCopies, 5);

    DrvDevmode_S foreign = valid;
    // With another size of private data the DEVMODE counts as foreign. Even its public 5 copies
    // are dropped, and the default of 1 comes back.
    foreign.dmPublic.dmDriverExtra = 100;
    EXPECT_EQ(convert(foreign).dmPublic.dmCopies, 1);
}

TEST_F(DevmodeTest, DocumentsOfFormerReleasesKeepTheirSettings) {
    OldDevmode old(4112, legacyLayout<4>);
    old.setPublic([](DEVMODEW& devmode) {
        devmode.dmCopies = 3;
        devmode.dmOrientation = DMORIENT_LANDSCAPE;
        devmode.dmPaperSize = DMPAPER_A3;
    });
    // No duplex setting is made in the public part above, so the DMDUP_HORIZONTAL expected below
    // has to come from the old private items.
    old.set<BYTE>(u"mdmDuplexType", 2);
    old.set<WORD>(u"mdmLayout", 1);
    // Signing comes after all changes, or the document would count as damaged and lose its
    // settings.
    old.sign();
    // Reads old anew on each call, so the same lambda serves for the damaged document at the end.
    const auto convert = [&] {
        DrvDevmode_S output{};
        LONG size = sizeof output;
        EXPECT_TRUE(CALL(DrvConvertDevMode)(printerName_.data(), const_cast<DEVMODEW*>(old.get()),
                                            &output.dmPublic, &size, CDM_CONVERT));
        EXPECT_TRUE(isSound(output));
        return output;
    };
    const DrvDevmode_S converted = convert();
    EXPECT_EQ(converted.dmPublic.dmCopies, 3);
    EXPECT_EQ(converted.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
    EXPECT_EQ(converted.dmPublic.dmPaperSize, DMPAPER_A3);
    EXPECT_EQ(converted.dmPublic.dmDuplex, DMDUP_HORIZONTAL);
    // A damaged one becomes the default.
    old.damage();
    EXPECT_EQ(convert().dmPublic.dmCopies, 1);
}

TEST_F(DevmodeTest, TheSpoolerHearsWhatIsWrong) {
    DrvDevmode_S input = defaultDevmode(printer_);
    DrvDevmode_S output{};
    std::u16string unknownPrinter = u"Unknown";
    // A marker that no case uses as a real size. It makes the loop pass a null pointer instead of
    // the size.
    constexpr LONG none = -2;
    constexpr LONG enough = drvDevmodeSize;
    // One call each, with what has to come back. With a size of enough - 1, for example, the
    // answer is FALSE with ERROR_INSUFFICIENT_BUFFER, and size is raised to enough, so the spooler
    // can try again with a larger buffer.
    const struct {
        DWORD mode;
        WCHAR* printer;
        DrvDevmode_S* input;
        DrvDevmode_S* output;
        LONG size;  // none for a null pointer
        BOOL answer;
        // Looked at only when the answer is FALSE, as the last error says nothing after a success.
        DWORD error;
        LONG needed;
    } cases[] = {
        {CDM_DRIVER_DEFAULT, printerName_.data(), nullptr, nullptr, 0, FALSE,
         ERROR_INSUFFICIENT_BUFFER, enough},
        {CDM_DRIVER_DEFAULT, nullptr, nullptr, nullptr, 0, FALSE, ERROR_INSUFFICIENT_BUFFER,
         enough},
        {CDM_DRIVER_DEFAULT, printerName_.data(), nullptr, &output, enough - 1, FALSE,
         ERROR_INSUFFICIENT_BUFFER, enough},
        {CDM_DRIVER_DEFAULT, printerName_.data(), nullptr, &output, none, FALSE,
         ERROR_INVALID_PARAMETER, none},
        {CDM_DRIVER_DEFAULT, unknownPrinter.data(), nullptr, &output, enough, FALSE,
         ERROR_INVALID_PRINTER_NAME, enough},
        {CDM_CONVERT, printerName_.data(), &input, nullptr, 0, FALSE, ERROR_INSUFFICIENT_BUFFER,
         enough},
        {CDM_CONVERT, printerName_.data(), nullptr, &output, enough, FALSE,
         ERROR_INSUFFICIENT_BUFFER, enough},
        {CDM_CONVERT, printerName_.data(), &input, &output, 220, FALSE, ERROR_INSUFFICIENT_BUFFER,
         enough},
        {CDM_CONVERT, printerName_.data(), &input, &output, none, FALSE, ERROR_INVALID_PARAMETER,
         none},
        {CDM_CONVERT, nullptr, &input, &output, enough, FALSE, ERROR_SUCCESS, enough},
        {CDM_CONVERT351, printerName_.data(), &input, &output, 1, TRUE, ERROR_SUCCESS, 1},
        {99, printerName_.data(), nullptr, nullptr, none, TRUE, ERROR_SUCCESS, none},
    };
    for (const auto& one : cases) {
        // Puts the case's index in a failure message. The loop variable must stay a reference for
        // this, because a copy wouldn't lie within the array.
        SCOPED_TRACE(&one - cases);
        LONG size = one.size;
        // Clears the error of the case before. The call without a printer name is expected to fail
        // and still leave ERROR_SUCCESS, which could not be told otherwise.
        SetLastError(ERROR_SUCCESS);
        EXPECT_EQ(CALL(DrvConvertDevMode)(one.printer, one.input ? &one.input->dmPublic : nullptr,
                                          one.output ? &one.output->dmPublic : nullptr,
                                          one.size == none ? nullptr : &size, one.mode),
                  one.answer);
        if (!one.answer) {
            EXPECT_EQ(GetLastError(), one.error);
        }
        // Where a null pointer was passed, the local size has kept its -2, which is also what
        // needed holds.
        EXPECT_EQ(size, one.needed);
        // All cases share one output, and none of them may write to it, not even the two that
        // return TRUE.
        EXPECT_TRUE(output == DrvDevmode_S{});
    }
}

TEST_F(DevmodeTest, ApplicationsHearOfAFailure) {
    DrvDevmode_S input = defaultDevmode(printer_);
    DrvDevmode_S output{};
    constexpr DWORD both = DM_IN_BUFFER | DM_OUT_BUFFER;
    // A flag promises a buffer, and a null pointer in its place is a failure.
    EXPECT_EQ(documentProperties(printer_, nullptr, &output, both), -1);
    EXPECT_EQ(documentProperties(printer_, &input.dmPublic, nullptr, both), -1);
    EXPECT_EQ(documentProperties(printer_, nullptr, nullptr, DM_OUT_BUFFER), -1);
    // The size can be asked for without a printer, as programs do before they have a handle.
    EXPECT_EQ(documentProperties(nullptr, nullptr, nullptr, 0), LONG{drvDevmodeSize});
    // Without DM_OUT_BUFFER nothing has to be returned, so this succeeds even though the input is
    // null.
    EXPECT_EQ(documentProperties(printer_, nullptr, nullptr, DM_IN_BUFFER), IDOK);
    const HANDLE closed = openPrinter(printerName_);
    // The value of the handle is still there but no longer stands for an open printer, so the call
    // has to fail and leave output zeroed.
    ClosePrinter(closed);
    EXPECT_EQ(documentProperties(closed, nullptr, &output, DM_OUT_BUFFER), -1);
    EXPECT_TRUE(output == DrvDevmode_S{});
    EXPECT_EQ(CALL(DrvDocumentPropertySheets)(nullptr, 0), -1);
    // What went wrong before leaves no trace.
    EXPECT_TRUE(isSound(defaultDevmode(printer_)));
}

}  // namespace
