/*
 * Checks the season's battle pass: how points lead through tiers, which rewards can be claimed,
 * and which season is active. The configuration holds the tiers and dates; the state holds what
 * the server sent and what has been claimed, and most questions need both. SmallEconomy supplies a
 * pass with id 1 and three tiers, of which the last repeats. Progress arrives through Receive, and
 * the events counted on the way show what the player is said to have reached.
 */
#include <gmock/gmock.h>

#include "model/items/inventory.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_state.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Bar = Qelm::BattlePassConfig::BarStatus;
using testing::ElementsAre;
using testing::IsEmpty;

// Looks the pass up on each call, so no reference is kept across a reload of the configuration.
const BattlePass& Pass() { return *Config::BattlePassConfig().GetBattlePass(1); }

// Stands for a login. The entry for season 7 brings no progress and must do no harm. The active
// pass is chosen afterwards, because that choice can depend on the progress just received.
void Receive(std::string_view progression) {
    Storage::BattlePass->SetBattlePassProgressions(ReadJson<std::vector<BattlePassProgressionContainer>>(
        Format(R"([{{"i": 7}}, {{"i": 1, "p": {0}}}])", progression), "test"));
    Storage::BattlePass->SetActiveBattlePass();
}

TEST(BattlePass, ProgressLeadsThroughTiersAndThenRepeats) {
    SmallEconomy model;
    // Tier 2 begins at 100 and tier 3 at 250, which is also its first claim. Two more cost 50
    // each, at 300 and 350, and from then on each costs 80. In tier 3 the bar holds the waiting
    // claims but the first, at the current price, plus the rest: at 429 that is 2 * 80 + 79 = 239,
    // at 330 it is 50 + 30 = 80.
    const struct {
        int total, tier, claims;
        Bar bar;
    } cases[] = {{-5, 3, 0, {0, 100, 2}},   {99, 1, 0, {99, 100, 2}},  {180, 2, 0, {80, 150, 3}},
                 {250, 3, 1, {0, 50, 3}},   {330, 3, 2, {80, 50, 3}},  {350, 3, 3, {160, 80, 3}},
                 {429, 3, 3, {239, 80, 3}}, {430, 3, 4, {240, 80, 3}}, {510, 3, 5, {320, 80, 3}}};
    for (const auto& [total, tier, claims, bar] : cases) {
        SCOPED_TRACE(total);
        EXPECT_EQ(Pass().GetActiveSlot(total)->StepId, tier);
        EXPECT_EQ(Pass().GetSlotByKey(3)->GetNumberOfRepeatableClaimsAvailable(0, total), claims);
        EXPECT_EQ(Pass().GetActiveBarStatus(total, {}), bar);
    }
    // Tier 2 does not repeat, so the question itself is an error.
    EXPECT_THROW(Pass().GetSlotByKey(2)->GetNumberOfRepeatableClaimsAvailable(0, 0), std::logic_error);
    // Neither the first nor the last millisecond belongs to the season.
    EXPECT_FALSE(Pass().IsActive(Pass().GetStartDateInMillis()) || Pass().IsActive(Pass().GetEndDateInMillis()));
    EXPECT_EQ(Pass().TryGetMostValuableItemInTier(1), (BattlePass::Reward{1001, 1, true}));
    EXPECT_EQ(Pass().TryGetMostValuableItemInTier(2), (BattlePass::Reward{3001, 1, false}));
}

TEST(BattlePass, RepeatsThatCostNothingComeToAnEnd) {
    using Data = Qelm::BattlePassConfig::RepeatingTierData;
    // Each pair is a number of repeats and their cost, where 0 repeats means without end. A cost
    // of zero or less has to stop the count, or it would never use up the points: the third case
    // gets its two repeats at 50 and no more.
    const std::pair<Data, int> cases[] = {
        {{}, 0}, {{{{1, 0}}}, 0}, {{{{2, 50}, {1, -80}}}, 2}, {{{{0, 1}}}, INT32_MAX}};
    for (const auto& [data, repeats] : cases) EXPECT_EQ(data.NumberOfClaims(INT32_MAX).Count, repeats);
}

TEST(BattlePass, WhatIsClaimedCannotBeClaimedAgain) {
    SmallEconomy model;
    // At 330 the free reward of tier 1 is gone, tier 2 is open and the repeating tier has two
    // claims. The null has to read as nothing claimed.
    Receive(R"({"totalProgression": 330, "claimedFreeRewards": {"1": {"101": 100}}, "claimedRepeatable": null})");
    BattlePassProgression& progression = Storage::BattlePass->TryGetActiveBattlePass()->Progression;
    EXPECT_EQ(progression.GetFirstTierWithClaimableReward(Pass(), 330)->StepId, 2);
    Storage::Inventory->AddItem(3001, 1, false);
    EXPECT_TRUE(progression.HasAnyClaimableRewards(Pass())) << "its price, since it was bought";
    progression.ClaimReward(2, 3001, 1, false);
    // What is left belongs to the premium track, which the player does not have yet.
    EXPECT_FALSE(progression.HasAnyClaimableRewards(Pass()));
    EXPECT_FALSE(Pass().CanClaim(1, 1001, true, progression));
    EXPECT_TRUE(progression.AreTherePremiumTiersICouldClaimIfUpgraded(Pass()));

    progression.SetPremium(true);
    // The premium rewards of tiers 1 and 2, and two claims of the repeating tier.
    EXPECT_EQ(progression.GetNumberOfClaimableRewards(Pass()), 4);
    EXPECT_EQ(progression.GetFirstUnclaimedRewardInSlot(*Pass().GetSlotByKey(1)), (BattlePass::Reward{1001, 1, true}));
    progression.ClaimReward(1, 1001, 1, true);
    progression.ClaimReward(2, 101, 5, true);
    progression.IncRepeatingTierCounter(3, 2);
    EXPECT_FALSE(Pass().CanClaim(3, 102, true, progression));
    // At 430 the repeating tier has given four claims, of which two are used.
    EXPECT_EQ(progression.GetNumberOfClaimableRewards(Pass(), 430), 2);
    EXPECT_EQ(model.Counted.back(), "claim_battle_pass_reward passId=1 tier=2 type=premium productId=101 amount=5");
}

TEST(BattlePass, ANewLoginKeepsHandlersAndCountsEachTierOnce) {
    SmallEconomy model;
    Receive(R"({"totalProgression": 10})");
    // Taking the list out leaves it empty, so each check sees only what was counted since the last
    // one.
    EXPECT_THAT(std::exchange(model.Counted, {}),
                ElementsAre("reached_battle_pass_reward passId=1 tier=1 type=free productId=101 amount=100"));
    int updates = 0;
    Storage::BattlePass->TryGetActiveBattlePass()->Progression.OnUpdateNotification.Add([&] { ++updates; });

    Receive(R"({"totalProgression": 260})");
    // The handler was added before the second login and is still called, once for the whole
    // update.
    EXPECT_EQ(updates, 1);
    // From 10 to 260 the player passes the starts of tiers 2 and 3. Only tier 2 has a free reward
    // to reach.
    EXPECT_THAT(std::exchange(model.Counted, {}),
                ElementsAre("reached_battle_pass_reward passId=1 tier=2 type=free productId=3001 amount=1",
                            "battle_pass_tier_up passId=1 tier=2", "battle_pass_tier_up passId=1 tier=3"));

    // What has been counted has to be remembered beyond the running program, or the same total
    // would be counted again after a restart.
    model.Restart();
    model.Clock.Advance(TimeSpan::FromDays(30));
    Receive(R"({"totalProgression": 260})");
    EXPECT_THAT(model.Counted, IsEmpty());
}

TEST(BattlePass, AnEndedSeasonIsActiveOnceMoreForItsLastRewards) {
    SmallEconomy model;
    model.Clock.Advance(TimeSpan::FromDays(30));
    // The only reward within reach at 5 points is already claimed, so nothing brings the ended
    // season back.
    Receive(R"({"totalProgression": 5, "claimedFreeRewards": {"1": {"101": 100}}})");
    EXPECT_FALSE(Storage::BattlePass->TryGetActiveBattlePass());
    Receive(R"({"totalProgression": 260})");
    EXPECT_TRUE(Storage::BattlePass->TryGetActiveBattlePass());
    // Leaving takes effect with the next choice of the active pass, even though rewards are still
    // open.
    Storage::BattlePass->SetHasLeftBattlePass(1, true);
    Storage::BattlePass->SetActiveBattlePass();
    EXPECT_FALSE(Storage::BattlePass->TryGetActiveBattlePass());
}

// Two files take turns, each coming back every 28 days, so spring has the odd ids and summer the
// even ones. Summer is given in its turn 8, which starts 84 days, or three rounds, after turn 2.
TEST(BattlePass, SeasonsThatReturnTakeTurnsForEver) {
    SmallEconomy model;
    const auto write = [&](const char* filename, int id, const char* start, const char* end, int firstId) {
        // Doubled braces come out as single ones; the numbered ones are filled in.
        constexpr const char* file = R"({{"id": {0}, "startTime": "{1}", "endTime": "{2}", "returnsAfterDays": 28,
                                         "returnOf": {3}, "track": {{"0": {{}}}}}})";
        model.Configure(Format("Dynamic/BattlePass/{0}", filename), Format(file, id, start, end, firstId));
    };
    write("spring", 1, "2024-05-01", "2024-05-15", 0);
    write("summer", 8, "2024-08-07", "2024-08-21", 2);  // as a server may send it, in one of its later turns
    Config::Reload();
    const struct {
        // The last case is 264 rounds after the first spring: 1 + 2 * 264 = 529. The firstId tells
        // which of the two seasons returns.
        DateTime day;
        int id, firstId;
    } cases[] = {{DateTime(2024, 5, 2), 1, 1}, {DateTime(2024, 5, 16), 2, 2}, {DateTime(2024, 5, 30), 3, 1},
                 {DateTime(2024, 8, 8), 8, 2}, {DateTime(2024, 8, 22), 9, 1}, {DateTime(2044, 8, 4), 529, 1}};
    for (const auto& [day, id, firstId] : cases) {
        const BattlePass* pass = Config::BattlePassConfig().GetActiveBattlePass(day.UnixMilliseconds());
        ASSERT_TRUE(pass) << id;
        EXPECT_EQ(pass->id, id);
        EXPECT_EQ(pass->GetFirstId(), firstId) << id;
        // Asking by day and by id has to lead to the same object.
        EXPECT_EQ(pass, Config::BattlePassConfig().GetBattlePass(id));
    }
    // Seasons go on without end but do not reach back before the first.
    EXPECT_FALSE(Config::BattlePassConfig().GetActiveBattlePass(DateTime(2024, 4, 30).UnixMilliseconds()));
    EXPECT_FALSE(Config::BattlePassConfig().GetBattlePass(0));
}

TEST(BattlePass, AnExperimentChangesTheQuestDaysAtTheNextReload) {
    SmallEconomy model;
    // Only a proper list replaces the two configured days. The cases share one model, so the later
    // ones also show that the first experiment's change is gone after a reload.
    const std::pair<std::string, size_t> cases[] = {
        {R"({"questPickers": [{"day": 5}]})", 1}, {R"({"QuestPickers": 3})", 2}, {"{}", 2}};
    for (const auto& [parameters, days] : cases) {
        model.TakePartIn("quest_size_unlock_requirements", parameters);
        Config::Reload();
        EXPECT_EQ(Pass().QuestPickers.size(), days);
    }
}

}  // namespace

}  // namespace Vantrell::Game
