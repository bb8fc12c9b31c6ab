// The components that let one template serve several types, and that answer to what befalls a powerup.
#include <algorithm>

#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/line_renderer.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/driver/game_controller.h"
#include "race/effects/status_effects.h"
#include "race/powerups/actor_component.h"
#include "race/powerups/powerup_actor.h"
#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Game {

namespace {

// The sprite renderer beside it shows the type's sprite.
class ActorPicture final : public ActorComponent {
public:
    static const ObjectType<ActorPicture> Type;

private:
    void Refresh() override {
        if (auto* renderer = GetComponent<SpriteRenderer>()) renderer->Sprite = Context().Look->Sprite;
    }
};

const ObjectType<ActorPicture> ActorPicture::Type{"ActorPicture"};

// The sprite, line or particles beside it have the type's colour.
class ActorTint final : public ActorComponent {
public:
    static const ObjectType<ActorTint> Type;

private:
    void Refresh() override {
        const Color color = Context().Look->Color;
        if (auto* sprite = GetComponent<SpriteRenderer>()) sprite->Color = color.WithAlpha(sprite->Color.A);
        if (auto* line = GetComponent<LineRenderer>()) line->Colors = color;
        if (auto* particles = GetComponent<ParticleSystem>()) particles->StartColor = color;
    }
};

const ObjectType<ActorTint> ActorTint::Type{"ActorTint"};

// The renderer beside it is seen only where the powerup is a rival's, and so can hurt the player.
class ActorThreat final : public ActorComponent {
public:
    static const ObjectType<ActorThreat> Type;

private:
    void Refresh() override {
        Qelm::QelmSession& session = Context().Source->GetSession();
        const Qelm::PlayerEntity* player = session.GetPlayer(session.LocalPlayerId);
        const Qelm::Entity* owner = Context().Source->GetOwner();
        const bool isFriendly = player && (owner == player || owner == session.GetTeamMate(*player));
        if (auto* renderer = GetComponent<Renderer>()) renderer->SetEnabled(!isFriendly);
    }
};

const ObjectType<ActorThreat> ActorThreat::Type{"ActorThreat"};

class ActorEvents final : public ActorComponent {
public:
    static const ObjectType<ActorEvents> Type;

private:
    void Refresh() override { _onReset.Raise(); }

    void OnFrameEvent(const Qelm::FrameEvent& event) override {
        if (event.What == Qelm::FrameEvent::Kind::Block) return _onBlock.Raise();
        _onHit.Raise();
        (event.Reaction == Qelm::FrameEvent::ReactionFlags::Blocked ? _onUnsuccessfulHit : _onSuccessfulHit).Raise();
    }

    AuthoredEvent<> _onBlock, _onHit, _onSuccessfulHit, _onUnsuccessfulHit;
    AuthoredEvent<> _onReset;  // before each use, to undo what the others did
};

const ObjectType<ActorEvents> ActorEvents::Type{
    "ActorEvents",
    Field<&ActorEvents::_onBlock>(),
    Field<&ActorEvents::_onHit>(),
    Field<&ActorEvents::_onSuccessfulHit>(),
    Field<&ActorEvents::_onUnsuccessfulHit>(),
    Field<&ActorEvents::_onReset>(),
};

// The particles beside it age as the powerup does, or the status effect above them. So their size and colour over life
// tell how long that will last.
class SetParticleLifeTimeToPowerupLifeTime final : public ActorComponent {
public:
    static const ObjectType<SetParticleLifeTimeToPowerupLifeTime> Type;

private:
    void OnCreate() override {
        _statusEffect = GetObject()->GetComponentInParent<StatusEffectActor>(Inactive::Include);
    }

    void OnFrame() override {
        auto* particles = GetComponent<ParticleSystem>();
        const std::optional<float> share = _statusEffect ? _statusEffect->GetShareLeft() : FindShareOfPowerup();
        if (!particles || !share) return;
        for (Particle& particle : particles->GetParticles()) particle.RemainingLife = particle.Life * *share;
    }

    std::optional<float> FindShareOfPowerup() const {
        const Qelm::PowerupEntity& powerup = *Context().Source;
        const auto& life = powerup.GetPowerupConfig()->PowerupLifeEntityConfig;
        if (!life || life->Lifetime <= 0) return {};
        const int framesLeft = powerup.GetPowerupState(0).LifeState.LifeEnd - powerup.GetSession().GetFrameCounter();
        return std::clamp(float(framesLeft) / float(life->Lifetime), 0.0f, 1.0f);
    }

    Ref<StatusEffectActor> _statusEffect;
};

const ObjectType<SetParticleLifeTimeToPowerupLifeTime> SetParticleLifeTimeToPowerupLifeTime::Type{
    "SetParticleLifeTimeToPowerupLifeTime"};

// The particles beside it come for as long as the powerup is meant to live.
class SetParticleDurationToLifeTime final : public ActorComponent {
public:
    static const ObjectType<SetParticleDurationToLifeTime> Type;

private:
    void Refresh() override {
        const auto& life = Context().Source->GetPowerupConfig()->PowerupLifeEntityConfig;
        auto* particles = GetComponent<ParticleSystem>();
        if (particles && life) particles->Duration = float(life->Lifetime) / GameController::FramesPerSecond;
    }
};

const ObjectType<SetParticleDurationToLifeTime> SetParticleDurationToLifeTime::Type{"SetParticleDurationToLifeTime"};

// A passive lasts the whole race; this shows its use whenever the thing happens that it waits for.
class PassiveEffect final : public ActorComponent {
public:
    static const ObjectType<PassiveEffect> Type;

private:
    void Refresh() override { _shownFrame = 0; }

    void OnFrame() override {
        constexpr int framesWorthShowing = 10;
        const int now = Context().Source->GetSession().GetFrameCounter();
        const int acted = FindLastAct();
        if (acted <= _shownFrame || acted >= now || now - acted > framesWorthShowing) return;
        _shownFrame = acted;
        GetComponent<PowerupActor>()->ShowUse();
    }

    int FindLastAct() const {
        const Qelm::QelmSession& session = Context().Source->GetSession();
        const Qelm::PowerupConfig& config = *Context().Source->GetPowerupConfig();
        const Qelm::PlayerEntity* owner = session.GetPlayer(Context().Source->GetOwnerId());
        if (!owner) return 0;
        const Qelm::PlayerState& state = owner->GetPlayerState(0);
        if (config.ApplyStatusEffectOnOwnerPickupConfig) return state.InventoryState.LastPickupPowerupFrame;
        if (config.ApplyStatusEffectOnOwnerRespawnConfig) return state.LifeState.LifeBegin;
        if (config.ApplyStatusEffectOnOwnerGameplayEventConfig) return state.GameplaySpeedBoostFrame;
        if (!config.ApplyStatusEffectOnOwnerKillConfig) return session.GetCountdownFrames();
        int lastKill = 0;
        for (const Qelm::PlayerEntity* runner : session.GetAllPlayers()) {
            const Qelm::LifeState& life = runner->GetPlayerState(0).LifeState;
            const Qelm::PowerupEntity* killer = life.Died ? session.GetPowerup(life.KilledBy) : nullptr;
            if (killer && killer->GetOwnerId() == owner->GetId()) lastKill = std::max(lastKill, life.LifeEnd);
        }
        return lastKill;
    }

    int _shownFrame = 0;
};

const ObjectType<PassiveEffect> PassiveEffect::Type{"PassiveEffect"};

}  // namespace

}  // namespace Vantrell::Game
