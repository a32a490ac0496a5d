/*
 * Checks which text a key gets from the wording documents of a driver package. The database tests
 * write a package, set the device's values and the user's language, then open a database that
 * picks a language and answers from the model's documents and the common ones. Asking through the
 * helper opens a new database per question, while tests that keep one open check what survives
 * between questions. Closing a database may store its matches for the next one. The last two tests
 * cover the text functions without a package.
 */
#include "devmode/wording/lang_db.h"

#include "devmode/wording/wording_text.h"
#include "driver_package_fixture.h"
#include "foundation/system/binary_buffer.h"

namespace {

constexpr char languages[] = R"({"mode": "locale", "default": "english", "locales": [
 {"language": "english", "locale_id": ["0x0409", "0x0809"]},
 {"language": "german", "locale_id": ["0x407"]},
 {"language": "japanese", "locale_id": ["0x0411"]},
 {"language": "arabic", "locale_id": ["0x0401"]}]})";

class LangDbTest : public DriverPackageTest {
protected:
    static TestPackageEntry document(const std::string& path, const std::string& contents) {
        return {"metadata/wording/" + path + ".json", contents};
    }
    void writeWordings(std::vector<TestPackageEntry> entries, bool newer = true) {
        entries.push_back({"metadata/wording/wording.json", languages});
        writePackage(entries, newer);
    }

    std::unique_ptr<LangDB> open() { return LangDB::create(environment_, &capsDB_); }
    // The temporary database lives until the returned string is built, so the text is copied
    // before its owner goes.
    std::u16string wording(const WCHAR* key, DWORD flags = 0) {
        return open()->getWording(key, flags);
    }
};

TEST_F(LangDbTest, TheUserChoosesTheLanguage) {
    const std::string byUser = R"({"mode": "user", "default": "english", "users": [
        {"language": "german", "login": ["Tester", "tester"]}]})";
    // An item value other than system overrides the user's language, even an unlisted one such as
    // klingon. The German id is written 0x407 and doesn't match 0x0407, so the default is taken.
    // Without a selection document there is neither language nor text.
    const struct {
        std::string selection;
        LANGID userLanguage;
        std::u16string item;
        std::u16string language;
    } cases[] = {{languages, 0x0411, u"", u"japanese"},
                 {languages, 0x0411, u"system", u"japanese"},
                 {languages, 0x0411, u"klingon", u"klingon"},
                 {languages, 0x0407, u"", u"english"},
                 {languages, 0x040C, u"", u"english"},
                 {byUser, 0x0411, u"", u"german"},
                 {R"({"mode": "other", "default": "english"})", 0x0411, u"", u"english"},
                 {"", 0x0411, u"japanese", u""}};
    for (const auto& one : cases) {
        std::vector<TestPackageEntry> entries = {document("common/english", R"({"a": "A"})")};
        if (!one.selection.empty())
            entries.push_back({"metadata/wording/wording.json", one.selection});
        writePackage(entries);
        platform::setUserInterfaceLanguage(one.userLanguage);
        capsDB_.values.clear();
        if (!one.item.empty())
            capsDB_.values[u"displaylanguage"] = one.item;
        const auto database = open();
        EXPECT_EQ(database->getLanguage(), one.language) << one.selection;
        // A language without documents has the default one's texts.
        EXPECT_EQ(database->getWording(u"a", 0), one.language.empty() ? u"" : std::u16string(u"A"));
    }
}

TEST_F(LangDbTest, TheModelsTextsStandBeforeTheCommonOnes) {
    writeWordings({document("Model/japanese", R"({"tray|paper": "model"})"),
                   document("Model/english", R"({"english": "English model"})"),
                   document("common/english", R"({"tray": "Tray", "a|b|": "AB"})"),
                   document("common/japanese", R"({"tray": "common", "duplex": "both"})")});
    platform::setUserInterfaceLanguage(0x0411);
    auto database = open();
    const auto text = [&](const WCHAR* key) {
        return std::u16string(database->getWording(key, 0));
    };
    EXPECT_EQ(text(u"tray"), u"model");
    EXPECT_EQ(text(u"paper"), u"model");
    EXPECT_EQ(text(u"duplex"), u"both");
    // Single keys don't fall back to English: the default language steps in only when the chosen
    // one has no documents.
    EXPECT_EQ(text(u"english"), u"");
    EXPECT_EQ(text(u"a"), u"");
    // The default language comes first and then every listed one in order, so english appears
    // twice.
    EXPECT_EQ(database->getLanguageList(),
              std::u16string(u"english,english,german,japanese,arabic,"));

    const WCHAR* old = database->getWording(u"tray", 0);
    capsDB_.model = u"Other";
    platform::setUserInterfaceLanguage(0x0409);
    // Picks up both the new model and the new language. Other has no documents of its own, so the
    // common English ones answer.
    database->refreshForModel();
    EXPECT_EQ(text(u"tray"), u"Tray");
    EXPECT_EQ(text(u"b"), u"AB");
    // The trailing bar in a|b| doesn't make the empty key an entry.
    EXPECT_EQ(text(u""), u"");
    EXPECT_EQ(old, std::u16string(u"model"));
}

TEST_F(LangDbTest, OptionsFallBackToTheirOwnText) {
    writeWordings({document("common/english",
                            R"({"duplex_long": "Long Edge", "short": "Short", "on": "On"})")});
    capsDB_.displayTexts = {{u"tray_two", u"Letterheads"}, {u"short", u"Shorter"}};
    const auto database = open();
    const auto text = [&](const WCHAR* feature, const WCHAR* option, DWORD flags = 0) {
        return std::u16string(database->getElementWording(feature, option, flags));
    };
    EXPECT_EQ(text(u"duplex", u"long"), u"Long Edge");
    EXPECT_EQ(text(u"duplex", u"on"), u"On");
    // The device's display text wins over the document's, unless rawWording is asked for.
    EXPECT_EQ(text(u"duplex", u"short"), u"Shorter");
    EXPECT_EQ(text(u"duplex", u"short", rawWording), u"Short");
    EXPECT_EQ(text(u"tray", u"two"), u"Letterheads");
    EXPECT_EQ(text(u"tray", u"three"), u"");
    EXPECT_EQ(text(nullptr, u"on"), u"");
}

TEST_F(LangDbTest, LimitsOfTheItemComeIntoTheText) {
    writeWordings({document("common/english", R"({"zoom|other": "&Zoom $min-$max $min"})"),
                   document("common/arabic", R"({"zoom": "$min..$max"})")});
    capsDB_.ranges[u"zoom"] = {0, -10, 200, 1, 1};
    const auto database = open();
    const WCHAR* first = database->getWording(u"zoom", 0);
    // The limits carry one decimal, so -10 and 200 become -1.0 and 20.0, and the access key's
    // ampersand is dropped.
    EXPECT_EQ(first, std::u16string(u"Zoom -1.0-20.0 -1.0"));
    capsDB_.ranges[u"zoom"].maximum = 300;
    EXPECT_EQ(database->getWording(u"zoom", 0), std::u16string(u"Zoom -1.0-30.0 -1.0"));
    // The second answer must not overwrite the first, whose pointer a caller may still hold.
    EXPECT_EQ(first, std::u16string(u"Zoom -1.0-20.0 -1.0"));
    EXPECT_EQ(database->getWording(u"other", rawWording), std::u16string(u"&Zoom $min-$max $min"));

    platform::setUserInterfaceLanguage(0x0401);
    capsDB_.values[u"rtl_language_support"] = u"on";
    // With right-to-left support on, the embedding mark goes before the digits of each number and
    // after a minus sign.
    EXPECT_EQ(wording(u"zoom"), u"-\u202B1.0..\u202B30.0");
}

TEST_F(LangDbTest, PatternsAnswerForKeysWithoutAText) {
    // The pattern that comes last by name is tried first.
    writeWordings({document("common/english", R"({"*_tray": "Tray", "a*": "A", "b_tray": "B"})")});
    for (const bool cached : {false, true}) {
        SCOPED_TRACE(cached);
        // Both a* and *_tray fit, and a* is tried first because a sorts after the asterisk.
        EXPECT_EQ(wording(u"a_TRAY"), u"A");
        EXPECT_EQ(wording(u"x_tray"), u"Tray");
        EXPECT_EQ(wording(u"b_tray"), u"B");
        EXPECT_EQ(wording(u"x_tray", exactWordingKey), u"");
        EXPECT_EQ(wording(u"x"), u"");
    }
}

TEST_F(LangDbTest, AnswersDoNotDependOnEarlierQuestions) {
    writeWordings({document("common/english", R"({"x*": "X", "tray_two": "Tray 2"})")});
    const auto database = open();
    EXPECT_EQ(database->getWording(u"xyz", 0), std::u16string(u"X"));
    // The match just found for xyz must not be given out as an exact one.
    EXPECT_EQ(database->getWording(u"xyz", exactWordingKey), std::u16string());

    // A name that the user gives and takes back.
    capsDB_.displayTexts[u"tray_two"] = u"Letterheads";
    EXPECT_EQ(database->getElementWording(u"tray", u"two", 0), std::u16string(u"Letterheads"));
    capsDB_.displayTexts.clear();
    EXPECT_EQ(database->getElementWording(u"tray", u"two", 0), std::u16string(u"Tray 2"));
}

TEST_F(LangDbTest, TheLastDatabaseOfAModelStoresTheMatches) {
    writeWordings({document("common/english", R"({"x*": "X"})")});
    const std::u16string index = commonFolder_ + u"wording\\Model\\index.dat";
    auto first = open();
    auto second = open();
    EXPECT_EQ(first->getWording(u"xyz", 0), std::u16string(u"X"));
    // The model may have changed when the object goes.
    capsDB_.model = u"Other";
    first.reset();
    // The second database of the same model is still open, so nothing is stored yet.
    EXPECT_FALSE(fileExistsLocked(index));
    second.reset();
    // The file goes to the folder of the model that was set at opening, and it gets the package's
    // time.
    EXPECT_EQ(getFileTimeLocked(index), packageTime_);
    ASSERT_TRUE(deleteFileLocked(index));
    capsDB_.model = u"Model";
    // This database is asked nothing before it closes, so there is no match to store.
    open();
    EXPECT_FALSE(fileExistsLocked(index));
}

TEST_F(LangDbTest, CommonWordingsCanBeInstalledLater) {
    writeWordings({document("common/english", R"({"tray": "Tray", "new": "Old"})")});
    writeTestPackage("later.ewz",
                     {document("common/english", R"({"new": "New", "later*": "Later"})")});
    const auto database = open();
    EXPECT_EQ(database->getWording(u"later1", 0), std::u16string());
    EXPECT_FALSE(database->installEwzArchive(u""));
    EXPECT_FALSE(database->installEwzArchive(u"C:\\absent.ewz"));
    EXPECT_TRUE(database->installEwzArchive(u"C:\\later.ewz"));
    EXPECT_FALSE(database->installEwzArchive(u"C:\\later.ewz"));
    for (const bool cached : {false, true}) {
        SCOPED_TRACE(cached);
        EXPECT_EQ(wording(u"new"), u"New");
        EXPECT_EQ(wording(u"later1"), u"Later");
        EXPECT_EQ(wording(u"tray"), u"Tray");
    }
    EXPECT_TRUE(database->removeEwzArchive());
    EXPECT_EQ(wording(u"new"), u"Old");
    // Matches found while the archive was installed must go with it.
    EXPECT_EQ(wording(u"later1"), u"");
    EXPECT_TRUE(database->removeEwzArchive());
}

TEST(WordingText, EscapesAreDecoded) {
    // Hex and octal escapes take up to three digits: \x4142 becomes U+0414 and a 2, and \1012
    // becomes A and a 2. An unknown escape keeps its letter, \x without digits vanishes, and a
    // lone backslash at the end is dropped.
    const std::pair<std::u16string_view, std::u16string_view> cases[] = {
        {u"plain", u"plain"},
        {uR"(\"\'\?\\)", u"\"'?\\"},
        {uR"(\a\b\f\n\r\t\v)", u"\a\b\f\n\r\t\v"},
        {uR"(\x41-\X3f)", u"A-?"},
        {uR"(\x4142)", u"\u04142"},
        {uR"(\xg)", u"g"},
        {uR"(\1012)", u"A2"},
        {uR"(\q\)", u"q"}};
    for (const auto& [text, decoded] : cases)
        EXPECT_EQ(decodeWordingEscapes(text), decoded);
}

TEST(WordingText, TheLastAccessKeyIsTakenOut) {
    // Only one key goes, and brackets around it go too. An ampersand before a space is no key, so
    // A & B stays.
    const std::pair<std::u16string, std::u16string> cases[] = {
        {u"トレイ(&T):", u"トレイ:"},     {u"&Tray:", u"Tray:"},
        {u"&One &Two", u"&One Two"},      {u"A & B", u"A & B"},
        {u"(&A)\nline &B", u"\nline &B"}, {u"none", u"none"}};
    for (const auto& [text, plain] : cases)
        EXPECT_EQ(removeAccessKey(text), plain);
}

}  // namespace
