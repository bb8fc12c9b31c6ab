// The speaker while this lives. It remembers every sound that began.
#pragma once

#include <vector>

#include "platform/sound/audio_clip.h"
#include "platform/sound/speaker.h"

namespace Vantrell {

// Takes the place of a speaker and plays nothing: Start appends a Sound and hands out its index as
// the Voice, by which Change and Stop find the same entry later. Sounds must therefore not be
// shortened or reordered while a voice is still in use.
class RecordedSpeaker : public Speaker {
public:
    struct Sound {
        bool IsOf(std::string_view clipName) const {
            const AudioClip* clip = FindAsset<AudioClip>(clipName);
            return clip && clip->GetRecording()->Content == Heard->Content;  // it may have been read again since
        }

        std::shared_ptr<const Recording> Heard;
        float FromSeconds;
        VoiceSettings Settings;  // the latest
        bool WasStopped = false;
    };

    std::optional<Voice> Start(std::shared_ptr<const Recording> recording, float fromSeconds,
                               const VoiceSettings& settings) override {
        Sounds.push_back({std::move(recording), fromSeconds, settings});
        // The size is taken after the push, so the first sound gets voice 0.
        return static_cast<Voice>(Sounds.size()) - 1;
    }
    void Change(Voice voice, const VoiceSettings& settings) override { Sounds.at(voice).Settings = settings; }
    void Stop(Voice voice) override { Sounds.at(voice).WasStopped = true; }

    std::vector<Sound> Sounds;

private:
    Use<Speaker> _use{*this};
};

}  // namespace Vantrell
