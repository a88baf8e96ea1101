/*
 * Tests a map that is walked in the order in which its keys were first set. A new value for a
 * known key keeps its place; a key that was erased and set again goes to the end. Single cases
 * come first, then a long random run against a plain list that follows the same rules in the
 * simplest way.
 */
#include "engine/base/OrderedMap.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <list>
#include <memory>
#include <random>
#include <string>

namespace {

// Joins the keys as they are walked, so that one comparison checks both content and order.
std::string Keys(const OrderedMap<std::string, int>& map) {
    std::string keys;
    for (const auto& [key, value] : map)
        keys += key;
    return keys;
}

}  // namespace

TEST(OrderedMap, KeepsTheOrderInWhichKeysWereSet) {
    OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
    map["c"] = 4;
    map.insert_or_assign("a", 5);
    EXPECT_EQ(Keys(map), "cab");
    EXPECT_EQ(map.at("c"), 4);

    EXPECT_EQ(map.erase("c"), 1u);
    EXPECT_EQ(map.erase("c"), 0u);
    map["c"] = 6;
    EXPECT_EQ(Keys(map), "abc");
    EXPECT_THROW(map.at("d"), KeyError);
    EXPECT_FALSE(map.contains("d"));
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
    OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}};
    // This reference has to survive the hundred insertions and the erasing of other entries below.
    int& kept = map["c"];
    std::string seen;
    for (auto entry = map.begin(); entry != map.end();) {
        seen += entry->first;
        if (entry->first == "a")
            for (int i = 0; i < 100; ++i)
                map["x" + std::to_string(i)] = i;
        // The entries added at "a" are still met by this walk, after "c". "b" and all the x
        // entries are erased on the way, and erase returns the entry that follows.
        entry = entry->first[0] == 'x' || entry->first == "b" ? map.erase(entry) : std::next(entry);
    }
    EXPECT_EQ(seen.substr(0, 7), "abcx0x1");
    EXPECT_EQ(Keys(map), "ac");
    EXPECT_EQ(&kept, &map["c"]);
}

TEST(OrderedMap, CopiesAndMovesWhole) {
    OrderedMap<int, std::shared_ptr<int>> map;
    const auto counted = std::make_shared<int>(1);
    for (int i = 0; i < 100; ++i)
        map[i * 8] = counted;
    auto copy = map;
    // 100 in each map and the one held here. Moving adds none, so 101 remain once the copy is
    // emptied.
    EXPECT_EQ(counted.use_count(), 201);
    const auto moved = std::move(map);
    EXPECT_EQ(moved.size(), 100u);
    EXPECT_TRUE(moved.contains(792));
    copy = {};
    EXPECT_TRUE(copy.empty() && copy.begin() == copy.end());
    EXPECT_EQ(counted.use_count(), 101);
    // An emptied map must work like a new one, without leftovers of the old order.
    copy[1] = counted;
    copy.clear();
    copy[2] = counted;
    EXPECT_EQ(copy.begin()->first, 2);
}

TEST(OrderedMap, AgreesWithAPlainListOverManyChanges) {
    OrderedMap<int, int> map;
    std::list<std::pair<int, int>> plain;
    // The fixed seed makes a failure repeatable. With 300 keys and 20,000 steps, keys are erased
    // and set again many times.
    std::mt19937 random(5);
    for (int i = 0; i < 20'000; ++i) {
        const int key = int(random() % 300);
        const auto found = std::find_if(plain.begin(), plain.end(), [&](const auto& entry) { return entry.first == key; });
        if (random() % 2 == 0) {
            map[key] = i;
            if (found != plain.end())
                found->second = i;
            else
                plain.emplace_back(key, i);
        } else {
            ASSERT_EQ(map.erase(key), found != plain.end() ? 1u : 0u);
            if (found != plain.end())
                plain.erase(found);
        }
    }
    EXPECT_TRUE(std::equal(map.begin(), map.end(), plain.begin(), plain.end(), [](const auto& a, const auto& b) {
        return a.first == b.first && a.second == b.second;
    }));
}
