// DEVMODEs of the driver's former releases.
#include "devmode/legacy/legacy_devmode.h"

#include <gtest/gtest.h>

#include <cstring>
#include <map>

#include "devmode/legacy/legacy_devmode_layouts.h"
#include "devmode/record/devmode_access.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/text/text_conversion.h"
#include "support/old_devmode.h"

namespace {

// Builds a current DEVMODE from JSON settings. They go compressed to the start of core, where the
// rest stays zero, and the stream has to fit there. Signing comes last so that the checksums cover
// the finished contents.
DrvDevmode_S makeDefaults(std::string_view settings) {
    DrvDevmode_S devmode{};
    devmode.dmPublic.dmSize = sizeof(DEVMODEW);
    devmode.dmPublic.dmDriverExtra = drvDevmodeExtra;
    Bytes stream;
    EXPECT_TRUE(compressBuffer({settings.begin(), settings.end()}, stream));
    std::ranges::copy(stream, devmode.core);
    signDevmode(devmode);
    return devmode;
}

std::u16string settingOf(const DrvDevmode_S& devmode, std::u16string_view name) {
    const auto access = DevmodeAccess::create(&devmode.dmPublic);
    return access ? access->getValue(name) : u"unreadable";
}

TEST(LegacyDevmodeTest, EveryGenerationArrives) {
    // Each size belongs to one layout, and a model name exists from size 4100 on.
    const struct {
        WORD size;
        LegacyLayout layout;
        bool hasModelName;
    } generations[] = {
        {2992, legacyLayout<0>, false}, {3844, legacyLayout<1>, false},
        {4100, legacyLayout<2>, true},  {4104, legacyLayout<3>, true},
        {4112, legacyLayout<4>, true},  {4128, legacyLayout<5>, true},
    };
    for (const auto& [size, layout, hasModelName] : generations) {
        SCOPED_TRACE(size);
        OldDevmode old(size, layout);
        old.setPublic([](DEVMODEW& devmode) {
            devmode.dmCopies = 3;
            devmode.dmOrientation = DMORIENT_LANDSCAPE;
            devmode.dmPaperSize = 514;
        });
        old.set<BYTE>(u"mdmStaple", 6);
        old.set<WORD>(u"mdmWaterMark.cFontName", u'A');
        old.set<WORD>(u"mdmUserID", u'U');
        if (hasModelName)
            old.set<WORD>(u"mdmModelName", u'M');
        // The fields have to be complete before signing, because the conversion refuses a DEVMODE
        // that was damaged afterwards, as the last check of the loop shows.
        old.sign();

        LegacyDevmode newest;
        ASSERT_TRUE(migrateLegacyPrivateDevmode(old.get(), newest));
        EXPECT_EQ(newest[newestLegacyOffset(u"mdmUserID")], 'U');
        // The first two layouts have no model name, so its place in the newest one stays zero.
        EXPECT_EQ(newest[newestLegacyOffset(u"mdmModelName")], hasModelName ? 'M' : 0);
        EXPECT_EQ(newest[newestLegacyOffset(u"mdmWaterMark.cFontName")], 'A');

        // The conversion works on settings that are already there: staple is replaced, while kept
        // has no old field and must survive.
        DrvDevmode_S output = makeDefaults(R"({"documentsize":"a4","staple":"off","kept":"yes"})");
        ASSERT_TRUE(convertLegacyDevmode(old.get(), &output));
        EXPECT_TRUE(verifyPublicDevmodeChecksum(&output));
        EXPECT_TRUE(verifyPrivateDevmodeChecksum(&output));
        EXPECT_EQ(output.dmPublic.dmCopies, 3);
        // The old driver's 514 arrives as 518, the number that goes with 8x13 here.
        EXPECT_EQ(output.dmPublic.dmPaperSize, 518);
        EXPECT_EQ(settingOf(output, u"copies"), u"3");
        EXPECT_EQ(settingOf(output, u"orientation"), u"landscape");
        EXPECT_EQ(settingOf(output, u"documentsize"), u"8x13");
        EXPECT_EQ(settingOf(output, u"staple"), u"2atleft");
        EXPECT_EQ(settingOf(output, u"kept"), u"yes");

        old.damage();
        EXPECT_FALSE(convertLegacyDevmode(old.get(), &output));
    }
}

TEST(LegacyDevmodeTest, OneSettingFollowsFromSeveralFields) {
    using Changes = std::map<std::u16string_view, LONG>;
    // The chapter list lies at a fixed distance from mdmSubScreen in the newest layout, which is
    // why the DEVMODE below uses legacyLayout<5>.
    constexpr WORD chapters = newestLegacyOffset(u"mdmSubScreen") + 616;
    // One setting can depend on more than its own field. Duplex type 2 in landscape means the
    // short edge with layout 4 but the long edge with layout 2, and punch 11 is off in portrait
    // but multiatleftortop in landscape. Numbers without a meaning fall back: duplex type 9 ends
    // as default, and paper 9999 gives sameasoriginalsize.
    const struct {
        Changes fields;
        short orientation;
        const WCHAR* setting;
        const WCHAR* value;
    } cases[] = {
        {{{u"mdmDuplexType", 2}, {u"mdmLayout", 4}}, 2, u"duplex", u"shortedgetoporleft"},
        {{{u"mdmDuplexType", 2}, {u"mdmLayout", 2}}, 2, u"duplex", u"longedgeleftortop"},
        {{{u"mdmDuplexType", 3}, {u"mdmLayout", 1}}, 1, u"duplex", u"shortedgetoporleft"},
        {{{u"mdmDuplexType", 4}}, 1, u"duplex", u"off"},
        {{{u"mdmDuplexType", 9}}, 1, u"duplex", u"default"},
        {{{u"mdmPunch", 11}}, 1, u"punch", u"off"},
        {{{u"mdmPunch", 11}}, 2, u"punch", u"multiatleftortop"},
        {{{u"mdmResolutionX", 600},
          {u"mdmResolutionY", 600},
          {u"mdmBitsPerDot", 2},
          {u"mdmGradation", 2}},
         1,
         u"resolution",
         u"2400x600"},
        {{{u"mdmLayout", 2}, {u"mdmLayoutPageOrder", 3}}, 1, u"pageorder", u"righttoleft"},
        {{{u"mdmPrintOn", 1}, {u"mdmDstPaperSize", 8}}, 1, u"printsize", u"a3"},
        {{{u"mdmPrintOn", 1}, {u"mdmDstPaperSize", 9999}}, 1, u"printsize", u"sameasoriginalsize"},
        {{}, 1, u"colorprofile", u"automatic"},
        {{{u"mdmColorManagementMode", 1}}, 1, u"dithering", u"manual"},
        {{{u"mdmUseICM", 1}}, 1, u"colorprofile", u"useicm"},
    };
    for (const auto& [fields, orientation, setting, value] : cases) {
        OldDevmode old(4128, legacyLayout<5>);
        old.setPublic([&](DEVMODEW& devmode) { devmode.dmOrientation = orientation; });
        for (const auto& [field, number] : fields)
            old.set<WORD>(field, static_cast<WORD>(number));
        old.sign();
        DrvDevmode_S output = makeDefaults(R"({"duplex":"default"})");
        ASSERT_TRUE(convertLegacyDevmode(old.get(), &output));
        EXPECT_EQ(settingOf(output, setting), value) << wideToUtf8(setting);
    }

    OldDevmode old(4128, legacyLayout<5>);
    // Entries are eight bytes apart, with the page at 0, the kind at 2 and the tray at 4. Page 5
    // with kind 2 and tray number 3 gives 5:oneside:tray2. The second entry sets no tray, so its
    // third part is empty.
    old.setAt<WORD>(chapters, 5);
    old.setAt<BYTE>(chapters + 2, 2);
    old.setAt<WORD>(chapters + 4, 3);
    old.setAt<WORD>(chapters + 8, 12);
    old.setAt<BYTE>(chapters + 10, 4);
    old.sign();
    DrvDevmode_S output = makeDefaults("{}");
    ASSERT_TRUE(convertLegacyDevmode(old.get(), &output));
    EXPECT_EQ(settingOf(output, u"chapterpages_setting"), u"5:oneside:tray2;12:leadchapterpage:;");
    // A chapter that can't be told spoils the list.
    old.setAt<BYTE>(chapters + 10, 99);
    // Without a new signature the conversion would fail on the checksum instead of reaching the
    // chapter.
    old.sign();
    ASSERT_TRUE(convertLegacyDevmode(old.get(), &output));
    EXPECT_EQ(settingOf(output, u"chapterpages_setting"), u"");
}

TEST(LegacyDevmodeTest, SettingsThatGrowTooLongFailWhole) {
    std::string noise = R"({"noise":")";
    // The fixed seed gives the same letters on every run. They are spread over 32 letters, so
    // compression saves little and leaves scant room in core. The first step yields 69070, whose
    // upper half is 1, which picks B.
    unsigned state = 1;
    for (int i = 0; i < 3550; ++i)
        noise +=
            "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"[(state = state * 69069 + 1) >>
                                                                       16 &
                                                                   31];
    DrvDevmode_S output = makeDefaults(noise + R"("})");
    const DrvDevmode_S before = output;
    OldDevmode old(4128, legacyLayout<5>);
    old.sign();
    EXPECT_FALSE(convertLegacyDevmode(old.get(), &output));
    // A failed conversion must leave the settings as they were, not half written.
    EXPECT_EQ(std::memcmp(output.core, before.core, sizeof output.core), 0);
}

}  // namespace
