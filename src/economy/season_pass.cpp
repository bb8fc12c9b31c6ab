/*
 * Checks what a player may claim from a season pass, records it and hands the goods to Receive.
 * Both claim functions work on a copy of the account's PassStanding and write it back after the
 * last check, just before Receive, so a refusal leaves the stored standing as it was. Progress
 * decides which tiers are open, recorded claims keep ordinary tiers from paying twice, and
 * repeating tiers have a counter as well. PassProgressions turns the same standings into the form
 * that the client reads.
 */
#include "economy/season_pass.h"

#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_progression.h"
#include "model/store/coming_gifts.h"

namespace Vantrell::Game::Economy {

namespace {

// Gives a copy, or an empty standing if the account has none for this pass, and adds no entry to
// the account.
PassStanding StandingIn(const Account& account, int passId) {
    return account.Passes.contains(passId) ? account.Passes.at(passId) : PassStanding();
}

// Subscripting adds an empty entry for a tier without claims, and the reference points into the
// standing passed in.
ItemCounts& ClaimsAt(PassStanding& standing, int tier, bool premium) {
    return (premium ? standing.PremiumClaims : standing.FreeClaims)[tier];
}

// As HasWonForGood tells of the player.
bool IsGone(const Account& account, int itemId) {
    const auto isInside = [&](const auto& claimed) { return claimed.second.contains(itemId); };
    const auto hasGiven = [&](const auto& pass) {
        return std::ranges::any_of(pass.second.FreeClaims, isInside) ||
               std::ranges::any_of(pass.second.PremiumClaims, isInside);
    };
    // For an item with a gift price, owning it isn't enough: some pass must also have a claim of
    // it on record, whatever the tier or track.
    return account.HasForGood(itemId) && (PriceOfGift(itemId).empty() || std::ranges::any_of(account.Passes, hasGiven));
}

}  // namespace

bool HasUnlockedPass(const Account& account) {
    return Config::Awards().RunnersRoad.HasUnlockedRunnerPassStep(account.ClaimedRoadSteps);
}

const BattlePass& PassWithId(int passId) {
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(passId);
    // Only the start date is compared, so a pass past its end is still found. An unknown id makes
    // this false too, so the dereference below isn't reached with null.
    const bool hasBegun = pass && pass->GetStartDateInMillis() <= UnixNow();
    Require(hasBegun, Codes::CanNotFindBattlePassCorrespondingToGivenBattlePassId);
    return *pass;
}

Haul ClaimPassReward(Account& account, const ClaimBattlePassRewardRequest& claim, const Rules& rules) {
    const int tier = claim.SlotToClaim, item = claim.RewardProductId;
    const BattlePassSlot* slot = PassWithId(claim.BattlePassId).GetSlotByKey(tier);
    PassStanding standing = StandingIn(account, claim.BattlePassId);
    Require(slot && slot->GetRewards(claim.IsPremium).contains(item),
            Codes::BattlepassSlotDoesNotContainRewardProductId);
    Require(standing.IsPremium || !claim.IsPremium, Codes::PlayerWithoutPremiumPassTryingToClaimPremiumReward);
    Require(slot->HasRequiredProgress(standing.Progress), Codes::NotEnoughProgressionForReward);

    ItemCounts& claims = ClaimsAt(standing, tier, claim.IsPremium);
    // The counter rises in the copy alone, so a refused claim doesn't use up a repeat. The check
    // gets the count from before this claim: 2 on the third.
    const bool isOpen = slot->IsRepeatingTier()
                            ? slot->CanClaimRepeatingTier(standing.Repeats[tier]++, standing.Progress)
                            : !claims.contains(item) && !IsGone(account, item);
    Require(isOpen, Codes::TryingToClaimAlreadyClaimedReward);

    const int count = slot->GetRewards(claim.IsPremium).at(item);
    // A reward of 3 chests is recorded as 1, while Receive still gets 3.
    AddTo(claims[item], ItemKinds::IsLootChest(item) ? 1 : count);
    account.Passes[claim.BattlePassId] = std::move(standing);
    return Receive(account, {{item, count}}, rules);
}

Haul ClaimAllPassRewards(Account& account, int passId, const Rules& rules) {
    PassStanding standing = StandingIn(account, passId);
    ItemCounts due;
    for (const auto& [tier, slot] : PassWithId(passId).track) {
        if (!slot.HasRequiredProgress(standing.Progress)) continue;
        // With premium, a repeating tier pays its premium rewards once per open repeat, so 50 of
        // an item and 2 repeats make 100, and only the counter records it. Without premium it is
        // treated below like an ordinary tier, on the free track.
        if (slot.IsRepeatingTier() && standing.IsPremium) {
            const int repeats = slot.GetNumberOfRepeatableClaimsAvailable(standing.Repeats[tier], standing.Progress);
            if (repeats < 1) continue;
            standing.Repeats[tier] += repeats;
            for (const auto& [item, count] : slot.GetPremiumRewards()) AddTo(due[item], int64_t{count} * repeats);
            continue;
        }
        for (const bool premium : {false, true}) {
            if (premium && !standing.IsPremium) continue;
            for (const auto& [item, count] : slot.GetRewards(premium)) {
                // This asks the account, which hasn't got the copy yet, so claims recorded earlier
                // in this loop don't count.
                if (IsGone(account, item)) continue;
                int& recorded = ClaimsAt(standing, tier, premium)[item];
                // Only a first claim pays, but the record grows either way: with 5 recorded and a
                // count of 5 it becomes 10 and nothing is due. Chests are recorded in full here,
                // unlike in ClaimPassReward.
                if (recorded == 0) AddTo(due[item], count);
                AddTo(recorded, count);
            }
        }
    }
    // Has to precede the write: if nothing is due, the records grown above are dropped with the
    // copy.
    Require(!due.empty(), Codes::NothingToClaim);
    account.Passes[passId] = std::move(standing);
    return Receive(account, due, rules);
}

std::vector<BattlePassProgressionContainer> PassProgressions(const Account& account) {
    std::vector<BattlePassProgressionContainer> containers;
    for (const auto& [id, standing] : account.Passes) {
        const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(id);
        // Without its pass in Config a standing has no dates to report, so it is left out.
        if (!pass) continue;
        const auto progression = std::make_shared<BattlePassProgression>();
        progression->BattlePassId = id;
        progression->SetTotalProgress(standing.Progress);
        progression->SetPremium(standing.IsPremium);
        for (const bool premium : {false, true}) {
            for (const auto& [tier, claims] : premium ? standing.PremiumClaims : standing.FreeClaims) {
                for (const auto& [item, count] : claims) progression->ClaimReward(tier, item, count, premium);
            }
        }
        for (const auto& [tier, repeats] : standing.Repeats) progression->IncRepeatingTierCounter(tier, repeats);
        // Both times are milliseconds elapsed since a date, so the second is negative while the
        // pass runs: one that began 1000 ago and ends in 5000 gives 1000 and -5000.
        containers.push_back(
            {id, UnixNow() - pass->GetStartDateInMillis(), UnixNow() - pass->GetEndDateInMillis(), progression});
    }
    return containers;
}

}  // namespace Vantrell::Game::Economy
