/*
 * Ties an effect to the runner it hangs under. OnStart finds the player above, subscribes to its
 * updates and then lets the derived class begin. From then on updates arrive in UpdateEffect,
 * where a derived effect can ask ShouldEffect for its whole list, or Holds for a single condition.
 * The answers are worked out from the runner's present state at each call.
 */
#include "race/effects/player_vfx.h"

#include <algorithm>

#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/hud/runner_badge.h"
#include "race/tutorial/onboarding.h"
#include "simulation/entities/powerup_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<PlayerVfx> PlayerVfx::Type{
    "PlayerVfx",
    Field<&PlayerVfx::_conditions>(),
    Field<&PlayerVfx::_speedThreshold>(),
};

namespace {

// The first passive that the session can find decides. Empty means there is none, and an empty
// optional equals neither true nor false, so both conditions on the passive fail.
std::optional<bool> IsPassiveOnCooldown(const Qelm::PlayerEntity& runner) {
    for (const int id : runner.PassivePowerups(0)) {
        if (auto* passive = runner.GetSession().TryGetPowerup<Qelm::PassiveEntity>(id)) return passive->IsOnCooldown(0);
    }
    return {};
}

}  // namespace

void PlayerVfx::OnStart() {
    _player = GetObject()->GetComponentInParent<Player>();
    // Stops before subscribing, so UpdateEffect and Begin can count on a player and its entity
    // when they use Runner().
    if (!_player || !_player->GetPlayerEntity()) return SetEnabled(false);
    _updates = _player->OnVfxUpdate.Subscribe(
        [this](const Qelm::PlayerState& state, int frame, bool) { UpdateEffect(state, frame); });
    Begin();
}

bool PlayerVfx::ShouldEffect() const {
    // An empty list holds, so an effect without conditions is unrestricted.
    return std::ranges::all_of(_conditions, [this](RunnerCondition condition) { return Holds(condition); });
}

bool PlayerVfx::Holds(RunnerCondition condition) const {
    constexpr float walkingSpeed = 3;
    constexpr int framesBackEarly = 5;
    const int frame = Runner().GetSession().GetFrameCounter();
    const Qelm::PlayerState& state = *_player->GetPlayerState();
    const Vector3 velocity = _player->GetVelocity();
    const Side side = GetSide(Runner());

    using enum RunnerCondition;
    switch (condition) {
        case Alive:
            return _player->IsAlive();
        case KnockedOut:
            // Ends 5 frames ahead of the new life: if that begins at frame 300, this last holds at
            // 295.
            return _player->IsShownDead() && frame <= state.LifeState.LifeBegin - framesBackEarly;
        case InStealth:
            return _player->IsStealth();
        case NotInStealth:
            return _player->NotInStealth();
        case Seen:
            return _player->NotInStealth() || side != Side::Rival;
        case LocalPlayer:
            return side == Side::Own;
        case TeamMate:
            return Runner().Team && side != Side::Rival;
        case Enemy:
            return side == Side::Rival;
        case Running:
            return _player->IsAlive() && state.GroundUnder && velocity.X > walkingSpeed;
        case Fast:
            return _player->IsAlive() && velocity.X > _speedThreshold && !Onboarding::Instance();
        case Climbing:
            return _player->IsAlive() && state.ClimbState.Climbing && velocity.Y > 0;
        case WallSliding:
            // Needs a downward speed, so a runner that rises along the wall or rests on it doesn't
            // slide.
            return _player->IsAlive() && !state.ClimbState.IsLatched && !state.GroundUnder && velocity.Y < 0 &&
                   state.FramesOnWall(frame) > 0;
        case PassiveReady:
            return IsPassiveOnCooldown(Runner()) == false;
        case PassiveOnCooldown:
            return IsPassiveOnCooldown(Runner()) == true;
        case HighQuality:
            return Storage::DeviceSettings->PerformanceQuality();
    }
    return false;
}

}  // namespace Vantrell::Game
