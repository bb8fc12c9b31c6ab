#include "simulation/behaviors/track/teleporters.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

BodyState& BodyStateOf(Entity& entity, int offset) { return *entity.GetState(offset).FindBodyState(); }

// The body moves at once, so that the casts of this frame's remaining passes find it there.
void MoveTo(Entity& entity, Vector2D position, int offset) {
    BodyStateOf(entity, offset).Position = position;
    if (NOX::NOXBody* body = entity.GetBody()) body->SetPosition(position);
}

}  // namespace

void GameplayTeleportEntityBehavior::OnTouch(Entity& other, const NOX::NOXCollider&, int offset) {
    if (IsOpen(offset)) _touched.assign(1, &other);
}

void GameplayTeleportEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    for (Entity* traveller : _touched) {
        BodyStateOf(*traveller, offset).Velocity = Vector2D::Zero;
        MoveTo(*traveller, _data.teleport, offset);
    }
}

// Here too only the last contact counts: behind somebody else's, the local runner waits for a later frame.
void GameplayTeleportLoopEntityBehavior::OnTouch(Entity& other, const NOX::NOXCollider&, int offset) {
    if (!_gameplay.OnboardingForceStop && IsOpen(offset)) _touched.assign(1, &other);
}

void GameplayTeleportLoopEntityBehavior::FixedUpdate(int offset, bool /*inRewind*/) {
    if (_touched.empty() || !_touched.front()->AsPlayer() || !_touched.front()->IsLocalPlayer) return;
    const Vector2D shift(_touched.front()->GetPosition(offset).X - _data.teleport.X, Fixed(0));
    for (PlayerEntity* player : _session.GetAllPlayers()) MoveTo(*player, player->GetPosition(offset) - shift, offset);
    for (PowerupEntity* powerup : _session.GetActiveSpatialPowerups())
        MoveTo(*powerup, powerup->GetPosition(offset) - shift, offset);
}

}  // namespace Vantrell::Qelm
