// The components that let particles last as long as a powerup or a status effect does.
#include <algorithm>
#include <cmath>

#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/driver/game_controller.h"
#include "race/effects/status_effects.h"
#include "race/powerups/actor_component.h"
#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Game {

namespace {

// How long a powerup is meant to live, or the status effect above its object to last.
class LifeFollower : public ActorComponent {
protected:
    struct Span {
        int Frames = 0;
        int FramesLeft = 0;
    };

    void OnCreate() override {
        _statusEffect = GetObject()->GetComponentInParent<StatusEffectActor>(Inactive::Include);
    }

    // Nothing for what lasts the whole race.
    std::optional<Span> FindLife() const {
        const int padding = static_cast<int>(std::ceil(_lifeTimePadding * GameController::FramesPerSecond));
        if (_statusEffect) {
            const int frames = _statusEffect->GetFramesInAll();
            return frames > 0 ? std::optional(Span{frames + padding, _statusEffect->GetFramesLeft() + padding})
                              : std::nullopt;
        }
        const Qelm::PowerupEntity& powerup = *Context().Source;
        const auto& life = powerup.GetPowerupConfig()->PowerupLifeEntityConfig;
        if (!life || life->Lifetime <= 0) return {};
        const int framesLeft = powerup.GetPowerupState(0).LifeState.LifeEnd - powerup.GetSession().GetFrameCounter();
        return Span{life->Lifetime + padding, framesLeft + padding};
    }

    float _lifeTimePadding = 0;  // seconds more

private:
    Ref<StatusEffectActor> _statusEffect;
};

// The particles beside it age as that does. So their size and colour over life tell how long it will last.
class SetParticleLifeTimeToPowerupLifeTime final : public LifeFollower {
public:
    static const ObjectType<SetParticleLifeTimeToPowerupLifeTime> Type;

private:
    void OnFrame() override {
        auto* particles = GetComponent<ParticleSystem>();
        const auto life = FindLife();
        if (!particles || !life) return;
        const float share = std::clamp(float(life->FramesLeft) / float(life->Frames), 0.0f, 1.0f);
        for (Particle& particle : particles->GetParticles()) particle.RemainingLife = particle.Life * share;
    }
};

const ObjectType<SetParticleLifeTimeToPowerupLifeTime> SetParticleLifeTimeToPowerupLifeTime::Type{
    "SetParticleLifeTimeToPowerupLifeTime", Field<&SetParticleLifeTimeToPowerupLifeTime::_lifeTimePadding>()};

// The particles beside it come for just as long, and begin anew when it is prolonged.
class SetParticleDurationToLifeTime final : public LifeFollower {
public:
    static const ObjectType<SetParticleDurationToLifeTime> Type;

private:
    void Refresh() override { SetDuration(); }
    void OnDisable() override { _frames = 0; }

    void OnFrame() override {
        auto* particles = GetComponent<ParticleSystem>();
        if (!particles || !SetDuration()) return;
        particles->Stop();
        particles->Clear();
        particles->Play();
    }

    // True when it has changed.
    bool SetDuration() {
        auto* particles = GetComponent<ParticleSystem>();
        const auto life = FindLife();
        if (!particles || !life || std::exchange(_frames, life->Frames) == life->Frames) return false;
        particles->Duration = float(life->Frames) / GameController::FramesPerSecond;
        return true;
    }

    int _frames = 0;
};

const ObjectType<SetParticleDurationToLifeTime> SetParticleDurationToLifeTime::Type{
    "SetParticleDurationToLifeTime", Field<&SetParticleDurationToLifeTime::_lifeTimePadding>()};

}  // namespace

}  // namespace Vantrell::Game
