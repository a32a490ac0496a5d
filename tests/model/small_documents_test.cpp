// The small texts that the database gets from outside: check files and JSON lists.
#include <gmock/gmock.h>

#include "model/check_file_reader.h"
#include "model/json_lists.h"
#include "support/bytes.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

TEST(CheckFileReaderTest, findsTheFirstKey) {
    // The comment and the unknown element before the first key are passed over, and the second key
    // must not replace the first.
    const auto reader = createCheckFileReader(toBytes(
        "<psdhash version='1.0'> <!-- c --><x/><key value='1F'/><key value='2'/></psdhash>"));
    ASSERT_TRUE(reader);
    ASSERT_TRUE(reader->findFirstKey());
    EXPECT_EQ(reader->attribute(u"value").text(), u"1F");
    EXPECT_FALSE(reader->attribute(u"other").isPresent());
}

TEST(CheckFileReaderTest, refusesWhatIsNoCheckFile) {
    // The version must be exactly 1.0, so 1.00 is refused like a missing one. A document without a
    // key or with another root element fails as well.
    for (const char* text : {"<psdhash version='1.00'><key value='1'/></psdhash>",
                             "<psdhash><key value='1'/></psdhash>", "<psdhash version='1.0'/>",
                             "<hash version='1.0'><key value='1'/></hash>"}) {
        const auto reader = createCheckFileReader(toBytes(text));
        // These texts are well-formed XML, so the reader exists and the refusal comes from
        // findFirstKey. Broken or empty input, as below, gives no reader in the first place.
        ASSERT_TRUE(reader) << text;
        EXPECT_FALSE(reader->findFirstKey()) << text;
    }
    EXPECT_FALSE(createCheckFileReader(toBytes("<psdhash")));
    EXPECT_FALSE(createCheckFileReader({}));
}

TEST(JsonListsTest, keepOnlyTexts) {
    EXPECT_THAT(nameListToVector(u"[\"duplex\", 5, \"größe\"]"), ElementsAre(u"duplex", u"größe"));
    // Of an object the values are taken, not the names, but they come in the order of the names: a
    // gives 1 before b gives 2.
    EXPECT_THAT(nameListToVector(u"{\"b\": \"2\", \"a\": \"1\"}"), ElementsAre(u"1", u"2"));
    EXPECT_THAT(nameValueListToPairs(u"{\"duplex\": \"on\", \"copies\": 2, \"staple\": \"left\"}"),
                ElementsAre(Pair(u"duplex", u"on"), Pair(u"staple", u"left")));
    // The entries of an array have no names, so there are no pairs to make.
    EXPECT_THAT(nameValueListToPairs(u"[\"duplex\"]"), IsEmpty());
    // Empty or broken text and JSON that is neither an array nor an object give an empty list, not
    // an error.
    for (const char16_t* text : {u"", u"null", u"no json", u"5", u"\"text\""}) {
        EXPECT_THAT(nameListToVector(text), IsEmpty());
        EXPECT_THAT(nameValueListToPairs(text), IsEmpty());
    }
}
