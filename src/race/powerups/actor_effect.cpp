/*
 * Runs an effect from the pool and back. Begin copies the context, enters the effect in a list of
 * those shown, and starts its components, animator and sounds; OnFrame counts its time and ends it
 * through Shutdown, and OnDisable takes it off the list. The static functions search that list, to
 * find a repeat, to end effects, or to change the source or target of those already shown.
 */
#include "race/powerups/actor_effect.h"

#include <algorithm>

#include "app/audio/audio_pool.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/actors/actor_factory.h"
#include "simulation/behaviors/powerups/targeting.h"

namespace Vantrell::Game {

namespace {

struct ShownEffects {
    std::vector<ActorEffect*> all;
};

// The -1 lets two contexts that both lack an Other compare as equal.
int IdOrNone(const Qelm::Entity* entity) { return entity ? entity->GetId() : -1; }

}  // namespace

const ObjectType<ActorEffect> ActorEffect::Type{
    "ActorEffect",
    Field<&ActorEffect::_duration>(),
    Field<&ActorEffect::_ignorePerformanceSetting>(),
    Field<&ActorEffect::_animator>(),
};

void ActorEffect::Spawn(SceneObject& original, const ActorContext& context) {
    LoadingAssets::GetPool().Get(original).GetComponent<ActorEffect>()->Begin(context);
}

const std::vector<ActorEffect*>& ActorEffect::GetAll() { return InWorld<ShownEffects>().all; }

bool ActorEffect::Exists(const ActorContext& context) {
    return std::ranges::any_of(GetAll(), [&](const ActorEffect* effect) {
        const ActorContext& shown = effect->_context;
        return (shown.Occasion == context.Occasion || (shown.IsHit() && context.IsHit())) &&
               shown.Source->GetId() == context.Source->GetId() && IdOrNone(shown.Other) == IdOrNone(context.Other);
    });
}

bool ActorEffect::Retarget(const Qelm::Entity& source, Qelm::Entity& target) {
    bool hasMarks = false;
    for (ActorEffect* effect : GetAll()) {
        if (effect->_context.Occasion != Occasion::Target || effect->_context.Source != &source) continue;
        hasMarks = true;
        effect->_context.Other = &target;
    }
    return hasMarks;
}

// Goes by id, whereas Retarget and ShutdownAllOf compare addresses. When another object has taken
// the place of a powerup with the same id, this has to run first, or those two won't find its
// effects.
void ActorEffect::Relink(Qelm::PowerupEntity& source) {
    for (ActorEffect* effect : GetAll()) {
        if (effect->_context.Source->GetId() == source.GetId()) effect->_context.Source = &source;
    }
}

void ActorEffect::ShutdownAllOf(const Qelm::Entity& source) {
    // Goes backwards, since Shutdown can shorten this very list through OnDisable; then only
    // effects already visited move down, and none is skipped.
    for (size_t left = GetAll().size(); left > 0; --left) {
        if (GetAll()[left - 1]->_context.Source == &source) GetAll()[left - 1]->Shutdown();
    }
}

void ActorEffect::Begin(const ActorContext& context) {
    // The components get a pointer to this copy, not to the caller's context. So the caller's may
    // be gone after the call, and what Retarget and Relink change reaches the components too.
    _context = context;
    _activeTime = 0;
    InWorld<ShownEffects>().all.push_back(this);
    const bool hasParticles =
        !context.IsHit() || _ignorePerformanceSetting || Storage::DeviceSettings->PerformanceQuality();
    for (ParticleSystem* particles : GetObject()->GetComponentsInChildren<ParticleSystem>(Inactive::Include)) {
        // Set both ways, because the copy may have been used before with the other choice.
        particles->SetEnabled(hasParticles);
    }
    // Placed before it is activated, so that nothing starts at the spot of its last use.
    GetTransform().SetPosition(context.Position);
    ActorComponent::Begin(*GetObject(), _context);
    if (_animator) {
        _animator->SetBool("Alive", true);
        _animator->Update(0);
    }
    if (context.Occasion == Occasion::Target) PlayTargetSounds();
}

// The first sound isn't kept in _sounds, so it plays out even when StopSounds cuts off the other
// two. A mark must have an Other, which is read here and in IsStillTargeted.
void ActorEffect::PlayTargetSounds() {
    const auto play = [&](std::string_view suffix, bool loops) {
        return QelmAudioPooler::PlaySound(&GetTransform(), _context.GetSoundTag(suffix), AudioSpatialMode::FollowStereo,
                                          _context.Other->IsLocalPlayer, loops);
    };
    play("target", false);
    play("target_looping", true).AddToList(_sounds);
    play("special", false).AddToList(_sounds);
}

void ActorEffect::StopSounds() {
    for (const PlayingSound& sound : _sounds) sound.Stop(true);
    _sounds.clear();
}

bool ActorEffect::IsStillTargeted() const {
    if (_context.Occasion != Occasion::Target || !_context.IsSourceAlive()) return false;
    const auto targets = Qelm::TargetEntityBehavior::GetTargets(*_context.Source, 0);
    return std::ranges::find(targets, _context.Other->GetId()) != targets.end();
}

void ActorEffect::OnFrame() {
    constexpr float secondsToVanish = 0.15f;
    // A mark stays at 0 while it has its target, and goes back to 0 if it regains it in time; for
    // other occasions the time runs from the start. With a _duration of 1.2, "Alive" goes off at
    // 1.05 seconds and the effect ends at 1.2.
    _activeTime = IsStillTargeted() ? 0 : _activeTime + FrameTime::Now().Step;
    if (_activeTime >= _duration) return Shutdown();
    // The sounds end with the powerup, though the effect may stay. Later calls find the list empty
    // and do nothing.
    if (!_context.IsSourceAlive()) StopSounds();
    if (_animator) _animator->SetBool("Alive", _activeTime < _duration - secondsToVanish);
}

void ActorEffect::Shutdown() { LoadingAssets::GetPool().Release(*GetObject()); }

void ActorEffect::OnDisable() {
    StopSounds();
    std::erase(InWorld<ShownEffects>().all, this);
}

}  // namespace Vantrell::Game
