// For checking hits: below a runner, it plays particles in the very frame in which the race notes one.
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

namespace {

class DebugEffect final : public PlayerVfx {
public:
    static const ObjectType<DebugEffect> Type;

private:
    void UpdateEffect(const Qelm::PlayerState& state, int frame) override {
        if (state._triggerHitNotify > 0 && state._triggerHitNotify == frame - 1) TriggerHit->Play();
    }

    Ref<ParticleSystem> TriggerHit;
};

const ObjectType<DebugEffect> DebugEffect::Type{"DebugEffect", PlayerVfx::Type, Required<&DebugEffect::TriggerHit>()};

}  // namespace

}  // namespace Vantrell::Game
