/*
 * Turns a tag into a sound of QelmAudioPooler, for code through a function and for objects through
 * a component. The component's two ways, its start and Play, both end in Sound, and _manualStart
 * picks which of them gets there.
 */
#include "app/audio/ui_sounds.h"

#include "app/audio/audio_pool.h"
#include "foundation/text/misspelling.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

// Throws for an unknown tag. Without a mapper every tag is refused, and the message then makes no
// suggestion.
void CheckSoundTag(const std::string& tag) {
    const QelmAudioMapper* mapper = QelmAudioMapper::Singleton();
    if (mapper && mapper->HasTag(tag)) return;
    throw std::runtime_error("there is no sound with the tag " + tag +
                             (mapper ? DidYouMean(tag, mapper->GetAllTags()) : ""));
}

void PlayUiSound(std::string_view tag, bool forcePlay) { QelmAudioPooler::PlayUiSound(tag, forcePlay); }

const ObjectType<TriggerSound> TriggerSound::Type{
    "TriggerSound",
    Required<&TriggerSound::_audioTag>(),
    Field<&TriggerSound::_delay>(),
    Field<&TriggerSound::_manualStart>(),
    Field<&TriggerSound::_spatialMode>(),
    Operation<&TriggerSound::Play>(),
};

void TriggerSound::OnStart() {
    if (!_manualStart) StartRoutine(PlayAfterDelay());
}

Routine TriggerSound::PlayAfterDelay() {
    co_await Seconds(_delay);
    Sound();
}

// Silent unless _manualStart is set, so that a sound which starts by itself isn't heard twice.
// _delay doesn't count here.
void TriggerSound::Play() {
    if (_manualStart) Sound();
}

void TriggerSound::Sound() {
    QelmAudioPooler::GetAudioSourcePooler();
    QelmAudioPooler::PlaySound(&GetTransform(), _audioTag, _spatialMode);
}

}  // namespace Vantrell::Game
