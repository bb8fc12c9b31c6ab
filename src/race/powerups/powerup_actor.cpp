/*
 * Shows one powerup from the moment it gets its entity until that is deleted. Create() takes a
 * view from the pool and Begin() resets what its last use left. UpdateVisual() then compares
 * whether the source is alive with _isAlive, and plays a change through ShowLife() or ShowEnd().
 * ShowEvents() turns the session's events and targets into effects. It can meet the same one
 * again, so the effects that exist serve as the record of what has been shown. _entity and
 * _context.Source have to point to the same powerup throughout.
 */
#include "race/powerups/powerup_actor.h"

#include "app/audio/audio_pool.h"
#include "model/config/game_configuration.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/actors/actor_factory.h"
#include "race/driver/game_controller.h"
#include "race/powerups/actor_effect.h"
#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Game {

using Qelm::FrameEvent;

const ObjectType<PowerupActor> PowerupActor::Type{
    "PowerupActor",
    AnimatedActor::Type,
    Required<&PowerupActor::_visual>(),
    Field<&PowerupActor::_aboutToExpireFrames>(),
    Field<&PowerupActor::_hidesWithOwner>(),
};

PowerupActor& PowerupActor::Create(Qelm::PowerupEntity& entity, ActorDefinitions::Entry entry) {
    PowerupActor& actor = *LoadingAssets::GetPool().Get(*entry.Definition->Visual).GetComponent<PowerupActor>();
    actor.Begin(entity, entry);
    return actor;
}

// The cast also gives null when the id belongs to another kind of actor.
PowerupActor* PowerupActor::GetPowerup(int entityId) {
    return dynamic_cast<PowerupActor*>(ActorFactory::GetActor(entityId));
}

void PowerupActor::Begin(Qelm::PowerupEntity& entity, ActorDefinitions::Entry entry) {
    _definition = entry.Definition;
    _context = {.Look = entry.Look, .Source = &entity};
    _entity = &entity;
    SetSession(&entity.GetSession());
    // Not its LifeEnd: one that the server tells of may have been cut short already.
    const auto& life = entity.GetPowerupConfig()->PowerupLifeEntityConfig;
    // Created in frame 100 with a lifetime of 300, it is expected to expire in 400. ShowEnd()
    // compares the real end with that.
    _expectedExpireFrame = life ? entity.GetFrameCreated() + life->Lifetime : 0;
    // Starting as not alive makes the first UpdateVisual() below call ShowLife() for a living
    // source.
    _isAlive = _hasShownEnd = false;

    GetTransform().SetLocalScale(Vector3(1, 1, 1) * entry.Look->Size);
    _visual->GetObject()->SetActive(true);
    ActorComponent::Begin(*GetObject(), _context);
    _visual->OnSetEntity();
    if (_anim) _anim->Rebind();

    PlaySound(_context.GetSoundTag("activate"), IsOwn());
    PlaySound(_context.GetSoundTag("activate2"), IsOwn());
    if (life) ShowUse();
    UpdateVisual();
    // Lets the animator take in the flags that UpdateVisual() has just set, without any time
    // passing.
    if (_anim) _anim->Update(0);
}

void PowerupActor::SetEntity(Qelm::Entity* entity) {
    Actor::SetEntity(entity);
    _context.Source = entity->AsPowerup();
    // The effects refer to the source too and have to move to the new entity along with the
    // context.
    ActorEffect::Relink(*_context.Source);
}

void PowerupActor::OnEntityDeleted(bool inRewind) {
    // A rewind takes back the powerup itself, so its effects go without an exit. Otherwise the end
    // is shown, unless it has been already. Both need _entity, which is why it is cleared only
    // afterwards.
    inRewind ? ActorEffect::ShutdownAllOf(*_entity) : ShowEnd();
    StopAllLoopingAudioSources();
    _visual->ShutdownPowerup();
    _entity = nullptr;
    LoadingAssets::GetPool().Release(*GetObject());
}

void PowerupActor::UpdateVisual() {
    // Both methods set _isAlive, so each runs once for a change, also when a rollback revives the
    // powerup.
    if (_context.IsSourceAlive() != _isAlive) _isAlive ? ShowEnd() : ShowLife();
    if (!_isAlive) _visual->DiedHideDelay -= FrameTime::Now().Step;

    const Qelm::Entity* owner = _entity->GetOwner();
    const int age = _session->GetFrameCounter() - _entity->GetFrameCreated();
    // A delay of 0 still hides it in the frame of its creation, and a delay of 3 shows it from an
    // age of 4.
    const bool isHidden = age <= _context.Source->GetPowerupConfig()->ShowActorDelay ||
                          (!_isAlive && _visual->DiedHideDelay <= 0) ||
                          (_hidesWithOwner && owner && (owner->IsDead(0) || IsUnseenRunner(owner)));
    // What has died doesn't come out of hiding, since its particles would begin again.
    if (isHidden || _isAlive) _visual->GetObject()->SetActive(!isHidden);
    UpdateAnimator();
}

void PowerupActor::ShowLife() {
    _isAlive = true;
    _visual->ShutdownPowerup();
    PlayLoopingSound(_context.GetSoundTag("loop"), IsOwn());
    // Only a revived powerup goes on from here. ShowEnd() stopped its particles, and those that
    // loop have to be started again, while a single burst isn't repeated.
    if (!_hasShownEnd) return;
    for (ParticleSystem* particles : _visual->GetObject()->GetComponentsInChildren<ParticleSystem>()) {
        if (particles->Loops) particles->Play();
    }
}

void PowerupActor::ShowEnd() {
    _isAlive = false;
    StopAllLoopingAudioSources();
    _visual->StopParticles();
    // A powerup that is revived and dies again stops its sounds and particles again, but has no
    // second exit sound or effect.
    if (std::exchange(_hasShownEnd, true)) return;
    PlaySound(_context.GetSoundTag("exit"), false);
    // With an expected end of 400, a life that ended in 250 was destroyed, and one that ended in
    // 400 expired.
    Spawn(About(GetLifeEnd() < _expectedExpireFrame ? Occasion::Destroy : Occasion::Expire));
}

void PowerupActor::UpdateAnimator() {
    if (!_anim) return;
    _anim->SetBool("Alive", _isAlive);
    // With a life end of 400 and the default of 15 frames, the flag is set from frame 386 on.
    _anim->SetBool("AboutToExpire", GetLifeEnd() - _session->GetFrameCounter() < _aboutToExpireFrames);
}

void PowerupActor::ShowEvents() {
    ProcessFrameEvents();
    if (_isAlive) CheckTargets();
}

bool PowerupActor::IsGuarded(const Qelm::Entity& target) const {
    const Qelm::PlayerEntity* runner = _session->GetPlayer(target.GetId());
    return runner && (runner->IsInvulnerable(0) ||
                      runner->GetPlayerState(0).DefenseState.ShieldFrame >= _session->GetFrameCounter());
}

void PowerupActor::CheckTargets() {
    const auto& targeting = _context.Source->GetPowerupConfig()->TargetConfig;
    const bool hasOneMark = targeting && targeting->Mode == decltype(targeting->Mode)::Leader;
    for (const int id : Qelm::TargetEntityBehavior::GetTargets(*_entity, 0)) {
        Qelm::Entity* target = _session->GetEntity(id);
        // With a single mark, Retarget() is asked first, and a new mark is considered only if it
        // returns false.
        if (!target || (hasOneMark && ActorEffect::Retarget(*_entity, *target))) continue;
        if (_definition->IgnoreHitEffectsOnBlock && IsGuarded(*target)) continue;
        if (const ActorContext mark = About(Occasion::Target, target); !ActorEffect::Exists(mark)) Spawn(mark);
    }
}

void PowerupActor::ProcessFrameEvents() {
    for (const FrameEvent& event : _session->GetAllFrameEvents()) {
        if (event.Source != _entity) continue;
        const bool isGuess = event.RequiresConfirmation() && !event.IsConfirmed(_session->GetInputHorizon());
        // Skipped without being recorded, so a later call can still show the event once it is
        // confirmed.
        if (isGuess && ShouldDelayFrameEvents()) continue;
        event.What == FrameEvent::Kind::Hit ? ShowHit(event) : ShowBlock(event);
    }
}

// Guesses are held back only online and with a slow connection. Otherwise they are shown at once.
bool PowerupActor::ShouldDelayFrameEvents() const {
    const GameController* race = GameController::Instance();
    return race && !race->IsLocalGame() && race->GetHalfRTT() > GameConfiguration::GetFauxDeathOWDThreshold();
}

void PowerupActor::ShowHit(const FrameEvent& hit) {
    const ActorContext context = About(Occasion::Hit, hit.Other);
    // The effect for Hit stands for the whole hit: while it exists, sounds and triggers aren't
    // repeated.
    if (ActorEffect::Exists(context)) return;
    const bool isBlocked = hit.Reaction == FrameEvent::ReactionFlags::Blocked;
    Spawn(context);
    Spawn(About(isBlocked ? Occasion::UnsuccessfulHit : Occasion::SuccessfulHit, hit.Other));
    if (!ActorEffect::Exists(context)) return;  // nothing would keep the rest from coming again
    Announce(hit, "Trigger");

    const bool isOnPlayer = hit.Other->IsLocalPlayer;
    if (isBlocked) {
        PlaySound(context.GetSoundTag("block"), isOnPlayer);
    } else if (const Actor* target = ActorFactory::GetActor(hit.Other->GetId())) {
        // A hit on the local player is heard without a side, and one on others from where they
        // are.
        const auto mode = isOnPlayer ? AudioSpatialMode::FollowMono : AudioSpatialMode::FollowStereo;
        for (const char* suffix : {"hit", "hit2"}) {
            QelmAudioPooler::PlaySound(&target->GetTransform(), context.GetSoundTag(suffix), mode, isOnPlayer);
        }
    }
}

void PowerupActor::ShowBlock(const FrameEvent& block) {
    const ActorContext context = About(Occasion::Block, block.Other);
    if (_definition->Block.empty() || ActorEffect::Exists(context)) return;
    Spawn(context);
    Announce(block, "Block");
}

void PowerupActor::Announce(const FrameEvent& event, const char* trigger) {
    if (_anim) _anim->SetTrigger(trigger);
    for (ActorComponent* component : GetObject()->GetComponentsInChildren<ActorComponent>()) {
        component->OnFrameEvent(event);
    }
}

void PowerupActor::ShowUse() {
    if (const ActorContext use = About(Occasion::Use); !ActorEffect::Exists(use)) Spawn(use);
}

// Takes the actor's position at this moment, so each call describes the occasion where it is
// shown.
ActorContext PowerupActor::About(Occasion occasion, Qelm::Entity* other) const {
    return {_context.Look, _context.Source, occasion, other, GetTransform().GetPosition()};
}

void PowerupActor::Spawn(const ActorContext& context) const {
    // Effects on a runner who can't be seen would give him away. Hits are shown all the same.
    if (!context.IsHit() && IsUnseenRunner(context.Other)) return;
    // Without another entity the effect is at the powerup, so here the owner decides.
    if (_hidesWithOwner && !context.Other && IsUnseenRunner(_entity->GetOwner())) return;
    for (SceneObject* effect : _definition->GetEffects(context.Occasion)) ActorEffect::Spawn(*effect, context);
}

}  // namespace Vantrell::Game
