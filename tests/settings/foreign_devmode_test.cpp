// What callers hand in that the driver hasn't made, or that is no longer as it was made.
#include <gmock/gmock.h>

#include <cstring>

#include "foundation/storage/compressed_blob.h"
#include "foundation/text/strings.h"
#include "settings_fixture.h"
#include "support/damaged_input.h"

namespace {

// A devmode of public fields only: dmDriverExtra stays 0, so nothing private follows them. Its
// driver version, 7, differs from the 256 that a converted one must carry.
DEVMODEW makeForeignDevmode() {
    DEVMODEW devmode{};
    devmode.dmSpecVersion = DM_SPECVERSION;
    devmode.dmDriverVersion = 7;
    devmode.dmSize = sizeof devmode;
    // Names the paper but neither its width nor its length, so a conversion has to derive those
    // from the paper size.
    devmode.dmFields = DM_ORIENTATION | DM_PAPERSIZE | DM_SCALE | DM_COPIES | DM_DEFAULTSOURCE |
                       DM_PRINTQUALITY | DM_YRESOLUTION | DM_DUPLEX;
    devmode.dmOrientation = DMORIENT_LANDSCAPE;
    devmode.dmPaperSize = DMPAPER_A5;
    devmode.dmScale = 70;
    devmode.dmCopies = 12;
    devmode.dmDefaultSource = DMBIN_MANUAL;
    devmode.dmPrintQuality = devmode.dmYResolution = 300;
    devmode.dmDuplex = DMDUP_HORIZONTAL;
    return devmode;
}

void checkForeignFields(const DEVMODEW& devmode) {
    EXPECT_EQ(devmode.dmOrientation, DMORIENT_LANDSCAPE);
    EXPECT_EQ(devmode.dmPaperSize, DMPAPER_A5);
    // In tenths of a millimetre: A5 is 148 mm wide. The caller gave no width, so this one comes
    // from the paper.
    EXPECT_EQ(devmode.dmPaperWidth, 1480);
    EXPECT_EQ(devmode.dmScale, 70);
    EXPECT_EQ(devmode.dmCopies, 12);
    EXPECT_EQ(devmode.dmDefaultSource, DMBIN_MANUAL);
    EXPECT_EQ(devmode.dmPrintQuality, 300);
    EXPECT_EQ(devmode.dmDuplex, DMDUP_HORIZONTAL);
    EXPECT_EQ(devmode.dmDriverVersion, 256);
}

}  // namespace

using ForeignDevmodeTest = SettingsTest;

TEST_F(ForeignDevmodeTest, KeepsItsPublicFields) {
    const DEVMODEW foreign = makeForeignDevmode();
    DrvDevmode_S devmode;
    // The first round runs without a default of the printer and stores one at its end, so the
    // second round converts the same input with that default in place. Both have to give the same
    // public fields.
    for (const bool printerHasDefault : {false, true}) {
        SCOPED_TRACE(printerHasDefault);
        OpenedSettings settings = open(conversionCall);
        ASSERT_TRUE(settings.validation().convert(&foreign, &devmode));
        checkForeignFields(devmode.dmPublic);
        EXPECT_EQ(settings.value(u"documentsize"), u"a5");
        EXPECT_EQ(settings.value(u"duplex"), u"shortedgetoporleft");

        // The default has other settings, which the fields replace.
        OpenedSettings others = open();
        // Also makes devmode the place that serialize() writes to below, which is why the stored
        // default holds the two changed settings.
        ASSERT_TRUE(others.validation().resetToDefault(&devmode));
        others.set(u"copies", u"5");
        others.set(u"tonersaving", u"on");
        ASSERT_TRUE(others.validation().serialize());
        setPrinterDevmode(printerName_, devmode.dmPublic);
    }
    // Opened after the loop, so the stored default counts. The foreign fields say nothing about
    // toner saving, so its "on" can come only from there.
    OpenedSettings settings = open();
    ASSERT_TRUE(settings.validation().deserialize(&foreign, nullptr));
    EXPECT_EQ(settings.value(u"tonersaving"), u"on");
}

TEST_F(ForeignDevmodeTest, LeavesWhatItDoesNotName) {
    DEVMODEW foreign = makeForeignDevmode();
    foreign.dmFields = DM_COPIES;
    // Zero is no valid value for either field. As their bits are missing from dmFields, the zeros
    // must not be looked at, and duplex keeps its default.
    foreign.dmDuplex = foreign.dmOrientation = 0;
    OpenedSettings settings = open();
    ASSERT_TRUE(settings.validation().deserialize(&foreign, nullptr));
    EXPECT_EQ(settings.value(u"copies"), u"12");
    EXPECT_EQ(settings.value(u"duplex"), u"longedgeleftortop");

    // The driver's own has settings beside the fields.
    DrvDevmode_S own, output;
    ASSERT_TRUE(settings.validation().resetToDefault(&own));
    // Only the orientation is named. The A3 and the 9 copies below are set without their bits, so
    // the output has to keep what the driver's own settings say, such as 1 copy.
    own.dmPublic.dmFields = DM_ORIENTATION;
    own.dmPublic.dmOrientation = DMORIENT_LANDSCAPE;
    own.dmPublic.dmPaperSize = DMPAPER_A3;
    own.dmPublic.dmCopies = 9;
    ASSERT_TRUE(settings.validation().convert(&own.dmPublic, &output));
    EXPECT_EQ(output.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
    EXPECT_NE(output.dmPublic.dmPaperSize, DMPAPER_A3);
    EXPECT_EQ(output.dmPublic.dmCopies, 1);

    // What neither of them names is the model's own.
    const Bytes stream = makeStream({{u"tonersaving", u"on"}});
    // The rest of the core is cleared, so that nothing of the former, longer settings remains
    // behind the new stream. Signing comes last, because the checksum has to match the changed
    // core.
    std::ranges::fill(std::ranges::copy(stream, own.core).out, std::end(own.core), 0);
    signDevmode(own);
    ASSERT_TRUE(settings.validation().convert(&own.dmPublic, &output));
    EXPECT_EQ(settings.value(u"tonersaving"), u"on");
    EXPECT_EQ(settings.value(u"documentsize"), u"letter");
    // Letter is 215.9 mm wide, given in tenths of a millimetre.
    EXPECT_EQ(output.dmPublic.dmPaperWidth, 2159);
}

TEST_F(ForeignDevmodeTest, ThePublicFieldsTellThePaperThatIsPrintedOn) {
    constexpr DWORD lengths = DM_PAPERLENGTH | DM_PAPERWIDTH;
    constexpr SHORT letter = 1;
    // Sizes are in tenths of a millimetre. A custom 1235 by 2347 passes unchanged, while 9000 by
    // 9000 becomes 2100 by 2970. On the P 3100 only the width of 3000 by 2000 is cut, to 2100.
    // Lengths close to a known paper become that paper: 2099 by 2970 is A4. A size whose bit is
    // missing is ignored, so the A5 beside 2000 by 2500 gives a custom paper. A named A4 wins over
    // the lengths of an A3, and with no paper bit at all the model's letter stays.
    const struct {
        const WCHAR* model;
        DWORD fields;
        SHORT size, width, length;
        SHORT expectedSize, expectedWidth, expectedLength;
    } cases[] = {
        {u"MORVA M 4520MF", lengths | DM_PAPERSIZE, DMPAPER_USER, 1235, 2347, DMPAPER_USER, 1235,
         2347},
        {u"MORVA M 4520MF", lengths | DM_PAPERSIZE, DMPAPER_USER, 9000, 9000, DMPAPER_USER, 2100,
         2970},
        {u"MORVA P 3100", lengths | DM_PAPERSIZE, DMPAPER_USER, 3000, 2000, DMPAPER_USER, 2100,
         2000},
        {u"MORVA M 4520MF", lengths, 0, 2970, 4200, DMPAPER_A3, 2970, 4200},
        {u"MORVA M 4520MF", lengths | DM_PAPERSIZE, 0, 2099, 2970, DMPAPER_A4, 2100, 2970},
        {u"MORVA M 4520MF", lengths, DMPAPER_A5, 2000, 2500, DMPAPER_USER, 2000, 2500},
        // Left over from the paper before.
        {u"MORVA M 4520MF", lengths | DM_PAPERSIZE, DMPAPER_A4, 2970, 4200, DMPAPER_A4, 2100, 2970},
        {u"MORVA M 4520MF", DM_ORIENTATION, DMPAPER_A3, 2970, 4200, letter, 2159, 2794},
    };
    for (const auto& one : cases) {
        // The row's index. It works because the loop takes the rows by reference.
        SCOPED_TRACE(&one - cases);
        // Comes before open(), so that the settings are opened for this row's model.
        setModel(printerName_, one.model);
        DEVMODEW foreign = makeForeignDevmode();
        foreign.dmFields = one.fields;
        foreign.dmPaperSize = one.size;
        foreign.dmPaperWidth = one.width;
        foreign.dmPaperLength = one.length;
        OpenedSettings settings = open(conversionCall);
        DrvDevmode_S devmode;
        ASSERT_TRUE(settings.validation().convert(&foreign, &devmode));
        EXPECT_EQ(devmode.dmPublic.dmPaperSize, one.expectedSize);
        EXPECT_EQ(devmode.dmPublic.dmPaperWidth, one.expectedWidth);
        EXPECT_EQ(devmode.dmPublic.dmPaperLength, one.expectedLength);
        if (one.expectedSize == DMPAPER_USER) {
            // The option holds the same number as the public field, such as 1235, in spite of the
            // "mm" in its name.
            EXPECT_EQ(settings.value(u"custompapersize_width_mm"), toWideNumber(one.expectedWidth));
            EXPECT_EQ(settings.value(u"custompapersize_length_mm"),
                      toWideNumber(one.expectedLength));
        }
        // Nobody named them.
        EXPECT_EQ(devmode.dmPublic.dmCopies, 1);
        EXPECT_EQ(devmode.dmPublic.dmCollate, DMCOLLATE_TRUE);
        // A program that changes its document again meets the same.
        DrvDevmode_S again;
        // Converts the output once more with freshly opened settings. All bytes are compared, the
        // private part included, so a conversion must not write anything that varies from call to
        // call.
        ASSERT_TRUE(open(conversionCall).validation().convert(&devmode.dmPublic, &again));
        EXPECT_EQ(std::memcmp(&again, &devmode, sizeof again), 0);
    }
}

// A caller's buffer ends where its sizes say.
class DamagedDevmodeTest : public SettingsTest {
protected:
    // Converts one damaged input and accepts two outcomes: an output with the right size and
    // checksum, or a refusal that leaves the output's dmSize at 0.
    void read(const std::vector<BYTE>& bad) {
        constexpr std::size_t header = offsetof(DEVMODEW, dmFields);
        std::vector<BYTE> bytes = bad;
        // The two sizes must be readable before they can be believed. An input of 10 bytes grows
        // to the 72 before dmFields, filled with zeros, so both sizes read 0 and it stays at 72.
        bytes.resize(std::max(bytes.size(), header));
        const auto sizes = reinterpret_cast<const DEVMODEW*>(bytes.data());
        // Cut or extended to what the sizes claim, so that reading past them leaves the vector.
        // Resizing may move the bytes, which is why input is taken from data() anew below.
        bytes.resize(std::max<std::size_t>(header, sizes->dmSize + sizes->dmDriverExtra));
        bytes.shrink_to_fit();

        // Cleared first, as the refusal is recognised by a dmSize that is still 0.
        DrvDevmode_S output{};
        const auto input = reinterpret_cast<const DEVMODEW*>(bytes.data());
        if (settings_.validation().convert(input, &output)) {
            EXPECT_TRUE(isDriverDevmodeSize(&output.dmPublic));
            EXPECT_TRUE(verifyPrivateDevmodeChecksum(&output));
        } else {
            EXPECT_EQ(output.dmPublic.dmSize, 0);
        }
    }

    static std::vector<BYTE> bytesOf(const DrvDevmode_S& devmode) {
        const auto* const bytes = reinterpret_cast<const BYTE*>(&devmode);
        return {bytes, bytes + sizeof devmode};
    }

    // Shared by all damaged inputs of a test, so what one of them leaves behind is there when the
    // next is read.
    OpenedSettings settings_ = open(conversionCall);
};

TEST_F(DamagedDevmodeTest, IsRefusedOrRepaired) {
    DrvDevmode_S good;
    ASSERT_TRUE(settings_.validation().resetToDefault(&good));
    // Damage without a new signature, anywhere in the public or private part.
    feedDamaged(bytesOf(good), [&](const auto& bad) { read(bad); });

    // Damage that its author has signed.
    feedDamaged({std::begin(good.core), std::end(good.core)}, [&](const auto& bad) {
        DrvDevmode_S devmode = good;
        // A damaged core may be shorter or longer than the field. A shorter one leaves the good
        // bytes behind it, a longer one is cut.
        std::copy_n(bad.begin(), std::min(bad.size(), sizeof devmode.core), devmode.core);
        signDevmode(devmode);
        read(bytesOf(devmode));
    });
    Bytes text;
    // Damages the settings' text before it is compressed again. The stream then unpacks without
    // error, and the damage reaches the code that reads the text.
    ASSERT_TRUE(uncompressBuffer({std::begin(good.core), std::end(good.core)}, text));
    feedDamaged(text, [&](const auto& bad) {
        Bytes stream;
        ASSERT_TRUE(compressBuffer(bad, stream));
        DrvDevmode_S devmode = good;
        std::copy_n(stream.begin(), std::min(stream.size(), sizeof devmode.core), devmode.core);
        signDevmode(devmode);
        read(bytesOf(devmode));
    });
}

TEST_F(DamagedDevmodeTest, UnreadableSettingsChangeNothing) {
    DrvDevmode_S devmode;
    ASSERT_TRUE(settings_.validation().resetToDefault(&devmode));
    // Packs any text as a stream, whether or not it makes sense as settings.
    const auto stored = [](const std::string& text) {
        Bytes stream;
        compressBuffer(Bytes(text.begin(), text.end()), stream);
        return stream;
    };
    Bytes claimsGigabytes = stored("{}");
    claimsGigabytes[3] = 0xff;
    ASSERT_TRUE(settings_.set(u"tonersaving", u"on"));
    // Besides the changed byte: brackets nested 100000 deep, a value the option doesn't know, and
    // an array where an object belongs.
    for (const Bytes& stream :
         {claimsGigabytes, stored(std::string(100000, '[')), stored(R"({"tonersaving":"maybe"})"),
          stored(R"(["tonersaving"])")}) {
        Deserialize(settings_.getCapsDB()).applyStream(stream);
        EXPECT_EQ(settings_.value(u"tonersaving"), u"on");
        std::ranges::fill(std::ranges::copy(stream, devmode.core).out, std::end(devmode.core), 0);
        signDevmode(devmode);
        // The same stream inside a signed devmode: its settings can't be used, but the devmode as
        // a whole is still accepted.
        EXPECT_TRUE(open().validation().deserialize(&devmode.dmPublic, nullptr));
    }
}
