// Settings travel from the items into a DEVMODE and back.
#include <gmock/gmock.h>

#include <map>
#include <random>

#include "foundation/text/text_conversion.h"
#include "random_user.h"
#include "settings_fixture.h"

using Values = std::map<std::u16string, std::u16string>;

namespace {

class RoundTripTest : public SettingsTest, public testing::WithParamInterface<const WCHAR*> {
protected:
    static Values valuesOf(OpenedSettings& settings, const WideStrings& items) {
        Values values;
        for (const std::u16string& item : items)
            values[item] = settings.value(item.c_str());
        return values;
    }

    // A later change of another item may leave a value that nobody could set.
    static void dropInvalidValues(OpenedSettings& settings, Values& values) {
        std::erase_if(values, [&](const auto& value) {
            return !settings.getCapsDB()->SetItemCurrentValue(value.first.c_str(),
                                                              value.second.c_str(), 1);
        });
    }
};

}  // namespace

TEST_P(RoundTripTest, EverySettingComesBack) {
    setModel(printerName_, GetParam());
    const unsigned firstSeed = std::random_device()();
    for (unsigned seed = firstSeed; seed < firstSeed + 12; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        OpenedSettings settings = open();
        DrvDevmode_S devmode;
        ASSERT_TRUE(settings.validation().resetToDefault(&devmode));
        const WideStrings items = settings.devmodeItems();
        RandomUser(seed).changeSome(settings, items);
        Values expected = valuesOf(settings, items);
        ASSERT_TRUE(settings.validation().serialize());
        dropInvalidValues(settings, expected);
        // Derived from the paper's lengths when a DEVMODE is written.
        expected.erase(u"custompapersize_feeddirection");

        EXPECT_TRUE(isDriverDevmodeSize(&devmode.dmPublic));
        EXPECT_TRUE(verifyPublicDevmodeChecksum(&devmode));
        EXPECT_TRUE(verifyPrivateDevmodeChecksum(&devmode));
        OpenedSettings others = open();
        ASSERT_TRUE(others.validation().deserialize(&devmode.dmPublic, nullptr));
        for (const auto& [item, value] : expected)
            EXPECT_EQ(others.value(item.c_str()), value) << wideToUtf8(item);
        // The next ones meet a printer with settings of its own.
        if (seed % 4 == 0)
            setPrinterDevmode(printerName_, devmode.dmPublic);
        if (HasFailure())
            break;
    }
}
INSTANTIATE_TEST_SUITE_P(Models, RoundTripTest,
                         testing::Values(u"MORVA M 4520MF", u"MORVA P 3100", u"MORVA Sample"));
