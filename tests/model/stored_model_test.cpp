#include <gmock/gmock.h>

#include <random>

#include "input/byte_stream.h"
#include "model/range_item.h"
#include "model/storage_item.h"
#include "model/string_item.h"
#include "small_model.h"
#include "support/platform_test.h"

using ::testing::ElementsAre;

namespace {

struct StoredModelTest : PlatformTest {
    SmallModel model;

    StoredModelTest() {
        model.table.setCheckFileMismatch(true);
        model.add(std::make_unique<StorageItem>(u"psdversion", u"attribute", u"1.2"));
        PickOneItem& media = model.pickOne(u"body_mediatype", {u"plain", u"thick", u"+custom1"});
        media.findOption(u"thick")->addSelector(model.when({u"duplex != off"}, XmlValue(u"plain")));
        ItemSelectors selectors;
        selectors.push_back(model.when({u"body_mediatype == thick", u"copies == 1"},
                                       XmlValue(u"off"), XmlValue(u"no")));
        model.pickOne(u"duplex", {u"off", u"on"}, std::move(selectors), u"option");
        model.pickOne<PickOneNoResetItem>(u"modelselection", {u"+custom2", u"b"});
        model.add(std::make_unique<RangeItem>(
            ItemData{.name = u"copies", .defaultText = u"1", .dataInfos = {{1, 2, u"short", 4}}},
            std::vector<RangeDefinition>{{{1, 9, 1, 1}, {model.when({u"duplex == on"})}},
                                         {{-5, 99, 1, 1}, {}}}));
        StringLimits limits{0, 8, u"alphabet;0x2D"};
        limits.aspossible = true;
        model.add(std::make_unique<StringItem>(ItemData{.name = u"user", .priority = -7},
                                               std::vector<StringDefinition>{{limits, {}}}));
    }

    Bytes stored() {
        ByteStream stream;
        model.table.serialize(stream);
        return stream.bytes();
    }

    static std::unique_ptr<ItemTable> read(Bytes bytes) {
        ByteStream stream(std::move(bytes));
        return readItemTable(stream, nullptr);
    }
};

// The first words of a stored model from before records had versions.
ByteStream oldModel(std::u16string_view kindWord, std::u16string_view name,
                    std::u16string_view value) {
    ByteStream stream;
    stream.writeU8(0);
    stream.writeWString(kindWord);
    stream.writeU32(0);
    stream.writeWString(name);
    stream.writeWString(value);
    stream.writeU8(0);
    stream.writeU8(0);
    stream.writeWString(value);
    stream.writeWString(u"");
    stream.writeU8(0);
    stream.writeU8(0);
    stream.writeWString(u"nooption");
    stream.writeU32(0);
    stream.writeU32(0);
    stream.writeWString(u"feature");
    stream.writeU32(0);
    return stream;
}

}  // namespace

TEST_F(StoredModelTest, anEmptyTableIsItsFlagAndTheRecordVersions) {
    ItemTable table;
    ByteStream stream;
    table.serialize(stream);
    ByteStream expected;
    expected.writeU8(0);
    expected.writeWString(u"itemformatinfo");
    expected.writeU32(3);
    const std::pair<const char16_t*, DWORD> versions[] = {{u"apoe", 1}, {u"rle", 2}, {u"sle", 1}};
    for (const auto& [tag, version] : versions) {
        expected.writeWString(tag);
        expected.writeU32(version);
    }
    EXPECT_EQ(stream.bytes(), expected.bytes());
    const auto back = read(stream.bytes());
    ASSERT_TRUE(back);
    EXPECT_EQ(back->begin(), back->end());
}

TEST_F(StoredModelTest, aRuleIsItsHidingItsValueAndItsConditions) {
    ByteStream stream;
    model.when({}, XmlValue(u"off"), XmlValue(u"no")).serialize(stream);
    ByteStream expected;
    for (const char16_t* text : {u"no", u"off"}) {
        expected.writeU8(1);
        expected.writeWString(text);
    }
    expected.writeU32(0);
    expected.writeU8(0);
    EXPECT_EQ(stream.bytes(), expected.bytes());
}

// The first version of "rle" had the texts of the rules in another order.
TEST_F(StoredModelTest, modelsOfAnEarlierVersionAreOutdated) {
    Bytes bytes = stored();
    const std::u16string tag = u"rle";
    const auto* text = reinterpret_cast<const BYTE*>(tag.c_str());
    const auto found = std::search(bytes.begin(), bytes.end(), text, text + 8);
    ASSERT_NE(found, bytes.end());
    ASSERT_EQ(found[8], 2);
    found[8] = 1;
    EXPECT_FALSE(read(std::move(bytes)));
}

TEST_F(StoredModelTest, aModelReadsBackAsItWas) {
    const auto table = read(stored());
    ASSERT_TRUE(table);
    EXPECT_TRUE(table->checkFileMismatch());

    ByteStream again;
    table->serialize(again);
    EXPECT_EQ(again.bytes(), stored());

    table->evaluateAllItems();
    CapsItem& duplex = *table->find(u"duplex");
    EXPECT_EQ(duplex.optionSource(), u"device");
    EXPECT_TRUE(duplex.setCurrentValue(u"on", SetNow));
    EXPECT_FALSE(table->find(u"body_mediatype")->setCurrentValue(u"thick", SetNow));
    EXPECT_EQ(table->find(u"body_mediatype")->optionValueName(u"+custom1"), u"plain");
    EXPECT_TRUE(table->find(u"copies")->setCurrentValue(u"50", SetNow));
}

TEST_F(StoredModelTest, valuesReturnToTheirDefaultsUnlessTheyAreNeverReset) {
    for (const char16_t* name : {u"duplex", u"modelselection"})
        ASSERT_TRUE(model.table.find(name)->setCurrentValue(
            std::u16string_view(name) == u"duplex" ? u"on" : u"b", SetNow));
    const auto table = read(stored());
    ASSERT_TRUE(table);
    EXPECT_EQ(table->find(u"duplex")->currentValue(), u"off");
    EXPECT_EQ(table->find(u"modelselection")->currentValue(), u"b");
}

TEST_F(StoredModelTest, itemsStandInTheOrderOfTheirPriority) {
    model.table.find(u"duplex")->setPriority(3);
    model.add(std::make_unique<StorageItem>(u"duplex", u"attribute", u"second of that name"));
    std::vector<std::u16string> names;
    for (const auto& item : model.table)
        names.push_back(item->name());
    EXPECT_THAT(names, ElementsAre(u"user", u"body_mediatype", u"modelselection", u"copies",
                                   u"psdversion", u"duplex", u"duplex"));
    EXPECT_EQ(model.table.find(u"duplex")->familyName(), u"pickone");
}

TEST_F(StoredModelTest, oldRecordsLackWhatWasAddedLater) {
    ByteStream range = oldModel(u"range", u"copies", u"5");
    for (DWORD number : {1, 9, 1, 1})
        range.writeU32(number);
    ByteStream string = oldModel(u"string", u"user", u"ab");
    string.writeU32(1);
    string.writeU32(0);
    string.writeU32(4);
    string.writeWString(u"alphabet");
    string.writeU8(0);
    string.writeU8(1);
    string.writeU32(0);
    ByteStream option = oldModel(u"pickone", u"paper", u"custompapersize10");
    option.writeU32(1);
    option.writeWString(u"ariaspoe");
    option.writeWString(u"custompapersize10");
    option.writeU32(0);
    option.writeU32(0);
    option.writeWString(u"");
    for (int lists = 0; lists < 4; ++lists)
        option.writeU32(0);
    option.writeWString(u"2");

    const struct {
        ByteStream& stream;
        const char16_t *name, *good, *bad;
    } cases[] = {
        {range, u"copies", u"9", u"10"},
        {string, u"user", u"abcd", u"abcde"},
        {option, u"paper", u"custompapersize10", u"custompapersize11"},
    };
    for (const auto& c : cases) {
        const auto table = read(c.stream.bytes());
        ASSERT_TRUE(table);
        CapsItem* item = table->find(c.name);
        ASSERT_TRUE(item);
        EXPECT_TRUE(item->setCurrentValue(c.good, SetNow));
        EXPECT_FALSE(item->setCurrentValue(c.bad, SetNow));
    }
}

TEST_F(StoredModelTest, aRecordThatBreaksOffSpoilsTheModel) {
    const Bytes whole = stored();
    ByteStream last;
    model.table.find(u"psdversion")->serialize(last);
    // Up to four bytes after a record are no record.
    for (std::size_t cut = 1; cut + 4 < last.bytes().size(); ++cut)
        EXPECT_FALSE(read(Bytes(whole.begin(), whole.end() - cut))) << cut;
    EXPECT_FALSE(read({}));
}

TEST_F(StoredModelTest, damagedModelsNeitherCrashNorHang) {
    const Bytes whole = stored();
    std::mt19937 random(1);
    for (int round = 0; round < 3000; ++round) {
        Bytes damaged = whole;
        for (int changes = 1 + random() % 4; changes > 0; --changes)
            damaged[random() % damaged.size()] = static_cast<BYTE>(random() % 3 ? random() : 0xFF);
        if (const auto table = read(damaged)) {
            table->evaluateAllItems();
            for (const auto& item : *table)
                item->detail();
        }
    }
}
