// Rewarded videos, for the elements of screens that offer one:
//   AdInterface::Instance().ShowVideo(VideoType::GemVideo, this, {.Placement = "shop"});
// The element hears of the close, and is paid once both the close and the reward have come, in whichever order.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "app/services/videos/ad_mediation_handler.h"
#include "model/account/progression.h"
#include "model/hooks.h"
#include "model/messages/message.h"
#include "platform/frame/routine.h"
#include "platform/objects/ref.h"

namespace Vantrell::Game {

// For analytics.
struct RewardedVideoMetadata {
    AnalyticsParameters ToDictionary() const;

    VideoType Type = VideoType::Unknown;  // ShowVideo fills it in
    std::string Placement;
    std::optional<int> RewardId, RewardAmount, Days;
};

// A component that offers a video derives from this as well.
class IAdCallbackObject {
public:
    virtual ~IAdCallbackObject() = default;
    virtual std::optional<Request> CreateBackendRequest() = 0;  // that grants the reward; asked as the video begins
    virtual void OnRewardedVideo(VideoType videoType) = 0;
    virtual void OnVideoClosed(VideoType videoType) = 0;
};

class AdInterface {
public:
    using VideoType = Game::VideoType;

    static AdInterface& Instance();
    AdInterface();

    void InitAds();
    bool IsVideoReady() const { return _adMediationHandler.IsVideoReady(); }
    void ShowVideo(VideoType videoType, IAdCallbackObject* source, RewardedVideoMetadata meta);

    static VideoType VideoTypeFromString(std::string_view text);
    static VideoType GetVideoType(RewardType rewardType);
    static RewardType GetVideoRewardType(VideoType videoType);

    AnalyticsParameters GetAnalyticsMeta(VideoType videoType) const;
    std::optional<AnalyticsParameters> GetLastMeta() const;  // nothing before the first request

    Event<VideoType> OnRewardedVideo;
    Event<> OnAvailabilityMayHaveChanged;  // for what is shown only while a video is ready
    Event<const AnalyticsParameters&> OnAdImpression;

private:
    // From a request until the next.
    struct Showing {
        VideoType Type;
        TimeSpan RequestedAt;  // on the steady clock
        Ref<IAdCallbackObject> Source;
        bool IsRewarded = false, IsClosed = false;
    };

    void OnReward(VideoType videoType);
    void OnVideoClose();
    void PayOut(VideoType videoType);
    Routine CheckForCancel(VideoType videoType);
    void LogImpressionData(const Advertisements::Impression& impression);

    AdMediationHandler _adMediationHandler;
    Subscription _impressions;
    std::optional<Showing> _showing;
    std::map<VideoType, RewardedVideoMetadata> _analyticsMetaData;
};

}  // namespace Vantrell::Game
