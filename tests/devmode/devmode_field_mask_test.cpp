#include "devmode/record/devmode_field_mask.h"

#include <gtest/gtest.h>

#include "support/fake_caps_db.h"

namespace {

struct FixedSizePapers : PaperDB {
    PaperExtent extent;
    bool getPaperSize(PaperExtent& size, const WCHAR*, const WCHAR*, PaperUnit, WORD,
                      WORD) override {
        size = extent;
        return true;
    }
    bool getPrintableArea(PaperExtent&, const WCHAR*, const WCHAR*, PaperUnit, WORD,
                          WORD) override {
        return false;
    }
    bool getMargins(PaperExtent&, const WCHAR*, const WCHAR*, PaperUnit, WORD, WORD) override {
        return false;
    }
    const WCHAR* getFeature() override { return nullptr; }
    const WCHAR* getSelector() override { return nullptr; }
    const WCHAR* getJobCommand(const WCHAR*) override { return nullptr; }
    bool getPdlCommand(const WCHAR*, DWORD*) override { return false; }
    bool getPdlCommandChecked(const WCHAR*, DWORD*) override { return false; }
    bool getLogId(const WCHAR*, DWORD*) override { return false; }
    const WCHAR* getLogString(const WCHAR*) override { return nullptr; }
};

TEST(DevmodeFieldMask, FollowsTheDevice) {
    FakeCapsDB device;
    FixedSizePapers papers;
    const auto fields = [&](CapsDBIF* capsDB) {
        return computeDevmodeFields(capsDB, nullptr, &papers, u"supportduplex", u"supportcollate",
                                    u"applicationzoom");
    };
    EXPECT_EQ(fields(nullptr), 0x2006F0Fu);
    EXPECT_EQ(fields(&device), 0x2006F0Fu);
    device.values = {{u"supportduplex", u"on"},
                     {u"supportcollate", u"off"},
                     {u"printer_colorspec", u"color"},
                     {u"applicationzoom", u"on"},
                     {u"documentsize", u"a4"}};
    papers.extent = {40000, 2970};
    EXPECT_EQ(fields(&device), 0x3807F1Fu);
    device.values[u"documentsize"] = u"custompapersize2";
    EXPECT_EQ(fields(&device), 0x3807F13u);
    papers.extent = {32767, 32767};
    EXPECT_EQ(fields(&device), 0x3807F1Fu);
    EXPECT_EQ(device.lent, 0);
}

TEST(DevmodeFieldMask, IsNarrowedByNumbersOnly) {
    EXPECT_EQ(filterDevmodeFields(0x2007F0F, u"4096"), 0x1000u);
    EXPECT_EQ(filterDevmodeFields(0x2007F0F, u"4294967295"), 0x2007F0Fu);
    for (const char16_t* text : {u"", u"none", u"12x", u"4294967296", u"-1"})
        EXPECT_EQ(filterDevmodeFields(0xF2007F0F, text), 0xF2007F0Fu);
    EXPECT_EQ(maskDevmodeFields(0xFFFFFFFF, 0xFFFFFFF3), 0x780FF13u);
}

}  // namespace
