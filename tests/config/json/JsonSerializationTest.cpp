/*
 * Checks that lists, maps and bit arrays survive as records with named fields.
 */
#include "client/config/json/JsonSerialization.h"

#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(JsonSerialization, CollectionsTravelAsRecords) {
    ClassInfo::DescribeAll();
    JsonSerialization<int> list({1, 2, 3});
    EXPECT_EQ(FieldJson::Write(list).Write(), R"({"list":[1,2,3]})");

    JsonSerialization<std::string, int> map({{"b", 1}, {"a", 2}});
    EXPECT_EQ(FieldJson::Write(map).Write(), R"({"keys":["b","a"],"values":[1,2]})");
    // Keys and values are paired by position, so z, which has no value, is dropped. A repeated key
    // throws.
    FieldJson::Read(Json::Parse(R"({"keys": ["x", "y", "z"], "values": [1, 2]})"), map);
    EXPECT_EQ(map.ToDictionary().size(), 2u);
    EXPECT_EQ(map.ToDictionary().at("y"), 2);
    EXPECT_THROW(FieldJson::Read(Json::Parse(R"({"keys": ["x", "x"], "values": [1, 2]})"), map), KeyError);

    // The text runs from the last flag to the first. Reading "1x0" backwards gives false, false,
    // true, because a character other than 1 counts as false.
    JsonSerializationBitArray bits({true, false, true, false});
    EXPECT_EQ(FieldJson::Write(bits).Write(), R"({"flags":"0101"})");
    FieldJson::Read(Json::Parse(R"({"flags": "1x0"})"), bits);
    EXPECT_THAT(bits.ToBitArray(), ElementsAre(false, false, true));
}
