#include "devmode/record/validation.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>
#include <random>

#include "devmode/databases/device_db.h"
#include "foundation/storage/printer_data_store.h"
#include "services/driver_archive.h"
#include "settings_fixture.h"
#include "support/fake_caps_db.h"

class ValidationTest : public SettingsTest {
protected:
    ValidationTest() { EXPECT_TRUE(settings_.validation().resetToDefault(&devmode_)); }

    OpenedSettings settings_ = open();
    DrvDevmode_S devmode_;
};

TEST_F(ValidationTest, PublicFieldsTellTheItems) {
    const struct {
        std::vector<std::pair<const WCHAR*, const WCHAR*>> items;
        SHORT DEVMODEW::*field;
        SHORT value;
    } cases[] = {
        {{{u"orientation", u"landscape"}}, &DEVMODEW::dmOrientation, DMORIENT_LANDSCAPE},
        {{{u"documentsize", u"a3"}}, &DEVMODEW::dmPaperSize, DMPAPER_A3},
        {{{u"documentsize", u"a3"}}, &DEVMODEW::dmPaperLength, 4200},
        {{{u"documentsize", u"custompapersize"}, {u"custompapersize_width_mm", u"1234"}},
         &DEVMODEW::dmPaperWidth,
         1234},
        {{{u"copies", u"17"}}, &DEVMODEW::dmCopies, 17},
        {{{u"applicationzoomvalue", u"50"}}, &DEVMODEW::dmScale, 50},
        {{{u"applicationzoomvalue", u"50"}, {u"applicationzoom", u"off"}}, &DEVMODEW::dmScale, 100},
        {{{u"standardpages_inputtray", u"tray2"}}, &DEVMODEW::dmDefaultSource, DMBIN_MIDDLE},
        {{{u"slipsheet", u"on"}}, &DEVMODEW::dmDefaultSource, DMBIN_MANUAL},
        {{{u"resolution", u"1200"}}, &DEVMODEW::dmPrintQuality, 1200},
        {{{u"duplex", u"shortedgetoporleft"}}, &DEVMODEW::dmDuplex, DMDUP_HORIZONTAL},
        {{{u"duplex", u"off"}}, &DEVMODEW::dmDuplex, DMDUP_SIMPLEX},
    };
    for (const auto& [items, field, expected] : cases) {
        DrvDevmode_S changed;
        ASSERT_TRUE(settings_.validation().deserialize(&devmode_.dmPublic, &changed));
        for (const auto& [item, value] : items)
            ASSERT_TRUE(settings_.set(item, value));
        ASSERT_TRUE(settings_.validation().serialize());
        EXPECT_EQ(changed.dmPublic.*field, expected) << testing::PrintToString(items.back());
    }
}

// Each is allowed only once the other has changed.
TEST_F(ValidationTest, PublicFieldsTakeEffectTogether) {
    const DWORD plain = devmode_.dmPublic.dmMediaType;
    ASSERT_TRUE(settings_.set(u"standardpages_mediatype", u"labels"));
    ASSERT_TRUE(settings_.validation().serialize());
    ASSERT_EQ(devmode_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    devmode_.dmPublic.dmMediaType = plain;
    devmode_.dmPublic.dmDuplex = DMDUP_VERTICAL;
    devmode_.dmPublic.dmFields |= DM_DUPLEX;
    for (const WORD extra : {drvDevmodeExtra, WORD(0)}) {
        SCOPED_TRACE(extra);
        devmode_.dmPublic.dmDriverExtra = extra;
        DrvDevmode_S output;
        ASSERT_TRUE(settings_.validation().convert(&devmode_.dmPublic, &output));
        EXPECT_EQ(output.dmPublic.dmDuplex, DMDUP_VERTICAL);
        EXPECT_EQ(output.dmPublic.dmMediaType, plain);
    }
}

TEST_F(ValidationTest, SheetsAreBoundAtTheEdgeThatTheReaderSees) {
    setModel(printerName_, u"MORVA P 3100");
    OpenedSettings settings = open();
    DrvDevmode_S devmode;
    ASSERT_TRUE(settings.validation().resetToDefault(&devmode));
    const struct {
        const WCHAR* duplex;
        const WCHAR* layout;
        const WCHAR* orientation;
        SHORT expected;
    } cases[] = {
        {u"opentoleft", u"1pagepersheet", u"portrait", DMDUP_VERTICAL},
        {u"opentoleft", u"1pagepersheet", u"landscape", DMDUP_HORIZONTAL},
        {u"opentoleft", u"2pagespersheet", u"portrait", DMDUP_HORIZONTAL},
        {u"opentotop", u"4pagespersheet", u"landscape", DMDUP_VERTICAL},
        {u"opentotop", u"2pagespersheet", u"landscape", DMDUP_HORIZONTAL},
    };
    for (const auto& [duplex, layout, orientation, expected] : cases) {
        settings.set(u"duplex", duplex);
        settings.set(u"layout", layout);
        settings.set(u"orientation", orientation);
        ASSERT_TRUE(settings.validation().serialize());
        EXPECT_EQ(devmode.dmPublic.dmDuplex, expected);
    }
}

TEST_F(ValidationTest, AStreamThatIsTooLongLeavesTheOldOneWhole) {
    const std::pair<DevmodeArea, std::size_t> areas[] = {
        {DevmodeArea::Core, sizeof devmode_.core}, {DevmodeArea::Plugin, sizeof devmode_.plugin}};
    const auto devmode =
        DriverDevmode::create(settings_.environment(), printerName_, &settings_, nullptr);
    devmode->setupDevmode(&devmode_.dmPublic, nullptr);
    for (const auto& [area, size] : areas) {
        const Bytes before = devmode->readStream(area);
        EXPECT_FALSE(devmode->writeStream(area, Bytes(size, 1)));
        EXPECT_EQ(devmode->readStream(area), before);
        EXPECT_TRUE(devmode->writeStream(area, Bytes(size - 1, 1)));
    }
}

class OneItemSettings : public OpenedSettings {
public:
    using OpenedSettings::OpenedSettings;
    CapsDBIF* getCapsDB() override { return &capsDB_; }
    void setValue(const std::u16string& value) { capsDB_.values[u"shortcut_current"] = value; }

private:
    struct OneItemCapsDB : FakeCapsDB {
        const CDB_Name_S* GetFeatureNameList() override { return &names_; }
        const CDB_Name_S* GetAttributeNameList() override { return &names_; }

        std::u16string name_ = u"shortcut_current";
        CDB_Name_S names_{cdbTag("NAME"), nullptr, name_.data()};
    } capsDB_;
};

TEST_F(ValidationTest, AFailedWritingLeavesTheCallersDevmodeAlone) {
    const DrvDevmode_S before = devmode_;
    OneItemSettings settings(module_, printerName_, propertySheetCall);
    ASSERT_TRUE(settings.validation().deserialize(&before.dmPublic, &devmode_));
    std::mt19937 random;
    std::u16string value(5000, u' ');
    for (WCHAR& character : value)
        character = static_cast<WCHAR>(u'a' + random() % 26);
    settings.setValue(value);
    EXPECT_FALSE(settings.validation().serialize());
    EXPECT_EQ(std::memcmp(&before, &devmode_, sizeof before), 0);
    settings.setValue(value.substr(0, 50));
    EXPECT_TRUE(settings.validation().serialize());
}

// As with a driver package that lost its factory settings.
class SettingsWithoutDefaults : public OpenedSettings {
public:
    using OpenedSettings::OpenedSettings;
    DeviceDBIF* getDeviceDB() override { return &deviceDB_; }

private:
    struct : DeviceDBIF {
        DWORD getDevmodeSize() override { return drvDevmodeSize; }
        bool getPrinterDevmode(DrvDevmode_S*) override { return false; }
        bool getFactoryDevmode(DrvDevmode_S* devmode) override {
            *devmode = {};
            return false;
        }
    } deviceDB_;
};

TEST_F(ValidationTest, NoDevmodeIsWrittenWithoutDefaults) {
    SettingsWithoutDefaults settings(module_, printerName_, conversionCall);
    DrvDevmode_S output{};
    EXPECT_FALSE(settings.validation().convert(&devmode_.dmPublic, &output));
    EXPECT_EQ(output.signature, 0u);
}

// Documents are handed on with their DEVMODE.
TEST_F(ValidationTest, APasswordThatIsSwitchedOffStaysInTheSheetOnly) {
    const std::pair<const WCHAR*, const WCHAR*> locked[] = {
        {u"jobtype", u"lockedprint"},
        {u"password", u"4815"},
        {u"pdldataencrypt", u"on"},
        {u"pdldataencrypt_password", u"s3same"}};
    for (const auto& [item, value] : locked)
        ASSERT_TRUE(settings_.set(item, value));
    const auto written = [&](const WCHAR* item) {
        EXPECT_TRUE(settings_.validation().serialize());
        return DevmodeAccess::create(&devmode_.dmPublic)->getValue(item);
    };
    EXPECT_EQ(written(u"password"), u"4815");
    EXPECT_EQ(written(u"pdldataencrypt_password"), u"s3same");
    settings_.set(u"jobtype", u"normalprint");
    settings_.set(u"pdldataencrypt", u"off");
    EXPECT_EQ(written(u"password"), u"");
    EXPECT_EQ(written(u"pdldataencrypt_password"), u"");
    settings_.set(u"pdldataencrypt", u"on");
    EXPECT_EQ(written(u"pdldataencrypt_password"), u"s3same");
}

TEST_F(ValidationTest, TellsOnWhichEdgeACustomPaperEnters) {
    const std::pair<const WCHAR*, const WCHAR*> cases[] = {{u"2000", u"sef"}, {u"3100", u"lef"}};
    settings_.set(u"documentsize", u"custompapersize");
    for (const auto& [width, direction] : cases) {
        ASSERT_TRUE(settings_.set(u"custompapersize_width_mm", width));
        ASSERT_TRUE(settings_.validation().serialize());
        EXPECT_EQ(
            DevmodeAccess::create(&devmode_.dmPublic)->getValue(u"custompapersize_feeddirection"),
            direction);
    }
}

TEST_F(ValidationTest, RenamesFoldsOfEarlierReleases) {
    ASSERT_TRUE(settings_.set(u"documentsize", u"a3"));
    ASSERT_TRUE(settings_.validation().serialize());
    Bytes core(std::begin(devmode_.core), std::end(devmode_.core));
    // With the device that can fold.
    for (const auto& [item, value] : {std::pair(u"fold", u"leftorbottomzfold"),
                                      {u"acc_bridgeunit", u"on"},
                                      {u"finisher", u"bookletfinisher"}})
        StreamAccess::create(core)->setValue(item, value);
    std::ranges::copy(core, devmode_.core);
    signDevmode(devmode_);
    ASSERT_TRUE(settings_.validation().deserialize(&devmode_.dmPublic, nullptr));
    EXPECT_EQ(settings_.value(u"fold"), u"leftzfold");
}

class StoredByOthers : public OpenedSettings {
public:
    StoredByOthers(HMODULE module, const std::u16string& printerName,
                   std::map<std::u16string, std::u16string> values)
        : OpenedSettings(module, printerName, propertySheetCall) {
        capsDB_.values = std::move(values);
    }
    CapsDBIF* getCapsDB() override { return &capsDB_; }

    // What a reading makes of the items.
    std::map<std::u16string, std::u16string> read(const DrvDevmode_S& devmode) {
        EXPECT_TRUE(validation().deserialize(&devmode.dmPublic, nullptr));
        return capsDB_.values;
    }

private:
    struct : FakeCapsDB {
        bool SetItemCurrentValue(const WCHAR* item, const WCHAR* value, DWORD) override {
            values[item] = value;
            return true;
        }
    } capsDB_;
};

TEST_F(ValidationTest, TakesOverWhatTheFaxWindowStored) {
    PrinterDataStore(settings_.environment().printer, nullptr)
        .setStringValue(u"PrinterDirectoryName", u"folder", u"common_scope");
    constexpr std::string_view stored = R"({"email_notify": "on", "email_notify_erroronly": "on",
        "email_destination": "elsewhere", "email_deviceaddress_text": "a@b"})";
    ASSERT_TRUE(
        openDriverStorage(settings_.environment())
            ->writeData(Bytes(stored.begin(), stored.end()), u"gui\\config\\", u"localdata"));
    const std::u16string mark = u"fax_inherit_sendresult";
    const auto read = [&](const std::map<std::u16string, std::u16string>& values) {
        return StoredByOthers(module_, printerName_, values).read(devmode_);
    };
    // Once is enough, and other models have no such settings.
    auto expected = read({{mark, u"on"}});
    EXPECT_FALSE(expected.contains(u"email_notify"));
    EXPECT_FALSE(read({}).contains(u"email_notify"));
    expected[u"email_notify"] = u"on";
    expected[u"sendresult_notify"] = u"notify_erroronly";
    expected[u"email_deviceaddress_text"] = u"a@b";
    EXPECT_EQ(read({{mark, u"off"}}), expected);
}

TEST_F(ValidationTest, BringsQualitySettingsOfTheOtherDriverType) {
    PrinterDataStore printerData(settings_.environment().printer, nullptr);
    Bytes core(std::begin(devmode_.core), std::end(devmode_.core));
    StreamAccess::create(core)->setValue(u"printqualitypreset", u"manual");
    StreamAccess::create(core)->setValue(u"dithering", u"manual");
    std::ranges::copy(core, devmode_.core);
    signDevmode(devmode_);
    for (const DWORD driverType : {1, 2}) {
        printerData.setDword(u"DriverType", driverType, u"common_scope");
        auto values =
            StoredByOthers(module_, printerName_, {{u"printqualityadjustment", u"simple"}})
                .read(devmode_);
        EXPECT_EQ(values[u"printqualityadjustment"], driverType == 2 ? u"advanced" : u"simple");
        EXPECT_EQ(values[u"dithering_setting"], driverType == 2 ? u"seteachobject" : u"");
    }
}
