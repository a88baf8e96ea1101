/*
 * Checks the path from configuration text to rows and typed objects. Tables are stored by column:
 * each key of the JSON object names a list, and row number i takes the i-th cell of each list.
 * ConfigTable finds rows and fills ConfigRow, which converts cells on request, while Deserialize
 * and Serialize go through the fields that a type registers with Class. The tests also pin down
 * which failures throw and which are logged and give no value.
 */
#include "client/config/json/JsonManager.h"

#include "client/assets/AssetBundleMD5.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

// These have to match the logged text exactly. The first says that the table has no id column, the
// second that deserializing gave null and the format should be checked.
constexpr const char* NoIdLine = "error: 数据表中没有id列！！";
constexpr const char* NullLine = "error: Json.Deserialize出错，得到null，请检查配置格式！！";

// Takes whatever can be looped over as rows, so it serves both a table's Iterate and
// ParseConfigRows.
std::vector<int> Ids(const auto& rows) {
    std::vector<int> ids;
    for (const ConfigRow& row : rows)
        ids.push_back(row.GetInt("id"));
    return ids;
}

struct Tool {
    int Weight = 0;

private:
    static const Class<Tool> s_Class;
};
// A field is read and written under the name registered here. ClassInfo::DescribeAll is called
// before the test that uses these types.
const Class<Tool> Tool::s_Class("Test.Tool", [](Builder<Tool>& c) { c.Saved("Weight", &Tool::Weight); });

struct Box {
    Tool Best;
    std::vector<Tool> Others;

private:
    static const Class<Box> s_Class;
};
// Registers an object and a list of objects, so that reading has to go down into nested types.
const Class<Box> Box::s_Class("Test.Box", [](Builder<Box>& c) {
    c.Saved("Best", &Box::Best);
    c.Saved("Others", &Box::Others);
});

}  // namespace

TEST(ConfigTable, FindsRowsByIdAndIndex) {
    ConfigTable table = *JsonManager::Parse2Table(R"({"id": [5, 7, 5, -1, 5000000000], "name": ["a", "b", "c", "d", "e"]})");
    EXPECT_EQ(table.Count(), 5);
    EXPECT_EQ(table.IndexOf(5), 2) << "of equal ids the last one counts";
    // The search passes over the id 5000000000 without failing. It overflows when GetId has to
    // return it as an int.
    EXPECT_EQ(table.IndexOf(9), -1);
    EXPECT_EQ(table.GetId(1), 7);
    // An index outside the table gives 0 instead of throwing, so 0 alone doesn't prove that a row
    // exists.
    EXPECT_EQ(table.GetId(5), 0);
    EXPECT_EQ(table.GetId(-1), 0);
    EXPECT_THROW(table.GetId(4), OverflowError);

    // UseRow refills one row owned by the table and returns the same pointer again, so a caller
    // who needs a row for longer takes GetRow, whose result keeps its cells. A failed search
    // returns null and leaves the shared row as it was.
    ConfigRow* const row = table.UseRow(7);
    EXPECT_EQ(row->Get<std::string>("name"), "b");
    const auto kept = table.GetRow(7);
    EXPECT_EQ(table.UseRow(-1), row);
    EXPECT_EQ(table.UseRow(9), nullptr);
    EXPECT_EQ(row->Get<std::string_view>("name"), "d") << "the one row shows what was found last";
    EXPECT_EQ(kept->at("name").Text(), "b");
    EXPECT_FALSE(table.GetRow(9));

    // Calling UseRow inside a loop over the rows doesn't disturb the loop.
    std::string names;
    for (const ConfigRow& each : table.Iterate()) {
        names += *each.Get<std::string>("name");
        table.UseRow(5);
    }
    EXPECT_EQ(names, "abcde");
}

TEST(ConfigTable, TablesWithMissingPartsFailWhereTheyEnd) {
    Logged logged;
    ConfigTable table;
    EXPECT_EQ(table.Count(), 0);
    // A table without data has a count of 0, but reaching for a row is an error.
    EXPECT_THROW(table.UseRowByIndex(0), TypeError);
    EXPECT_THROW(table.ResetData(nullptr), TypeError);

    // The result is false for want of ids, yet the data is taken over: rows can still be reached
    // by index, while a search finds nothing and a loop over the rows is empty.
    EXPECT_FALSE(table.ResetData(Json::Parse(R"({"name": ["a"]})")));
    EXPECT_THAT(logged.Take(), ElementsAre(NoIdLine));
    EXPECT_EQ(table.IndexOf(1), -1);
    EXPECT_THROW(table.GetId(0), TypeError);
    EXPECT_THAT(Ids(table.Iterate()), ElementsAre());
    EXPECT_EQ(table.UseRowByIndex(0).Get<std::string>("name"), "a");

    // The columns differ in length. Row 0 is complete, and row 1 fails because level has a single
    // cell, so the loop delivers 10 before it throws.
    table.ResetData(Json::Parse(R"({"name": ["a", "b", "c"], "id": [1, 2, "x"], "level": [10]})"));
    std::vector<int> levels;
    EXPECT_THROW(for (const ConfigRow& row : table.Iterate()) levels.push_back(row.GetInt("level")), RangeError);
    EXPECT_THAT(levels, ElementsAre(10));
    EXPECT_THROW(table.UseRowByIndex(1), RangeError);
    // The id 1 stands in the first row, but since the last match counts, the search has to look at
    // "x" as well.
    EXPECT_THROW(table.IndexOf(1), TypeError) << "an id that is no number ends the search";
    EXPECT_EQ(table.UseRowByIndex(0).GetInt("level"), 10) << "a failed row leaves nothing behind";
}

TEST(ConfigRow, CellsAreReadAsWhatTheyAre) {
    Logged logged;
    ConfigTable table = *JsonManager::Parse2Table(
        R"({"id": [1], "text": [" 12 "], "down": [2.5], "up": [3.5], "minus": [-2.5], "yes": [true], "none": [null],
            "list": [[1, "a", [2]]], "large": [3000000000], "word": ["x"]})");
    ConfigRow& row = table.UseRowByIndex(0);
    // Text is trimmed and parsed, and halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4
    // and -2.5 gives -2. A null and a missing column both give 0, so Contains is needed to tell
    // them apart.
    const std::pair<const char*, int> integers[] = {
        {"text", 12}, {"down", 2}, {"up", 4}, {"minus", -2}, {"yes", 1}, {"none", 0}, {"gone", 0}};
    for (const auto& [column, value] : integers)
        EXPECT_EQ(row.GetInt(column), value) << column;
    EXPECT_THROW(row.GetInt("list"), TypeError);
    // 3000000000 is above 2147483647, the largest int.
    EXPECT_THROW(row.GetInt("large"), OverflowError);
    EXPECT_THROW(row.GetInt("word"), FormatError);

    EXPECT_FALSE(row.Get<std::string>("none"));
    EXPECT_TRUE(row.Contains("none"));
    EXPECT_FALSE(row.Contains("gone"));
    // Unlike GetInt, Get doesn't convert: a number isn't handed out as text.
    EXPECT_THROW(row.Get<std::string>("id"), TypeError);
    EXPECT_EQ(row.Get<Json>("down"), Json(2.5));

    const auto list = row.GetList("list");
    ASSERT_EQ(list->size(), 3u);
    EXPECT_TRUE((*list)[2].IsArray());
    // A cell of the wrong kind throws, while a missing column is logged and gives no list.
    EXPECT_THROW(row.GetList("id"), TypeError);
    EXPECT_FALSE(row.GetList("gone"));
    EXPECT_THAT(logged.Take(), ElementsAre("error: gone Can't convert to array."));

    // Add refuses a column that exists. An added one belongs to the current filling of the row and
    // is gone once the row is filled again.
    EXPECT_THROW(row.Add("id", 2), KeyError);
    row.Add("own", 2);
    EXPECT_EQ(row.GetInt("own"), 2);
    EXPECT_FALSE(table.UseRowByIndex(0).Contains("own"));
}

TEST(JsonManager, TablesOfAnyEncodingAreParsedAndBadOnesLogged) {
    const std::string plain = R"({"id": [1, 2]})";
    // The mark of little-endian UTF-16. The text is plain ASCII, so a zero byte after each
    // character completes the encoding.
    std::string wide = "\xff\xfe";
    for (const char c : plain)
        wide += {c, '\0'};
    for (const std::string& text : {plain, "\xef\xbb\xbf" + plain, wide})
        EXPECT_EQ(JsonManager::Parse2Table(text)->Count(), 2);

    Logged logged;
    // Broken JSON, a list instead of an object, and a column that is no list.
    for (const char* text : {"{\"id\": [1", "[1]", R"({"id": 1})"}) {
        EXPECT_FALSE(JsonManager::Parse2Table(text)) << text;
        EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("exception: "))) << text;
    }
    // A null logs its own line before the exception. An empty object does give a table, with no
    // rows and the complaint about the id column.
    EXPECT_FALSE(JsonManager::Parse2Table("null"));
    EXPECT_THAT(logged.Take(), ElementsAre(NullLine, StartsWith("exception: ")));
    EXPECT_EQ(JsonManager::Parse2Table("{}")->Count(), 0);
    EXPECT_THAT(logged.Take(), ElementsAre(NoIdLine));
}

TEST(JsonManager, WalksTheRowsOfAFileWhenAsked) {
    Logged logged;
    const auto rows = JsonManager::ParseConfigRows(R"({"id": [3, 1, 2]})");
    // The rows can be walked twice, and the second pass starts again from the first row.
    EXPECT_THAT(Ids(rows), ElementsAre(3, 1, 2));
    EXPECT_THAT(Ids(rows), ElementsAre(3, 1, 2)) << "and again";

    // Parsing waits until begin is called, so the broken text raises its error there. It is
    // thrown, not logged.
    const auto broken = JsonManager::ParseConfigRows("{");
    EXPECT_THROW(broken.begin(), JsonError);
    EXPECT_THAT(logged.Take(), ElementsAre());
    EXPECT_THAT(Ids(JsonManager::ParseConfigRows("{}")), ElementsAre());
    EXPECT_THAT(logged.Take(), ElementsAre(NoIdLine));
}

TEST(JsonManager, ReadsAndWritesTheClientsOwnTypes) {
    ClassInfo::DescribeAll();
    // The unknown field is skipped, missing ones keep their defaults, and the map keeps the order
    // of the text, b before a. Writing uses the registered name MD5, whatever case was read.
    const auto packs = JsonManager::Deserialize<OrderedMap<std::string, AssetBundleMD5>>(
        R"({"b": {"name": "b", "size": 3000000000, "md5": "x", "other": [1]}, "a": {}})");
    EXPECT_EQ(packs->at("b").size, 3'000'000'000);
    EXPECT_EQ(packs->at("b").MD5, "x") << "letter case doesn't matter when there is no exact match";
    EXPECT_EQ(JsonManager::Serialize(*packs), R"({"b":{"name":"b","size":3000000000,"MD5":"x"},"a":{"name":"","size":0,"MD5":""}})");

    // In the last object the exact name wins, so Weight becomes 3 and not 9.
    const auto box = JsonManager::Deserialize<Box>(R"({"best": {"weight": 1}, "OTHERS": [{"WEIGHT": 2}, {"weight": 9, "Weight": 3}]})");
    EXPECT_THAT((std::vector{box->Best.Weight, box->Others.at(0).Weight, box->Others.at(1).Weight}), ElementsAre(1, 2, 3));

    EXPECT_THAT(*JsonManager::Deserialize<std::vector<int>>("[1, \"2\"]"), ElementsAre(1, 2));
    // The largest value of 32 bits is accepted. Numbers outside the range of the element type
    // throw below instead of wrapping round.
    EXPECT_THAT(*JsonManager::Deserialize<std::vector<std::uint32_t>>("[4294967295]"), ElementsAre(0xffffffff));
    for (const char* number : {"[256]", "[-1]"})
        EXPECT_THROW(JsonManager::Deserialize<std::vector<std::uint8_t>>(number), OverflowError);
    const auto lists = JsonManager::Deserialize<OrderedMap<std::string, std::vector<int>>>(R"({"a": null, "b": [1]})");
    EXPECT_TRUE(lists->at("a").empty()) << "one missing list doesn't spoil the others";
    EXPECT_THROW(JsonManager::Deserialize<std::vector<int>>("{}"), TypeError);
    EXPECT_THROW(JsonManager::Deserialize<AssetBundleMD5>("[]"), TypeError);
    EXPECT_THROW((JsonManager::Deserialize<OrderedMap<std::string, std::string>>(R"({"a": {}})")), TypeError);
    // The float is written in its short form, not with the digits that widening it to double would
    // show.
    EXPECT_EQ(JsonManager::Serialize(OrderedMap<std::string, float>{{"a", 0.1f}}), R"({"a":0.1})");
}

TEST(JsonManager, AFileThatCannotBeReadIsLoggedWithItsPath) {
    Logged logged;
    const std::string path = Folders::Persistent() + "/list.json";
    EXPECT_FALSE(JsonManager::DeserializeFile<Json>(path));
    // The path comes first, since the exception alone need not name the file. Once the file
    // exists, the same call succeeds.
    EXPECT_THAT(logged.Take(), ElementsAre("error: " + path, StartsWith("exception: ")));
    Files::Write(path, "[1]");
    EXPECT_EQ(JsonManager::DeserializeFile<Json>(path)->Count(), 1u);
}
