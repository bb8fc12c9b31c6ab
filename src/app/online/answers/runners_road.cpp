// The reward road, whose steps give items or open a part of the game.
#include "app/online/answer_events.h"
#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/items/item_kinds.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/reward_map.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

// An unlock that a step can give needs a row here, because the result of the search is used
// without a check for the end. The returned view points to a string literal and so outlives the
// local array.
std::string_view GetUnlockEvent(int unlock) {
    constexpr std::pair<int, std::string_view> events[] = {
        {Items::UnlockDuos, "unlock_duos"},
        {Items::UnlockSlam, "unlock_slam"},
        {Items::UnlockClans, "unlock_clans"},
        {Items::UnlockSpecial, "unlock_special"},
        {Items::UnlockFreeRotation, "unlock_free_animal_rotation"},
        {Items::UnlockRunnerPass, "unlock_runner_pass"},
    };
    return std::ranges::find(events, unlock, &std::pair<int, std::string_view>::first)->second;
}

// It only ever opens; what is open stays so.
void StoreRoadStatus(Answer<GetRunnersRoadStatusResponse> status) {
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    const std::vector<std::string>& claimed = status->CurrentlyClaimedRunnerRoadIds;
    PlayerAccount& account = *Storage::Account;
    // The old flag is or-ed with what the list says: a part that is open stays open even when its
    // step is absent from this list.
    account.HasUnlocked2v2 |= road.HasUnlocked2V2Step(claimed);
    account.HasUnlockedClans |= road.HasUnlockedClansStep(claimed);
    account.HasUnlockedSlamAbility |= road.HasUnlockedSlamAbilityStep(claimed);
    account.HasUnlockedSpecial |= road.HasUnlockedSpecialStep(claimed);
    account.HasUnlockedFreeAnimalRotation |= road.HasUnlockedFreeAnimalRotationStep(claimed);
    road.UpdateNextRunnersRoadStep(claimed);
}

// The unlock takes the place of what the server has named, also for the screens that hear of the answer.
void CelebrateUnlock(int unlock, ItemCounts& rewards) {
    rewards = {{unlock, 1}};
    BaseAnalyticCall::LogEvent(GetUnlockEvent(unlock), LogOnce::Yes);
    // Maps and quests are asked for again only if the claimed step is the runner pass and the
    // account has it unlocked by now.
    if (unlock != Items::UnlockRunnerPass || !Storage::Account->HasUnlockedRunnerPass) return;
    SocialServer::Instance().SendRequest(RefreshNewMapsRequest{});  // they pay from now on
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (pass) SocialServer::Instance().SendRequest(GetBattlePassQuestsRequest{pass->Config.id});
}

// The log names the product after the first promised item, but what is applied is what the server
// has granted. The promise must hold at least one item, since its first entry is read unchecked.
void GiveStepReward(const ItemCounts& promised, const ItemCounts& rewards) {
    const int firstId = promised.begin()->first;
    ApplyRewardMap(rewards, StoreConfiguration::GetProductConfigNameEnglish(firstId), "Runners Road");
}

void LogClaimedStep(const RunnersRoadStep& step, const ItemCounts& rewards) {
    AnalyticsParameters parameters{{"level", std::to_string(step.AccountLevelRequired)}};
    // Only the first entry is logged. For an unlock that is the unlock itself with an amount of 1,
    // since CelebrateUnlock has replaced the rewards by then.
    if (!rewards.empty()) {
        parameters.emplace_back("productId", int64_t{rewards.begin()->first});
        parameters.emplace_back("amount", int64_t{rewards.begin()->second});
    }
    BaseAnalyticCall::LogEvent("claim_runners_road_reward", parameters);
}

void ClaimStep(Answer<ClaimRunnersRoadRewardResponse> claim) {
    Storage::Account->SetClaimedRunnersRoadSteps(claim->CurrentlyClaimedRunnerRoadIds);
    // Without the request, or with an id the configuration lacks, the claimed steps are still
    // stored and the event is still raised, but nothing is applied or logged.
    const auto* request = claim.To<ClaimRunnersRoadRewardRequest>();
    if (const RunnersRoadStep* step =
            request ? Config::Awards().RunnersRoad.GetRunnersRoadStep(request->Id) : nullptr) {
        // Zero means that the step opens nothing, and then its reward counts. A step with an
        // unlock doesn't reach GiveStepReward, even if it has a reward too.
        if (const int unlock = step->GetUnlock()) {
            CelebrateUnlock(unlock, claim->Reward);
        } else if (step->HasReward()) {
            GiveStepReward(*step->Reward, claim->Reward);
        }
        LogClaimedStep(*step, claim->Reward);
    }
    AnswerEvents::OnRunnersRoadRewardClaimed.Raise();
}

}  // namespace

void AddRunnersRoadAnswers(AnswerTable& table) {
    table.On<GetRunnersRoadStatusResponse>({StoreRoadStatus});
    table.On<ClaimRunnersRoadRewardResponse>({ClaimStep});
}

}  // namespace Vantrell::Game
