/*
 * Covers the search, random pick, shuffle and iteration helpers for sequences, whether passed as
 * objects or as pointers that may be null. Searches run from the end and hand out pointers or
 * indexes into the caller's sequence. Random helpers ask the current Chance, which PlannedChance
 * replaces with scripted picks so that results and the ranges asked for can be checked.
 */
#include "foundation/collections/lists.h"

#include <array>
#include <gmock/gmock.h>
#include <map>
#include <memory>
#include <span>
#include <string>

namespace Vantrell::Utils {

namespace {

using testing::ElementsAre;
using testing::Optional;

// Picks what it is told to, and remembers among how many.
struct PlannedChance : Chance {
    explicit PlannedChance(std::vector<int> picks) : picks(std::move(picks)) {}
    int Next(int count) override {
        counts.push_back(count);
        // The count is stored first, so its index is that of the pick. Asking more often than
        // planned throws from at().
        return picks.at(counts.size() - 1);
    }

    std::vector<int> picks;
    std::vector<int> counts;
    // Declared last, so that both vectors exist before this object is put to use, and it is
    // destroyed before them.
    Use<Chance> use{*this};
};

constexpr auto isFour = [](int value) { return value == 4; };
constexpr auto isNine = [](int value) { return value == 9; };

TEST(Lists, AreSearchedFromTheEnd) {
    const std::vector numbers{4, 7, 4};
    int calls = 0;
    const auto countedIsFour = [&](int value) { return ++calls, value == 4; };
    EXPECT_EQ(Extensions::FindIndex(numbers, countedIsFour), 2);
    // One call is enough because the last element already matches.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Extensions::Find(numbers, isFour), 4);
    EXPECT_EQ(Extensions::TryFind(numbers, isFour), &numbers[2]);
    EXPECT_THAT(Extensions::TryFindIndex(numbers, isFour), Optional(2));
    EXPECT_TRUE(Extensions::Contains(numbers, 7));

    EXPECT_EQ(Extensions::FindIndex(numbers, isNine), -1);
    EXPECT_EQ(Extensions::Find(numbers, isNine), 0);
    EXPECT_EQ(Extensions::TryFind(numbers, isNine), nullptr);
    EXPECT_EQ(Extensions::TryFindIndex(numbers, isNine), std::nullopt);
    EXPECT_FALSE(Extensions::Contains(numbers, 9));
}

TEST(Lists, AreWhateverHasAnOrder) {
    // A span doesn't own its elements, so writing through the pointer found must change the array
    // itself.
    std::array array{1, 4};
    *Extensions::TryFind(std::span(array), isFour) = 5;
    EXPECT_THAT(array, ElementsAre(1, 5));

    // These elements can't be copied, so the search has to work on references.
    std::vector<std::unique_ptr<std::string>> owned;
    owned.push_back(std::make_unique<std::string>("tip"));
    const auto* found = Extensions::TryFind(owned, [](const auto& text) { return *text == "tip"; });
    EXPECT_EQ(found, &owned[0]);
}

TEST(Lists, MayBeAbsentAndSoMayPredicates) {
    std::vector numbers{4};
    std::vector<int>* list = &numbers;
    EXPECT_EQ(Extensions::TryFind(list, isFour), &numbers[0]);
    // Calling an empty std::function would throw; here it counts as finding nothing.
    EXPECT_EQ(Extensions::TryFind(list, std::function<bool(int)>()), nullptr);
    EXPECT_EQ(Extensions::TryFindIndex(list, std::function<bool(int)>()), std::nullopt);
    list = nullptr;
    EXPECT_EQ(Extensions::TryFind(list, isFour), nullptr);
    EXPECT_EQ(Extensions::TryFindIndex(list, isFour), std::nullopt);
    EXPECT_EQ(Extensions::GetRandom(list), 0);
    EXPECT_EQ(Extensions::Shuffle(list), std::nullopt);
}

TEST(Lists, ForEachGoesThroughAnySequenceAndHandsItBack) {
    std::vector numbers{1, 2};
    // The inner call returns the sequence for the outer one, whose empty function leaves it alone.
    Extensions::ForEach(Extensions::ForEach(numbers, [](int& value) { value *= 10; }), std::function<void(int)>());
    EXPECT_THAT(numbers, ElementsAre(10, 20));

    std::string walked;
    Extensions::ForEach(std::map<int, std::string>{{2, "b"}, {1, "a"}},
                        [&](const auto& entry) { walked += entry.second; });
    EXPECT_EQ(walked, "ab");
}

TEST(Lists, ContainAllOfWhatHasNoRepeats) {
    // The last case is false although the source holds 1 twice: a repeat in the second list is
    // enough to fail.
    const struct {
        std::vector<int> source, other;
        bool containsAll;
    } cases[] = {
        {{1, 2}, {2, 1}, true}, {{1, 2, 2}, {2}, true},     {{1, 2}, {}, true},
        {{1, 2}, {3}, false},   {{1, 1, 2}, {1, 1}, false},
    };
    for (const auto& [source, other, containsAll] : cases) {
        EXPECT_EQ(Extensions::ContainsAll(source, other), containsAll) << testing::PrintToString(other);
    }
}

TEST(RandomPicks, DrawAmongTheElementsFromTheOffsetOn) {
    PlannedChance chance({2, 1});
    const std::vector<std::string> names{"a", "b", "c"};
    EXPECT_EQ(Extensions::GetRandom(names), "c");
    // From offset 1 on there are two elements, and pick 1 among them is index 1 + 1 = 2.
    EXPECT_EQ(Extensions::GetRandom(names, 1), "c");
    // Offsets outside 0 to 2 give a default value without asking for a number, so just two counts
    // are recorded.
    for (int offset : {-1, 3, 4}) EXPECT_EQ(Extensions::GetRandom(names, offset), "") << offset;
    EXPECT_THAT(chance.counts, ElementsAre(3, 2));
}

TEST(RandomPicks, ShuffleMovesOneRemainingElementAfterTheOther) {
    PlannedChance chance({1, 1, 0});
    const std::vector numbers{1, 2, 3};
    // Pick 1 takes 2 and leaves 1, 3; pick 1 then takes 3, and pick 0 the remaining 1.
    EXPECT_THAT(Extensions::Shuffle(numbers), Optional(ElementsAre(2, 3, 1)));
    EXPECT_THAT(chance.counts, ElementsAre(3, 2, 1));
    EXPECT_EQ(Extensions::Shuffle(std::vector<int>()), std::nullopt);
}

}  // namespace

}  // namespace Vantrell::Utils
