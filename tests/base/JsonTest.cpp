/*
 * Holds the JSON type to exact texts: what Parse accepts, what Write gives back, and how values
 * are read, changed and compared in between. Many tests send a text through Parse and Write, so a
 * lost digit, a changed order or another escape makes them fail. Reading a place that doesn't
 * exist gives null, while asking a value for the wrong kind throws TypeError.
 */
#include "engine/base/Json.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdint>
#include <string>

using namespace std::string_literals;

// Integers and reals are separate kinds, and the text shows which is which: -1.0 must not come
// back as -1.
TEST(Json, ReadsAndWritesEveryKindUnchanged) {
    const std::string text = R"({"zoo":[1,-1.0,"é\n😀",true,null,[],{}],"big":9223372036854775807,"small":1e-07,"a":{"b":{"c":0.1}}})";
    const Json json = Json::Parse(text);
    EXPECT_EQ(json.Write(), text);
    EXPECT_EQ(json["big"].Integer(), INT64_MAX);
    EXPECT_EQ(json["zoo"][1].GetKind(), Json::Kind::Real);
    EXPECT_EQ(json["zoo"][2].Text(), "é\n😀");
    EXPECT_EQ(json["a"]["b"]["c"].Real(), 0.1);

    // One number, two ways: it is above INT64_MAX, so Parse makes it a real, which rounds up to 2
    // to the power of 64. ParseWithDigits keeps all digits by turning such an integer into a text,
    // but leaves reals like 1e30 alone.
    EXPECT_EQ(Json::Parse("18446744073709551615").Real(), 18446744073709551616.0);
    EXPECT_EQ(Json::ParseWithDigits("[18446744073709551615,-99999999999999999999,7,1e30,9.0]").Write(),
              R"(["18446744073709551615","-99999999999999999999",7,1e+30,9.0])");
    // This is UTF-16 with its mark in front. The s suffix keeps the zero bytes, at which a plain C
    // string would end, and \000 uses up its three octal digits, so the 1 after it is a character.
    EXPECT_EQ(Json::Parse("\xFF\xFE[\0001\0]\0"s).Write(), "[1]");
    EXPECT_EQ(Json::Parse("\uFEFF[1]").Write(), "[1]");
    EXPECT_EQ(Json::Parse("[\"\xC3!\"]").Write(), "[\"\uFFFD!\"]");
    // A server may cut a name in the middle of a surrogate pair: the half that is left becomes U+FFFD.
    EXPECT_EQ(Json::Parse(R"({"a\ud83d":"\ud83d\ude00 \ud83dx\\ud83d \ude00\ud83d"})").Write(), R"({"a�":"😀 �x\\ud83d ��"})");
    EXPECT_TRUE(Json::Parse(" \n").IsNull());
    EXPECT_TRUE(Json::Parse("\uFEFF").IsNull());
}

TEST(Json, MembersKeepTheirOrderAndAreFoundByName) {
    std::string text = "{";
    // 7919 and 1000 have no common factor, so each name from k0 to k999 comes up once, in a
    // scrambled order: k0, k919, k838.
    for (int i = 0; i < 1000; ++i)
        text += "\"k" + std::to_string(i * 7919 % 1000) + "\":" + std::to_string(i) + ",";
    const Json json = Json::Parse(text + "\"k0\":-1}");  // a name given twice keeps its place and takes the last value
    ASSERT_EQ(json.Count(), 1000u);
    EXPECT_EQ(json.Members()[0].Name, "k0");
    EXPECT_EQ(json.Members()[0].Value.Integer(), -1);
    for (int i = 1; i < 1000; ++i) {
        ASSERT_EQ(json.Members()[std::size_t(i)].Value.Integer(), i);
        ASSERT_EQ(json["k" + std::to_string(i * 7919 % 1000)].Integer(), i);
    }
    EXPECT_EQ(json.Find("k1000"), nullptr);
}

TEST(Json, WhatIsNotThereReadsAsNull) {
    const Json json = Json::Parse(R"({"a":[1],"none":null})");
    // A missing member gives a null that can be indexed again, so a whole path needs no checks.
    EXPECT_TRUE(json["x"]["y"][3].IsNull());
    EXPECT_TRUE(json["a"][1].IsNull());
    EXPECT_TRUE(json["a"][-1].IsNull());
    // Find tells a member that is null from one that isn't there: the first gives a pointer, the
    // second nullptr.
    EXPECT_TRUE(json.Find("none"));
    EXPECT_THROW(json["a"].Integer(), TypeError);
    EXPECT_THROW(json["x"].Text(), TypeError);
    EXPECT_EQ(ToInt32(json["a"][0]), 1);
    // The conversion functions are milder than the accessors: null becomes 0 here, where Integer()
    // and Text() throw.
    EXPECT_EQ(ToInt32(json["x"]), 0);
    EXPECT_EQ(ToText(json["a"]), "[1]");
}

// Lines and columns count from 1, and a text that breaks off is reported just behind its end: the
// 17 characters up to "secret" give column 18.
TEST(Json, ErrorsNameThePlaceAndKeepSecrets) {
    const struct {
        const char* Text;
        int Line, Column;
    } cases[] = {
        {"{\"a\":\n [1,}", 2, 5}, {"[1] 2", 1, 5}, {"{\"token\": \"secret", 1, 18}, {"[1,\n\n", 3, 1}, {"{'a':1}", 1, 2}, {"NaN", 1, 1},
        {"1e999", 1, 5}};
    for (const auto& c : cases) {
        try {
            Json::Parse(c.Text);
            // Without this, a bad text that parses would pass unnoticed.
            ADD_FAILURE() << c.Text;
        } catch (const JsonError& error) {
            EXPECT_EQ(error.Line, c.Line) << error.what();
            EXPECT_EQ(error.Column, c.Column) << error.what();
            EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
        }
    }
}

TEST(Json, IsAtMost200LevelsDeep) {
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    Json json = Json::Parse(nested(200));
    EXPECT_EQ(json.Write(), nested(200));
    // The limit has to stop the parser early: one that went a call deeper for each bracket would
    // run out of stack on the ten million below. Building is limited too, as adding a value 200
    // levels deep makes 201.
    EXPECT_THROW(Json::Parse(nested(201)), JsonError);
    EXPECT_THROW(Json::Parse(std::string(10'000'000, '[')), JsonError);
    EXPECT_THROW(Json().Add(json), JsonError);
    EXPECT_THROW(Json().Set("a", json), JsonError);
}

TEST(Json, CopiesShareTheirContentUntilOneChanges) {
    Json first;
    first.Set("list", Json().Add(1).Add("two")).Set("price", 0.1f).Set("nan", NAN);
    Json second = first;
    // Json(...) makes a copy of the list, Add changes that copy, and Set puts it back under its
    // old name, which keeps its place. The list in first still has two elements.
    second.Set("list", Json(second["list"]).Add(3)).Remove("price");
    EXPECT_EQ(first.Write(), R"({"list":[1,"two"],"price":0.1,"nan":"NaN"})");
    EXPECT_EQ(second.Write(), R"({"list":[1,"two",3],"nan":"NaN"})");
    EXPECT_THROW(first.Add(1), TypeError);

    // The order of members doesn't count for equality, but the kind of a number does.
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":[2]})"), Json::Parse(R"({"b":[2],"a":1})"));
    EXPECT_FALSE(Json(1) == Json(1.0));
    EXPECT_EQ(Json(UINT64_MAX).Write(), "18446744073709551616.0");
    EXPECT_TRUE(Json(static_cast<const char*>(nullptr)).IsNull());
}

TEST(Json, WritesTextsThatAreSafeAnywhere) {
    // U+2028 and U+0085 count as line breaks for some readers, so they are escaped, while 0x7f is
    // written as it is.
    EXPECT_EQ(Json("\"\\/\b\f\n\r\t\x1f\0\x7f"s + "\u2028\u0085\xFF").Write(),
              "\"\\\"\\\\/\\b\\f\\n\\r\\t\\u001f\\u0000\x7f\\u2028\\u0085\uFFFD\"");
    EXPECT_EQ(Json::Parse(R"({"list":[{"a":1},[]]})").WriteIndented(),
              "{\n    \"list\": [\n        {\n            \"a\": 1\n        },\n        []\n    ]\n}");
}
