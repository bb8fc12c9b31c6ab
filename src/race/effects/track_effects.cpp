// What a runner shows of its dealings with the track.
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/effects/frame_stamp.h"
#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

namespace {

// Particles when an empty hand is filled, and when a full one is emptied.
class PowerupPickupEffect final : public PlayerVfx {
public:
    static const ObjectType<PowerupPickupEffect> Type;

private:
    void UpdateEffect(const Qelm::PlayerState& state, int) override {
        const bool holds = state.InventoryState.PowerupID > 0;
        if (std::exchange(_held, holds) == holds || _player->IsStealth()) return;
        if (ParticleSystem* effect = holds ? PickupEffect : UsePowerupEffect) effect->Play();
    }

    Ref<ParticleSystem> PickupEffect, UsePowerupEffect;
    bool _held = false;
};

const ObjectType<PowerupPickupEffect> PowerupPickupEffect::Type{
    "PowerupPickupEffect",
    PlayerVfx::Type,
    Field<&PowerupPickupEffect::PickupEffect>(),
    Field<&PowerupPickupEffect::UsePowerupEffect>(),
};

// Particles whose X points where a pad has thrown the runner.
class SpeedPadEffect final : public PlayerVfx {
public:
    static const ObjectType<SpeedPadEffect> Type;

private:
    // A displayed frame may pass over several simulated ones, or none.
    void UpdateEffect(const Qelm::PlayerState& state, int frame) override {
        constexpr int framesWorthShowing = 3;
        const int boost = state.GameplaySpeedBoostFrame;
        if (!_boosts.Advance(boost) || frame - boost > framesWorthShowing || _player->IsDead()) return;
        const Vector3 way = Utils::MathUtil::ToVector3(state.GameplaySpeedBoostVector);
        if (way == Vector3()) return;
        Effect->GetTransform().SetRotation(Quaternion::FromEuler({0, 0, std::atan2(way.Y, way.X) / DegreesToRadians}));
        Effect->Play();
    }

    Ref<ParticleSystem> Effect;
    FrameStamp _boosts;
};

const ObjectType<SpeedPadEffect> SpeedPadEffect::Type{"SpeedPadEffect", PlayerVfx::Type,
                                                      Required<&SpeedPadEffect::Effect>()};

}  // namespace

}  // namespace Vantrell::Game
