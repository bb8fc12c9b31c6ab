// What all behaviours of level objects share: the object, its record in the map, and who touches it in this frame.
// The list of touchers is emptied before the contacts are delivered, filled by them, and acted on in FixedUpdate; all
// that lasts longer lies in the object's GameplayState.
#pragma once

#include <vector>

#include "simulation/behaviors/behavior.h"
#include "simulation/config/map_config.h"
#include "simulation/entities/level_objects.h"

namespace Vantrell::Qelm {

// Those that the flags of the object's record ask for, in the order in which they run.
void AddTrackBehaviors(GameplayEntity& object);

class TrackBehavior : public EntityBehavior {
public:
    explicit TrackBehavior(GameplayEntity& object);

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) final;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) final;

protected:
    // One contact with a runner or a powerup. The behaviour calls NoteTouch when it counts.
    virtual void OnTouch(Entity& /*other*/, const NOX::NOXCollider& /*otherCollider*/, int /*offset*/) {}
    void NoteTouch(Entity& other);

    bool IsTouchedBy(int entityId) const;
    int Frame() const;
    bool IsInActiveWindow(int offset) const;  // from its activation on, for its duration
    bool IsOpen(int offset) const { return _data.duration == 0 || IsInActiveWindow(offset); }

    GameplayEntity& _gameplay;
    const TerrainChunk& _data;
    std::vector<Entity*> _touched;  // each once, in the order of their first contacts
};

}  // namespace Vantrell::Qelm
