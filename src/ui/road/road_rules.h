// What the reward road decides without a scene: how a step stands, what a tap on it does, and where friends are shown.
#pragma once

#include <optional>
#include <vector>

#include "model/config/runners_road.h"
#include "model/social/friends_state.h"

namespace Vantrell::Game {

enum class RoadStepState { Ahead, Claimable, Claimed };
RoadStepState GetRoadStepState(const RunnersRoadStep& step);

// The unlock that a step shows, else its first item, else 0.
int GetShownProduct(const RunnersRoadStep& step);
// The unlock that a tap explains while there is nothing to claim; 0 for a step with items.
int GetExplainedUnlock(const RunnersRoadStep& step);

// How much of the way to a step lies behind the player, where it comes with the next level.
std::optional<float> GetShareOfNextStep(const RunnersRoadStep& step);

// One marker, for friends who stand close together. What the server calls their trophies is their account's level.
struct RunnersRoadFriendStatusCombined {
    RunnersRoadFriendStatus ToShow;  // the foremost
    int PlusCount = 0;               // the others
    float NormalizedPosition = 0;    // on the way from the step before to its own
};
using FriendMarkers = std::vector<RunnersRoadFriendStatusCombined>;

// A friend joins every marker that is within this share of a step's length, or else gets one of their own.
FriendMarkers MergeFriendStatuses(const std::vector<RunnersRoadFriendStatus>& friends, const RunnersRoadConfig& road,
                                  float percentOfBar);
// A list for each step. Who is beyond the last is in none.
std::vector<FriendMarkers> PlaceOnSteps(const FriendMarkers& markers, const RunnersRoadConfig& road);

}  // namespace Vantrell::Game
