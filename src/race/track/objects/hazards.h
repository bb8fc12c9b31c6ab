// Places that knock a runner out: while they are active, or when a moving object comes down into them.
#pragma once

#include "race/track/objects/gameplay_actor.h"

namespace Vantrell::Game {

// Its visual is shown for as long as it is deadly.
class GameplayKillVolume : public GameplayActor {
public:
    static const ObjectType<GameplayKillVolume> Type;

    Ref<Transform> RespawnLocation;

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;

private:
    void UpdateVisual() override;
};

class GameplayCrushVolume final : public GameplayKillVolume {
public:
    static const ObjectType<GameplayCrushVolume> Type;

    Ref<GameplayActor> Crusher;
    int RespawnTime = 60;  // frames

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;
};

}  // namespace Vantrell::Game
