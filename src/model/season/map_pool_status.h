// The maps in rotation for each game mode, whether the player has looked at the new ones, and when they change.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/fields.h"
#include "foundation/time/date_time.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Game {

struct MapPoolGroup {
    int MapPoolId = 0;
    std::vector<int> Maps;
    static constexpr auto Fields() {
        return FieldList(Field("mapPoolId", &MapPoolGroup::MapPoolId), Field("maps", &MapPoolGroup::Maps));
    }
};

struct MapPool {
    bool HasClaimableNewMaps() const { return LastClaimedCycleKey != CycleKey; }

    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;
    std::string CycleKey;  // names the rotation
    std::string LastClaimedCycleKey;
    int64_t SecondsLeft = 0;  // when the server sent it
    std::vector<MapPoolGroup> Groups;

    static constexpr auto Fields() {
        return FieldList(Field<&MapPool::GameMode>(), Field<&MapPool::CycleKey>(),
                         Field<&MapPool::LastClaimedCycleKey>(), Field<&MapPool::SecondsLeft>(),
                         Field<&MapPool::Groups>());
    }
};

class MapPoolStatus {
public:
    void SetCurrentMapPools(std::vector<MapPool> newMapPools);  // a group that names no maps has all of its pool
    const std::vector<MapPool>& GetCurrentMapPools() const { return _currentMapPools; }

    const MapPool* TryGetMapPoolForGameMode(Qelm::GameMode gameMode) const;  // the last one; null when there is none
    bool IsGameModeActive(Qelm::GameMode gameMode) const;                    // it has a map
    int64_t GetPoolSecondsLeft(const MapPool& pool) const;                   // negative once its time is up

    // Of the modes that are open to the player.
    int GetNumberOfClaimableNewMaps() const;
    std::optional<int64_t> TryGetSecondsToRefresh() const;

private:
    std::vector<MapPool> _currentMapPools;
    DateTime _sampledAt;
};

struct MapPoolUtils {
    static std::string_view GetSpriteNameForMapPoolId(int mapPoolId);  // empty for an unknown one
};

}  // namespace Vantrell::Game
