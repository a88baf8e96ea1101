/*
 * Checks the content's tables against a built-in list of their columns, and tells whether a server
 * list admits a version. FaultIn looks up a table by its path and has its columns checked, or its
 * entries if it is the list of emojis. The checks stop at the first fault and return it as a
 * message for the content's maker; an empty text means that none was found. LetsIn works apart
 * from that and compares versions number by number.
 */
#include "tools/omni-pack/Tables.h"

#include "engine/base/Errors.h"
#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "tools/omni-pack/ContentFolder.h"

#include <algorithm>
#include <set>
#include <vector>

namespace {

// What a cell can contain, and what error messages call it.
struct Kind {
    // Messages go on with "is expected, not ...", so these words have to fit in front of that;
    // hence the comma at the end of those for Version.
    const char* Words;
    bool (*Fits)(const Json& cell);
};

// ToInt32 itself decides what fits, so a cell that has passed can later be converted without an
// exception.
constexpr Kind Whole{"a whole number", [](const Json& cell) {
                         try {
                             ToInt32(cell);
                             return true;
                         } catch (const std::exception&) {
                             return false;
                         }
                     }};
// An empty cell, null, is fine here, but not in a column of the kind Version.
constexpr Kind Words{"a text", [](const Json& cell) { return cell.IsText() || cell.IsNull(); }};
constexpr Kind Name{"a name", [](const Json& cell) { return !cell.IsArray() && !cell.IsObject(); }};
constexpr Kind Number{"a number", [](const Json& cell) { return !cell.IsNull() && ParseNumber(cell.TextForm()).has_value(); }};
constexpr Kind Version{"a version, such as \"1.0.0\",", [](const Json& cell) { return cell.IsText() && !Trim(cell.Text()).empty(); }};
// An empty list fits too. The numbers have to be integers in the JSON itself: "times": "1" is
// refused.
constexpr Kind Clips{R"(a list of clips: [{"path": "Hatch", "times": 1, "volume": 100}])", [](const Json& cell) {
                         return cell.IsArray() && std::ranges::all_of(cell.Elements(), [](const Json& clip) {
                                    const auto isWhole = [&clip](const char* name) { return clip[name].GetKind() == Json::Kind::Integer; };
                                    return clip["path"].IsText() && isWhole("times") && isWhole("volume");
                                });
                     }};

struct Column {
    std::string_view Name;
    Kind Holds;
    // A column that isn't needed may be missing, but when it is there, its cells are checked all
    // the same.
    bool IsNeeded = true;
};
struct Table {
    std::string_view Path;
    std::vector<std::string_view> Endings;  // each, added to Path, makes the path of a file
    std::vector<Column> Columns;
    // Where this is false, ids may occur twice, but still have to be whole numbers.
    bool HasUniqueIds = true;
};

const std::vector<Table>& All() {
    static const std::vector<Table> tables{
        {"lua/Config/string/StringConfig_",
         {"Interface.json", "Hint.json", "Dialogue.json", "Task.json", "Item.json", "Unit.json", "Skill.json", "Activity.json", "Name.json",
          "Review.json"},
         {{"string", Words}}},
        {"lua/Config/client/ABFileConfig",
         {"Head.json", "Icon.json", "Skill.json", "UI.json", "Review.json"},
         {{"ab_name", Words}, {"asset_name", Words}}},
        {"lua/Config/client/AudioConfig.json",
         {""},
         {{"content", Clips},
          {"priority", Whole, false},
          {"ctrl_fadein", Whole, false},
          {"ctrl_fadeout", Whole, false},
          {"ctrl_bgm", Whole, false},
          {"ctrl_time", Whole, false}},
         false},
        {"lua/Config/normal/BadWords.json", {""}, {{"string", Words}}, false},
        {"lua/Config/normal/CodeRanges.json", {""}, {{"from", Words}, {"to", Words}}, false},
        {"lua/Config/ui/UIPanelConfig.json", {""}, {{"layer_name", Name}, {"layer_order", Whole}}},
        {Tables::ClientVersion, {""}, {{"version", Version}}},
    };
    return tables;
}

// Rows count from 0 in the code and from 1 in messages: row 0 of "id" gives: column "id", row 1.
std::string Place(std::string_view column, std::size_t row) {
    return "column \"" + std::string(column) + "\", row " + ToText(row + 1) + ": ";
}

std::string FaultInCells(const Json& cells, const Column& column) {
    for (std::size_t row = 0; row < cells.Count(); ++row)
        if (!column.Holds.Fits(cells[row]))
            return Place(column.Name, row) + column.Holds.Words + " is expected, not " + cells[row].Write();
    return {};
}

// The lengths of all columns are compared first, also of those that the list doesn't know. With
// two ids and one cell in "string", the message is: column "string" has 1 rows, and "id" has 2.
std::string FaultInTable(const Json& json, const Table& table) {
    const Json& ids = json["id"];
    if (!ids.IsArray())
        return R"(a table has columns of equal length, and one is called "id": {"id": [1, 2], "string": ["one", "two"]})";
    std::vector<std::string_view> names;
    for (const auto& [name, cells] : json.Members()) {
        names.push_back(name);
        if (!cells.IsArray() || cells.Count() != ids.Count())
            return "column \"" + name + "\" has " + ToText(cells.Count()) + " rows, and \"id\" has " + ToText(ids.Count());
    }
    // What remains are the candidates for a misspelt name. Otherwise a correct ctrl_fadein might
    // be taken for a misspelt ctrl_fadeout when the latter is left out.
    std::erase_if(names, [&table](std::string_view name) {  // columns with known names aren't misspelt
        return name == "id" || std::ranges::find(table.Columns, name, &Column::Name) != table.Columns.end();
    });
    for (const Column& column : table.Columns)
        if (const Json* const cells = json.Find(column.Name)) {
            if (const std::string fault = FaultInCells(*cells, column); !fault.empty())
                return fault;
        } else if (ids.Count() > 0) {
            // This comes before the question whether the column is needed, so that a misspelt
            // optional column is reported too, and not silently ignored. A table without rows may
            // lack its columns.
            const std::string name(column.Name), misspelt(Nearest(name, names));
            if (!misspelt.empty())
                return "column \"" + misspelt + "\" has to be \"" + name + "\"";
            if (column.IsNeeded)
                return "there is no column \"" + name + "\"";
        }
    // The ids have to pass this before the loop below converts them with ToInt32.
    if (const std::string fault = FaultInCells(ids, {"id", Whole}); !fault.empty())
        return fault;
    std::set<int> known;
    // For the ids 3, 5, 3 the third insertion fails, and the message names row 3 and the id 3.
    for (std::size_t row = 0; table.HasUniqueIds && row < ids.Count(); ++row)
        if (!known.insert(ToInt32(ids[row])).second)
            return Place("id", row) + "there is a row " + ids[row].Write() + " already";
    return {};
}

// The table of emojis is a list with an entry for each, and has no columns.
std::string FaultInEmoji(const Json& list) {
    if (!list.IsArray())
        return R"(this is a list: [{"Key": "[hi]", "X": 0, "Y": 0.75, "Size": 0.25}])";
    std::set<std::string> known;
    for (std::size_t row = 0; row < list.Count(); ++row) {
        for (const char* name : {"X", "Y", "Size"})
            if (!Number.Fits(list[row][name]))
                return Place(name, row) + Number.Words + " is expected, not " + list[row][name].Write();
        const Json& key = list[row]["Key"];
        // The key is only added to the known ones if it is a text. Keys that differ in capital
        // letters count as different emojis.
        if (!key.IsText() || !known.emplace(key.Text()).second)
            return Place("Key", row) +
                   (key.IsText() ? "there is an emoji " + key.Write() + " already" : "a text is expected, not " + key.Write());
    }
    return {};
}

// Parts that aren't numbers count as 0: "1.x" gives 1, 0.
std::vector<int> NumbersOf(std::string_view version) {
    std::vector<int> numbers;
    for (const std::string& part : Split(version, '.'))
        numbers.push_back(ParseInt32(part).value_or(0));
    numbers.resize(std::min<std::size_t>(numbers.size(), 3));  // the client compares no more
    return numbers;
}

}  // namespace

std::string Tables::FaultIn(std::string_view path, const Json& table) {
    // Without its variant, the file of each language is checked against the same entry of the
    // list.
    const std::string plain = VariantPath(path).Path;
    if (EqualsIgnoringCase(plain, "lua/Config/ui/UIEmojiConfig.json"))
        return FaultInEmoji(table);
    for (const Table& known : All())
        for (const std::string_view ending : known.Endings)
            if (EqualsIgnoringCase(plain, std::string(known.Path).append(ending)))
                return FaultInTable(table, known);
    // A path that isn't in the list gets the same answer as a table without a fault.
    return {};
}

bool Tables::LetsIn(const Json& serverList, std::string_view version) {
    const Json &least = serverList["version_min"], &most = serverList["version_max"];
    const std::vector<int> numbers = NumbersOf(version);
    // Both limits are themselves admitted, and one that isn't a text doesn't limit anything. As
    // numbers are compared, "1.10.0" is above a least version of "1.9.0", though as a text it
    // would come before it.
    return (!least.IsText() || numbers >= NumbersOf(least.Text())) && (!most.IsText() || numbers <= NumbersOf(most.Text()));
}
