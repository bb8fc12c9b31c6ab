/*
 * Starts rewarded videos for other components, shows plain gains, and switches a target object on
 * or off as videos come and go. EnableIfAdsAvailable does the last of these frame by frame:
 * OnFrame asks IsAvailable and passes the answer to ShowTarget or HideTarget, swapped if inverted.
 * A countdown can stand in for a ready video, and starts afresh whenever the ad interface reports
 * a possible change.
 */
#include "ui/buying/video_offers.h"

#include <algorithm>

#include "app/online/reveals.h"
#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "foundation/time/clock.h"
#include "model/account/statistics.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/scenes/scene_list.h"
#include "widgets/currency/floating_text.h"
#include "widgets/currency/flying_reward.h"

namespace Vantrell::Game {

namespace {

// Finishes what the sequencer's manager is running, so that a show and a hide under one manager
// don't overlap. Without a manager nothing is finished first.
void CompleteRivalsOf(const Core::Sequencer& sequencer) {
    if (sequencer.SequencerManager) sequencer.SequencerManager->CompleteSequencers();
}

}  // namespace

VideoType GetVideoTypeOfOffer(std::string_view category, std::string_view slot) {
    return AdInterface::VideoTypeFromString(Config::Awards().GetPlacementIdFromOfferCategoryAndSlot(category, slot));
}

void ShowVideoFor(Component& source, VideoType type, int rewardId, int rewardAmount) {
    RewardedVideoMetadata meta{
        .Placement = source.GetObject()->GetScene()->GetName(), .RewardId = rewardId, .RewardAmount = rewardAmount};
    // Only whole days count: 60 hours since the last video give 2. Without a recorded time, Days
    // keeps its default.
    if (const auto watchedAt = KVAnalytics::TryGetLastWatchedVideoType(type))
        meta.Days = static_cast<int>((Current<Clock>().UtcNow() - *watchedAt).TotalDays());
    // The cast crosses from Component to the callback interface, and yields null for a source that
    // doesn't implement it.
    AdInterface::Instance().ShowVideo(type, dynamic_cast<IAdCallbackObject*>(&source), std::move(meta));
}

void ShowPlainGain(SceneObject& source, const Request& purchase, int productId, int amount) {
    if (IsToBeRevealed(purchase)) return;
    if (productId == Items::Coins || productId == Items::Gems) {
        FlyReward(source.GetTransform(), {.ProductId = productId, .Amount = amount, .Delay = 0.25f});
    } else {
        FloatingText::TrySpawn(source, productId, amount);
    }
}

const ObjectType<AdRequirement> AdRequirement::Type{
    "AdRequirement",
    Field<&AdRequirement::_type>(),
    Field<&AdRequirement::_requirement>(),
};
const ObjectType<EnableIfAdsAvailable> EnableIfAdsAvailable::Type{
    "EnableIfAdsAvailable",
    Field<&EnableIfAdsAvailable::_target>(),
    Field<&EnableIfAdsAvailable::_autoHide>(),
    Field<&EnableIfAdsAvailable::_invert>(),
    Field<&EnableIfAdsAvailable::_checkForLimitedAmount>(),
    Field<&EnableIfAdsAvailable::_type>(),
    Field<&EnableIfAdsAvailable::_timeoutDisplay>(),
    Field<&EnableIfAdsAvailable::_timeoutDuration>(),
    Field<&EnableIfAdsAvailable::_sequencing>(),
    Field<&EnableIfAdsAvailable::_onShow>(),
    Field<&EnableIfAdsAvailable::_onAdsAvailableNoTimeout>(),
    Operation<&EnableIfAdsAvailable::Invert>(),
    Operation<&EnableIfAdsAvailable::UpdateGemBank>(),
};

bool AdRequirement::RequirementOk() const {
    // Only GamesPlayed is tested; None passes whatever the number. With _requirement at 10, the
    // tenth game is enough.
    return _type != AdRequirementType::GamesPlayed || Storage::Statistics->GetTotalGamesPlayed() >= _requirement;
}

void EnableIfAdsAvailable::OnEnable() {
    const auto requirements = GetComponents<AdRequirement>();
    _requirements.assign(requirements.begin(), requirements.end());
    // ShowTarget returns early for an active target, so hiding it here lets the show play in full
    // after each enabling.
    if (_target) _target->SetActive(false);
    _secondsToTimeout = _timeoutDuration;
    _closedVideos = AdInterface::Instance().OnAvailabilityMayHaveChanged.Subscribe(
        [this] { _secondsToTimeout = _timeoutDuration; });
}

void EnableIfAdsAvailable::OnFrame() {
    const auto isMet = [](const Ref<AdRequirement>& requirement) { return requirement->RequirementOk(); };
    // any_of is false for an empty list, so having no requirements needs a test of its own to
    // pass.
    if (!_target || !(_requirements.empty() || std::ranges::any_of(_requirements, isMet))) return;

    if (IsAvailable()) {
        // Raised once per component: nothing resets the flag, not even enabling it again.
        if (!std::exchange(_triggeredOnAdsAvailable, true)) _onAdsAvailableNoTimeout.Raise();
        _invert ? HideTarget() : ShowTarget();
    } else if (_autoHide) {
        _invert ? ShowTarget() : HideTarget();
    }
}

// With _timeoutDuration at 5, five seconds of frames without a ready video count as having one,
// though the daily limit below still applies. Each call spends a frame's time from the countdown,
// so this must be called just once a frame.
bool EnableIfAdsAvailable::IsAvailable() {
    if (!AdInterface::Instance().IsVideoReady()) {
        if (!_timeoutDisplay) return false;
        if (_secondsToTimeout > 0) _secondsToTimeout -= FrameTime::Now().Step;
        if (_secondsToTimeout > 0) return false;
    }
    const auto& rewards = Storage::Progression->DailyRewards;
    return !_checkForLimitedAmount || (rewards && rewards->GetRemainingRewardsForType(_type) > 0);
}

void EnableIfAdsAvailable::ShowTarget() {
    if (_target->IsActiveSelf()) return;
    if (_sequencing.Show) CompleteRivalsOf(*_sequencing.Show);
    _target->SetActive(true);
    _onShow.Raise();
    if (!_sequencing.Show) return;
    _target->GetTransform().SetLocalScale({1, 1, 1});
    _sequencing.Show->Play();
}

void EnableIfAdsAvailable::HideTarget() {
    if (!_target->IsActiveSelf()) return;
    if (!_sequencing.Hide) return _target->SetActive(false);
    // OnFrame comes here each frame while the target is still active, so a running Hide must not
    // be started over.
    if (_sequencing.Hide->IsPlaying()) return;
    CompleteRivalsOf(*_sequencing.Hide);
    _sequencing.Hide->Play();
}

void EnableIfAdsAvailable::UpdateGemBank() {
    SocialServer& server = SocialServer::Instance();
    if (server.IsConnectedAndAuthenticated()) server.SendRequest(UpdateDailyGemBankLoginRequest());
}

}  // namespace Vantrell::Game
