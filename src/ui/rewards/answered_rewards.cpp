// What brings the reward screen up by itself: an answer with rewards, and the login after one that was lost.
#include <algorithm>
#include <optional>

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/messages/animals.h"
#include "model/messages/authentication.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "platform/frame/world_state.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {

namespace {

// The server may have carried it out, and then the next login brings more than there was before.
struct LostReward {
    int Container = 0;
    ItemCounts ItemsBefore;
};

// None for what brings the player nothing; 0 where nothing is opened.
std::optional<int> FindContainer(const Request& request) {
    int product = 0;
    if (const auto* purchase = request.As<PurchaseItemRequest>()) {
        product = purchase->ProductId;
    } else if (const auto* opening = request.As<ApplyProductRequest>()) {
        product = opening->ProductId;
    } else if (const auto* bargain = request.As<PurchaseStoreOfferRequest>()) {
        const Store::Offer offer = Storage::Store->TryGetOffer(bargain->OfferId);
        product = offer ? offer->FirstContentId().value_or(0) : 0;
    } else if (!request.As<ClaimDailyRewardRequest>() && !request.As<LevelUpAnimalRequest>()) {
        return {};
    }
    return ItemKinds::IsLootChest(product) ? product : 0;
}

void NoteLostReward(const Request& lost) {
    if (SocialServer::Instance().Authenticated) return;  // there is no login to come
    auto& late = InWorld<std::optional<LostReward>>();
    const std::optional<int> container = FindContainer(lost);
    if (!late && container) late = LostReward{*container, Storage::Inventory->GetCopy()};
}

void RevealLateReward(const Request* answered, const Response&) {
    if (!answered || !answered->As<AuthenticationRequest>()) return;
    const auto late = std::exchange(InWorld<std::optional<LostReward>>(), {});
    if (!late || !SocialServer::Instance().Authenticated) return;  // the loading screen has the account
    ItemCounts received;
    for (const auto& [id, count] : Storage::Inventory->GetItems()) {
        const int before = late->ItemsBefore.contains(id) ? late->ItemsBefore.at(id) : 0;
        if (count > before) received[id] = count - before;
    }
    if (!received.empty()) ItemReward::Load(late->Container, received, /*showSummary=*/received.size() > 1);
}

}  // namespace

std::vector<Subscription> ConnectRewardsToAnswers() {
    std::vector<Subscription> following;
    following.push_back(
        AnswerEvents::OnRewards.Subscribe([](const std::vector<UnpackOperation>& unpacked, bool showSummary) {
            ItemReward::Load(unpacked, showSummary);
        }));
    following.push_back(AnswerEvents::OnRewardRefused.Subscribe([](const Request& request) {
        if (ItemReward::InPrewarmWithRequest(request)) SceneManager::Unload(Scene::ItemReward);
    }));
    following.push_back(SocialServer::OnRequestLost.Subscribe(&NoteLostReward));
    following.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe(&RevealLateReward));
    return following;
}

}  // namespace Vantrell::Game
