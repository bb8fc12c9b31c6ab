// What most screens need of the audio pool: PlayUiSound("ClaimMinor"), a field for a tag, and a component that plays
// one.
#pragma once

#include <string>
#include <string_view>

#include "app/audio/pooled_source.h"
#include "platform/objects/checked_name.h"

namespace Vantrell::Game {

// The type of a field that holds a tag, so that the check of all files finds one that has no sound.
void CheckSoundTag(const std::string& tag);
using SoundTag = CheckedName<CheckSoundTag>;

// Short for that of QelmAudioPooler.
void PlayUiSound(std::string_view tag, bool forcePlay = false);

// Sounds from its object's place: when it starts or, with _manualStart, when it is told.
class TriggerSound final : public Component {
public:
    static const ObjectType<TriggerSound> Type;
    void Play();

private:
    void OnStart() override;
    Routine PlayAfterDelay();
    void Sound();

    SoundTag _audioTag;
    float _delay = 0;  // seconds after its start
    bool _manualStart = false;
    AudioSpatialMode _spatialMode = AudioSpatialMode::StayStereo;
};

}  // namespace Vantrell::Game
