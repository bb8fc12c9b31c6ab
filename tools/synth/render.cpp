/*
 * Adds the tones of a clip into one buffer per channel and levels the sum. Mix runs each tone from
 * its oscillator through filters and envelope. Render then adds the room, takes out the lowest
 * tones, folds a loop and measures, in this order, so that echoes and the ringing of the filter
 * are folded in too and the peak is that of the finished sum. After the gain is applied to a copy,
 * the buffers serve once more to measure what small speakers lose.
 */
#include "render.h"

#include <algorithm>
#include <numbers>
#include <random>

namespace Vantrell::Synth {

namespace {

using Channel = std::vector<float>;
constexpr float pi = std::numbers::pi_v<float>;

size_t ToSamples(float seconds) { return std::lround(seconds * SamplesPerSecond); }
float FromDecibels(float level) { return std::pow(10.0f, level / 20); }

// A state-variable filter, which stays calm while its frequency moves.
class Filter {
public:
    struct Parts {
        float Low, Band, High;
    };
    Parts Split(float in, float hertz, float q) {
        // The limit keeps the tangent off its pole at half the sample rate. The two fields carry
        // the filter from sample to sample, so each signal needs a filter of its own and its
        // samples in order. The three parts add up to the input.
        const float g = std::tan(pi * std::min(hertz / SamplesPerSecond, 0.45f));
        const float band = (_first + g * (in - _second)) / (1 + g * (g + 1 / q));
        const float low = _second + g * band;
        _first = 2 * band - _first;
        _second = 2 * low - _second;
        return {low, band / q, in - band / q - low};
    }

private:
    float _first = 0, _second = 0;
};

class Oscillator {
public:
    Oscillator(Wave wave, unsigned seed) : _wave(wave), _chance(seed) {}

    // The bend, in radians, is what modulates a sine.
    float Next(float hertz, float bend) {
        const float step = hertz / SamplesPerSecond;
        // Adds the step and wraps the phase at 1: 0.9 + 0.2 becomes 0.1. The phase runs on through
        // a glide, so the wave doesn't jump when its frequency changes.
        _phase += step - std::floor(_phase + step);
        switch (_wave) {
            case Wave::Sine:
                return step < 0.45f ? std::sin(2 * pi * _phase + bend) : 0;
            case Wave::Triangle:
                return 4 * std::abs(_phase - 0.5f) - 1;
            case Wave::Saw:
                return Saw(_phase, step);
            case Wave::Square:
                return Saw(_phase, step) - Saw(std::fmod(_phase + 0.5f, 1.0f), step);
            case Wave::Noise:
                return Noise();
            case Wave::String:
                return Pluck(1 / step);
        }
        return 0;
    }

private:
    float Noise() { return static_cast<float>(_chance()) * 0x1p-32f * 2 - 1; }

    // With its edge rounded, which keeps tones that are too high from folding back.
    static float Saw(float phase, float step) {
        // Both are 0 except within one step of the edge. There the wave passes through 0 instead
        // of falling from 1 to -1 at once.
        const float after = std::max(1 - phase / step, 0.0f), before = std::max(1 - (1 - phase) / step, 0.0f);
        return 2 * phase - 1 + after * after - before * before;
    }

    // One period of a plucked shape goes round, and gets duller with each turn.
    float Pluck(float period) {
        // Averaging two neighbours below looks half a sample further back, so half a sample is
        // taken off here to keep the pitch true. Until a whole period is stored, the first shape
        // is laid down, a saw with some noise.
        const float back = static_cast<float>(_string.size()) - (period - 0.5f);
        if (back < 1) return _string.emplace_back(0.7f * (2 * _phase - 1) + 0.3f * Noise());
        const auto whole = static_cast<size_t>(back);
        const auto at = [&](size_t i) { return std::lerp(_string[i], _string[i + 1], back - whole); };
        return _string.emplace_back((at(whole) + at(whole - 1)) / 2);
    }

    Wave _wave;
    std::mt19937 _chance;
    float _phase = 0;
    Channel _string;
};

// Attack and release are quarter circles, so that a noise can take over from another without a dip.
float EnvelopeOf(const Tone& tone, float time) {
    float level = std::sin(pi / 2 * std::min(time / tone.Attack, 1.0f));
    if (tone.Decay > 0) level *= std::exp(-std::max(time - tone.Attack, 0.0f) / tone.Decay);
    return time > tone.For ? level * std::cos(pi / 2 * (time - tone.For) / tone.Release) : level;
}

void Mix(const Tone& tone, unsigned seed, std::vector<Channel>& channels) {
    const size_t first = ToSamples(tone.At), count = ToSamples(tone.For + tone.Release);
    for (Channel& channel : channels) channel.resize(std::max(channel.size(), first + count));
    const float side = (std::clamp(tone.Pan, -1.0f, 1.0f) + 1) * pi / 4;
    // Squared, the two shares add up to 1, so a tone keeps its power as it moves; in the middle
    // each is 0.71. There are only two, so a clip has one channel or two.
    const float shares[] = {channels.size() == 1 ? 1 : std::cos(side), std::sin(side)};

    Oscillator oscillator(tone.Wave, seed);
    Filter low, high, band;
    for (size_t i = 0; i < count; ++i) {
        const float time = static_cast<float>(i) / SamplesPerSecond;
        // How far the sweeps are, from 0 to 1. With glide=0.1, a sweep from 200 to 800 hertz is at
        // 400 after 0.05 seconds, and stays at 800 from 0.1 on.
        const float glided = std::min(time / (tone.Glide > 0 ? tone.Glide : tone.For), 1.0f);
        const auto wave = [&](float rate) { return std::sin(2 * pi * std::fmod(rate * time, 1.0f)); };
        const float envelope = EnvelopeOf(tone, time);
        const float hertz = tone.Hz.At(glided) * tone.Ratio.At(glided);

        // The depth of vibrato is in semitones. The rate of fm is a multiple of the tone's own
        // hertz, and its depth follows the envelope, so a sine gets plainer as it fades.
        float value = oscillator.Next(hertz * std::exp2(tone.Vibrato.Depth * wave(tone.Vibrato.Rate) / 12),
                                      tone.Fm.Depth * envelope * wave(hertz * tone.Fm.Rate));
        if (tone.Low) value = low.Split(value, tone.Low.At(glided), tone.Q).Low;
        if (tone.High) value = high.Split(value, tone.High.At(glided), tone.Q).High;
        if (tone.Band) value = band.Split(value, tone.Band.At(glided), tone.Q).Band;
        // Tremolo only takes away: a depth of 0.3 moves the level between 0.7 and 1.
        value *= envelope * tone.Gain * (1 - tone.Tremolo.Depth * (1 - wave(tone.Tremolo.Rate)) / 2);
        for (size_t c = 0; c < channels.size(); ++c) channels[c][first + i] += value * shares[c];
    }
}

// Six dull echoes side by side, smeared by two all-pass filters. Each ear gets other lengths.
void AddRoom(Channel& channel, float share, size_t ear) {
    channel.resize(channel.size() + ToSamples(2));
    Channel wet(channel.size());
    for (const size_t length : {811, 937, 1031, 1153, 1277, 1399}) {
        Channel echo(length + 19 * ear);
        float dull = 0;
        for (size_t i = 0; i < channel.size(); ++i) {
            // The slot holds what was put in one round earlier, so it must be read before it is
            // overwritten. Only 0.78 of the dulled echo goes back in, and so it dies away.
            float& slot = echo[i % echo.size()];
            wet[i] += slot / 6;
            dull = std::lerp(slot, dull, 0.4f);
            slot = channel[i] + 0.78f * dull;
        }
    }
    for (const size_t length : {347, 113}) {
        Channel smear(length + 7 * ear);
        for (size_t i = 0; i < wet.size(); ++i) {
            float& slot = smear[i % smear.size()];
            const float kept = wet[i] + 0.6f * slot;
            wet[i] = slot - 0.6f * kept;
            slot = kept;
        }
    }
    for (size_t i = 0; i < channel.size(); ++i) channel[i] += share * wet[i];
}

void RemoveBelow(float hertz, Channel& channel) {
    Filter filter;
    for (float& value : channel) value = filter.Split(value, hertz, 0.7f).High;
}

void FoldIntoLoop(Channel& channel, size_t length) {
    // With a length of 3, sample 7 is added to sample 1. A channel shorter than the loop is filled
    // up with silence.
    for (size_t i = length; i < channel.size(); ++i) channel[i % length] += channel[i];
    channel.resize(length);
}

// Of the loudest fifth of a second. The ear makes little of low tones and much of high ones.
float LoudnessOf(const std::vector<Channel>& channels) {
    const size_t window = ToSamples(0.2f);
    std::vector<double> power(channels[0].size());
    for (const Channel& channel : channels) {
        Filter lows, highs;
        for (size_t i = 0; i < channel.size(); ++i) {
            const float heard = lows.Split(channel[i], 90, 0.5f).High;
            power[i] += std::pow(heard + 0.6f * (heard - highs.Split(heard, 2500, 0.5f).Low), 2) / channels.size();
        }
    }
    double sum = 0, most = 0;
    for (size_t i = 0; i < power.size(); ++i) {
        // A running sum over the window. A sound shorter than the window is still divided by all
        // of it, and so counts as quieter.
        sum += power[i] - (i >= window ? power[i - window] : 0);
        most = std::max(most, sum);
    }
    return static_cast<float>(std::sqrt(most / window));
}

void CutSilentEnd(std::vector<float>& samples, size_t channels) {
    const auto last =
        std::find_if(samples.rbegin(), samples.rend(), [](float value) { return std::abs(value) > FromDecibels(-58); });
    // Rounds up to whole turns of the channels: 5 samples of two channels become 6. Without a loud
    // sample nothing is left.
    samples.resize((samples.rend() - last + channels - 1) / channels * channels);
    const size_t fade = std::min(ToSamples(0.01f) * channels, samples.size());
    for (size_t i = 0; i < fade; ++i) samples[samples.size() - 1 - i] *= static_cast<float>(i) / fade;
}

}  // namespace

Sound Render(const Clip& clip) {
    std::vector<Channel> channels(clip.Channels);
    for (unsigned i = 0; i < clip.Tones.size(); ++i) Mix(clip.Tones[i], i, channels);
    float peak = 0;
    for (size_t c = 0; c < channels.size(); ++c) {
        if (clip.Room > 0) AddRoom(channels[c], clip.Room, c);
        channels[c].resize(channels[c].size() + ToSamples(0.1f));  // for the filter to ring out
        RemoveBelow(30, channels[c]);
        if (clip.Loop > 0) FoldIntoLoop(channels[c], ToSamples(clip.Loop));
        for (const float value : channels[c]) peak = std::max(peak, std::abs(value));
    }

    // Compression overshoots, so the peaks keep their distance.
    const float loudness = LoudnessOf(channels);
    // The lower gain wins. A loudness of 0.2 asks for 0.112 / 0.2 = 0.56, and a peak of 0.9 allows
    // 0.708 / 0.9 = 0.79, so it is 0.56.
    const float gain = std::min(FromDecibels(-19) / loudness, FromDecibels(-3) / peak);
    Sound sound;
    for (size_t i = 0; i < channels[0].size(); ++i) {
        for (const Channel& channel : channels) sound.Samples.push_back(gain * channel[i]);
    }
    // A loop keeps its silence, as its length has to stay exact.
    if (clip.Loop == 0) CutSilentEnd(sound.Samples, channels.size());

    for (Channel& channel : channels) {
        // The samples are copied by now, so the channels may be spoilt. If half the level is left,
        // 6 decibels are lost.
        for (int steepness = 0; steepness < 2; ++steepness) RemoveBelow(400, channel);
    }
    sound.LostOnSmallSpeakers = 20 * std::log10(loudness / LoudnessOf(channels));
    return sound;
}

}  // namespace Vantrell::Synth
