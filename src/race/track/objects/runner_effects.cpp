// What a runner shows of its dealings with the track. Both lie in the runner's template.
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/effects/frame_stamp.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

// Particles when an empty hand is filled, and when a full one is emptied.
class PowerupPickupEffect final : public Component {
public:
    static const ObjectType<PowerupPickupEffect> Type;

private:
    void OnStart() override {
        _player = GetObject()->GetComponentInParent<Player>();
        if (_player) _updates = _player->OnVfxUpdate.Subscribe<&PowerupPickupEffect::OnPlayerUpdate>(this);
    }

    void OnPlayerUpdate(const Qelm::PlayerState& state, int, bool) {
        const bool holds = state.InventoryState.PowerupID > 0;
        if (std::exchange(_held, holds) == holds || _player->IsStealth()) return;
        if (ParticleSystem* effect = holds ? PickupEffect : UsePowerupEffect) effect->Play();
    }

    Ref<Player> _player;
    Ref<ParticleSystem> PickupEffect, UsePowerupEffect;
    Subscription _updates;
    bool _held = false;
};

const ObjectType<PowerupPickupEffect> PowerupPickupEffect::Type{
    "PowerupPickupEffect",

    Field<&PowerupPickupEffect::PickupEffect>(),
    Field<&PowerupPickupEffect::UsePowerupEffect>(),
};

// Particles whose X points where a pad has thrown the runner.
class SpeedPadEffect final : public Component {
public:
    static const ObjectType<SpeedPadEffect> Type;

private:
    void OnStart() override {
        _player = GetObject()->GetComponentInParent<Player>();
        if (_player) _updates = _player->OnVfxUpdate.Subscribe<&SpeedPadEffect::UpdateEffect>(this);
    }

    // A displayed frame may pass over several simulated ones, or none.
    void UpdateEffect(const Qelm::PlayerState& state, int frame, bool) {
        constexpr int framesWorthShowing = 3;
        const int boost = state.GameplaySpeedBoostFrame;
        if (!_boosts.Advance(boost) || frame - boost > framesWorthShowing || _player->IsDead()) return;
        const Vector3 way = Utils::MathUtil::ToVector3(state.GameplaySpeedBoostVector);
        if (way == Vector3()) return;
        Effect->GetTransform().SetRotation(Quaternion::FromEuler({0, 0, std::atan2(way.Y, way.X) / DegreesToRadians}));
        Effect->Play();
    }

    Ref<Player> _player;
    Ref<ParticleSystem> Effect;
    Subscription _updates;
    FrameStamp _boosts;
};

const ObjectType<SpeedPadEffect> SpeedPadEffect::Type{"SpeedPadEffect", Required<&SpeedPadEffect::Effect>()};

}  // namespace Vantrell::Game
