/*
 * Checks that JSON members are read only as the type asked for, and that wrong types, missing
 * members and broken texts give 0 or an empty text.
 */
#include "services/json_members.h"

#include <gtest/gtest.h>

namespace {

TEST(JsonMembers, ReadAsTheirTypeOrNotAtAll) {
    Json::Value root;
    ASSERT_TRUE(Json::Reader().parse(
        R"({"text":"5","minus":-3,"bits":3000000000,"null":null,"real":1.5,"object":{}})", root));
    // Numbers beyond LONG keep their low 32 bits: 3000000000 - 4294967296 = -1294967296.
    const struct {
        const char16_t* name;
        LONG number;
        const char16_t* text;
    } cases[] = {{u"text", 0, u"5"},   {u"minus", -3, u""}, {u"bits", -1294967296, u""},
                 {u"null", 0, u""},    {u"real", 0, u""},   {u"object", 0, u""},
                 {u"missing", 0, u""}, {u"", 0, u""}};
    for (const auto& entry : cases) {
        EXPECT_EQ(getJsonMemberInt(root, entry.name), entry.number);
        EXPECT_EQ(getJsonMemberStringOrEmpty(root, entry.name), entry.text);
    }
    EXPECT_EQ(getJsonMemberInt(Json::Value(5), u"text"), 0);

    EXPECT_EQ(readJsonStringMember(R"({"loglevel":"trace"} // on)", u"loglevel"), u"trace");
    // No text, an object cut short, and an array in place of an object.
    for (const char* text : {"", "{\"loglevel\":", "[\"loglevel\"]"})
        EXPECT_EQ(readJsonStringMember(text, u"loglevel"), u"");
}

}  // namespace
