// The day's videos, one after the other: the gem bank, the daily offer, the doublers. The queue (Buying/Videos) makes a
// button for the first that is still to be had; the button goes once that is claimed, and the next one comes.
#pragma once

#include "app/services/videos/ad_interface.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"

namespace Vantrell {
class Image;
class LocalizedText;
}  // namespace Vantrell

namespace Vantrell::Game {

class QelmButton;

class WatchAd final : public Component, public IAdCallbackObject {
public:
    static const ObjectType<WatchAd> Type;

    struct Reward {
        int Id = 0, Count = 0;
        bool operator==(const Reward&) const = default;
    };
    static Reward GetExpectedReward(VideoType videoType);

    void Set(VideoType videoType);
    void AnimateIn();
    void SetSelfDestruct() { _selfDestructOnNoMoreAds = true; }
    void Show();  // the video

    std::optional<Request> CreateBackendRequest() override;
    void OnRewardedVideo(VideoType videoType) override;
    void OnVideoClosed(VideoType) override {}

private:
    void OnCreate() override;
    void OnFrame() override;
    bool EndWaitFor(const Request* request);
    Routine Remove();

    VideoType _type = VideoType::GemVideo;
    Ref<QelmButton> _button;
    Ref<Image> _icon;
    Ref<LocalizedText> _rewardQuantity;
    AuthoredEvent<> _showAd;
    bool _selfDestructOnNoMoreAds = false;

    Reward _shown;
    std::optional<Request> _waitingForResponse;
    bool _selfDestructing = false;
    std::vector<Subscription> _answers;
};

// All of its requirements must hold.
class VideoAdQueue final : public Component {
public:
    static const ObjectType<VideoAdQueue> Type;

    static bool IsVideoSlotAvailable(VideoType videoType);

private:
    void OnFrame() override;
    void CreateAdButton(VideoType videoType);

    Ref<SceneObject> _buttonContainer, _buttonTemplate;
    Ref<WatchAd> _lastWatchedAd;
};

}  // namespace Vantrell::Game
