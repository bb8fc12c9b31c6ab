// One step of the reward road: its reward, its milestone, and the stretch that leads there, with those who stand on it.
// A tap claims it once it is reached; nothing changes before the server has answered.
#pragma once

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "ui/road/road_rules.h"

namespace Vantrell::Game {

class ItemView;
class Request;
class Response;
class RunnersRoadList;

class RunnersRoadRewardElement final : public Component {
public:
    static const ObjectType<RunnersRoadRewardElement> Type;

    void Set(RunnersRoadList& list, int itemIndex);  // the index after the last step is the road's end
    void OnClick();
    void TurnOver(bool showsDetails);

private:
    // By then the prompt's canvas has its order. While it shows the list can't scroll, so the step stays the same.
    void OnStart() override { UpdateOnboardingClaimFirst(); }

    const RunnersRoadStep* GetStep() const;  // null at the end
    void ShowReward(const RunnersRoadStep& step);
    void SetBarFill(const RunnersRoadStep& step);
    void UpdateClaimStatus();
    void UpdateFriendStatus();
    void UpdateOnboardingClaimFirst();

    void Claim(const RunnersRoadStep& step);
    void NetworkSuccessCallback(const Request* request, const Response& response);

    Ref<SceneObject> _stepContainer, _comingSoon;
    Ref<FillableGraphic> _bar;
    Ref<Text> _levelLabel, _requiredAmount;
    Ref<SceneObject> _firstLevelLabel, _reached;
    Ref<Transform> _experienceBubble;  // the player's own marker
    Ref<Text> _experience;

    Ref<SceneObject> _smallContainer;  // the card
    Ref<SceneObject> _front;
    Ref<ItemView> _tile;
    Ref<Image> _iconBackground;
    Ref<Sprite> _backgroundClaimable;
    Ref<SceneObject> _unlockSign, _claimable, _claimed;
    Ref<SceneObject> _detailsButton, _detailsContainer;
    Ref<LocalizedText> _details;

    Ref<SceneObject> _friendContainer, _friendTemplate;
    Ref<SceneObject> _onboardingFinger;

    Ref<RunnersRoadList> _scrollView;
    int _index = 0;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
