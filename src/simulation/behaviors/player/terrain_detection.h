// Sorts a runner's contacts into ground, wall and ceiling, and notes the frames in which each began and ended.
// A contact counts by where it lies from the capsule's centre. Only walls ahead are walls, and a wall is no air.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class PlayerTerrainDetectionBehavior final : public PlayerBehavior<PlayerTerrainDetectionConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void OnCollision(int offset, NOX::NOXCollider& myCollider, NOX::NOXCollider& otherCollider,
                     std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void HandleContact(PlayerState& state, Vector2D point, Vector2D normal, int frame) const;
    bool IsGround(Vector2D point) const;
    bool IsWallRight(Vector2D point) const;
    bool IsCeiling(Vector2D point) const;
    bool IsJustAboveGround(const PlayerState& state, int frame) const;
    void SendContactEvents(const PlayerState& state, int offset);
};

}  // namespace Vantrell::Qelm
