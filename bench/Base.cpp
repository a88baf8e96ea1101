/*
 * Sets the engine's basic data types against plain counterparts: Json against its parser without a
 * result, a config table against bare parsing, and OrderedMap against std::unordered_map. The
 * first two ratios read the same generated text, so their numbers can be related to each other.
 * The results go into DoNotOptimize, since the compiler could otherwise drop work whose outcome
 * nobody uses.
 */
#include "bench/Measure.h"

#include "client/config/json/JsonManager.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <nlohmann/json.hpp>

#include <string>
#include <unordered_map>
#include <vector>

namespace {

// Sizes both the generated table and the maps. The texts of the ratios name the same number and
// have to change with it.
constexpr int Rows = 10'000;

// The usual columns of the game's tables: numbers, Chinese names, English texts, small lists and truth values.
const std::string& TableText() {
    // Built on the first call and then kept, so that later calls cost next to nothing. The table
    // is stored by columns: one array of 10,000 values for each key.
    static const std::string text = [] {
        Json id, name, description, strength, speed, skills, isBoss;
        for (int i = 0; i < Rows; ++i) {
            // 7919 has no common factor with 100,000, so the numbers of all rows differ while
            // looking unordered: row 13 gives 102,947 and thus 2947. The largest product, about 79
            // million, fits an int.
            const std::string number = std::to_string(i * 7919 % 100'000);
            id.Add(i + 1);
            name.Add("火龙" + number);
            description.Add("Monster " + number + " wins the fight");
            strength.Add(i * 31 % 9973);
            speed.Add(i % 1000 / 100.0);
            skills.Add(Json().Add(1).Add(2).Add(3));
            isBoss.Add(i % 2 == 0);
        }
        return Json()
            .Set("id", id)
            .Set("name", name)
            .Set("description", description)
            .Set("strength", strength)
            .Set("speed", speed)
            .Set("skills", skills)
            .Set("isBoss", isBoss)
            .Write();
    }();
    return text;
}

// Receives the parser's events and drops them, which leaves the bare cost of reading the text.
// Returning true tells the parser to go on, so a single false would end the parsing early.
struct DeafListener {
    bool null() { return true; }
    bool boolean(bool) { return true; }
    bool number_integer(std::int64_t) { return true; }
    bool number_unsigned(std::uint64_t) { return true; }
    bool number_float(double, const std::string&) { return true; }
    bool string(std::string&) { return true; }
    bool binary(std::vector<std::uint8_t>&) { return true; }
    bool key(std::string&) { return true; }
    bool start_object(std::size_t) { return true; }
    bool end_object() { return true; }
    bool start_array(std::size_t) { return true; }
    bool end_array() { return true; }
    // Stops at broken text, whereupon sax_parse returns false.
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception&) { return false; }
};

const Ratio s_Json(
    "A JSON table of 10,000 rows, to its parser with nobody listening", 1.3,
    [](benchmark::State& state) {
        for (auto _ : state)
            benchmark::DoNotOptimize(Json::Parse(TableText()));
    },
    [](benchmark::State& state) {
        for (auto _ : state) {
            DeafListener nobody;
            benchmark::DoNotOptimize(nlohmann::json::sax_parse(TableText(), &nobody));
        }
    });

const Ratio s_Table(
    "Loading a table of 10,000 rows and reading every cell, to parsing its JSON", 1.3,
    [](benchmark::State& state) {
        for (auto _ : state) {
            std::size_t sum = 0;
            // The table is parsed anew in each round, so the ratio covers loading as well as
            // reading.
            ConfigTable table = *JsonManager::Parse2Table(TableText());
            for (const ConfigRow& row : table.Iterate()) {
                // Each column is read in its own type and flows into the sum, so that no read can
                // be left out. Texts and lists count with their size, and the speed adds 1 if it
                // is above 5.
                sum += static_cast<std::size_t>(row.GetInt("id") + row.GetInt("strength") + *row.Get<bool>("isBoss"));
                sum += row.Get<std::string_view>("name")->size() + row.Get<std::string_view>("description")->size();
                sum += row.Get<std::span<const Json>>("skills")->size() + (*row.Get<double>("speed") > 5);
            }
            benchmark::DoNotOptimize(sum);
        }
    },
    [](benchmark::State& state) {
        for (auto _ : state)
            benchmark::DoNotOptimize(Json::Parse(TableText()));
    });

// Fills a map of the given type and looks up each key once per round, in the order of insertion.
// Only the lookups are in the measured loop.
template <class Map> void LookUp(benchmark::State& state) {
    std::vector<std::string> names;
    Map map;
    // emplace_back returns the new name, which is copied into the map as its key. As the numbers
    // don't repeat, the map ends up with exactly 10,000 entries.
    for (int i = 0; i < Rows; ++i)
        map[names.emplace_back("ui/panel/" + std::to_string(i * 7919 % 100'000))] = i;
    for (auto _ : state) {
        int sum = 0;
        // The result of find is used unchecked, which is fine as long as the names are the very
        // keys inserted above. The sum, 49,995,000, fits an int.
        for (const std::string& name : names)
            sum += map.find(name)->second;
        benchmark::DoNotOptimize(sum);
    }
}

const Ratio s_Map("Looking up 10,000 texts in an ordered map, to an unordered one", 1.2, LookUp<OrderedMap<std::string, int>>,
                  LookUp<std::unordered_map<std::string, int>>);

}  // namespace
