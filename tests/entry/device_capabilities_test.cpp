// Capabilities as programs ask for them, kept from one question to the next.
#include <winreg.h>

#include <gmock/gmock.h>
#include <platform/control.h>

#include <algorithm>
#include <filesystem>

#include "foundation/storage/registry.h"
#include "printer_interface_fixture.h"
#include "support/opened_settings.h"

using testing::Each;

namespace {

// MAXDWORD is the DWORD form of -1, the value for a capability without an answer. It differs from
// 0, which can be a real answer.
constexpr DWORD noAnswer = MAXDWORD;

class DeviceCapabilitiesTest : public PrinterInterfaceTest {
protected:
    // Without an output only the number comes back. No buffer size is passed along, so a caller
    // has to ask for the count first and make the buffer from it.
    DWORD ask(WORD index, void* output = nullptr, DEVMODEW* devmode = nullptr) {
        return CALL(DrvDeviceCapabilities)(printer_, printerName_.data(), index, output, devmode);
    }
    // The spooler's cache event makes the driver work its answers out anew. Tests send it after
    // changes that kept answers don't follow by themselves, such as a newly written PDL value.
    void refresh() {
        EXPECT_TRUE(CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_CACHE_REFRESH, 0, 0));
    }
};

TEST_F(DeviceCapabilitiesTest, AnswersFollowTheModel) {
    const DWORD paperCount = ask(DC_PAPERS);
    std::vector<WORD> papers(paperCount);
    ASSERT_EQ(ask(DC_PAPERS, papers.data()), paperCount);
    EXPECT_NE(std::ranges::find(papers, WORD{DMPAPER_A3}), papers.end());
    const DWORD rate = ask(DC_PRINTRATEPPM);

    // However the printer came by its new model.
    setModel(printerName_, u"MORVA P 3100");
    // There is no refresh() before this question, so the new model alone has to put an end to the
    // kept answers.
    EXPECT_LT(ask(DC_PAPERS), paperCount);
    EXPECT_NE(ask(DC_PRINTRATEPPM), rate);
    setModel(printerName_, u"MORVA M 4520MF");
    std::vector<WORD> again(paperCount);
    EXPECT_EQ(ask(DC_PAPERS), paperCount);
    EXPECT_EQ(ask(DC_PAPERS, again.data()), paperCount);
    // Back on the first model the list must have the same papers in the same order, as the vectors
    // are compared element by element.
    EXPECT_EQ(again, papers);
}

// A program may work them out while the printer changes, and store them after that.
TEST_F(DeviceCapabilitiesTest, AnswersFromBeforeAChangeAreNotTold) {
    namespace fs = std::filesystem;
    // This name becomes the folder in the cache path below, so it has to be set before the first
    // answers are stored.
    setDirectory(printerName_, u"office");
    refresh();
    const DWORD trayCount = ask(DC_BINS);
    // The last part has to match the name on disk letter for letter, for fs::copy throws when its
    // source doesn't exist.
    const fs::path cache = rootFolder() + "/c/ProgramData/MORVA_DRV/Lumbex Printer Driver/office/" +
                           "FileCache@DrvDeviceCapabilites";
    const fs::path late = rootFolder() + "/late";
    fs::copy(cache, late);

    OpenedSettings settings(module_, printerName_, anyCall);
    settings.validation().useRegistoryStream();
    ASSERT_TRUE(settings.set(u"acc_tray3", u"on"));
    ASSERT_TRUE(settings.validation().serialize());
    refresh();
    // The old answers go back only after the change and the refresh, as from a program that was
    // slow to store them. They still hold trayCount, so a result of trayCount + 1 shows that they
    // were passed over.
    fs::copy(late, cache, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
    EXPECT_EQ(ask(DC_BINS), trayCount + 1);
}

TEST_F(DeviceCapabilitiesTest, WhatBelongsToOneDocumentIsToldToItAlone) {
    const DWORD version = ask(DC_DRIVER);
    DrvDevmode_S devmode = defaultDevmode(printer_);
    // The number is made up and stands in this document alone, so an answer of 0x777 can only have
    // come from it.
    devmode.dmPublic.dmDriverVersion = 0x777;
    WORD unused;
    EXPECT_EQ(ask(DC_DRIVER, &unused, &devmode.dmPublic), 0x777u);
    EXPECT_EQ(ask(DC_DRIVER), version);
}

TEST_F(DeviceCapabilitiesTest, NoDocumentShapesTheAnswersToOthers) {
    OpenedSettings settings(module_, printerName_, anyCall);
    DrvDevmode_S unzoomed;
    ASSERT_TRUE(settings.validation().resetToDefault(&unzoomed));
    ASSERT_TRUE(settings.set(u"applicationzoom", u"off"));
    ASSERT_TRUE(settings.validation().serialize());
    refresh();
    WORD unused;
    EXPECT_FALSE(ask(DC_FIELDS, &unused, &unzoomed.dmPublic) & DM_SCALE);
    // The result doesn't matter. The question stands right before the one without a document,
    // where an answer kept from this one would show as a missing DM_SCALE.
    ask(DC_FIELDS, nullptr, &unzoomed.dmPublic);
    EXPECT_TRUE(ask(DC_FIELDS) & DM_SCALE);
}

TEST_F(DeviceCapabilitiesTest, GroupPoliciesHoldForTheirUserAlone) {
    const std::u16string policies = u"Software\\Policies\\Morva\\MORVA_DRV";
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setDword(u"DriverType", 2, u"common_scope");
    // The user is set before the policies are written, because HKEY_CURRENT_USER leads to the data
    // of whoever is current.
    platform::setProcessUser(u"managed");
    writeRegistryDword(HKEY_CURRENT_USER, policies, u"Settings", 1);
    writeRegistryString(HKEY_CURRENT_USER, policies + u"\\Settings", u"applicationzoom", u"off");
    EXPECT_FALSE(ask(DC_FIELDS) & DM_SCALE);
    platform::setProcessUser(u"free");
    EXPECT_TRUE(ask(DC_FIELDS) & DM_SCALE);
    // Going back to the first user shows that the answers for u"free" haven't replaced those for
    // u"managed".
    platform::setProcessUser(u"managed");
    EXPECT_FALSE(ask(DC_FIELDS) & DM_SCALE);
}

// They can't write the printer's data, where the answers begin.
TEST_F(DeviceCapabilitiesTest, AnswersAreKeptForOrdinaryUsersToo) {
    setDirectory(printerName_, u"office");
    platform::setProcessUser(u"guest");
    platform::setLimitedUsers({u"guest"});
    // The fixture's handle was opened before the user changed. Opened anew, it belongs to the
    // limited guest.
    ClosePrinter(printer_);
    ASSERT_TRUE(OpenPrinterW(printerName_.c_str(), &printer_, nullptr));
    ask(DC_PAPERS);
    EXPECT_EQ(ask(DC_PERSONALITY), noAnswer);
    platform::setLimitedUsers({});
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setStringValue(u"PDL", u"PCLXL", u"common_scope");
    // The value written above would give an answer if it were read now, so noAnswer proves that
    // the guest's earlier result was kept.
    EXPECT_EQ(ask(DC_PERSONALITY), noAnswer);
}

TEST_F(DeviceCapabilitiesTest, EachUserReadsTheirOwnLanguage) {
    const auto trays = [&] {
        // Each bin name takes a field of 24 characters, so three trays need 72. The fields are
        // compared whole, with what follows each name.
        std::vector<WCHAR> names(ask(DC_BINNAMES) * 24);
        ask(DC_BINNAMES, names.data());
        return std::u16string(names.begin(), names.end());
    };
    const std::u16string english = trays();
    // 0x0407 is German and 0x0409 English. Each language is asked for again later, so a kept
    // answer in the wrong one would show.
    platform::setUserInterfaceLanguage(0x0407);
    const std::u16string german = trays();
    EXPECT_NE(german, english);
    EXPECT_EQ(trays(), german);
    platform::setUserInterfaceLanguage(0x0409);
    EXPECT_EQ(trays(), english);
}

TEST_F(DeviceCapabilitiesTest, AnUpgradedDriverAnswersAnew) {
    DRIVER_UPGRADE_INFO_1W upgrade{};
    upgrade.pPrinterName = printerName_.data();
    const auto initialise = [&] {
        EXPECT_TRUE(CALL(DrvUpgradePrinter)(1, reinterpret_cast<BYTE*>(&upgrade)));
    };
    initialise();
    const DWORD paperCount = ask(DC_PAPERS);
    setModel(printerName_, u"MORVA P 3100");
    // The second upgrade follows the change of model, and the longer paper list kept since the
    // first must not outlive it.
    initialise();
    EXPECT_LT(ask(DC_PAPERS), paperCount);
}

TEST_F(DeviceCapabilitiesTest, WhatHasNoAnswerIsRememberedToo) {
    ask(DC_PAPERS);
    EXPECT_EQ(ask(DC_PERSONALITY), noAnswer);
    PrinterDataStore(PrinterHandle::create(printerName_.c_str(), 1, 0).get(), nullptr)
        .setStringValue(u"PDL", u"PCLXL", u"common_scope");
    // Nothing has refreshed the answers since PDL was written, so the remembered lack of an answer
    // still holds. After refresh() the one language is counted.
    EXPECT_EQ(ask(DC_PERSONALITY), noAnswer);
    refresh();
    EXPECT_EQ(ask(DC_PERSONALITY), 1u);
}

// Programs make the buffer for all lists about papers once they know how many there are.
TEST_F(DeviceCapabilitiesTest, NothingIsWrittenBehindTheBuffer) {
    setModel(printerName_, u"MORVA P 3100");
    const DWORD paperCount = ask(DC_PAPERS);
    const HANDLE other = openPrinter(otherPrinterName_);
    // The other printer has more papers. Its count, told in between, must not become the limit for
    // the lists of this one.
    EXPECT_GT(CALL(DrvDeviceCapabilities)(other, nullptr, DC_PAPERS, nullptr, nullptr), paperCount);
    ClosePrinter(other);
    setModel(printerName_, u"MORVA M 4520MF");
    refresh();
    for (const auto& [index, elementSize] :
         {std::pair(DC_PAPERS, 2), {DC_PAPERNAMES, 128}, {DC_PAPERSIZE, 8}}) {
        // The buffer has room for the count told before the change, and one more element filled
        // with 0xCD as a guard. For paper names an element is 64 characters, or 128 bytes, so a
        // single name too many would overwrite the guard.
        std::vector<BYTE> buffer((paperCount + 1) * static_cast<DWORD>(elementSize), 0xCD);
        EXPECT_EQ(ask(index, buffer.data()), paperCount);
        EXPECT_THAT(std::vector<BYTE>(buffer.end() - elementSize, buffer.end()), Each(0xCD));
    }
    // A question without a buffer tells the new, greater count, after which a program can make a
    // larger buffer.
    EXPECT_GT(ask(DC_PAPERS), paperCount);
}

TEST_F(DeviceCapabilitiesTest, HostileArguments) {
    const auto call = CALL(DrvDeviceCapabilities);
    const DWORD paperCount = ask(DC_PAPERS);
    for (const WORD index : {0, 36, 0x7F, 0x81, 0x84, 0x85, 0xFFFF})
        EXPECT_EQ(ask(index), noAnswer) << index;
    EXPECT_EQ(call(nullptr, printerName_.data(), DC_PAPERS, nullptr, nullptr), noAnswer);
    EXPECT_EQ(call(reinterpret_cast<HANDLE>(0x1234), nullptr, DC_PAPERS, nullptr, nullptr),
              noAnswer);
    // A valid handle is enough without a name, while the calls above show that a name doesn't make
    // up for a missing handle.
    EXPECT_EQ(call(printer_, nullptr, DC_PAPERS, nullptr, nullptr), paperCount);

    DrvDevmode_S devmode = defaultDevmode(printer_);
    std::ranges::fill(devmode.core, BYTE{0xFF});
    // Without this the count could come from the answers kept since the first question, and the
    // damaged document would never be looked at.
    refresh();
    EXPECT_EQ(ask(DC_PAPERS, nullptr, &devmode.dmPublic), paperCount);
    DEVMODEW empty{};
    refresh();
    EXPECT_EQ(ask(DC_PAPERS, nullptr, &empty), paperCount);
}

}  // namespace
