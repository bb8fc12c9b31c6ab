// What brings the reward screen up by itself: all that an answer has brought. Where one refuses, the player is told why
// nothing comes.
#include "app/online/answer_events.h"
#include "app/online/reveals.h"
#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "model/messages/animals.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "ui/rewards/item_reward.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

void StopWaitingFor(const Request& request) {
    if (ItemReward::InPrewarmWithRequest(request)) SceneManager::Unload(Scene::ItemReward);
}

const char* ExplainRefusal(const Request& request) {
    if (request.As<LevelUpAnimalRequest>()) return "ANIMAL_DETAILS/LEVELUP_ERROR";
    if (request.As<PurchaseItemRequest>()) return "SHOP/REFUSED";
    if (const auto* bargain = request.As<PurchaseStoreOfferRequest>()) {  // it may end while the player looks at it
        const Store::Offer offer = Storage::Store->TryGetOffer(bargain->OfferId);
        return offer && offer->HasExpired() ? "SHOP/OFFER_ENDED" : "SHOP/REFUSED";
    }
    return "ITEM_REWARD/REFUSED";
}

}  // namespace

std::vector<Subscription> ConnectRewardsToAnswers() {
    std::vector<Subscription> following;
    following.push_back(AnswerEvents::OnRewards.Subscribe(
        [](const std::vector<UnpackOperation>& reveals, bool showSummary) { ItemReward::Load(reveals, showSummary); }));
    following.push_back(ItemReward::OnSeen.Subscribe([](const UnpackOperation&) { CountAsSeen(); }));
    following.push_back(AnswerEvents::OnNothingToReveal.Subscribe(&StopWaitingFor));
    following.push_back(SocialServer::OnRequestLost.Subscribe(&StopWaitingFor));
    following.push_back(SocialServer::OnNetworkErrorEvent.Subscribe([](const Request* request, const Response&) {
        if (request && CanBringSomething(*request)) FloatMessageScene::Load(ExplainRefusal(*request));
    }));
    return following;
}

}  // namespace Vantrell::Game
