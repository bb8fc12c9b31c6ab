/*
 * Tests the map helpers for merging, lookup with a fallback, visiting values and multiplying them.
 * Maps may be given as pointers, where null means absent: merging then does nothing, and a lookup
 * returns the fallback.
 */
#include "foundation/collections/maps.h"

#include <gmock/gmock.h>
#include <limits>
#include <map>
#include <string>

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Maps, TakeOtherMapsUpToTheFirstKeyTheyHold) {
    std::map<int, int> amounts{{2, 20}};
    // std::map is walked in key order, so 1 is added before 2 throws. There is no rollback, and
    // the old value 20 stays.
    EXPECT_THROW(Extensions::AddRange(amounts, std::map<int, int>{{1, 1}, {2, 2}, {3, 3}}), std::invalid_argument);
    EXPECT_THAT(amounts, ElementsAre(Pair(1, 1), Pair(2, 20)));
}

TEST(Maps, ConvertTheValuesTheyTakeAfterTheAction) {
    std::map<int, std::string> names;
    const std::map<int, const char*> items{{1, "a"}, {2, "b"}};
    std::string seen;
    // The action gets the source's type, here const char*, not the string that is stored.
    Extensions::AddRange(names, items, [&](int key, const char* name) { seen += std::to_string(key) + name; });
    EXPECT_THAT(names, ElementsAre(Pair(1, "a"), Pair(2, "b")));
    EXPECT_EQ(seen, "1a2b");
}

TEST(Maps, MayBeAbsent) {
    std::map<int, int> amounts{{1, 10}};
    std::map<int, int>* absent = nullptr;
    Extensions::AddRange(absent, amounts);
    Extensions::AddRange(&amounts, absent);
    EXPECT_THAT(amounts, ElementsAre(Pair(1, 10)));

    EXPECT_EQ(Extensions::GetOrDefault(amounts, 1, 7), 10);
    // A key missing from an existing map gives 0; the 7 is used just for an absent map.
    EXPECT_EQ(Extensions::GetOrDefault(amounts, 2, 7), 0);
    EXPECT_EQ(Extensions::GetOrDefault(absent, 1, 7), 7);
}

TEST(Maps, HandOutTheirValuesToChange) {
    std::map<int, int> amounts{{1, 10}, {2, 20}};
    Extensions::ForEachValue(amounts, [](int& value) { ++value; });
    Extensions::ForEachValue(amounts, std::function<void(int)>());
    EXPECT_THAT(amounts, ElementsAre(Pair(1, 11), Pair(2, 21)));
}

TEST(Maps, MultiplyWithin32Bits) {
    const std::map<int, int> costs{{1, 5}, {2, std::numeric_limits<int>::max()}};
    // Doubling 2147483647 gives 4294967294, which wraps to -2 in 32 bits.
    EXPECT_THAT(Extensions::MultipliedValueDict(costs, 2), ElementsAre(Pair(1, 10), Pair(2, -2)));
}

}  // namespace

}  // namespace Vantrell::Utils
