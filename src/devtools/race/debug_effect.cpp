// For checking hits: below a runner, it plays particles in the very frame in which the race notes one.
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/runner/player.h"

namespace Vantrell::Game {

namespace {

class DebugEffect final : public Component {
public:
    static const ObjectType<DebugEffect> Type;

private:
    void OnStart() override {
        Player* runner = GetObject()->GetComponentInParent<Player>();
        if (runner) _updates = runner->OnVfxUpdate.Subscribe<&DebugEffect::UpdateState>(this);
    }

    // The frame that it is told is the next to be simulated.
    void UpdateState(const Qelm::PlayerState& state, int frame, bool) {
        if (state._triggerHitNotify > 0 && state._triggerHitNotify == frame - 1) TriggerHit->Play();
    }

    Ref<ParticleSystem> TriggerHit;
    Subscription _updates;
};

const ObjectType<DebugEffect> DebugEffect::Type{"DebugEffect", Required<&DebugEffect::TriggerHit>()};

}  // namespace

}  // namespace Vantrell::Game
