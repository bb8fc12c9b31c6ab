/*
 * Offers the day's videos on buttons and follows each one from the click to the server's answer.
 * VideoAdQueue clones a button for the first kind with something left. Show starts the video;
 * OnRewardedVideo then keeps the request that claims the reward, and OnFrame locks the button
 * until success, an error or a lost request ends the wait. A claimed reward or a used-up kind
 * makes Remove take the button away, which leaves room for the next.
 */
#include "ui/buying/watch_ad.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "platform/tweens/place_tweens.h"
#include "ui/buying/video_offers.h"
#include "widgets/button/qelm_button.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

constexpr float growingSeconds = 0.4f;

// GemVideo has no store offer and gives null, as does any kind not listed, so callers must test
// the result.
Store::Offer FindOfferOfVideo(VideoType videoType) {
    if (videoType == VideoType::DailyOffer) return Storage::Store->TryGetOfferInSlot("ad-1");
    if (videoType == VideoType::DailyOfferPawTokenDoubler) return Storage::Store->TryGetOfferInSlot("ad-2");
    return nullptr;
}

}  // namespace

const ObjectType<WatchAd> WatchAd::Type{
    "WatchAd",
    Field<&WatchAd::_type>(),
    Required<&WatchAd::_button>(),
    Field<&WatchAd::_icon>(),
    Field<&WatchAd::_rewardQuantity>(),
    Field<&WatchAd::_showAd>(),
    Field<&WatchAd::_selfDestructOnNoMoreAds>(),
    Operation<&WatchAd::Show>(),
};
const ObjectType<VideoAdQueue> VideoAdQueue::Type{
    "VideoAdQueue",
    Required<&VideoAdQueue::_buttonContainer>(),
    Required<&VideoAdQueue::_buttonTemplate>(),
};

// The button

WatchAd::Reward WatchAd::GetExpectedReward(VideoType videoType) {
    if (videoType == VideoType::GemVideo) {
        // Without a bank state, the configured value at index 0 stands in.
        const auto& bank = Storage::Progression->DailyGemBankState;
        return {Items::Gems, bank ? bank->AccumulatedValue : Config::Awards().DailyGemBank.GetValue(0)};
    }
    if (videoType == VideoType::DailyOfferPawTokenDoubler)
        return {Items::PawTokenDoubler, Config::Awards().PawTokenDoublerVideos.Reward};
    const Store::Offer offer = FindOfferOfVideo(videoType);
    if (!offer || !offer->FirstContentId()) return {};
    const auto [id, count] = *offer->Product->Contents.begin();
    return {id, count};
}

void WatchAd::OnCreate() {
    _answers.push_back(
        SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request* request, const Response& response) {
            if (!EndWaitFor(request)) return;
            // What comes alone may have no reward screen. It rises from the button's place, since that shrinks away.
            const auto* purchase = response.As<PurchaseItemResponse>();
            if (purchase && purchase->RewardMap.size() == 1 && IsWorking()) {
                const auto [id, amount] = *purchase->RewardMap.begin();
                ShowPlainGain(*GetObject()->GetParent(), *request, id, amount);
            }
            // One claim is enough to remove a queue's button, even if the offer has charges left;
            // the queue then makes a new one for whatever comes first.
            if (_selfDestructOnNoMoreAds && !_selfDestructing && IsWorking()) StartRoutine(Remove());
        }));
    _answers.push_back(SocialServer::OnNetworkErrorEvent.Subscribe(
        [this](const Request* request, const Response&) { EndWaitFor(request); }));
    _answers.push_back(SocialServer::OnRequestLost.Subscribe([this](const Request& lost) { EndWaitFor(&lost); }));
}

void WatchAd::Set(VideoType videoType) {
    _type = videoType;
    const Reward reward = GetExpectedReward(videoType);
    // _shown remembers what is on display, so the call from each frame writes text and icon only
    // on a change. A first reward of zeros equals the default and leaves both as they were.
    if (std::exchange(_shown, reward) == reward) return;
    if (_rewardQuantity) _rewardQuantity->SetParameter("AMOUNT", reward.Count);
    if (_icon) _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(reward.Id));
}

void WatchAd::AnimateIn() { TweenScale(GetTransform(), {0, 0, 1}, growingSeconds).From().SetEase(Ease::InQuad); }

void WatchAd::Show() {
    _showAd.Raise();
    const Reward reward = GetExpectedReward(_type);
    ShowVideoFor(*this, _type, reward.Id, reward.Count);
}

std::optional<Request> WatchAd::CreateBackendRequest() {
    if (_type == VideoType::GemVideo)
        return ClaimDailyRewardRequest::CreateClaimReward(AdInterface::GetVideoRewardType(_type));
    const Store::Offer offer = FindOfferOfVideo(_type);
    if (!offer) return {};
    return PurchaseStoreOfferRequest{offer->Id};
}

void WatchAd::OnRewardedVideo(VideoType videoType) {
    // Kept so that EndWaitFor can tell this claim's answer from others. It compares what is asked
    // for, not the address of the request.
    _waitingForResponse = CreateBackendRequest();
    if (videoType != VideoType::GemVideo) return;
    const auto& bank = Storage::Progression->DailyGemBankState;
    KVAnalytics::LogGemVideoClaimed(GetExpectedReward(videoType).Count, bank ? bank->DayIndex : 0);
}

bool WatchAd::EndWaitFor(const Request* request) {
    if (!request || !_waitingForResponse || !AskForTheSame(*request, *_waitingForResponse)) return false;
    _waitingForResponse.reset();
    return true;
}

void WatchAd::OnFrame() {
    if (_selfDestructing) return;
    if (_selfDestructOnNoMoreAds && !VideoAdQueue::IsVideoSlotAvailable(_type)) return void(StartRoutine(Remove()));
    if (!_waitingForResponse) Set(_type);  // midnight may have made it worth more
    // The two values are equal only when the button is wrong: clickable while waiting, or locked
    // while not. So the setter is called just on a change.
    if (_button->IsInteractable() == _waitingForResponse.has_value()) _button->SetIsInteractable(!_waitingForResponse);
}

Routine WatchAd::Remove() {
    // Keeps OnFrame and the success handler from starting a second removal.
    _selfDestructing = true;
    _button->SetIsInteractable(false);
    // The shrinking waits until the reward screen is gone, or it would run behind it.
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    TweenScale(GetTransform(), {0, 0, 1}, growingSeconds).SetEase(Ease::OutQuad);
    // The shrinking takes 0.4 seconds and the object goes after 1.4, which also delays the next
    // button by a second.
    co_await Seconds(growingSeconds + 1);
    GetObject()->Destroy();
}

// The queue

bool VideoAdQueue::IsVideoSlotAvailable(VideoType videoType) {
    const auto& bank = Storage::Progression->DailyGemBankState;
    // Unlike GetExpectedReward, this needs a bank state: without one the gem video isn't offered.
    if (videoType == VideoType::GemVideo) return bank && !bank->Claimed;
    const Store::Offer offer = FindOfferOfVideo(videoType);
    return offer && offer->ChargesLeft > 0;
}

void VideoAdQueue::OnFrame() {
    if (_lastWatchedAd || !AdInterface::Instance().IsVideoReady()) return;
    if (!std::ranges::all_of(GetComponents<AdRequirement>(), &AdRequirement::RequirementOk)) return;
    // The order is the priority. With the gem bank claimed and one charge left in "ad-1", the
    // daily offer gets the button; the doubler follows when that charge is gone.
    for (const VideoType kind : {VideoType::GemVideo, VideoType::DailyOffer, VideoType::DailyOfferPawTokenDoubler}) {
        if (IsVideoSlotAvailable(kind)) return CreateAdButton(kind);
    }
}

void VideoAdQueue::CreateAdButton(VideoType videoType) {
    _lastWatchedAd = _buttonTemplate->Clone(_buttonContainer)->GetComponent<WatchAd>();
    _lastWatchedAd->Set(videoType);
    // Without this the clone would stay after its claim, and _lastWatchedAd would keep the queue
    // from making another.
    _lastWatchedAd->SetSelfDestruct();
    _lastWatchedAd->AnimateIn();
}

}  // namespace Vantrell::Game
