/*
 * Keeps the news of a new rank in the preferences until its screen is closed, and runs that
 * screen. AwaitRankScreens or Load writes a record for the kind and the account; OnCreate and
 * RefreshItem read it back to show emblems and rewards; ClaimAndClose deletes it, requests the
 * chests and unloads the scene. The record is what the screen works from, so Load has to write it
 * before the scene loads. GetKind tells which of the two records is meant.
 */
#include "ui/results/ranks/rank_rewards.h"

#include <map>

#include "app/audio/ui_sounds.h"
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/messages/purchases.h"
#include "model/preference.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "ui/results/pacing.h"
#include "ui/rewards/item_view.h"

namespace Vantrell::Game {

namespace {

constexpr float SecondsToWaitForChests = 6;
constexpr int DefaultTeamRewardsPerRank = 10;

// A NewRank below 1, such as the default -1, means that there is no rank to show, and OnCreate
// then closes the screen.
struct RankReward {
    int OldRank = -1, NewRank = -1;
    ItemCounts Rewards;
    int RewardsLeftForRank = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&RankReward::OldRank>(), Field<&RankReward::NewRank>(), Field<&RankReward::Rewards>(),
                         Field<&RankReward::RewardsLeftForRank>());
    }
};

// One for each kind, since a race may bring both.
std::string KeyOfUntold(RankKind kind) {
    // The account's id keeps players who share a device apart.
    return (kind == RankKind::Team ? "untoldTeamRank " : "untoldRank ") + Storage::Account->PlayerId();
}

RankReward RewardOf(RankKind kind) { return ReadPreference<RankReward>(KeyOfUntold(kind)); }

}  // namespace

void AwaitRankScreens(const Results& results) {
    if (!results.Progression) return;
    const Results::Result* own = results.GetLocalPlayerResult();
    if (const ItemCounts& rewards = results.Progression->Trophies.RankUpRewards; own && !rewards.empty()) {
        // The old rank comes from the results and the new one from the model as it stands now, so
        // the race's gains must already be in there.
        const RankReward reward{own->Player.Rank, Storage::Animals->GetCurrent().rank, rewards};
        WritePreference(KeyOfUntold(RankKind::Animal), reward);
    }
    if (const auto& team = results.Progression->Medals; team && !team->RankUpRewards.empty()) {
        // Here the old rank is worked out: 7 with a difference of 2 was 5 before.
        const RankReward reward{team->Rank - team->RankDiff, team->Rank, team->RankUpRewards, team->RankUpRewardsLeft};
        WritePreference(KeyOfUntold(RankKind::Team), reward);
    }
}

bool IsRankUntold(RankKind kind) { return Current<Preferences>().HasKey(KeyOfUntold(kind)); }
void CountRankAsTold(RankKind kind) { Current<Preferences>().DeleteKey(KeyOfUntold(kind)); }

const ObjectType<AnimalRankedUp> AnimalRankedUp::Type{
    "AnimalRankedUp",
    BaseScene::Type,
    Required<&AnimalRankedUp::_rewardTemplate>(),
    Required<&AnimalRankedUp::_rewardContainer>(),
    Required<&AnimalRankedUp::_from>(),
    Required<&AnimalRankedUp::_to>(),
    Field<&AnimalRankedUp::_remainingRankUpRewardParams>(),
    Operation<&AnimalRankedUp::ClaimAndClose>(),
};

const ObjectType<TeamRankedUp> TeamRankedUp::Type{"TeamRankedUp", AnimalRankedUp::Type};

void AnimalRankedUp::Load(int oldRank, int newRank, ItemCounts reward) {
    WritePreference(KeyOfUntold(RankKind::Animal), RankReward{oldRank, newRank, std::move(reward)});
    SceneManager::Load(Scene::AnimalRankedUp);
}

void TeamRankedUp::Load(int oldRank, int newRank, ItemCounts reward, int rewardsLeft) {
    WritePreference(KeyOfUntold(RankKind::Team), RankReward{oldRank, newRank, std::move(reward), rewardsLeft});
    SceneManager::Load(Scene::TeamRankedUp);
}

void AnimalRankedUp::OnCreate() {
    OnOpenedEvent.Raise();
    const RankReward reward = RewardOf(GetKind());
    if (reward.NewRank < 1) return void(SceneManager::Unload(GetScene()));

    ShowRankEmblem(*_from, reward.OldRank, GetKind());
    ShowRankEmblem(*_to, reward.NewRank, GetKind());
    RefreshItem();
    PlayUiSound("RankUp");
}

void AnimalRankedUp::RefreshItem() {
    const RankReward reward = RewardOf(GetKind());
    // Sorted by product id, the highest first. A product that the store doesn't know gets no tile,
    // but if it is a chest it is still requested on closing.
    const std::map<int, int, std::greater<>> highestFirst(reward.Rewards.begin(), reward.Rewards.end());
    for (const auto& [productId, amount] : highestFirst) {
        const Product* product = StoreConfiguration::GetProduct(productId);
        if (!product) continue;
        SceneObject* tile = _rewardTemplate->Clone(_rewardContainer);
        tile->GetComponent<ItemView>()->Set(*product, amount, /*summary=*/true, /*muteSound=*/true);
    }

    if (!_remainingRankUpRewardParams) return;
    _remainingRankUpRewardParams->SetParameter("COUNT", reward.RewardsLeftForRank);
    _remainingRankUpRewardParams->SetParameter(
        "MAX", GameConfiguration::GetMaxTeamRankUpRewards(reward.NewRank, DefaultTeamRewardsPerRank));
}

void AnimalRankedUp::ClaimAndClose() {
    // exchange returns the former value, so only the first call starts the routine.
    if (!std::exchange(_isClosing, true)) StartRoutine(OpenChestsAndClose());
}

Routine AnimalRankedUp::OpenChestsAndClose() {
    // Read before the record is deleted. The deletion comes ahead of all waiting, so the rank
    // isn't announced again if the routine is cut short.
    const RankReward reward = RewardOf(GetKind());
    CountRankAsTold(GetKind());
    SocialServer& server = SocialServer::Instance();
    for (const auto& [productId, amount] : reward.Rewards) {
        if (!ItemKinds::IsLootChest(productId)) continue;
        const Request request = ApplyProductRequest{productId, AnalyticsCategory(), Format("Rank {0}", reward.NewRank)};
        // Only the first chest can prewarm the reward, since later ones find _claimProductRequest
        // set, and only while connected.
        if (!_claimProductRequest && server.IsConnectedAndAuthenticated()) ItemReward::Prewarm(request);
        server.SendRequest(request);
        // Each chest replaces the one before, so the wait below is for the answer to the last.
        // After six seconds it goes on without one.
        _claimProductRequest = request;
    }
    if (_claimProductRequest) {
        co_await WaitAtMost(SecondsToWaitForChests, [this] { return !_claimProductRequest; });
        // If the reward scene is open by then, this screen stays until that one is gone.
        co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    }
    SceneManager::Unload(GetScene());
}

void AnimalRankedUp::OnAnswered(const Request* request) {
    // Answers to other requests leave the wait as it is.
    if (!request || !_claimProductRequest) return;
    if (request->As<ApplyProductRequest>() == _claimProductRequest->As<ApplyProductRequest>())
        _claimProductRequest.reset();
}

}  // namespace Vantrell::Game
