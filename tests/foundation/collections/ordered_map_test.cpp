/*
 * Pins down a map that iterates in the order of insertion and still finds entries by key. The
 * tests go from order, through look-up by string views, to copies and moves, after which the
 * look-up must belong to the new map alone.
 */
#include "foundation/collections/ordered_map.h"

#include <gmock/gmock.h>

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMap, KeepsTheOrderOfInsertion) {
    OrderedMap<int, std::string> map{{7, "seven"}, {3, "three"}};
    map[5] = "five";
    // Assigning to a known key changes the value but keeps its place. Only erasing 7 and adding it
    // again moves it to the end.
    map[7] = "seven again";
    EXPECT_FALSE(map.emplace(3, "no").second);
    EXPECT_THAT(map, ElementsAre(Pair(7, "seven again"), Pair(3, "three"), Pair(5, "five")));

    map.erase(7);
    map.emplace(7, "new");
    EXPECT_THAT(map, ElementsAre(Pair(3, "three"), Pair(5, "five"), Pair(7, "new")));
    // The same pairs in another order make a different map.
    EXPECT_NE(map, (OrderedMap<int, std::string>{{5, "five"}, {3, "three"}, {7, "new"}}));
}

TEST(OrderedMap, FindsTextsByViews) {
    OrderedMap<std::string, int> map{{"sawblade", 7001}, {"shield", 7100}};
    const std::string_view line = "shield:sawblade";
    // The views are "shield" (0 to 5) and "sawblade" (from 7 on), parts of a longer text without
    // an end mark of their own.
    EXPECT_EQ(map.at(line.substr(0, 6)), 7100);
    EXPECT_TRUE(map.contains(line.substr(7)));
    EXPECT_EQ(map.find("magnet"), map.end());
    EXPECT_THROW(map.at("magnet"), std::out_of_range);
}

TEST(OrderedMap, CopiesAndMovesWithItsLookUp) {
    // Short texts lie inside their string, so they move with it.
    OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}};
    OrderedMap<std::string, int> copy = map;
    copy["a"] = 10;
    EXPECT_EQ(map.at("a"), 1);

    OrderedMap<std::string, int> moved = std::move(map);
    EXPECT_TRUE(map.empty());
    EXPECT_EQ(moved.at("b"), 2);
    map = std::move(copy);
    EXPECT_EQ(map.at("a"), 10);
    EXPECT_EQ(map.erase("a"), 1u);
    EXPECT_FALSE(map.contains("a"));
}

}  // namespace

}  // namespace Vantrell
