/*
 * Keeps the video that is still owed a reward in a single slot, from ShowVideo until
 * CheckRewardCallback empties it. The service's reward, a failure to show and a long view all pass
 * through that method, so the first of them pays and the others find the slot empty.
 */
#include "app/services/videos/ad_mediation_handler.h"

#include "foundation/log.h"
#include "foundation/time/clock.h"

namespace Vantrell::Game {

void AdMediationHandler::Init(std::string_view appKey, bool targetedAds) {
    if (std::exchange(_haveStarted, true)) return;
    Advertisements& service = Current<Advertisements>();
    service.Start(appKey, targetedAds);
    _events.push_back(service.OnRewarded.Subscribe([this] { CheckRewardCallback(); }));
    _events.push_back(service.OnClosed.Subscribe([this] {
        // A video closed after 20 seconds pays even without the service's reward event; one closed
        // after 10 still waits for that event.
        if (Current<Clock>().Steady() - _adShow > TimeSpan::FromSeconds(15)) CheckRewardCallback();
        OnVideoClosed.Raise();
    }));
    _events.push_back(service.OnShowFailed.Subscribe([this](int code) {
        Core::Log::Loggers::Ads.Debug("A video could not be shown: {0}", code);
        CheckRewardCallback();
        OnVideoClosed.Raise();
    }));
}

void AdMediationHandler::ShowVideo(VideoType video) {
    _unpaidVideo = video;
    _adShow = Current<Clock>().Steady();
    if (IsVideoReady()) return Current<Advertisements>().ShowVideo(ToText(video));
    // Nothing can be shown, so the reward and the close are raised at once, in this order, before
    // the caller gets control back.
    CheckRewardCallback();
    OnVideoClosed.Raise();
}

void AdMediationHandler::CheckRewardCallback() {
    if (const auto video = std::exchange(_unpaidVideo, {})) OnReward.Raise(*video);
}

}  // namespace Vantrell::Game
