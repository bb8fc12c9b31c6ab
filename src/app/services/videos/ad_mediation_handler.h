// Turns the events of the device's service for advertisements into a reward, at most one for each video, and a close.
// The player isn't made to suffer for the service: a video that can't be shown, or was open for long, pays as well.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "app/services/videos/video_type.h"
#include "platform/device/mobile_services.h"

namespace Vantrell::Game {

class AdMediationHandler {
public:
    void Init(std::string_view appKey, bool targetedAds);  // only the first call counts
    bool IsVideoReady() const { return _haveStarted && Current<Advertisements>().IsVideoReady(); }
    void ShowVideo(VideoType video);

    Event<VideoType> OnReward;
    Event<> OnVideoClosed;  // before or after the reward

private:
    void CheckRewardCallback();

    bool _haveStarted = false;
    std::vector<Subscription> _events;
    std::optional<VideoType> _unpaidVideo;
    TimeSpan _adShow;  // on the steady clock
};

}  // namespace Vantrell::Game
