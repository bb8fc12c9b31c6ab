// For audio sources that stand in a scene themselves, and so don't go through the pool.
#include "foundation/plain_log.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/sound/audio_source.h"

namespace Vantrell::Game {

namespace {

enum class MuteOption { Music, Sound };
constexpr auto DeclaredNames(MuteOption) {
    return std::array{std::pair{MuteOption::Music, "Music"}, std::pair{MuteOption::Sound, "Sound"}};
}

// Whenever it is enabled, it asks the player's switch whether the source may be heard.
class AudioSourceMute final : public Component {
public:
    static const ObjectType<AudioSourceMute> Type;

private:
    void OnEnable() override {
        AudioSource* source =
            _sourceOverride ? _sourceOverride.Get() : GetObject()->GetComponentInChildren<AudioSource>();
        if (!source) return;
        if (source->Volume > 0) _volume = source->Volume;
        const auto& settings = *Storage::DeviceSettings;
        source->Volume = (_muteOption == MuteOption::Music ? settings.Music : settings.Sound) ? _volume : 0;
    }

    Ref<AudioSource> _sourceOverride;  // none: the first on its object or below
    MuteOption _muteOption = MuteOption::Sound;

    float _volume = 0;
};

const ObjectType<AudioSourceMute> AudioSourceMute::Type{"AudioSourceMute", Field<&AudioSourceMute::_sourceOverride>(),
                                                        Field<&AudioSourceMute::_muteOption>()};

// Plays the source beside it a while after it was enabled, unless that plays already.
class DelayedAudio final : public Component {
public:
    static const ObjectType<DelayedAudio> Type;

private:
    void OnCreate() override {
        _audioSource = GetComponent<AudioSource>();
        if (!_audioSource) Core::Log::WriteLine(Core::Log::Severity::Error, "AudioSource component missing!");
    }

    void OnEnable() override { _timer = delayTimeInSeconds; }

    void OnFrame() override {
        if (!_timer || (*_timer -= FrameTime::Now().Step) > 0) return;
        _timer.reset();
        if (_audioSource && !_audioSource->IsPlaying()) _audioSource->Play();
    }

    float delayTimeInSeconds = 5;

    Ref<AudioSource> _audioSource;
    std::optional<float> _timer;
};

const ObjectType<DelayedAudio> DelayedAudio::Type{"DelayedAudio", Field<&DelayedAudio::delayTimeInSeconds>()};

}  // namespace

}  // namespace Vantrell::Game
