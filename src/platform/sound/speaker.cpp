/*
 * Plays recordings through OpenAL, with one AL source for each voice and one buffer for each
 * recording. Prepare begins the decoding, a long one on a thread of its own, and Start gives
 * nothing until the buffer is filled. Starting a voice also clears away voices that have ended and
 * long buffers that no voice uses. Without a device or context, OpenSpeaker gives the silent base
 * class instead.
 */
#include "platform/sound/speaker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <chrono>
#include <cmath>
#include <future>
#include <map>
#include <set>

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
        // Volume already contains the fading by distance, so AL must not fade a second time.
        alDistanceModel(AL_NONE);
    }
    ~MachineSpeaker() override {
        // Sources go before the buffers, as AL doesn't delete a buffer that a source still holds.
        // The context stays current until the decoding is over, because Fill calls AL from its
        // thread.
        for (auto& [voice, source] : _sources) alDeleteSources(1, &source);
        _buffers.clear();  // waits for what is being decoded; the output frees them
        alcMakeContextCurrent(nullptr);
    }

    void Prepare(const std::shared_ptr<const Recording>& recording) override {
        Buffer& buffer = _buffers[recording];
        if (buffer.name || buffer.decoding.valid()) return;
        constexpr float longestAtOnce = 3;  // seconds, which take about 5 ms
        const bool isLong = recording->GetLength() > longestAtOnce;
        buffer.decoding =
            std::async(isLong ? std::launch::async : std::launch::deferred, [recording] { return Fill(*recording); });
    }

    std::optional<Voice> Start(std::shared_ptr<const Recording> recording, float fromSeconds,
                               const VoiceSettings& settings) override {
        const ALuint buffer = FindBuffer(recording);
        if (!buffer) return {};
        ForgetEndedVoices();
        ALuint source = 0;
        alGenSources(1, &source);
        // Real voices begin at 1, so Change and Stop find nothing under 0. The caller still has a
        // voice, lets its time run and doesn't ask again each frame.
        if (!source) return 0;  // too much sounds at once for one more to be missed
        alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer));
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(source, AL_SEC_OFFSET, fromSeconds);
        _sources[++_lastVoice] = source;
        Change(_lastVoice, settings);
        // Only now does the new source hold its buffer; called earlier, this could delete the very
        // buffer that is about to play.
        ForgetSilentMusic();
        alSourcePlay(source);
        return _lastVoice;
    }

    void Change(Voice voice, const VoiceSettings& settings) override {
        const auto found = _sources.find(voice);
        if (found == _sources.end()) return;
        alSourcef(found->second, AL_GAIN, settings.Volume);
        alSourcef(found->second, AL_PITCH, settings.Pitch);
        alSourcei(found->second, AL_LOOPING, settings.Loop);
        // The place lies on a half circle in front of the ear, always 1 away: a pan of 0.6 gives
        // (0.6, 0, -0.8). Pan must lie within -1 and 1, or the root has no value.
        alSource3f(found->second, AL_POSITION, settings.Pan, 0, -std::sqrt(1 - settings.Pan * settings.Pan));
    }

    void Stop(Voice voice) override {
        if (auto ended = _sources.extract(voice)) alDeleteSources(1, &ended.mapped());
    }

private:
    struct Buffer {
        ALuint name = 0;
        std::future<ALuint> decoding;  // gives the name
    };

    // To copy a race's music into its buffer takes longer than a frame may.
    static ALuint Fill(const Recording& recording) {
        const std::vector<int16_t> values = recording.Decode();
        ALuint name = 0;
        alGenBuffers(1, &name);
        alBufferData(name, recording.Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, values.data(),
                     static_cast<ALsizei>(values.size() * sizeof(int16_t)), recording.PerSecond);
        return name;
    }

    // 0 while it is being decoded.
    ALuint FindBuffer(const std::shared_ptr<const Recording>& recording) {
        Prepare(recording);
        auto& [name, decoding] = _buffers[recording];
        // A deferred decoding reports "deferred" and not "timeout", so get runs Fill right here
        // and a short sound starts at once. A thread still at work reports "timeout", and the name
        // stays 0.
        if (!name && decoding.wait_for(std::chrono::seconds(0)) != std::future_status::timeout) name = decoding.get();
        return name;
    }

    void ForgetEndedVoices() {
        std::erase_if(_sources, [](const auto& entry) {
            ALint state = 0;
            alGetSourcei(entry.second, AL_SOURCE_STATE, &state);
            // A looping voice doesn't reach this state by itself; it lasts until Stop.
            if (state == AL_STOPPED) alDeleteSources(1, &entry.second);
            return state == AL_STOPPED;
        });
    }

    // Decoded, it takes 8 MB a minute.
    void ForgetSilentMusic() {
        constexpr float shortestMusic = 20;  // seconds
        std::set<ALuint> playing;
        for (const auto& [voice, source] : _sources) {
            ALint buffer = 0;
            alGetSourcei(source, AL_BUFFER, &buffer);
            playing.insert(static_cast<ALuint>(buffer));
        }
        std::erase_if(_buffers, [&](const auto& entry) {
            const auto& [recording, buffer] = entry;
            // Without a name the buffer is still being decoded or waits for its first Start;
            // erasing it could block until its thread is done.
            if (!buffer.name || recording->GetLength() < shortestMusic || playing.contains(buffer.name)) return false;
            alDeleteBuffers(1, &buffer.name);
            return true;
        });
    }

    // Declared before the context and so destroyed after it, as a device must outlive its
    // contexts.
    Output _output;
    Context _context;
    // The key keeps the recording alive, so no other can come to lie at its address and be given
    // its buffer.
    std::map<std::shared_ptr<const Recording>, Buffer> _buffers;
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
