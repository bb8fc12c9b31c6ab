/*
 * Moves a runner that has sunk to a height line or below it back to a place chosen from its X
 * alone, and stops it there.
 */
#include "simulation/behaviors/rules/fall_through_teleport.h"

#include <optional>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

void FallThroughTeleport::FixedUpdate(int offset, bool /*inRewind*/) {
    for (PlayerEntity* player : _session.GetAllPlayers()) {
        PlayerState& state = player->GetPlayerState(offset);
        // With the line at -20, a racing runner is moved at Y -20 or lower, a finished one only at
        // -50 or lower.
        const Fixed line = _session.FallThroughTeleportLineY + (state.FinishedRace ? FinishLineOffset : Fixed(0));
        if (state.BodyState.Position.Y > line) continue;
        state.BodyState.Position = GetFallbackPosition(state.BodyState.Position.X, offset);
        state.BodyState.Velocity = Vector2D::Zero;
    }
}

Vector2D FallThroughTeleport::GetFallbackPosition(Fixed x, int offset) const {
    if (x > _session.FinishLinePos.X) return _session.FinishLinePos;
    std::optional<Vector2D> nearest;
    for (const PowerupBoxEntity* box : _session.PowerupBoxes) {
        const Vector2D position = box->GetPosition(offset);
        // A box at X 100 counts once the runner is beyond 105. Of the boxes that count, the one
        // furthest along wins; with none, the spawn position is used.
        if (position.X + BoxBehindPadding < x && (!nearest || position.X > nearest->X)) nearest = position;
    }
    return nearest.value_or(_session.PlayerSpawnPos);
}

}  // namespace Vantrell::Qelm
