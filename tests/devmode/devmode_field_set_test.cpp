#include "devmode/record/devmode_field_set.h"

#include <gtest/gtest.h>

namespace {

TEST(DevmodeFields, OnlyWhatAScriptSetsIsWritten) {
    DEVMODEW devmode{};
    devmode.dmCopies = -1;
    devmode.dmNup = 0xFFFFFFFF;
    devmode.dmColor = 2;
    DevmodeFields fields(&devmode);
    EXPECT_EQ(fields.currentFields().size(), 18u);
    EXPECT_EQ(fields.getField("dmCopies"), "-1");
    EXPECT_EQ(fields.getField("dmNup"), "4294967295");

    devmode.dmOrientation = 7;
    fields.setField("dmCopies", "3");
    fields.setField("other", "1");
    EXPECT_TRUE(fields.applyTo(true, &devmode));
    EXPECT_EQ(devmode.dmCopies, 3);
    EXPECT_EQ(devmode.dmOrientation, 7);

    // The first value that is none ends the writing.
    for (const char* wrong : {"40000", "x", "", " 1", "1 ", "+-1"}) {
        fields.setField("dmCopies", wrong);
        fields.setField("dmColor", "1");
        fields.applyTo(true, &devmode);
        EXPECT_EQ(devmode.dmCopies, 3) << wrong;
        EXPECT_EQ(devmode.dmColor, 2) << wrong;
    }
    EXPECT_FALSE(fields.applyTo(true, nullptr));
    EXPECT_TRUE(DevmodeFields(nullptr).currentFields().empty());
}

}  // namespace
