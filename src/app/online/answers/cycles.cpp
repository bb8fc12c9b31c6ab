// What comes round again: each day's gems, paw tokens, new maps, the trophy league's reset and the Elites' tickets.
#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/answers/ranking_reset.h"
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "foundation/within_int.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/leagues.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

namespace {

// Compares what was left before the claim with what the answer leaves, so the old count has to be
// read before DailyRewards is overwritten. The reward itself is applied even if the request is no
// longer known; the type is then Invalid.
void ClaimDailyReward(Answer<ClaimDailyRewardResponse> claim) {
    const auto* request = claim.To<ClaimDailyRewardRequest>();
    const RewardType type = request ? request->Type : RewardType::Invalid;
    Progression& progression = *Storage::Progression;
    const bool hadSomeLeft = progression.DailyRewards && progression.DailyRewards->GetRemainingRewardsForType(type) > 0;
    // The gem video empties the bank: it is marked as claimed and its value starts again from the
    // configured entry 0.
    if (type == RewardType::GemVideo) {
        progression.DailyGemBankState = {.Claimed = true,
                                         .AccumulatedValue = Config::Awards().DailyGemBank.GetValue(0)};
    }
    progression.DailyRewards = claim->RewardsRemaining;
    ApplyRewardMap(claim->RewardMap, Format("{0}", type), "Ads");
    // True only for the claim that uses up the last one. Going from 1 to 0 passes; 3 to 2 doesn't,
    // and neither does 0 to 0, so the check isn't repeated once nothing is left.
    if (hadSomeLeft && claim->RewardsRemaining.GetRemainingRewardsForType(type) <= 0)
        KVAnalytics::CheckThenLogIfWatchedAllVideosRemaining();
}

// Either part may be missing from the answer, and what is missing leaves the stored value alone.
void StoreGemBank(Answer<UpdateDailyGemBankLoginResponse> answer) {
    Progression& progression = *Storage::Progression;
    if (answer->Bank) progression.DailyGemBankState = answer->Bank;
    if (answer->RewardsRemaining) progression.DailyRewards = answer->RewardsRemaining;
}

void StorePawTokens(Answer<RefreshPawTokenBufferResponse> answer) {
    Storage::Progression->SetPawTokenBuffer(answer->NewBuffer);
    Storage::Progression->SetPawTokenTimer(answer->NewTimerMillis);
}

// The trophy league

// The news may come while the game still loads, so the request waits for the login.
void AskForReset(Answer<UpdateLeagueCycleResponse>) {
    // Nothing is reset yet. The answer to this request goes to ResetRanking, which brings the
    // outcome to the player.
    SocialServer::Instance().QueueRequest(ClampAnimalProgressionRequest());
}

void ResetRanking(Answer<ClampAnimalProgressionResponse> answer) {
    // bind_front keeps its own copy of the record, so the callback can run after this answer is
    // gone.
    AddToOnAuthenticated(std::bind_front(TellOfRankingReset, *answer));
}

// Elites

void JoinElitesCycle() {
    // Remembers the present cycle as the last one joined. Claiming tickets and claiming the
    // Elites' maps both count as joining.
    WritePreference(LastElitesCycleJoinedKey, Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleNumber);
}

void ClaimElitesTickets(Answer<ClaimElitesTicketsResponse> claim) {
    const int gained = claim->ElitesTicketsGained;
    // Another currency, or a gain of zero or less, ends it here: no ticket is added, no cycle
    // joined and nothing logged.
    if (claim->ElitesTicketsCurrencyId != Items::ElitesTickets || gained < 1) return;
    ElitesPlayerCycleState& standing = Storage::GameModeStorage->ElitesPlayerCycleState;
    // Both counters grow by the same gain, but StoreElitesTickets later overwrites only the
    // current one. Plain addition past 2,147,483,647 would be undefined for an int, hence the
    // helper.
    standing.CurrentElitesTickets = SumWithinInt(standing.CurrentElitesTickets, gained);
    standing.TotalElitesTicketsClaimed = SumWithinInt(standing.TotalElitesTicketsClaimed, gained);
    JoinElitesCycle();
    BaseAnalyticCall::LogCurrencyEarn("elites tickets", gained, "Elite tickets", "Claim Elite tickets");
}

void StoreElitesTickets(Answer<GetCurrencyAmountResponse> answer) {
    const auto* request = answer.To<GetCurrencyAmountRequest>();
    // The answer is read for its amount alone, and the currency is taken from the request. Without
    // it the amount could belong to any currency and is ignored.
    if (!request || request->CurrencyId != Items::ElitesTickets) return;
    // The server's amount replaces the local one and isn't added to it.
    Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets = answer->CurrencyAmount;
}

void StoreClosedWindows(Answer<GetNumberOfElitesWindowsClosedResponse> answer) {
    Storage::GameModeStorage->ElitesCycleTimeData.NumberOfWindowsClosed = answer->NumberOfWindowsClosed;
}

// Maps

void ClaimNewMaps(Answer<ClaimNewMapsResponse> claim) {
    const auto* request = claim.To<ClaimNewMapsRequest>();
    // Only the request says which battle pass the tokens belong to. Without it no progress is
    // added, yet the new map pools below are still stored.
    if (request && claim->RewardCurrencyId == Items::PawTokens) {
        // addIfMissing has a progression made for a pass that has none yet, so the result can be
        // used at once.
        Storage::BattlePass->GetBattlePassProgression(request->BattlePassId, /*addIfMissing=*/true)
            ->AddProgress(claim->RewardAmount);
        LogCurrencyEarn(Items::PawTokens, claim->RewardAmount, "Game Modes", "Claim New Maps");
    }
    Storage::MapPoolStatus->SetCurrentMapPools(claim->NewMapPoolStatusAfterClaim);
    if (claim->ModeClaimed == Qelm::GameMode::Elites) JoinElitesCycle();
}

}  // namespace

void AddCycleAnswers(AnswerTable& table) {
    table.On<ClaimDailyRewardResponse>({ClaimDailyReward});
    table.On<UpdateDailyGemBankLoginResponse>({StoreGemBank});
    table.On<RefreshPawTokenBufferResponse>({StorePawTokens});
    table.On<UpdateLeagueCycleResponse>({AskForReset});
    table.On<ClampAnimalProgressionResponse>({ResetRanking});
    table.On<ClaimElitesTicketsResponse>({ClaimElitesTickets});
    table.On<GetCurrencyAmountResponse>({StoreElitesTickets});
    table.On<GetNumberOfElitesWindowsClosedResponse>({StoreClosedWindows});
    table.On<ElitesCycleRolloverNotification>({[](auto) { Storage::GameModeStorage->OnNextCycle(); }});
    table.On<ClaimNewMapsResponse>({ClaimNewMaps});
    table.On<RefreshNewMapsResponse>({[](auto answer) { Storage::MapPoolStatus->SetCurrentMapPools(answer->Status); }});
    // Has no Execute: a successful claim changes nothing here, and the entry is there for the
    // expected refusal alone.
    table.On<ClaimCrossPromotionResponse>({.ExpectedCodes = {ClaimCrossPromotionResponse::ErrorCodes::NotEligible}});
}

}  // namespace Vantrell::Game
