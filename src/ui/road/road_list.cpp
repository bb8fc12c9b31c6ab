/*
 * Lays the steps out as recycled rows and decides where the road is scrolled to. Open sets the
 * number of items, glides to the target and listens for the reward screen to unload, which starts
 * the next glide. ShowFriends sorts the friends into markers by step and raises OnChangedStatus,
 * upon which the rows fetch their own through GetFriendStatusesForStep. IsLocked holds back drag
 * and wheel, but not the glides started here.
 */
#include "ui/road/road_list.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/road/info_popup.h"
#include "ui/road/road_step.h"

namespace Vantrell::Game {

namespace {

// With everything claimed, the account's current step is the first again; the road stays at its end.
int GetCurrentStepIndex() {
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    if (Storage::Account->CompletedRunnersRoad) return static_cast<int>(road.Steps.size());
    return road.GetRunnersRoadStepIndex(Storage::Account->CurrentRunnersRoadStep);
}

}  // namespace

const ObjectType<RunnersRoadList> RunnersRoadList::Type{
    "RunnersRoadList",
    RecyclingList::Type,
    Required<&RunnersRoadList::_stepTemplate>(),
    Required<&RunnersRoadList::_infoPopup>(),
    Field<&RunnersRoadList::_percentOfBar>(),
    Field<&RunnersRoadList::TimeToScroll>(),
};

void RunnersRoadList::Open(std::optional<int> targetIndex) {
    // One item more than there are steps, for the end. With 30 steps the items run from 0 to 30,
    // and 30 is what GetCurrentStepIndex gives for a completed road. The clamp below needs the new
    // count, so this comes first.
    ResetItems(static_cast<int>(Config::Awards().RunnersRoad.Steps.size()) + 1);
    StartRoutine(ScrollAfterOpening(std::clamp(targetIndex.value_or(GetCurrentStepIndex()), 0, GetItemCount() - 1)));
    _closings = SceneManager::OnUnloadedScene.Subscribe([this](Scene scene) {
        if (scene == Scene::ItemReward) GlideToStep(GetCurrentStepIndex(), TimeToScroll);
    });
}

// The first frames are long ones, and would swallow the start of the glide.
Routine RunnersRoadList::ScrollAfterOpening(int index) {
    for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
    GlideToStep(index, index == 0 ? 0.01f : TimeToScroll);
}

void RunnersRoadList::GlideToStep(int index, float seconds) {
    SmoothScrollTo(index, seconds, /*viewportPivot=*/0.33f, /*itemPivot=*/0.5f);
}

void RunnersRoadList::UpdateViewsHolder(RowView& view) {
    view.Root->GetComponent<RunnersRoadRewardElement>()->Set(*this, view.ItemIndex);
}

void RunnersRoadList::ShowFriends(const std::vector<RunnersRoadFriendStatus>& friends) {
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    // Stored before the event is raised, because the rows read it while they handle the event.
    _friendStatusesByStep = PlaceOnSteps(MergeFriendStatuses(friends, road, _percentOfBar), road);
    OnChangedStatus.Raise();
}

const FriendMarkers* RunnersRoadList::GetFriendStatusesForStep(int stepIndex) const {
    // The end's index equals the number of steps, so it gets null as well.
    return stepIndex < std::ssize(_friendStatusesByStep) ? &_friendStatusesByStep[stepIndex] : nullptr;
}

void RunnersRoadList::OnBeginDrag(const PointerEvent& pointer) {
    if (!IsLocked) RecyclingList::OnBeginDrag(pointer);
}

void RunnersRoadList::OnWheel(Vector2 notches) {
    if (!IsLocked) RecyclingList::OnWheel(notches);
}

}  // namespace Vantrell::Game
