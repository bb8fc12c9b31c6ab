/*
 * Runs the road's screen. At the start it decides whether the list is locked and where it opens,
 * then asks the server how the friends stand. The answers arrive in SuccessCallback, which hands
 * the friends to the list and unlocks it after a claim.
 */
#include "ui/road/runners_road.h"

#include "app/online/social_server.h"
#include "app/screens/open_screen.h"
#include "app/services/analytic_call.h"
#include "model/messages/rewards.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/road/road_list.h"

namespace Vantrell::Game {

const ObjectType<RunnersRoad> RunnersRoad::Type{"RunnersRoad", BaseScene::Type,
                                                Required<&RunnersRoad::_runnersRoadScroller>()};

void RunnersRoad::OnStart() {
    BaseAnalyticCall::LogEvent("enter_runners_road", LogOnce::Yes);
    // Taken out of the arguments, so a later visit doesn't reuse an old target.
    const std::optional<int> target = std::exchange(InWorld<RunnersRoadArguments>().TargetIndex, {});
    const bool isFirstClaim = OnboardingPrompter::QualifiesForPrompt(OnboardingSetting::ClaimFirstRunnersRoadReward);
    _runnersRoadScroller->IsLocked = isFirstClaim;
    // While the first claim is prompted, a target is ignored and the current step is shown.
    _runnersRoadScroller->Open(isFirstClaim ? std::nullopt : target);
    _status.Ask(GetRunnersRoadStatusRequest());
}

void RunnersRoad::SuccessCallback(const Request*, const Response& response) {
    if (response.As<ClaimRunnersRoadRewardResponse>()) _runnersRoadScroller->IsLocked = false;
    if (const auto* status = response.As<GetRunnersRoadStatusResponse>())
        _runnersRoadScroller->ShowFriends(status->FriendStatuses);
}

}  // namespace Vantrell::Game
