/*
 * Writes the data of deadly places into their map records and shows the visual of a kill volume
 * only during its active window. A crush volume builds on the kill volume's record and adds the
 * object that crushes.
 */
#include "race/track/objects/hazards.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<GameplayKillVolume> GameplayKillVolume::Type{"GameplayKillVolume", GameplayActor::Type,
                                                              Required<&GameplayKillVolume::RespawnLocation>()};

const ObjectType<GameplayCrushVolume> GameplayCrushVolume::Type{"GameplayCrushVolume", GameplayKillVolume::Type,
                                                                Field<&GameplayCrushVolume::Crusher>(),
                                                                Field<&GameplayCrushVolume::RespawnTime>()};

void GameplayKillVolume::Describe(Qelm::TerrainChunk& record, Export&) const {
    record.kill = true;
    if (RespawnLocation) record.respawn = {RespawnLocation->GetPosition().X, RespawnLocation->GetPosition().Y};
}

void GameplayKillVolume::UpdateVisual() {
    GameplayActor::UpdateVisual();
    // The base has moved the visual before this. With a duration of 0 the window never opens, so
    // the visual stays hidden.
    if (_visual) _visual->GetObject()->SetActive(IsInActiveWindow());
}

void GameplayCrushVolume::Describe(Qelm::TerrainChunk& record, Export& track) const {
    GameplayKillVolume::Describe(record, track);
    record.Crush = true;
    // The crusher may come later in the scene, as all ids are given before Describe runs. If it is
    // unset or not exported, this becomes -1 and a problem is recorded.
    record.CrusherGameplayObjectId = track.FindId(Crusher);
    record.TimeToRespawn = RespawnTime;
}

}  // namespace Vantrell::Game
