/*
 * Works out the height of a jump by stepping its speed through the gravity curve frame by frame,
 * until the runner stops rising or the curve runs out.
 */
#include "simulation/config/avatar_config.h"

#include "simulation/config/qelm_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

void PlayerJumpConfig::JumpConfig::SimulateJumpHeight() {
    constexpr Fixed gravity = NOX::NOXBody::GlobalGravityY * PlayerEntity::GravityScale;
    Fixed speed = Force;
    Height = 0;
    for (const Fixed multiplier : GravityMultiplier.Frames) {
        speed += QelmConfig::DeltaTime * (PlayerEntity::Mass + gravity * multiplier);
        const Fixed rise = QelmConfig::DeltaTime * speed;
        if (rise <= 0) return;
        Height += rise;
    }
}

}  // namespace Vantrell::Qelm
