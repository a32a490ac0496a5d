#include "described_model.h"

namespace {

class ChapterPagesTest : public DescribedModelTest {
protected:
    // Tray 2 doesn't print on both sides; tray 3 is an option.
    void SetUp() override { loadWith(fact("chapterpages_maxpage", "20000")); }

    void loadWith(const std::string& facts) {
        load(facts + pickOne("chapterpages", {"on", "off"}) +
             pickOne("chapterpages_printmode", {"bothsides", "oneside"}) +
             pickOne("acc_tray3", {"off", "on"}, "option") +
             "<item name='chapterpages_inputtray' category='feature' type='pickone' "
             "default='tray1'><pickone name='tray1'/><pickone name='tray2'><constraint><condition "
             "expression='chapterpages_printmode == bothsides'/></constraint></pickone>"
             "<pickone name='tray3'><constraint><condition expression='acc_tray3 == "
             "off'/></constraint></pickone></item>");
    }
    std::u16string pages() const { return value(u"chapterpages_setting"); }
    std::u16string combinations() const { return value(u"chapterpages_combination"); }
    bool setPages(std::u16string_view text, int mode = SetNow) {
        return set(u"chapterpages_setting", text, mode);
    }
};

TEST_F(ChapterPagesTest, rowsAreCleanedAndTheirPagesSpread) {
    const struct {
        const char16_t *given, *pages, *combinations;
    } cases[] = {
        {u"3-5:oneside:tray1;", u"3:oneside:tray1;4:oneside:tray1;5:oneside:tray1;",
         u"oneside:tray1;"},
        {u"3-5:multipages:tray1;", u"3-5:multipages:tray1;", u"multipages:tray1;"},
        {u"2,7-9:bothsides:tray1;", u"2:bothsides:tray1;", u"bothsides:tray1;"},
        {u"4:leadchapterpage:tray1;", u"4:leadchapterpage:;", u""},
        {u"1:bothsides:tray2;2:oneside:tray2;", u"2:oneside:tray2;", u"oneside:tray2;"},
        {u"1:oneside:tray3;2:oneside:tray9;x:oneside:tray1;", u"", u""},
        {u"1:oneside;", u"", u""},
    };
    for (const auto& [given, cleaned, combined] : cases) {
        EXPECT_TRUE(setPages(given));
        EXPECT_EQ(pages(), cleaned);
        EXPECT_EQ(combinations(), combined);
    }
}

TEST_F(ChapterPagesTest, combinationsCountOnce) {
    const struct {
        const char16_t *given, *merged;
    } cases[] = {
        {u"1:leaveblank:tray1;2:oneside:tray1;", u"oneside:tray1;"},
        {u"1:oneside:tray1;2:leaveblank:tray1;", u"oneside:tray1;"},
        {u"1:leaveblank:tray1;2:leaveblank:tray2;3:bothsides:tray1;4:oneside:tray1;"
         u"5:leaveblank:tray1;",
         u"bothsides:tray1;leaveblank:tray2;oneside:tray1;"},
        {u"1:oneside:tray1;2:oneside:tray1;3:leadchapterpage:tray2;4:multipages:tray1;",
         u"oneside:tray1;multipages:tray1;"},
    };
    for (const auto& [given, merged] : cases) {
        EXPECT_TRUE(setPages(given));
        EXPECT_EQ(combinations(), merged);
    }
    EXPECT_FALSE(set(u"chapterpages_combination", u"a:b:c;", SetDeferred));
}

// A refusal leaves both items as they are, and comes before a billion rows are made.
TEST_F(ChapterPagesTest, whatTheModelCannotDoIsRefusedAtOnce) {
    loadWith(fact("chapterpages_maxentries", "3") + fact("chapterpages_combinationnumber", "2"));
    ASSERT_TRUE(setPages(u"1:oneside:tray1;"));
    for (const char16_t* text : {u"1-4:oneside:tray1;", u"1-999999999:oneside:tray1;",
                                 u"1:oneside:tray1;2:bothsides:tray1;3:oneside:tray2;"}) {
        EXPECT_FALSE(setPages(text));
        EXPECT_EQ(pages(), u"1:oneside:tray1;");
        EXPECT_EQ(combinations(), u"oneside:tray1;");
    }
    EXPECT_FALSE(setPages(u"1-999999999:oneside:tray1;", SetFitting));
    EXPECT_TRUE(setPages(u"1-3:oneside:tray1;"));

    loadWith(fact("chapterpages_maxpage", "10"));
    EXPECT_TRUE(setPages(u"8-10:multipages:tray1;"));
    EXPECT_FALSE(setPages(u"11:oneside:tray1;"));
    EXPECT_FALSE(setPages(u"8-12:multipages:tray1;"));
}

TEST_F(ChapterPagesTest, aDeferredListIsCheckedWhenItIsRead) {
    EXPECT_TRUE(setPages(u"1-2:oneside:tray1;", SetDeferred));
    EXPECT_EQ(combinations(), u"oneside:tray1;");
    EXPECT_EQ(pages(), u"1:oneside:tray1;2:oneside:tray1;");
    EXPECT_TRUE(setPages(u"20001:oneside:tray1;", SetDeferred));
    EXPECT_EQ(combinations(), u"");
    EXPECT_EQ(table->find(u"chapterpages_setting")->detail().currentValue, u"");

    EXPECT_TRUE(setPages(u"1-2:oneside:tray1;"));
    set(u"chapterpages", u"off");
    EXPECT_FALSE(setPages(u"5:oneside:tray1;"));
}

TEST_F(ChapterPagesTest, aListThatIsSwitchedOffIsResetToo) {
    ASSERT_TRUE(setPages(u"3:oneside:tray1;"));
    set(u"chapterpages", u"off");
    EXPECT_TRUE(table->find(u"chapterpages_setting")->resetCurrentValue());
    set(u"chapterpages", u"on");
    EXPECT_EQ(pages(), u"");
}

TEST_F(ChapterPagesTest, theListFollowsItsSwitchAtOnce) {
    load(pickOne("slipsheet", {"off", "on"}) +
         "<item name='chapterpages' category='feature' type='pickone' default='on' priority='9'>"
         "<constraint fixvalue='off'><condition expression='slipsheet == on'/></constraint>"
         "<pickone name='off'/><pickone name='on'/></item>");
    EXPECT_FALSE(table->find(u"chapterpages_setting")->detail().constrained);
    set(u"slipsheet", u"on");
    EXPECT_TRUE(table->find(u"chapterpages_setting")->detail().constrained);
}

TEST_F(ChapterPagesTest, aTraysRuleMayAskForTheTraysOfAllPages) {
    load(pickOne("chapterpages", {"on", "off"}) + pickOne("standardpages_inputtray", {"tray2"}) +
         "<item name='chapterpages_inputtray' category='feature' type='pickone' default='tray1'>"
         "<pickone name='tray1'><constraint><condition expression='@all_inputtray == "
         "tray3'/></constraint></pickone><pickone name='tray3'/></item>");
    EXPECT_TRUE(setPages(u"1:oneside:tray1;"));
    EXPECT_EQ(pages(), u"1:oneside:tray1;");
    EXPECT_TRUE(setPages(u"1:oneside:tray3;"));
    EXPECT_TRUE(setPages(u"1:oneside:tray1;"));
    EXPECT_EQ(pages(), u"");
}

}  // namespace
