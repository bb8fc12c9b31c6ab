/*
 * Keeps the time of each playing source and tells the speaker when to start, change or stop a
 * voice. Play enters a source in the world's Sounds; Advance moves its time on at the input stage,
 * and Sound passes on at the frame's end what the game has set in between. The time kept here, not
 * the speaker's, decides when a clip is over. Stop leaves the source in the list, and the next Run
 * takes it out.
 */
#include "platform/sound/audio_source.h"

#include <algorithm>

#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

// Time moves on before a frame's hooks run, and the speaker hears after them what they have set.
class Sounds final : public FrameSystem {
public:
    static const FrameSystemType<Sounds> Type;
    static Sounds& Get() { return Current<World>().Get<Sounds>(); }

    void Run(FrameStage stage) override {
        // Stopped sources go here and not in Stop, because Advance and Sound may call Stop during
        // the loop below, where erasing would break the iteration.
        std::erase_if(Sources, [](const AudioSource* source) { return !source || !source->IsPlaying(); });
        for (AudioSource* source : Sources) {
            if (stage == FrameStage::Input) {
                source->Advance(FrameTime::Now().UnscaledStep);
            } else {
                source->Sound();
            }
        }
    }

    std::vector<Ref<AudioSource>> Sources;  // those that play
    std::vector<AudioListener*> Listeners;
};

const FrameSystemType<Sounds> Sounds::Type({FrameStage::Input, FrameStage::EndOfFrame});

const ObjectType<AudioSource> AudioSource::Type{
    "AudioSource",
    Field("clip", &AudioSource::Clip),
    Field("volume", &AudioSource::Volume),
    Field("pitch", &AudioSource::Pitch),
    Field("loop", &AudioSource::Loop),
    Field("spatialBlend", &AudioSource::SpatialBlend),
    Field("minDistance", &AudioSource::MinDistance),
    Field("maxDistance", &AudioSource::MaxDistance),
    Operation<&AudioSource::Play>(),
    Operation<&AudioSource::Stop>(),
};

// After a second Play the source's run is 2, so a Playback that holds 1 counts as ended and its
// Stop leaves the new sound alone.
bool Playback::IsPlaying() const { return _source && _source->_run == _run && _source->IsPlaying(); }

void Playback::Stop() const {
    if (IsPlaying()) _source->Stop();
}

Playback AudioSource::Play() {
    Stop();
    if (!Clip || !IsWorking()) return {};
    _playing = Clip;
    auto& sources = Sounds::Get().Sources;
    // A source stopped and played again within a frame is still listed; a second entry would
    // advance its time twice.
    if (std::ranges::find(sources, this, &Ref<AudioSource>::Get) == sources.end()) sources.emplace_back(this);
    Playback playback;
    playback._source = this;
    playback._run = ++_run;
    return playback;
}

void AudioSource::Stop() {
    Silence();
    _playing = nullptr;
    _time = 0;
}

void AudioSource::SetTime(float seconds) {
    if (!_playing) return;
    Silence();
    _time = std::clamp(seconds, 0.0f, _playing->GetLength());
}

void AudioSource::OnPause() { Silence(); }

void AudioSource::Advance(float seconds) {
    if (!_voice) return;  // it hasn't begun to sound
    // The pitch last given to the speaker counts, not one set since.
    _time += seconds * _heard.Pitch;
    const float length = _playing->GetLength();
    if (_time < length) return;
    if (_heard.Loop && length > 0) {
        // The remainder is kept so that loops don't drift: at 2.1 seconds in a clip of 2, it goes
        // on from 0.1.
        _time = std::fmod(_time, length);
        return;
    }
    // Without a voice, Silence inside Stop has nothing to cut off.
    _voice.reset();  // the speaker may be a moment behind, and plays it out
    Stop();
}

void AudioSource::Sound() {
    const VoiceSettings settings = GetSettings();
    if (!_voice) {
        if (_time >= _playing->GetLength()) return Stop();
        _voice = Current<Speaker>().Start(_playing->GetRecording(), _time, settings);
        // Still being decoded: without a voice Advance leaves the time alone, so the next frame
        // asks for the same place.
        if (!_voice) return;
    } else if (settings != _heard) {
        Current<Speaker>().Change(*_voice, settings);
    }
    _heard = settings;
}

void AudioSource::Silence() {
    if (const auto voice = std::exchange(_voice, std::nullopt)) Current<Speaker>().Stop(*voice);
}

VoiceSettings AudioSource::GetSettings() const {
    VoiceSettings settings{.Volume = std::max(Volume, 0.0f), .Pitch = std::max(Pitch, 0.01f), .Loop = Loop};
    const float blend = std::clamp(SpatialBlend, 0.0f, 1.0f);
    if (blend == 0) return settings;

    const auto& listeners = Sounds::Get().Listeners;
    const Vector3 place = GetTransform().GetPosition();
    const Vector3 fromEar = listeners.empty() ? place : place - listeners.back()->GetTransform().GetPosition();
    const float distance = fromEar.Length();
    // With distances 5 and 25, a source 15 away has faded by 0.5. The 0.001 prevents a division by
    // zero when both are equal.
    const float faded = std::clamp((distance - MinDistance) / std::max(MaxDistance - MinDistance, 0.001f), 0.0f, 1.0f);
    settings.Volume *= 1 - blend * faded;
    // Nearer than MinDistance the divisor stays MinDistance, so the side changes gradually as a
    // source passes the ear: 1 to the right with 5 gives 0.2.
    settings.Pan = std::clamp(blend * fromEar.X / std::max({distance, MinDistance, 0.001f}), -1.0f, 1.0f);
    return settings;
}

const ObjectType<AudioListener> AudioListener::Type{"AudioListener"};

void AudioListener::OnEnable() { Sounds::Get().Listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(Sounds::Get().Listeners, this); }

}  // namespace Vantrell
