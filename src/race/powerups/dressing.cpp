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
#include "race/runner/player.h"
#include "simulation/config/powerups/powerup_config.h"
#include "ui/avatars/builder/animal_mesh.h"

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

// Once the powerup has hit somebody, the sprite renderer beside it shows another sprite or colour.
class ReplaceMaterialsOnHit final : public ActorComponent {
public:
    static const ObjectType<ReplaceMaterialsOnHit> Type;

private:
    void OnCreate() override {
        _renderer = GetComponent<SpriteRenderer>();
        if (_renderer) _original = {_renderer->Sprite, _renderer->Color};
    }

    void Refresh() override { Show(_original.first, _original.second); }

    void OnFrameEvent(const Qelm::FrameEvent& event) override {
        using enum Qelm::FrameEvent::ReactionFlags;
        if (event.What != Qelm::FrameEvent::Kind::Hit || event.Reaction == Blocked) return;
        Show(_sprite ? _sprite : _original.first, _color.value_or(_original.second));
    }

    void Show(const Ref<Sprite>& sprite, Color color) {
        if (!_renderer) return;
        _renderer->Sprite = sprite;
        _renderer->Color = color;
    }

    Ref<Sprite> _sprite;          // none: as before
    std::optional<Color> _color;  // likewise

    Ref<SpriteRenderer> _renderer;
    std::pair<Ref<Sprite>, Color> _original;
};

const ObjectType<ReplaceMaterialsOnHit> ReplaceMaterialsOnHit::Type{
    "ReplaceMaterialsOnHit",
    Field<&ReplaceMaterialsOnHit::_sprite>(),
    Field<&ReplaceMaterialsOnHit::_color>(),
};

// Its object, made for an animal of middling build, is as large as whom the effect is about.
class ScaleWithPlayerBodyType final : public ActorComponent {
public:
    static const ObjectType<ScaleWithPlayerBodyType> Type;

private:
    void Refresh() override {
        constexpr float middlingHeight = 2.35f;
        const Qelm::Entity* whom = Context().Other ? Context().Other : Context().Source->GetOwner();
        const Player* runner = whom ? Player::GetPlayer(whom->GetId()) : nullptr;
        const AnimalMesh* animal = runner ? runner->GetPlayerMesh() : nullptr;
        const float size = animal ? animal->RenderingParams.Height / middlingHeight * runner->GetSize() : 1;
        GetTransform().SetLocalScale(Vector3(1, 1, 1) * size);
    }
};

const ObjectType<ScaleWithPlayerBodyType> ScaleWithPlayerBodyType::Type{"ScaleWithPlayerBodyType"};

// Mirrors its object for a hit to the left, so that what is thrown below it goes the way of the hit. What lies still
// hits away from itself.
class XScaleToHitDirection final : public ActorComponent {
public:
    static const ObjectType<XScaleToHitDirection> Type;

private:
    void Refresh() override {
        const Qelm::PowerupEntity& source = *Context().Source;
        NOX::Fixed way = source.GetVelocity(0).X;
        if (way.raw == 0 && Context().Other) way = Context().Other->GetPosition(0).X - source.GetPosition(0).X;
        GetTransform().SetLocalScale({way.raw < 0 ? -1.0f : 1.0f, 1, 1});
    }
};

const ObjectType<XScaleToHitDirection> XScaleToHitDirection::Type{"XScaleToHitDirection"};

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
