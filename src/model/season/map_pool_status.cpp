/*
 * Keeps the latest map pools together with the moment they arrived, and answers questions about
 * rotation from these two. SetCurrentMapPools replaces both and fills in missing map lists, so the
 * queries can count down from that moment and judge a mode by its maps. Whether a mode is locked
 * or released isn't stored but asked anew at each call.
 */
#include "model/season/map_pool_status.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "foundation/time/clock.h"
#include "model/config/config.h"
#include "model/hooks.h"
#include "model/season/game_mode_storage.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

using Qelm::GameMode;

void MapPoolStatus::SetCurrentMapPools(std::vector<MapPool> newMapPools) {
    _currentMapPools = std::move(newMapPools);
    // SecondsLeft of the new pools counts from here, so the moment has to change whenever the
    // pools do.
    _sampledAt = Current<Clock>().UtcNow();
    for (MapPool& pool : _currentMapPools) {
        for (MapPoolGroup& group : pool.Groups) {
            if (!group.Maps.empty()) continue;
            // If the configuration has no maps for the pool either, the group stays empty and
            // doesn't make its mode active.
            for (const Qelm::MapHeader& map : Config::QelmConfig().GetMapsForGroup(group.MapPoolId))
                group.Maps.push_back(map.mapId);
        }
    }
}

const MapPool* MapPoolStatus::TryGetMapPoolForGameMode(GameMode gameMode) const {
    return Utils::Extensions::TryFind(_currentMapPools, [&](const MapPool& pool) { return pool.GameMode == gameMode; });
}

bool MapPoolStatus::IsGameModeActive(GameMode gameMode) const {
    const auto hasMaps = [](const MapPoolGroup& group) { return !group.Maps.empty(); };
    return std::any_of(_currentMapPools.begin(), _currentMapPools.end(), [&](const MapPool& pool) {
        return pool.GameMode == gameMode && std::any_of(pool.Groups.begin(), pool.Groups.end(), hasMaps);
    });
}

int64_t MapPoolStatus::GetPoolSecondsLeft(const MapPool& pool) const {
    // With 600 seconds left on arrival and 90.7 gone since, this gives 510. The pool has to belong
    // to the current list, since the time is measured from the latest arrival.
    return pool.SecondsLeft - static_cast<int64_t>((Current<Clock>().UtcNow() - _sampledAt).TotalSeconds());
}

int MapPoolStatus::GetNumberOfClaimableNewMaps() const {
    return std::count_if(_currentMapPools.begin(), _currentMapPools.end(), [](const MapPool& pool) {
        // Only Elites has a release check of its own; the lock below applies to every mode.
        const bool isReleased = pool.GameMode != GameMode::Elites || ElitesUtils::IsGameModeReleased();
        return isReleased && !Current<Hooks>().IsGameModeLocked(pool.GameMode) && pool.HasClaimableNewMaps();
    });
}

std::optional<int64_t> MapPoolStatus::TryGetSecondsToRefresh() const {
    std::optional<int64_t> seconds;
    for (const MapPool& pool : _currentMapPools) {
        if (Current<Hooks>().IsGameModeLocked(pool.GameMode)) continue;
        // The earliest change wins, and an overdue pool counts too: 300 and -5 give -5. The first
        // open pool is compared with INT32_MAX, which also caps the result.
        seconds = std::min(seconds.value_or(INT32_MAX), GetPoolSecondsLeft(pool));
    }
    // Still empty when there are no pools or all their modes are locked.
    return seconds;
}

std::string_view MapPoolUtils::GetSpriteNameForMapPoolId(int mapPoolId) {
    constexpr std::string_view names[] = {"UIForestDeep", "UIForestPlain", "UICandyMountain",
                                          "UICandyPlain", "UICloudyPlain", "UICloudyClimb"};
    // Ids start at 1: 1 gives the first name, 6 the last, while 0 and 7 give an empty one.
    return mapPoolId >= 1 && mapPoolId <= std::ssize(names) ? names[mapPoolId - 1] : std::string_view();
}

}  // namespace Vantrell::Game
