#include "described_model.h"
#include "model/pick_one_item.h"
#include "platform/control.h"

namespace {

const WCHAR* ownWordings(void*, const WCHAR*, const WCHAR* option, const WCHAR*) {
    return std::u16string_view(option) == u"mm" ? u"Millimeter" : u"@Eigen";
}

class CustomPaperSizesTest : public DescribedModelTest {
protected:
    void loadWithSizes(const std::string& count, const std::string& more = "") {
        load(fact("custompapersize_maxentries", count) + more +
             pickOne("documentsize",
                     {"a4", "custompapersize", "custompapersize1", "custompapersize2"}));
    }
    static std::string lengthRegister(const std::string& side, const std::string& unit,
                                      const std::string& limits) {
        return "<item name='custompapersize_" + side + "_" + unit +
               "_register' category='feature' type='range' default='200'><range " + limits +
               "/></item>";
    }
    static std::string registers() {
        const std::string inch = "min='100' max='900' magnification='2'";
        const std::string mm = "min='200' max='9000' magnification='1'";
        return lengthRegister("width", "inch", inch) + lengthRegister("length", "inch", inch) +
               lengthRegister("width", "mm", mm) + lengthRegister("length", "mm", mm);
    }

    std::u16string sizes() const { return value(u"custompapersize_setting"); }
    std::u16string label(const char16_t* option) const {
        return table->find(u"documentsize")->optionDisplayText(option);
    }
};

TEST_F(CustomPaperSizesTest, everySizeHasANameAndALabelFromTheStart) {
    loadWithSizes("2");
    EXPECT_EQ(sizes(),
              u"Custom Paper Size1:mm:8266:11690:2100:2970;"
              u"Custom Paper Size2:mm:8266:11690:2100:2970;");
    EXPECT_EQ(label(u"custompapersize2"), u"Custom Paper Size2(210.0 x 297.0 mm)");
    EXPECT_EQ(label(u"custompapersize"), u"");
    load("");
    EXPECT_FALSE(table->find(u"custompapersize_setting"));
}

TEST_F(CustomPaperSizesTest, labelsSpeakTheUsersUnitAndLanguage) {
    const std::u16string rows = u"Poster:mm:0:0:4200:5940;Card:inch:500:700:0:0;";
    const std::string builtIn, ownUnits = registers();
    const struct {
        LANGID language;
        const std::string& more;
        const char* rightToLeft;
        const char16_t *poster, *card;
    } cases[] = {
        {0x0409, ownUnits, "on", u"Poster(420.0 x 594.0 mm)", u"Card(5.00\" x 7.00\")"},
        // Without registers the lengths are thousandths of an inch.
        {0x0409, builtIn, "on", u"Poster(420.0 x 594.0 mm)", u"Card(0.500\" x 0.700\")"},
        {0x0407, ownUnits, "on", u"Poster(420,0 x 594,0 mm)", u"Card(5,00\" x 7,00\")"},
        {0x0401, ownUnits, "on", u"Poster(420.0 × 594.0 mm)", u"Card(5.00\" × 7.00\")"},
        {0x0401, ownUnits, "off", u"Poster(420.0 x 594.0 mm)", u"Card(5.00\" x 7.00\")"},
    };
    for (const auto& [language, more, rightToLeft, poster, card] : cases) {
        platform::setUserInterfaceLanguage(language);
        platform::setUserLocale(language);
        loadWithSizes("2", more + fact("rtl_language_support", rightToLeft));
        set(u"custompapersize_setting", rows);
        EXPECT_EQ(label(u"custompapersize1"), poster);
        EXPECT_EQ(label(u"custompapersize2"), card);
    }
    printer.askComponent = ownWordings;
    loadWithSizes("1");
    EXPECT_EQ(label(u"custompapersize1"), u"@Eigen1(210.0 x 297.0 Millimeter)");
}

TEST_F(CustomPaperSizesTest, sizesThatTheModelCannotTakeBecomeTheDefault) {
    loadWithSizes("2", registers());
    EXPECT_TRUE(set(u"custompapersize_setting", u"A:mm:1:1:199:300;B:inch:100:900:1:1;"));
    EXPECT_EQ(sizes(), u"A:mm:200:200:200:200;B:inch:100:900:1:1;");
    // Other texts change nothing, and are no error.
    for (const char16_t* text : {u"A:mm;", u"A:mm:1:1:1:1;A:mm:1:1:1:1;A:mm:1:1:1:1;"}) {
        EXPECT_TRUE(set(u"custompapersize_setting", text));
        EXPECT_EQ(sizes(), u"A:mm:200:200:200:200;B:inch:100:900:1:1;");
    }
}

TEST_F(CustomPaperSizesTest, sizesStayWhileAnotherSettingRulesThemOut) {
    const auto tables = [](const std::string& side, const std::string& unit) {
        return "<item name='custompapersize_" + side + "_" + unit +
               "_register' category='feature' type='range' default='200'>"
               "<range min='100' max='900'><constraint><condition expression='largetray == "
               "on'/></constraint></range><range min='100' max='9000'><constraint><condition "
               "expression='largetray == off'/></constraint></range></item>";
    };
    loadWithSizes("1", pickOne("largetray", {"off", "on"}) + tables("width", "inch") +
                           tables("length", "inch") + tables("width", "mm") +
                           tables("length", "mm"));
    set(u"custompapersize_setting", u"Banner:mm:1:1:900:5000;", SetDeferred);
    EXPECT_EQ(sizes(), u"Banner:mm:1:1:900:5000;");
}

TEST_F(CustomPaperSizesTest, aGivenDefaultReplacesTheFirstSizes) {
    loadWithSizes("2");
    CapsItem& item = *table->find(u"custompapersize_setting");
    EXPECT_FALSE(item.setDefault(u"A:mm;"));
    EXPECT_TRUE(item.setDefault(u"A:mm:1:1:1000:2000;"));
    EXPECT_EQ(sizes(), u"A:mm:1:1:1000:2000;Custom Paper Size2:mm:8266:11690:2100:2970;");
    EXPECT_EQ(label(u"custompapersize1"), u"A(100.0 x 200.0 mm)");
    set(u"custompapersize_setting", u"");
    EXPECT_TRUE(item.resetCurrentValue());
    EXPECT_EQ(sizes(), u"A:mm:1:1:1000:2000;Custom Paper Size2:mm:8266:11690:2100:2970;");
}

TEST_F(CustomPaperSizesTest, growthKeepsWhatTheUserHas) {
    const auto growTo = [this](const char16_t* count) {
        set(u"custompapersize_maxentries", count);
        runCustomPaperSizePass(*table, accessor, u"Model");
    };
    loadWithSizes("2");
    table->find(u"custompapersize_setting")->setDefault(u"A:mm:1:1:1000:2000;B:mm:1:1:1000:2000;");
    set(u"custompapersize_setting", u"Mine:mm:1:1:3000:4000;");
    growTo(u"1");
    EXPECT_EQ(sizes(), u"Mine:mm:1:1:3000:4000;");
    growTo(u"3");
    EXPECT_EQ(sizes(),
              u"Mine:mm:1:1:3000:4000;B:mm:1:1:1000:2000;"
              u"Custom Paper Size3:mm:8266:11690:2100:2970;");
    EXPECT_EQ(label(u"custompapersize2"), u"B(100.0 x 200.0 mm)");
}

TEST_F(CustomPaperSizesTest, anAbsurdNumberOfSizesIsCutDown) {
    loadWithSizes("2000000000");
    EXPECT_LT(sizes().size(), 5'000'000u);
}

}  // namespace
