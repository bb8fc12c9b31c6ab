// One voice of the audio pool. It plays a set with its delay and fades, stays on its target, and goes back to the pool
// in the first frame in which it is silent. Callers keep a PlayingSound, since the source soon belongs to another
// sound.
#pragma once

#include <limits>
#include <vector>

#include "app/audio/random_audio.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

// Mono is flat; stereo sounds from its place. In all four a sound stays on its target.
enum class AudioSpatialMode : int { FollowMono, FollowStereo, StayMono, StayStereo };
constexpr auto DeclaredNames(AudioSpatialMode) {
    using enum AudioSpatialMode;
    return std::array{std::pair{FollowMono, "FollowMono"}, std::pair{FollowStereo, "FollowStereo"},
                      std::pair{StayMono, "StayMono"}, std::pair{StayStereo, "StayStereo"}};
}

class QelmAudioSource;

// A sound that was asked for. It is empty when nothing plays, and from the moment that the sound has ended.
class PlayingSound {
public:
    QelmAudioSource* Get() const;
    explicit operator bool() const { return Get() != nullptr; }
    bool operator==(const PlayingSound& other) const { return Get() == other.Get(); }

    void Stop(bool allowFadeOut = false) const;
    void AddToList(std::vector<PlayingSound>& list) const;  // unless it is empty

private:
    friend class QelmAudioSource;
    Ref<QelmAudioSource> _source;
    int _use = 0;
};

class QelmAudioSource final : public Component {
public:
    static const ObjectType<QelmAudioSource> Type;

    PlayingSound SetupAndPlay(RandomAudio& randomAudio, Transform* toFollow, AudioSpatialMode spatialMode,
                              bool isForced, bool loop, float fromSeconds);
    void Stop(bool allowFadeOut);  // fades only where its set does

    bool IsInUse() const { return _audioSource->IsPlaying() || _delayRoutine.IsRunning(); }
    bool IsForced() const { return _isForced; }
    double GetBeginning() const { return _beginning; }  // in seconds since the launch
    RandomAudio* GetAudio() const { return _randomAudio; }
    AudioSource& GetSource() const { return *_audioSource; }

private:
    friend class PlayingSound;

    // In seconds of playing, which count on through the rounds of a loop.
    struct Fades {
        float InLength = 0;
        float OutStart = std::numeric_limits<float>::infinity();
        float OutLength = 0;
    };

    void OnCreate() override;
    void OnLateFrame() override;
    Routine PlayAfter(float seconds, RandomAudio::Manner manner);
    void Play(const RandomAudio::Manner& manner);
    void Fade();
    void Follow();

    float _masterScaleVolume = 1;

    Ref<AudioSource> _audioSource;
    RandomAudio* _randomAudio = nullptr;
    Ref<Transform> _toFollow;
    bool _isSpatial = false;
    bool _isForced = false;
    double _beginning = 0;
    RoutineHandle _delayRoutine;
    std::optional<Fades> _fades;
    float _position = 0;  // in the clip, at the last fade
    float _played = 0;
    int _use = 0;
};

}  // namespace Vantrell::Game
