/*
 * Runs a rewarded video from the request to its payment. ShowVideo records the request, asks the
 * source for its claim on the server and hands over to the mediation handler, whose two events
 * come back to OnReward and OnVideoClose; the later of them calls PayOut. The current request
 * stays in _showing until the next one, while the claim is kept in the world, apart from the
 * source. Until InitAds has run no video counts as ready, and the handler then pays without
 * showing one.
 */
#include "app/services/videos/ad_interface.h"

#include "app/audio/music.h"
#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "app/services/service_settings.h"
#include "app/services/singularity.h"
#include "foundation/time/clock.h"
#include "model/account/app_state.h"
#include "model/account/device_settings.h"
#include "model/account/statistics.h"
#include "model/storage.h"
#include "net/entrypoint/sequence_map.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

// The claim of what a video pays. The screen that has offered it may be gone by then, with a connection that broke; and
// the claim may get lost, after which only the next login tells whether the server has paid.
struct VideoClaim {
    // Empty when the source had no request to give, and again as soon as PayOut has taken it.
    std::optional<Request> request;
    Subscription losses;
};

// The handler holds its own copy of the claim, so it needs neither the source nor the caller's
// object. A hit doesn't end the subscription: a claim that is lost again is queued again.
void AskAgainIfLost(const Request& claim) {
    InWorld<VideoClaim>().losses = AnswerEvents::OnNeverCarriedOut.Subscribe([claim](const Request& lost) {
        if (AskForTheSame(lost, claim)) SocialServer::Instance().QueueRequest(claim);
    });
}

}  // namespace

AnalyticsParameters RewardedVideoMetadata::ToDictionary() const {
    AnalyticsParameters parameters{{"videoType", ToText(Type)}, {"placement", Placement}};
    for (const auto& [name, value] :
         {std::pair{"rewardId", RewardId}, {"rewardAmount", RewardAmount}, {"days", Days}}) {
        // Tests whether a value was given, not whether it is zero: a RewardAmount of 0 is sent, an
        // unset one is left out.
        if (value) parameters.emplace_back(name, *value);
    }
    return parameters;
}

AdInterface& AdInterface::Instance() { return InWorld<AdInterface>(); }

AdInterface::AdInterface() {
    // Both are bound before a video can be asked for, since the handler may raise them while its
    // ShowVideo is still running.
    _adMediationHandler.OnReward.Add<&AdInterface::OnReward>(this);
    _adMediationHandler.OnVideoClosed.Add<&AdInterface::OnVideoClose>(this);
}

void AdInterface::InitAds() {
    const ServiceSettings& settings = ServiceSettings::Get();
    // Set before Init starts the service; the value is the text "false", not a boolean.
    for (const std::string& key : settings.AdChildDirectedKeys) Current<Advertisements>().SetMetaData(key, "false");
    _adMediationHandler.Init(settings.AdAppKey, Storage::DeviceSettings->IsAdsOptIn());
    _impressions = Current<Advertisements>().OnImpression.Subscribe<&AdInterface::LogImpressionData>(this);
}

// All state must be in place before the handler is called at the end: with no video ready it
// raises the reward and the close before it returns.
void AdInterface::ShowVideo(VideoType videoType, IAdCallbackObject* source, RewardedVideoMetadata meta) {
    const TimeSpan now = Current<Clock>().Steady();
    meta.Type = videoType;
    _analyticsMetaData[videoType] = std::move(meta);
    // Must run before _showing is replaced, as it reports the seconds since the previous request:
    // 40 if that came at 100 s and this one at 140 s, or -1 for the first.
    KVAnalytics::PressStartToWatchRewardedVideo(videoType,
                                                _showing ? (now - _showing->RequestedAt).TotalSeconds() : -1);
    _showing = Showing{videoType, now, source};
    // Without a source this also clears a claim that an earlier video has left unpaid.
    InWorld<VideoClaim>().request = source ? source->CreateBackendRequest() : std::nullopt;

    Storage::AppState->AddUserState(UserState::WatchingVideo);
    QelmMusicController::StopMainTheme(false);
    // A missing video changes only what is logged and announced; the handler is called either way
    // and grants the reward itself.
    if (IsVideoReady()) {
        KVAnalytics::SetLastWatchedVideoType(videoType, Current<Clock>().UtcNow());
    } else {
        KVAnalytics::StartedRewardedVideoNoFill(videoType);
        OnAvailabilityMayHaveChanged.Raise();
    }
    _adMediationHandler.ShowVideo(videoType);
}

// Relies on ShowVideo having filled _showing. A reward that comes before the close is only noted
// here, and OnVideoClose pays it.
void AdInterface::OnReward(VideoType videoType) {
    _showing->IsRewarded = true;
    if (_showing->IsClosed) PayOut(videoType);
}

void AdInterface::OnVideoClose() {
    // Marks the video as closed and reads the earlier mark in one step, so a second close for the
    // same request does nothing.
    if (!_showing || std::exchange(_showing->IsClosed, true)) return;
    const Showing closed = *_showing;
    QelmMusicController::PlayMainTheme(QelmMusicController::MainThemeStartContext::MainMenu, true);
    OnAvailabilityMayHaveChanged.Raise();
    Storage::AppState->RemoveUserState(UserState::WatchingVideo);
    if (closed.Source) closed.Source->OnVideoClosed(closed.Type);
    if (closed.IsRewarded) return PayOut(closed.Type);
    // Runs on the object that outlasts scene loads, so leaving the screen doesn't cut the wait
    // short.
    Singularity::Instance().StartRoutine(CheckForCancel(closed.Type));
}

// Gives a reward that follows the close half a second to arrive before the video is logged as
// cancelled. It decides only about the log: OnReward still pays a reward that comes later.
Routine AdInterface::CheckForCancel(VideoType videoType) {
    // By the clock: the last frame may have run before the video.
    const TimeSpan end = Current<Clock>().Steady() + TimeSpan::FromMilliseconds(500);
    while (Current<Clock>().Steady() < end) co_await NextFrame();
    if (!_showing->IsRewarded) KVAnalytics::CancelledRewardedVideo(videoType);
}

void AdInterface::PayOut(VideoType videoType) {
    SocialServer& server = SocialServer::Instance();
    // Taking the claim out leaves nothing for a second payout to ask for.
    const auto claim = std::exchange(InWorld<VideoClaim>().request, std::nullopt);
    // Must be read before the source is called, which may queue the same request itself.
    const bool isAnotherWaiting = claim && server.IsOnItsWay(*claim);
    // The source may be gone by now. Then its callback, the log and the count are skipped, but the
    // claim below is still made.
    if (IAdCallbackObject* source = _showing->Source) {
        source->OnRewardedVideo(videoType);
        KVAnalytics::GotRewardedVideoReward(videoType);
        Storage::Statistics->IncVideoAdsWatchedThisSession();
    }
    if (claim) {
        // If no equal request was on its way before the callback and one is now, the source has
        // asked and nothing more is queued. If one was already there, its presence proves nothing,
        // so the claim is queued.
        const bool hasSourceAsked = !isAnotherWaiting && server.IsOnItsWay(*claim);
        if (!hasSourceAsked) server.QueueRequest(*claim);
        // The claim is watched whoever has queued it.
        AskAgainIfLost(*claim);
    }
    OnRewardedVideo.Raise(videoType);
}

void AdInterface::LogImpressionData(const Advertisements::Impression& impression) {
    // Impressions without a revenue are neither logged nor announced.
    if (!impression.Revenue) return;
    const AnalyticsParameters parameters{{"ad_platform", impression.Platform},   {"ad_source", impression.Network},
                                         {"ad_unit_name", impression.Unit},      {"ad_format", impression.Instance},
                                         {"ad_placement", impression.Placement}, {"currency", "USD"},
                                         {"value", *impression.Revenue}};
    BaseAnalyticCall::LogEvent("ad_impression", parameters);
    // The same parameters under a name for each unit: a unit "shop" gives
    // "custom_ad_impression_shop".
    BaseAnalyticCall::LogEvent("custom_ad_impression_" + impression.Unit, parameters);
    OnAdImpression.Raise(parameters);
}

// The text must match a declared name exactly, letter case included: "gemvideo" gives Unknown.
VideoType AdInterface::VideoTypeFromString(std::string_view text) {
    for (const auto& [type, name] : DeclaredNames(VideoType())) {
        if (name == text) return type;
    }
    return VideoType::Unknown;
}

VideoType AdInterface::GetVideoType(RewardType rewardType) {
    return rewardType == RewardType::GemVideo ? VideoType::GemVideo : VideoType::Unknown;
}

// Only the gem video has a reward type of its own; DailyOffer, for one, gives Invalid.
RewardType AdInterface::GetVideoRewardType(VideoType videoType) {
    return videoType == VideoType::GemVideo ? RewardType::GemVideo : RewardType::Invalid;
}

// A type that hasn't been asked for yet still gets parameters: its name and an empty placement.
AnalyticsParameters AdInterface::GetAnalyticsMeta(VideoType videoType) const {
    const auto found = _analyticsMetaData.find(videoType);
    return (found == _analyticsMetaData.end() ? RewardedVideoMetadata{videoType} : found->second).ToDictionary();
}

std::optional<AnalyticsParameters> AdInterface::GetLastMeta() const {
    return _showing ? std::optional(GetAnalyticsMeta(_showing->Type)) : std::nullopt;
}

}  // namespace Vantrell::Game
