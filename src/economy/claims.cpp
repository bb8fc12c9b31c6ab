/*
 * Hands out what waits for a player: road steps, the gem bank, buffered paw tokens, new maps and
 * Elites tickets. The claiming functions check with Require before they change anything, then mark
 * the claim and add its reward. Gem videos and map claims are remembered by the number of their
 * day, so they open again when Today() moves on. The paw token buffer is brought up to date by
 * RefillPawTokens, which has to run before the buffer is read.
 */
#include "economy/claims.h"

#include "economy/calendar.h"
#include "economy/season_pass.h"
#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"

namespace Vantrell::Game::Economy {

namespace {

using Qelm::GameMode;

constexpr GameMode modesWithPools[] = {GameMode::QuickPlay, GameMode::Elites, GameMode::TwoVsTwo, GameMode::CustomGame};

// They pay for the season pass, once the road has opened it. The tracks of custom races are new in another mode on
// another day, and that one pays for them.
bool PaysForNewMaps(const Account& account, GameMode mode) {
    const auto claim = account.MapsClaimedOn.find(mode);
    const bool isClaimed = claim != account.MapsClaimedOn.end() && claim->second == Today();
    return mode != GameMode::CustomGame && !isClaimed && HasUnlockedPass(account);
}

}  // namespace

Haul ClaimRoadStep(Account& account, std::string_view stepId, const Rules& rules) {
    const RunnersRoadStep* step = Config::Awards().RunnersRoad.GetRunnersRoadStep(stepId);
    Require(step, Codes::NothingToClaim);
    Require(account.Level >= step->AccountLevelRequired, Codes::NotEnoughProgressionForReward);
    Require(!RunnersRoadConfig::HasUnlockedStep(account.ClaimedRoadSteps, stepId),
            Codes::TryingToClaimAlreadyClaimedReward);
    // Noted before the reward is received, because chests in the reward leave out coming gifts,
    // and those are worked out from the claimed steps.
    account.ClaimedRoadSteps.push_back(step->Id);
    return Receive(account, step->Reward.value_or(ItemCounts()), rules);
}

DailyGemBankState GemBank(const Account& account) {
    // Emptied yesterday or today gives 0, three days ago gives 2. The lower bound also covers a
    // day that is still to come.
    const int daysAway = std::max(0, Today() - account.GemBankDay - 1);
    return {account.GemBankDay == Today(), Config::Awards().DailyGemBank.GetValue(daysAway), daysAway};
}

DailyRewards VideosLeft(const Account& account) {
    return {account.GemVideosDay == Today() ? account.GemVideosLeft : 1};
}

ItemCounts ClaimGemBank(Account& account) {
    const int videos = VideosLeft(account).RemainingDailyGemVideos;
    Require(videos > 0, Codes::VideoAdDailyLimitReached);
    // The value has to be read before the next line sets the day, or the bank would count as just
    // emptied.
    const ItemCounts gems{{Items::Gems, GemBank(account).AccumulatedValue}};
    account.GemBankDay = account.GemVideosDay = Today();
    account.GemVideosLeft = videos - 1;
    account.Grant(gems);
    return gems;
}

int64_t RefillPawTokens(Account& account) {
    const GameConfiguration& game = Config::Game();
    const int64_t interval = std::max(1, game.PawTokensBufferBumpIntervalInMin) * int64_t{60'000};
    // A moment ahead of the clock is pulled back to now, as the difference below would otherwise
    // be negative.
    account.PawTokensRefilledAt = std::min(account.PawTokensRefilledAt, UnixNow());
    const int64_t refills = (UnixNow() - account.PawTokensRefilledAt) / interval;
    AddTo(account.PawTokenBuffer, refills * game.PawTokensBufferBumpValue);
    account.PawTokenBuffer = std::min(account.PawTokenBuffer, game.PawTokensBufferCap);
    // Moves on by whole intervals, so that a started one is not lost. With an interval of 60
    // minutes and 150 passed, there are two refills and the next is due in 30 minutes.
    account.PawTokensRefilledAt += refills * interval;
    return account.PawTokensRefilledAt + interval;
}

std::vector<MapPool> MapPools(const Account& account, const Rules& rules) {
    std::vector<MapPool> pools;
    const std::string today = ToText(Today());
    for (const GameMode mode : modesWithPools) {
        // The third value is empty while the mode still has paw tokens to pay, and equals the
        // second when it has none.
        pools.push_back({mode, today, PaysForNewMaps(account, mode) ? "" : today, SecondsUntil(StartOf(Today() + 1)),
                         MapsOfTheDay(mode, rules)});
    }
    return pools;
}

int ClaimNewMaps(Account& account, GameMode mode, int passId, const Rules& rules) {
    Require(std::ranges::count(modesWithPools, mode) > 0, Codes::InvalidMessage);
    Require(PaysForNewMaps(account, mode), Codes::TryingToClaimAlreadyClaimedReward);
    // The claim is used up even if the named pass is not the active one and the tokens come to 0.
    account.MapsClaimedOn[mode] = Today();
    const int tokens = ActivePass() && ActivePass()->id == passId ? rules.PawTokensForNewMaps : 0;
    account.Grant(Items::PawTokens, tokens);
    return tokens;
}

int ClaimElitesTickets(Account& account) {
    Require(IsElitesWindowOpen(), MatchTicketErrorCodes::ElitesWindowInactive);
    // The window is open here, so today's does not count as closed: on the third day of a cycle
    // the number is 2.
    const int tickets = account.Elites.CountTicketsToClaim(ElitesCycle().NumberOfWindowsClosed);
    account.Elites.TotalElitesTicketsClaimed += tickets;
    account.Elites.CurrentElitesTickets += tickets;
    return tickets;
}

}  // namespace Vantrell::Game::Economy
