/*
 * Checks how an enum's values are split into its members, based on the list that `DeclaredValues`
 * gives. Both ways of splitting are compared: into the largest members that fit, and into members
 * with a single bit.
 */
#include "foundation/enum_flags.h"

#include <array>
#include <gmock/gmock.h>

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
namespace Extensions = Utils::Extensions;

enum class Step { None = 0, Race = 1, Claim = 2, Both = 3, Shop = 4, Last = 1 << 31, All = -1 };
// The list is out of order, while the results are expected from the lowest bit to the highest.
// `Last` is negative as an int and must still come after `Shop`.
constexpr auto DeclaredValues(Step) {
    using enum Step;
    return std::array{All, Last, Shop, Both, None, Race, Claim};
}

enum class Context { Find = 1, Create = 2 };
constexpr auto DeclaredValues(Context) { return std::array{Context::Find, Context::Create}; }

TEST(EnumFlags, AreTheMembersWithASingleBit) {
    EXPECT_THAT(Extensions::GetFlagValues<Step>(), ElementsAre(Step::Race, Step::Claim, Step::Shop, Step::Last));
}

TEST(EnumFlags, TakeAValueApart) {
    // For 7 the flags are `Both` (3) and `Shop` (4), the single bits 1, 2 and 4. A bit without a
    // member voids the whole result: 9 is 8 + 1 and gives nothing, not `Race`.
    const struct {
        int value;
        std::vector<Step> flags, individualFlags;
    } cases[] = {
        {0, {Step::None}, {}},
        {3, {Step::Both}, {Step::Race, Step::Claim}},
        {6, {Step::Claim, Step::Shop}, {Step::Claim, Step::Shop}},
        {7, {Step::Both, Step::Shop}, {Step::Race, Step::Claim, Step::Shop}},
        {9, {}, {}},  // no member has the 8
        {-1, {Step::All}, {}},
    };
    for (const auto& [value, flags, individualFlags] : cases) {
        EXPECT_EQ(Extensions::GetFlags(Step(value)), flags) << value;
        EXPECT_EQ(Extensions::GetIndividualFlags(Step(value)), individualFlags) << value;
    }
    // `Context()` is 0, and `Context` has no member for 0, unlike `Step` with its `None`.
    EXPECT_THAT(Extensions::GetFlags(Context()), ElementsAre());
}

}  // namespace

}  // namespace Vantrell::Game
