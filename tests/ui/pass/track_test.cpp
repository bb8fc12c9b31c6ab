// The rules of the track, on the shipped pass: tiers 0 to 34, and 35 that repeats.
#include <gmock/gmock.h>

#include "season_player.h"
#include "ui/pass/track_rules.h"

namespace Vantrell::Game {

namespace {

// Sets the progress and upgrade of the active pass itself, which needs a sign-in before. An
// earlier result shares that state, so a later call changes it too.
ShownPass PassAt(int progress, bool isPremium = false) {
    const ShownPass pass = *ShownPass::Active();
    pass.Progression->SetTotalProgress(progress);
    pass.Progression->SetPremium(isPremium);
    return pass;
}

TEST(PassTrack, ATiersRowIsItsNumberAndTheRepeatingOneHasTwo) {
    using enum TierRowKind;
    TestGame game;
    SeasonPlayer().SignIn(game);
    const std::vector<TierRow> rows = GetTierRows(*PassAt(0).Config);
    // Tiers 0 to 35 make 36 rows, and the repeating tier adds one more.
    ASSERT_EQ(rows.size(), 37u);
    // Row and tier agree up to 35. Row 36 is the second one of tier 35.
    const std::tuple<int, TierRowKind, int> cases[] = {
        {0, First, 0}, {1, Default, 1}, {34, Default, 34}, {35, Bonus, 35}, {36, Repeatable, 35}};
    for (const auto& [row, kind, tier] : cases) {
        EXPECT_EQ(rows[row].Kind, kind) << row;
        EXPECT_EQ(rows[row].SlotConfig->StepId, tier) << row;
    }
}

TEST(PassTrack, RowsFollowTheProgress) {
    using enum ElementProgressState;
    TestGame game;
    SeasonPlayer().SignIn(game);
    // At 200, tier 4 is reached and tier 5 is being worked on. Tier 35 counts as in progress
    // although it lies far ahead.
    const std::pair<int, ElementProgressState> cases[] = {
        {0, Completed}, {4, Completed}, {5, InProgress}, {6, NotCompleted}, {35, InProgress}};
    const ShownPass pass = PassAt(200);
    for (const auto& [tier, state] : cases)
        EXPECT_EQ(GetRowProgressState(pass, *pass.Config->GetSlotByKey(tier)), state) << tier;
    // The step from tier 4 to tier 5 takes 45, of which 20 are done.
    EXPECT_FLOAT_EQ(pass.WayToNextTier().Share, 20.0f / 45);
    // Tier 35 is reached at 5505. The 375 beyond it are one full repeat of 250 and 125 of the
    // next, which is half.
    EXPECT_FLOAT_EQ(PassAt(5505 + 375, true).WayToNextTier().Share, 0.5f) << "two repeats wait";
}

TEST(PassTrack, RewardsAreMarkedByProgressUpgradeAndClaims) {
    TestGame game;
    SeasonPlayer{.ClaimedUpTo = 1}.SignIn(game);
    // The player owns this item beforehand, for the case of a reward that was already bought.
    Storage::Inventory->AddItem(1007, 1, false);
    // isUpgraded is about the player and premium about the lane. The claims up to tier 1 were made
    // without the upgrade, so they cover the free lane only. A free reward ahead is marked as free
    // just for players who haven't upgraded.
    const struct {
        const char* name;
        int progress;
        bool isUpgraded;
        int tier;
        bool premium;
        RewardState state;
    } cases[] = {
        {"free, reached", 200, false, 2, false, {.IsClaimable = true}},
        {"free, claimed", 200, false, 1, false, {.IsClaimed = true}},
        {"free, ahead", 200, false, 5, false, {.IsMarkedFree = true}},
        {"free, ahead of who has upgraded", 200, true, 5, false, {.IsUpcoming = true}},
        {"golden, reached", 200, false, 2, true, {.IsLocked = true}},
        {"golden, upgraded", 200, true, 2, true, {.IsClaimable = true}},
        {"golden, ahead", 200, true, 5, true, {.IsUpcoming = true}},
        {"an animal that was bought, and whose price comes instead", 500, true, 9, true, {.IsClaimable = true}},
        {"repeating, ahead", 200, true, 35, true, {.IsUpcoming = true}},
        {"repeating, reached", 5505, false, 35, true, {.IsLocked = true}},
        {"repeating, upgraded", 5505, true, 35, true, {.IsClaimable = true}},
    };
    for (const auto& each : cases) {
        const ShownPass pass = PassAt(each.progress, each.isUpgraded);
        const BattlePassSlot& slot = *pass.Config->GetSlotByKey(each.tier);
        // Looks at the first reward of the lane, so a case must name a tier that has one there.
        EXPECT_EQ(GetRewardState(pass, slot, slot.GetRewards(each.premium).begin()->first, each.premium), each.state)
            << each.name;
    }
}

// Two rows to either side are in view.
QuickJumps JumpsFrom(const ShownPass& pass, int row) {
    std::vector<double> positions;
    // Row n lies at n / 100.
    for (size_t each = 0; each < GetTierRows(*pass.Config).size(); ++each) positions.push_back(each / 100.0);
    // A reach of 0.025 takes in two rows to either side: at row 12 the view runs from 0.095 to
    // 0.145 and shows rows 10 to 14.
    return GetQuickJumps(pass, {positions, row / 100.0, 0.025});
}

TEST(PassTrack, TheEdgesOfferTheMostUsefulJump) {
    using enum InstaScrollType;
    TestGame game;
    SeasonPlayer{.ClaimedUpTo = 2}.SignIn(game);
    // At 100 the player is on tier 3, with all free rewards up to 2 claimed. Far from it, the left
    // edge leads back to the tier badge. At 500 a reward waits on tier 4, and that goes before the
    // badge. At row 34 the last row, 36, is in view, so nothing is left to jump to on the right.
    const struct {
        int progress, row;
        QuickJump left, right;
    } cases[] = {
        {100, 0, {}, {TierBadge, 3}},
        {100, 3, {IconReward, 0, 3009}, {IconReward, 8, 6009}},
        {100, 12, {TierBadge, 3}, {IconReward, 18, 13001}},
        {100, 34, {TierBadge, 3}, {}},
        {500, 11, {ItemCheck, 4}, {IconReward, 14, 13001}},
        {5505, 20, {ItemCheck, 4}, {Repeatable, 36}},
    };
    for (const auto& each : cases) {
        const QuickJumps jumps = JumpsFrom(PassAt(each.progress), each.row);
        EXPECT_EQ(jumps.Left, each.left) << each.progress << " at " << each.row;
        EXPECT_EQ(jumps.Right, each.right) << each.progress << " at " << each.row;
    }
}

TEST(PassTrack, ATrackWithoutRepeatsEndsWithAnEmptyBarAndNoJump) {
    TestGame game;
    // A track of two tiers, the last at 10, with no repeating one behind it. The dates include the
    // day of the tests.
    game.Configure("Dynamic/BattlePass/greatOrchardRun", R"({"id": 1,
        "startTime": "2026-05-01T00:00:00Z", "endTime": "2026-06-01T00:00:00Z", "track": {
        "0": {"requiredProgress": 0}, "1": {"requiredProgress": 10, "freeRewards": {"13001": 1}}}})");
    SignInRegular(game);
    const ShownPass pass = PassAt(25);
    EXPECT_EQ(pass.WayToNextTier().Share, 0);
    // Both rows lie to the left of this view, and still no jump is offered.
    EXPECT_EQ(JumpsFrom(pass, 9).Left, QuickJump());
    OpenScreen(PassArguments());
    game.RunFrames(15);
    EXPECT_TRUE(game.CanTouch("Track/Free"));
}

}  // namespace

}  // namespace Vantrell::Game
