/*
 * Checks how values in a JSON document are read and written by path, and how one document is
 * merged into another. A path like .a[1] names members and elements, and each % in it is filled
 * from the arguments in their order. Reads give a default when nothing of the right kind is there,
 * while writes build the way to their value. A merge changes its target in place and obeys marker
 * strings in the source's arrays.
 */
#include <gtest/gtest.h>

#include "foundation/json/json_merge.h"
#include "foundation/json/json_path.h"

namespace {

// A text that doesn't parse fails the test and is named in the message, but the test goes on.
Json::Value parse(const std::string& text) {
    Json::Value value;
    EXPECT_TRUE(Json::Reader().parse(text, value)) << text;
    return value;
}

TEST(JsonPath, ReadsOnlyValuesOfTheKindAskedFor) {
    const Json::Value document = parse(R"({"a":[1.5,"7",{"b":true}],"big":4294967295,"s":"x"})");
    // Neither the fraction 1.5 nor the text "7" is converted; both give the default 0.
    EXPECT_EQ(getJsonInt(document, u".a[0]"), 0);
    EXPECT_EQ(getJsonInt(document, u".a[1]"), 0);
    // 4294967295 is taken as a 32-bit value, and with all bits set that is -1.
    EXPECT_EQ(getJsonInt(document, u".big"), -1);
    EXPECT_EQ(getJsonString(document, u".big"), u"");
    EXPECT_EQ(getJsonString(document, u".a[%]", {JsonPathArg(1u)}), u"7");
    // Filled in order, the path becomes .a[2].b.
    EXPECT_TRUE(getJsonBool(document, u".%[%].%", {u"a", 2u, u"b"}));
    // Elements that aren't texts are left out, here 1.5 and the object.
    EXPECT_EQ(getJsonStringArray(document, u".a"), WideStrings{u"7"});
    EXPECT_EQ(getJsonMemberNames(document, u""), (WideStrings{u"a", u"big", u"s"}));
    EXPECT_EQ(getJsonSize(document, u".a"), 3u);
    EXPECT_EQ(getJsonSize(document, u".s"), 0u);
    EXPECT_EQ(getJsonSize(document, u".absent.deeper"), 0u);
    EXPECT_EQ(getJsonValueKind(document, u".a[0]"), JsonValueKind::Number);
    EXPECT_EQ(getJsonValueKind(document, u".a[2]"), JsonValueKind::Object);
    EXPECT_EQ(getJsonValueKind(document, u".a[9]"), JsonValueKind::None);
}

TEST(JsonPath, WritesMakeWhatIsMissing) {
    Json::Value document;
    // The list comes before the path's arguments, so this writes to .lists.one.
    setJsonStringArray(document, u".lists.%", {u"\u00e9", u"b"}, {u"one"});
    setJsonStringArray(document, u".lists.two", {});
    setJsonInt(document, u".n", -5);
    EXPECT_EQ(document, parse(R"({"lists":{"one":["é","b"],"two":[]},"n":-5})"));
}

TEST(JsonPath, WhatIsInTheWayOfAWriteGivesWay) {
    Json::Value document = parse(R"({"a":{"keep":1,"n":5},"list":[{"x":1},2]})");
    // The number 5 has no members, so it is replaced by an object, while "keep" beside it stays.
    // In the same way the 2 in the list and the root value 7 below give way.
    setJsonInt(document, u".a.n.deep", 6);
    setJsonString(document, u".list[1].y", u"b");
    EXPECT_EQ(document, parse(R"({"a":{"keep":1,"n":{"deep":6}},"list":[{"x":1},{"y":"b"}]})"));
    document = 7;
    setJsonBool(document, u".a", true);
    EXPECT_EQ(document, parse(R"({"a":true})"));
}

TEST(JsonPath, RemovingAnAbsentMemberChangesNothing) {
    const Json::Value before = parse(R"({"a":{"b":1,"c":2},"n":1})");
    Json::Value document = before;
    // The way to the member isn't built, unlike in a write, and a number on the way is left alone.
    removeJsonMember(document, u".x.y", u"b");
    removeJsonMember(document, u".n", u"b");
    EXPECT_EQ(document, before);
    removeJsonMember(document, u".a", u"b");
    EXPECT_EQ(document, parse(R"({"a":{"c":2},"n":1})"));
}

TEST(JsonPath, PathWithAZeroEnds) {
    // The view holds 5 units, but the path ends at the zero and reads .a.
    EXPECT_EQ(getJsonInt(parse(R"({"a":3})"), std::u16string_view(u".a\0.b", 5)), 3);
}

TEST(JsonPath, EscapesTexts) {
    // The slash is escaped too, while the control character 1 passes through unchanged.
    EXPECT_EQ(escapeJsonText(u"\"/\t\\\n\x01z"), u"\\\"\\/\\t\\\\\\n\x01z");
}

// Source elements are appended to an array. After "@deduped", those already present are skipped,
// so [2,"@deduped",2] adds a single 2 to [1,2]. An object with "@target" is merged into each
// element that has the given values, where "o.id" reaches into a nested object and null fits every
// element; if none fits, it is dropped. A "@target" that is a text has no such meaning, and the
// object is appended as it is.
TEST(JsonMerge, FollowsItsRules) {
    const struct {
        const char* target;
        const char* source;
        const char* merged;
    } cases[] = {
        {"[1,2]", R"(["@deduped",2,3])", "[1,2,3]"},
        {"[1,2]", R"([2,"@deduped",2])", "[1,2,2]"},
        {R"([{"id":"a","v":1},{"id":"b","v":1}])", R"([{"@target":{"id":"b"},"v":2}])",
         R"([{"id":"a","v":1},{"id":"b","v":2}])"},
        {R"([{"id":"a","v":1}])", R"([{"@target":{"id":"x"},"v":2}])", R"([{"id":"a","v":1}])"},
        {R"([{"o":{"id":1}},{"o":{"id":2}}])", R"([{"@target":{"o.id":2},"new":true}])",
         R"([{"o":{"id":1}},{"o":{"id":2},"new":true}])"},
        {R"([{"v":1},{}])", R"([{"@target":null,"w":2}])", R"([{"v":1,"w":2},{"w":2}])"},
        {R"([{"b":1}])", R"([{"@target":{"a\u0000b":1},"w":2}])", R"([{"b":1}])"},
        {"[]", R"([{"@target":"text"}])", R"([{"@target":"text"}])"},
        {R"({"a":1})", R"({"a":"x"})", R"({"a":1})"},
        {R"({"a":1})", R"({"a":1.5})", R"({"a":1})"},
        {R"({"a":{"b":[1]}})", R"({"a":{"b":[2],"c":3}})", R"({"a":{"b":[1,2],"c":3}})"},
        {"null", R"({"a":1})", R"({"a":1})"},
    };
    for (const auto& test : cases) {
        Json::Value target = parse(test.target);
        // Objects are merged member by member, and a plain value already in the target wins over
        // the source's. A null target takes the source whole.
        mergeJson(target, parse(test.source));
        EXPECT_EQ(target, parse(test.merged)) << test.target << " with " << test.source;
    }
}

}  // namespace
