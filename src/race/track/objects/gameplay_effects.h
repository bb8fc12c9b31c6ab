// Beside a level object's view: particles for the times before, in and after its active window. Each may be missing.
#pragma once

#include "platform/particles/particle_system.h"
#include "simulation/states/powerup_states.h"

namespace Vantrell::Game {

class GameplayEffects final : public Component {
public:
    static const ObjectType<GameplayEffects> Type;

    void Show(const Qelm::GameplayState& state, int frame, int duration) const;

private:
    Ref<ParticleSystem> DelayEffect, ActivateEffect;  // from being set off to being active; the second a frame sooner
    Ref<ParticleSystem> DurationEffect, DoneEffect;
};

}  // namespace Vantrell::Game
