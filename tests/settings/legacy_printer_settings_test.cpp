// Device settings that a former generation of the driver left in the printer's data.
#include "devmode/legacy/legacy_printer_settings.h"

#include <cstring>

#include "settings_fixture.h"

namespace {

struct Block {
    Bytes bytes;

    // Copies bytes, so the offset needs no alignment. It isn't checked: offset plus the value's
    // size must lie within bytes.
    template <class Value>
    void set(std::size_t offset, Value value) {
        std::memcpy(bytes.data() + offset, &value, sizeof value);
    }
};

class LegacyPrinterSettingsTest : public SettingsTest {
protected:
    // Runs the whole takeover. The mark is removed whatever apply() returned, and the result tells
    // only of apply().
    bool apply(OpenedSettings& settings) {
        const auto translator = Encrypt::create(module_);
        LegacyPrinterSettings legacy(settings.environment(), *translator);
        const bool applied = legacy.apply(settings.getCapsDB());
        legacy.removeMark();
        return applied;
    }
    PrinterDataStore data() { return {ownPrinter_.get(), nullptr}; }

    // A handle of the test's own, opened with access 1, as the stores from data() write through
    // it. They borrow it, so it has to outlive them.
    std::unique_ptr<PrinterHandle> ownPrinter_ = PrinterHandle::create(printerName_.c_str(), 1, 0);
};

TEST_F(LegacyPrinterSettingsTest, BothBlocksOfTheFirstGenerationArrive) {
    for (const std::size_t size : {std::size_t{6240}, std::size_t{6244}}) {
        SCOPED_TRACE(size);
        // The longer block has four more bytes ahead of this field: it is at 2124 in the one of
        // 6240 bytes and at 2128 in the one of 6244.
        const std::size_t shift = size - 6240;
        Block block{Bytes(size)};
        block.set<DWORD>(2124 + shift, 1);  // user authentication
        block.bytes[0] = 1;
        data().setStringValue(u"UI_SECONDARY_DLL_NAME", u"old.dll", u"");
        data().setStringValue(u"UI_PRINTER_MODEL_NAME", u"MORVA M 4520MF", u"");
        data().setBytes(u"PrinterData", block.bytes, u"");
        // Another model than the old data names, so the name checked below can only have come from
        // that data.
        setModel(printerName_, u"MORVA Sample");

        OpenedSettings settings = open();
        EXPECT_TRUE(apply(settings));
        EXPECT_EQ(std::u16string(settings.getCapsDB()->GetModelName()), u"MORVA M 4520MF");
        EXPECT_EQ(settings.value(u"userauthentication"), u"on");
        // Byte 0 is 1 in both blocks, but only the shorter one may turn this on.
        EXPECT_EQ(settings.value(u"updatewithbidi_devprop"), size == 6240 ? u"on" : u"off");
        // Once.
        EXPECT_FALSE(data().hasValue(u"UI_SECONDARY_DLL_NAME", u""));
        // The second run still succeeds but must not bring the old "on" back over the user's
        // change.
        settings.set(u"userauthentication", u"off");
        EXPECT_TRUE(apply(settings));
        EXPECT_EQ(settings.value(u"userauthentication"), u"off");
    }
    // A block of neither known size converts to nothing.
    EXPECT_TRUE(convertLegacyPrinterData(Bytes(6000)).empty());
}

TEST_F(LegacyPrinterSettingsTest, TheSecondGenerationToldTheModelInItsOwnWay) {
    // Stored below as 14 plain bytes, one for each character and with no terminating zero, unlike
    // the wide strings of the first generation.
    const std::string_view model = "MORVA M 4520MF";
    data().setDword(u"DevUiHideFlags", 0, u"");
    data().setDword(u"AutoConfigEnabled", 0, u"");
    for (const auto* const name : {u"TM_CurrentDispModel", u"TM_CurrentSelModel"})
        data().setBytes(name, {model.begin(), model.end()}, u"");
    setModel(printerName_, u"MORVA Sample");
    OpenedSettings settings = open();
    EXPECT_TRUE(apply(settings));
    EXPECT_EQ(std::u16string(settings.getCapsDB()->GetModelName()), u"MORVA M 4520MF");
    EXPECT_EQ(settings.value(u"updatewithbidi_devprop"), u"off");
    EXPECT_FALSE(data().hasValue(u"DevUiHideFlags", u""));
}

}  // namespace
