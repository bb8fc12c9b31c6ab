/*
 * Stores the race's records and finds them again by id. The setters pass each record through
 * Complete, which finishes it and freezes it behind a shared pointer to const, so that copies of
 * the configuration can share it. SetAvatar also rebuilds the sorted list of plain pointers.
 */
#include "simulation/config/qelm_config.h"

#include <algorithm>

#include "foundation/log.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/map_config.h"
#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Qelm {

namespace {

// A record that derives some of its values from others does so in Init.
template <class Record>
std::shared_ptr<const Record> Complete(Record record) {
    // Init has to run here, while the record can still be changed. A type without Init is stored
    // as it came.
    if constexpr (requires { record.Init(); }) record.Init();
    return std::make_shared<const Record>(std::move(record));
}

}  // namespace

const PowerupConfig* QelmConfig::GetPowerup(int id) const {
    if (id == 0) return nullptr;
    const PowerupConfig* powerup = TryGetPowerup(id);
    if (!powerup)
        Core::Log::Loggers::Game.Warn("GetPowerup config failed as the config asset is probably missing {0}", id);
    return powerup;
}

const MapHeader* QelmConfig::GetMapHeader(int mapId) const {
    const auto header = std::ranges::find(Maps, mapId, &MapHeader::mapId);
    // Points into Maps, so it holds only until that vector changes.
    return header == Maps.end() ? nullptr : &*header;
}

std::vector<MapHeader> QelmConfig::GetMapsForGroup(int groupId) const {
    std::vector<MapHeader> group = Maps;
    std::erase_if(group, [&](const MapHeader& header) { return header.mapPool != groupId; });
    return group;
}

void QelmConfig::SetMap(int mapId, MapConfig map) {
    // Must precede Complete, after which the map is const.
    map.CreateSharedColliders();
    _maps[mapId] = Complete(std::move(map));
}

void QelmConfig::SetAvatar(int avatarId, AvatarConfig avatar) {
    _avatars[avatarId] = Complete(std::move(avatar));
    // Rebuilt in full, because a replaced avatar's old pointer could outlive its record.
    Avatars.clear();
    for (const auto& [id, each] : _avatars) Avatars.push_back(each.get());
    std::ranges::stable_sort(Avatars, {}, &AvatarConfig::id);
}

void QelmConfig::SetPowerup(int id, PowerupConfig powerup) { _powerups[id] = Complete(std::move(powerup)); }

void QelmConfig::SetStatusEffect(int id, StatusEffectConfig effect) {
    _statusEffects[id] = Complete(std::move(effect));
}

}  // namespace Vantrell::Qelm
