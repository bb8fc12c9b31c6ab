/*
 * Gives views of race entities access to their entity's data and to sounds tied to the view's
 * transform. One-off and looping sounds take the same path through the shared pool, which may
 * refuse them; looping ones are also kept in a list so that they can be stopped together.
 */
#include "race/actors/actor.h"

#include "app/audio/audio_pool.h"
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "simulation/entities/entity.h"

namespace Vantrell::Game {

const ObjectType<Actor> Actor::Type{"Actor"};

// Null clears the session without calling the hook, so OnSessionSet can rely on having one.
void Actor::SetSession(Qelm::QelmSession* session) {
    _session = session;
    if (session) OnSessionSet();
}

int Actor::GetEntityId() const { return _entity ? _entity->GetId() : -1; }

Vector3 Actor::GetVelocity() const { return _entity ? Utils::MathUtil::ToVector3(_entity->GetVelocity(0)) : Vector3(); }

PlayingSound Actor::PlaySound(std::string_view tag, bool goThroughLocalPlayerAudio) {
    return Play(tag, goThroughLocalPlayerAudio, false);
}

PlayingSound Actor::PlayLoopingSound(std::string_view tag, bool allowLocalPlayerMono) {
    const PlayingSound sound = Play(tag, allowLocalPlayerMono, true);
    sound.AddToList(_loopingSources);
    return sound;
}

void Actor::StopLoopingAudioSource(const PlayingSound& source) {
    source.Stop(/*allowFadeOut=*/true);
    // Sweeps out every sound in the list that tests false, not just the one given.
    std::erase_if(_loopingSources, [](const PlayingSound& sound) { return !sound; });
}

void Actor::StopAllLoopingAudioSources() {
    // The list is emptied before the first stop, so the loop runs over its own copy.
    for (const PlayingSound& sound : std::exchange(_loopingSources, {})) sound.Stop(/*allowFadeOut=*/true);
}

PlayingSound Actor::Play(std::string_view tag, bool isFlat, bool loops) {
    QelmAudioPooler* pool = QelmAudioPooler::GetAudioSourcePooler();
    const Qelm::Entity* owner = _entity ? _entity->GetOwner() : nullptr;
    // Sounds count under the owner's id, so that a runner and its powerups share one limit.
    const int key = owner ? owner->GetId() : GetEntityId();
    if (!pool || !pool->CanActorPlaySound(key, tag)) return {};
    const auto mode = isFlat ? AudioSpatialMode::FollowMono : AudioSpatialMode::FollowStereo;
    const PlayingSound sound = QelmAudioPooler::PlaySound(&GetTransform(), tag, mode, isFlat, loops);
    // A sound that didn't start isn't counted.
    if (sound) pool->UpdateFrameTriggeredSound(key, tag);
    return sound;
}

}  // namespace Vantrell::Game
