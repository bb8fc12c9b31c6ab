// Sounds in a scene. A source plays one clip at a time, flat or from its place; the listener is the ear that places are
// measured from. A source follows the unscaled time, and one whose clip has run out says so in the next frame.
#pragma once

#include <optional>

#include "platform/objects/component.h"
#include "platform/sound/audio_clip.h"
#include "platform/sound/speaker.h"

namespace Vantrell {

class AudioSource;

// One run of a source. It has ended also when the source has gone on to another sound, so it is safe to keep.
class Playback {
public:
    bool IsPlaying() const;
    void Stop() const;

private:
    friend class AudioSource;
    Ref<AudioSource> _source;
    int _run = 0;
};

class AudioSource final : public Component {
public:
    static const ObjectType<AudioSource> Type;

    // From the clip's beginning. Nothing plays without a clip or while the source doesn't work.
    Playback Play();
    void Stop();
    bool IsPlaying() const { return _playing != nullptr; }

    float GetTime() const { return _time; }  // seconds into the clip
    void SetTime(float seconds);             // while it plays
    VoiceSettings GetSettings() const;       // as it reaches the ear

    // Changes are heard from the end of the frame on; a new clip at the next Play.
    Ref<AudioClip> Clip;
    float Volume = 1;
    float Pitch = 1;
    bool Loop = false;
    float SpatialBlend = 0;  // 0 is flat; at 1 the place decides loudness and side
    float MinDistance = 5;   // as loud as it gets within this
    float MaxDistance = 25;  // silent beyond this

private:
    friend class Playback;
    friend class Sounds;
    void OnDisable() override { Stop(); }
    void OnPause() override;

    void Advance(float seconds);
    void Sound();
    void Silence();

    Ref<AudioClip> _playing;
    float _time = 0;
    int _run = 0;
    std::optional<Speaker::Voice> _voice;  // none until the end of the frame in which it begins
    VoiceSettings _heard;
};

// Of several that work, the one that began last counts. Without any, the ear is at the world's origin.
class AudioListener final : public Component {
public:
    static const ObjectType<AudioListener> Type;

private:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Vantrell
