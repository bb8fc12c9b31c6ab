/*
 * Derives a step's state and progress from the stored account, and the places of friends from
 * their levels. Friends take two passes: MergeFriendStatuses joins those who are close, then
 * PlaceOnSteps copies the markers to the steps whose stretch holds their level.
 */
#include "ui/road/road_rules.h"

#include <algorithm>
#include <cstdlib>

#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/storage.h"
#include "widgets/bars/lag_progress_bar.h"

namespace Vantrell::Game {

namespace {

// The distance counts as a share of the range around the lower level. In a range from 10 to 20
// with a limit of 0.2, levels 12 and 14 are close, 12 and 15 are not. An empty range makes nobody
// close, and is not divided by.
bool AreClose(int level, int otherLevel, const RunnersRoadConfig& road, float percentOfBar) {
    const auto [min, max] = road.GetMinMax(std::min(level, otherLevel));
    const double distance = std::abs(static_cast<double>(level) - otherLevel);
    return max > min && static_cast<float>(distance / (max - min)) <= percentOfBar;
}

}  // namespace

RoadStepState GetRoadStepState(const RunnersRoadStep& step) {
    if (Storage::Account->HasClaimedRunnersRoadStep(step.Id)) return RoadStepState::Claimed;
    return Storage::Account->Level() >= step.AccountLevelRequired ? RoadStepState::Claimable : RoadStepState::Ahead;
}

int GetShownProduct(const RunnersRoadStep& step) {
    if (const int unlock = step.GetUnlock()) return unlock;
    return step.Reward && !step.Reward->empty() ? step.Reward->begin()->first : 0;
}

int GetExplainedUnlock(const RunnersRoadStep& step) { return step.Reward ? 0 : step.GetUnlock(); }

std::optional<float> GetShareOfNextStep(const RunnersRoadStep& step) {
    const int level = Storage::Account->Level();
    if (step.AccountLevelRequired != level + 1) return {};
    return ShareOfRange(Storage::Account->Experience(), 0, Config::Awards().GetXpRequiredToLevel(level));
}

FriendMarkers MergeFriendStatuses(const std::vector<RunnersRoadFriendStatus>& friends, const RunnersRoadConfig& road,
                                  float percentOfBar) {
    FriendMarkers markers;
    for (const RunnersRoadFriendStatus& status : friends) {
        bool hasJoined = false;
        for (RunnersRoadFriendStatusCombined& marker : markers) {
            // Compares with the foremost friend so far, so the order of friends matters. With the
            // range and limit from above, 12, 14, 16 become one marker at 16 with two others; 12,
            // 16, 14 become two, at 14 and 16, and the last friend counts in both.
            if (!AreClose(marker.ToShow.TotalTrophies, status.TotalTrophies, road, percentOfBar)) continue;
            hasJoined = true;
            ++marker.PlusCount;
            if (status.TotalTrophies > marker.ToShow.TotalTrophies) marker.ToShow = status;
        }
        if (!hasJoined) markers.push_back({status});
    }
    return markers;
}

std::vector<FriendMarkers> PlaceOnSteps(const FriendMarkers& markers, const RunnersRoadConfig& road) {
    std::vector<FriendMarkers> byStep;
    int from = 0;
    for (const RunnersRoadStep& step : road.Steps) {
        FriendMarkers& here = byStep.emplace_back();
        for (const RunnersRoadFriendStatusCombined& marker : markers) {
            const int level = marker.ToShow.TotalTrophies;
            // A stretch excludes its start and includes its end, and relies on steps in ascending
            // order. With steps at 5 and 10, level 5 belongs to the first and 6 to the second.
            // While `from` is 0 there is no lower bound, so level 0 is kept too.
            if (level > step.AccountLevelRequired || (from != 0 && level <= from)) continue;
            here.emplace_back(marker).NormalizedPosition = ShareOfRange(level, from, step.AccountLevelRequired);
        }
        from = step.AccountLevelRequired;
    }
    return byStep;
}

}  // namespace Vantrell::Game
