// The steps of the reward road in a row, and after them its end. Whenever the reward screen closes over it, it moves on
// to the next step to claim.
#pragma once

#include <optional>

#include "platform/frame/routine.h"
#include "platform/lists/recycling_list.h"
#include "ui/road/road_rules.h"

namespace Vantrell::Game {

class RunnersRoadInfoPopup;

class RunnersRoadList final : public RecyclingList {
public:
    static const ObjectType<RunnersRoadList> Type;

    void Open(std::optional<int> targetIndex);  // none: the next step to claim
    void ShowFriends(const std::vector<RunnersRoadFriendStatus>& friends);
    const FriendMarkers* GetFriendStatusesForStep(int stepIndex) const;  // null before the server has told
    RunnersRoadInfoPopup& GetInfoPopup() const { return *_infoPopup; }

    void OnBeginDrag(const PointerEvent& pointer) override;
    void OnWheel(Vector2 notches) override;

    bool IsLocked = false;  // the player can't scroll
    Event<> OnChangedStatus;

private:
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_stepTemplate); }
    void UpdateViewsHolder(RowView& view) override;
    Routine ScrollAfterOpening(int index);
    void GlideToStep(int index, float seconds);

    Ref<SceneObject> _stepTemplate;
    Ref<RunnersRoadInfoPopup> _infoPopup;
    float _percentOfBar = 0.2f;  // friends within this share of a step are one marker
    float TimeToScroll = 1.5f;   // seconds

    std::vector<FriendMarkers> _friendStatusesByStep;
    Subscription _closings;
};

}  // namespace Vantrell::Game
