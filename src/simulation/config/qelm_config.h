// All that a race reads and never changes: maps, animals, powerups, status effects and the tables of its rules. It is
// loaded once, outside the race, and shared by every session of the device.
// A copy shares the large records with its original; Set… puts another record into the copy alone.
#pragma once

#include <memory>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "simulation/config/catch_up_config.h"
#include "simulation/config/drop_tables.h"
#include "simulation/config/map_header.h"
#include "simulation/config/race_config.h"

namespace Vantrell {
class DataFiles;
}

namespace Vantrell::Qelm {

struct AvatarConfig;
struct AwardConfig;
struct BattlePassConfig;
struct GameConfig;
struct MapConfig;
struct PowerupConfig;
struct StatusEffectConfig;
struct StoreConfig;

struct QelmConfig {
    template <class Record>
    using ById = OrderedMap<int, std::shared_ptr<const Record>>;  // in the order of the file

    struct QelmConfigFactory {
        // Throws JsonError, which names the first file that is missing or broken.
        static QelmConfig CreateConfig(DataFiles& files);
        static QelmConfig CreateConfig();  // from the files that come with the game
    };

    static constexpr int FramesPerSecond = 30;
    static constexpr int CountdownFrames = 300;       // as a client or a replay sees it
    static constexpr int CountdownFramesLocal = 150;  // on an authority
    static constexpr NOX::Fixed FrameLengthInMilliseconds = NOX::FixedMath::Create(1000, FramesPerSecond);
    static constexpr NOX::Fixed OneOverFrameLengthInMilliseconds = NOX::FixedMath::One / FrameLengthInMilliseconds;
    static constexpr NOX::Fixed DeltaTime = NOX::FixedMath::Create(1, FramesPerSecond);

    // For ids that are known to exist; another one throws std::out_of_range.
    const MapConfig& GetMap(int mapId) const { return *_maps.at(mapId); }
    const AvatarConfig& GetAvatar(int avatarId) const { return *_avatars.at(avatarId); }
    const StatusEffectConfig& GetStatusEffect(int id) const { return *_statusEffects.at(id); }

    // Null when there is none.
    const AvatarConfig* TryGetAvatarConfig(int avatarId) const { return Find(_avatars, avatarId); }
    const PowerupConfig* TryGetPowerup(int id) const { return Find(_powerups, id); }
    const PowerupConfig* GetPowerup(int id) const;  // warns of an unknown id other than 0
    const StatusEffectConfig* TryGetStatusEffect(int id) const { return Find(_statusEffects, id); }
    const MapHeader* GetMapHeader(int mapId) const;

    bool MapExists(int mapId) const { return _maps.contains(mapId); }
    std::vector<MapHeader> GetMapsForGroup(int groupId) const;
    const std::vector<MapSceneIndex>& GetMapSceneIndices() const { return _mapSceneIndices; }
    const ById<AvatarConfig>& GetAvatars() const { return _avatars; }
    const ById<PowerupConfig>& GetPowerups() const { return _powerups; }
    const ById<StatusEffectConfig>& GetStatusEffects() const { return _statusEffects; }

    // Add a record or replace one, while no session uses the configuration.
    void SetMap(int mapId, MapConfig map);  // builds its ground; a map without a header is offered nowhere
    void SetAvatar(int avatarId, AvatarConfig avatar);
    void SetPowerup(int id, PowerupConfig powerup);
    void SetStatusEffect(int id, StatusEffectConfig effect);

    std::vector<MapHeader> Maps;
    std::vector<const AvatarConfig*> Avatars;  // by ascending id
    Qelm::EffectsConfig EffectsConfig;
    Qelm::RaceConfig RaceConfig;
    Qelm::CatchUpConfig CatchUpConfig;
    Qelm::DropTableConfig DropTableConfig;

    // What a race is worth. No frame depends on these.
    std::shared_ptr<const Qelm::GameConfig> GameConfig;
    std::shared_ptr<const Qelm::StoreConfig> StoreConfig;
    std::shared_ptr<const Qelm::AwardConfig> AwardConfig;
    std::shared_ptr<const Qelm::BattlePassConfig> BattlePassConfig;

private:
    template <class Record>
    static const Record* Find(const ById<Record>& records, int id) {
        const auto found = records.find(id);
        return found == records.end() ? nullptr : found->second.get();
    }

    ById<MapConfig> _maps;
    ById<AvatarConfig> _avatars;
    ById<PowerupConfig> _powerups;
    ById<StatusEffectConfig> _statusEffects;
    std::vector<MapSceneIndex> _mapSceneIndices;
};

}  // namespace Vantrell::Qelm
