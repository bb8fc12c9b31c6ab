// What all offers for watching a video share: how the video is started, and what shows only while there is one.
#pragma once

#include "app/services/videos/ad_interface.h"
#include "model/account/progression.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/object_fields.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

VideoType GetVideoTypeOfOffer(std::string_view category, std::string_view slot);
// `source` is an IAdCallbackObject too, and hears how it went.
void ShowVideoFor(Component& source, VideoType type, int rewardId, int rewardAmount);

// What opens no reward screen rises from the source, or flies to where it is kept.
void ShowPlainGain(SceneObject& source, const Request& purchase, int productId, int amount);

enum class AdRequirementType : int { None, GamesPlayed };
constexpr auto DeclaredNames(AdRequirementType) {
    using enum AdRequirementType;
    return std::array{std::pair{None, "None"}, std::pair{GamesPlayed, "GamesPlayed"}};
}

// A condition on the player, for the component beside it.
class AdRequirement final : public Component {
public:
    static const ObjectType<AdRequirement> Type;

    bool RequirementOk() const;

private:
    AdRequirementType _type = AdRequirementType::None;
    int _requirement = 0;
};

// Shows its target while a video is ready or, inverted, while none is. One of its requirements is enough.
class EnableIfAdsAvailable final : public Component {
public:
    static const ObjectType<EnableIfAdsAvailable> Type;

    struct Sequencing {
        Ref<Core::Sequencer> Show, Hide;  // Hide deactivates the target at its end
        static constexpr auto Fields() { return FieldList(Field<&Sequencing::Show>(), Field<&Sequencing::Hide>()); }
    };

    bool IsTargetActive() const { return _target && _target->IsActiveSelf(); }
    void Invert(bool inverted) { _invert = inverted; }
    void UpdateGemBank();  // tells the server that the player has come by today

private:
    void OnEnable() override;
    void OnDisable() override { _closedVideos.End(); }
    void OnFrame() override;
    bool IsAvailable();
    void ShowTarget();
    void HideTarget();

    Ref<SceneObject> _target;
    bool _autoHide = false;  // without it the target stays once a video was ready
    bool _invert = false;
    bool _checkForLimitedAmount = false;  // some of the day's rewards of that type must be left
    RewardType _type = RewardType::Invalid;
    bool _timeoutDisplay = false;  // after so many seconds it acts as if a video were ready
    float _timeoutDuration = 0;
    Sequencing _sequencing;
    AuthoredEvent<> _onShow, _onAdsAvailableNoTimeout;

    std::vector<Ref<AdRequirement>> _requirements;
    float _secondsToTimeout = 0;
    bool _triggeredOnAdsAvailable = false;
    Subscription _closedVideos;
};

}  // namespace Vantrell::Game
