#include "platform/sound/speaker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <cmath>
#include <map>

#include "foundation/log.h"
#include "platform/sound/audio_clip.h"

namespace Vantrell {

namespace {

using Output = std::unique_ptr<ALCdevice, decltype(&alcCloseDevice)>;
using Context = std::unique_ptr<ALCcontext, decltype(&alcDestroyContext)>;

class MachineSpeaker final : public Speaker {
public:
    MachineSpeaker(Output output, Context context) : _output(std::move(output)), _context(std::move(context)) {
        alcMakeContextCurrent(_context.get());
        alDistanceModel(AL_NONE);
    }
    ~MachineSpeaker() override {
        for (auto& [voice, source] : _sources) alDeleteSources(1, &source);
        for (auto& [samples, buffer] : _buffers) alDeleteBuffers(1, &buffer);
        alcMakeContextCurrent(nullptr);
    }

    Voice Start(std::shared_ptr<const Samples> samples, float fromSeconds, const VoiceSettings& settings) override {
        ForgetEndedVoices();
        ALuint source = 0;
        alGenSources(1, &source);
        if (!source) return 0;  // too much sounds at once for one more to be missed
        alSourcei(source, AL_BUFFER, static_cast<ALint>(BufferOf(std::move(samples))));
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(source, AL_SEC_OFFSET, fromSeconds);
        _sources[++_lastVoice] = source;
        Change(_lastVoice, settings);
        alSourcePlay(source);
        return _lastVoice;
    }

    void Change(Voice voice, const VoiceSettings& settings) override {
        const auto found = _sources.find(voice);
        if (found == _sources.end()) return;
        alSourcef(found->second, AL_GAIN, settings.Volume);
        alSourcef(found->second, AL_PITCH, settings.Pitch);
        alSourcei(found->second, AL_LOOPING, settings.Loop);
        alSource3f(found->second, AL_POSITION, settings.Pan, 0, -std::sqrt(1 - settings.Pan * settings.Pan));
    }

    void Stop(Voice voice) override {
        if (auto ended = _sources.extract(voice)) alDeleteSources(1, &ended.mapped());
    }

private:
    ALuint BufferOf(std::shared_ptr<const Samples> samples) {
        ALuint& buffer = _buffers[samples];
        if (buffer) return buffer;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, samples->Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples->Values.data(),
                     static_cast<ALsizei>(samples->Values.size() * sizeof(int16_t)), samples->PerSecond);
        return buffer;
    }

    void ForgetEndedVoices() {
        std::erase_if(_sources, [](const auto& entry) {
            ALint state = 0;
            alGetSourcei(entry.second, AL_SOURCE_STATE, &state);
            if (state == AL_STOPPED) alDeleteSources(1, &entry.second);
            return state == AL_STOPPED;
        });
    }

    Output _output;
    Context _context;
    std::map<std::shared_ptr<const Samples>, ALuint> _buffers;
    std::map<Voice, ALuint> _sources;
    Voice _lastVoice = 0;
};

}  // namespace

Speaker& Speaker::Default() {
    static Speaker silent;
    return silent;
}

std::unique_ptr<Speaker> OpenSpeaker(const char* outputName) {
    Output output(alcOpenDevice(outputName), alcCloseDevice);
    Context context(output ? alcCreateContext(output.get(), nullptr) : nullptr, alcDestroyContext);
    if (context) return std::make_unique<MachineSpeaker>(std::move(output), std::move(context));
    Core::Log::Loggers::Sound.Info("This machine has no output for sound.");
    return std::make_unique<Speaker>();
}

}  // namespace Vantrell
