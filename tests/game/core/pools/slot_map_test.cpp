/*
 * Checks a hash map that keeps its entries in slots: which slot a new key gets, lookup after many
 * changes, and a walk during which the map changes. A walk follows the slots, so the keys joined
 * in that order show where each one sits.
 */
#include "game/core/pools/slot_map.h"

#include <gtest/gtest.h>

#include <string>
#include <string_view>

namespace {

using Map = QM::SlotMap<std::string, int, std::hash<std::string_view>>;

std::string Walked(const Map& map) {
    std::string keys;
    for (const auto& [key, value] : map) keys += key;
    return keys;
}

TEST(SlotMap, NewKeysTakeThePlacesFreedLast) {
    Map map;
    for (const char* key : {"a", "b", "c", "d"}) map[key] = 1;
    map.Remove("b");
    map.Remove("c");
    // The place of c was freed last and goes to x, that of b goes to y, and z is appended: a, y,
    // x, d, z.
    map["x"], map["y"], map["z"];
    EXPECT_EQ(Walked(map), "ayxdz");
    map.Clear();
    map["q"];
    EXPECT_EQ(Walked(map), "q");
}

TEST(SlotMap, FindsEveryKeyThroughGrowthAndRemoval) {
    Map map;
    for (int i = 0; i < 1000; ++i) map[std::to_string(i)] = i;
    for (int i = 0; i < 1000; i += 3) EXPECT_TRUE(map.Remove(std::to_string(i)));
    // The loop before removed 334 keys and this one puts 167 back, negated: 1000 - 334 + 167 =
    // 833.
    for (int i = 0; i < 1000; i += 6) map[std::to_string(i)] = -i;
    EXPECT_EQ(map.Count(), 833u);
    for (int i = 0; i < 1000; ++i) {
        const int* value = map.Find(std::to_string(i));
        if (i % 3 == 0 && i % 6 != 0) {
            EXPECT_EQ(value, nullptr) << i;
        } else {
            ASSERT_NE(value, nullptr) << i;
            EXPECT_EQ(*value, i % 6 == 0 ? -i : i);
        }
    }
}

TEST(SlotMap, AWalkStandsRemovingAndAdding) {
    Map map;
    for (const char* key : {"a", "b", "c"}) map[key] = 1;
    std::string seen;
    for (const auto& [key, value] : map) {
        seen += key;
        // Removed before the walk gets there, so b is not seen.
        if (key == "a") map.Remove("b");
        if (key == "c" && map.Count() < 20) {
            // Adds 22 keys, d to y, to a map of two in the middle of the walk, which then goes on
            // through the appended ones.
            for (char c = 'd'; c < 'z'; ++c) map[std::string(1, c)];
        }
    }
    EXPECT_EQ(seen, "acefghijklmnopqrstuvwxy");  // "d" took the place of "b", behind the walk
}

}  // namespace
