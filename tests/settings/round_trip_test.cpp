// Settings travel from the items into a DEVMODE and back.
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <random>

#include "devmode/capabilities/item_values.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/driver_archive.h"
#include "settings_fixture.h"

using Values = std::map<std::u16string, std::u16string>;

namespace {

class RandomUser {
public:
    explicit RandomUser(unsigned seed) : random_(seed) {}

    // Changes some of the items, each to a value that the device allows at that moment.
    void changeSome(OpenedSettings& settings, WideStrings items) {
        std::ranges::shuffle(items, random_);
        items.resize(pick(items.size()) + 1);
        for (const std::u16string& name : items) {
            const CapsItem item = getCapsItem(settings.getCapsDB(), name.c_str());
            const std::u16string value = item && item->kindData ? valueFor(*item) : u"";
            if (!value.empty())
                settings.set(name.c_str(), value);
        }
    }

private:
    std::size_t pick(std::size_t count) { return random_() % count; }

    std::u16string valueFor(const CDB_Item_S& item) {
        if (isItemKind(item.kind, u"pickone")) {
            const WideStrings options = getPickOneElementNames(&item, true);
            return options.empty() ? u"" : options[pick(options.size())];
        }
        if (isItemKind(item.kind, u"range")) {
            const auto& range = *static_cast<const CDB_RangeInfo_S*>(item.kindData);
            return toWideNumber(range.minimum + pick(range.maximum - range.minimum + 1));
        }
        if (!isItemKind(item.kind, u"string"))
            return {};
        const auto& limits = *static_cast<const CDB_StringInfo_S*>(item.kindData);
        // Refused where the item wants other characters.
        const std::u16string_view alphabet = alphabets[pick(std::size(alphabets))];
        std::u16string text(std::min<std::size_t>(pick(limits.maximumLength + 1), 40), u' ');
        for (WCHAR& character : text)
            character = alphabet[pick(alphabet.size())];
        return text;
    }

    static constexpr std::u16string_view alphabets[] = {u"0123456789", u"abcXYZ789",
                                                        u"aZ \"\\/{}:;,\n\t\u00e4\u65e5"};
    std::mt19937 random_;
};

class RoundTripTest : public SettingsTest, public testing::WithParamInterface<const WCHAR*> {
protected:
    // The items that a DEVMODE carries.
    WideStrings storedItems(OpenedSettings& settings) {
        const auto storage = openDriverStorage(settings.environment());
        const Json::Value* const filter =
            storage->getReadOnly()->getDocument(u"metadata/config/", u"stream_filter");
        WideStrings items = getJsonStringArray(*filter, u".devmode");
        const WideStrings plugin = getJsonStringArray(*filter, u".plugin");
        items.insert(items.end(), plugin.begin(), plugin.end());
        return items;
    }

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
    setModel(GetParam());
    const unsigned firstSeed = std::random_device()();
    for (unsigned seed = firstSeed; seed < firstSeed + 12; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        OpenedSettings settings = open();
        DrvDevmode_S devmode;
        ASSERT_TRUE(settings.validation().resetToDefault(&devmode));
        const WideStrings items = storedItems(settings);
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
            setPrinterDevmode(devmode);
        if (HasFailure())
            break;
    }
}
INSTANTIATE_TEST_SUITE_P(Models, RoundTripTest,
                         testing::Values(u"MORVA M 4520MF", u"MORVA P 3100", u"MORVA Sample"));
