/*
 * Reads recipes line by line and writes each clip out as plain tones with fixed times, pitches and
 * gains. Read cuts the text into lines, ReadLine picks a handler by the first word, and Words
 * hands over the rest. Voices and tunes outlive a clip, while tempo, swing, chords and chance
 * start afresh with each clip line. Lines are worked out as they are read, so a voice, a tune or a
 * chord must stand above the play line that uses it.
 */
#include "recipe.h"

#include <algorithm>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

#include "notes.h"

namespace Vantrell::Synth {

namespace {

// The words of a line after its first: plain ones, and options written as name=value. Each must be asked for.
class Words {
public:
    explicit Words(std::istream& line) {
        for (std::string word; line >> word;) {
            if (const size_t sign = word.find('='); sign != word.npos) {
                _options[word.substr(0, sign)] = word.substr(sign + 1);
            } else if (word != "|") {
                Plain.push_back(word);
            }
        }
    }

    std::string TakeName() {
        if (Plain.empty()) throw std::runtime_error("a name is missing");
        std::string name = Plain.front();
        Plain.erase(Plain.begin());
        return name;
    }
    // Two numbers with a sign between them; a single one stands for both.
    template <class Pair>
    Pair Two(const std::string& name, char between, Pair otherwise = {}) {
        // Taking the option out of the map marks it as asked for. Whatever is left after the
        // handler makes ExpectNoMore throw, so a misspelt option doesn't pass unnoticed.
        const auto option = _options.extract(name);
        if (!option) return otherwise;
        const std::string& text = option.mapped();
        const size_t sign = text.find(between);
        return {ToNumber(text.substr(0, sign)), ToNumber(sign == text.npos ? text : text.substr(sign + 1))};
    }
    float Number(const std::string& name, float otherwise = 0) {
        const auto option = _options.extract(name);
        return option ? ToNumber(option.mapped()) : otherwise;
    }
    void ExpectNoMore() const {
        if (!_options.empty()) throw std::runtime_error("there is no option " + _options.begin()->first);
    }

    std::vector<std::string> Plain;

private:
    static float ToNumber(const std::string& text) {
        char* end = nullptr;
        const float number = std::strtof(text.c_str(), &end);
        // The end is where reading stopped: "1.5x" stops at the x and throws. An empty text stops
        // at its own end, and so has to be tested by itself.
        if (text.empty() || *end) throw std::runtime_error(text + " is no number");
        return number;
    }

    std::map<std::string, std::string> _options;
};

class Reader {
public:
    void Read(std::string_view text) {
        std::istringstream lines{std::string(text)};
        std::string line;
        for (int number = 1; std::getline(lines, line); ++number) {
            try {
                ReadLine(line.substr(0, line.find("//")));
            } catch (const std::exception& mistake) {
                throw std::runtime_error("line " + std::to_string(number) + ": " + mistake.what());
            }
        }
    }

    std::vector<Clip> Clips;

private:
    static constexpr float ringsForDecays = 6;  // by then a tone has lost 52 dB

    void ReadLine(const std::string& text) {
        static const std::map<std::string, Wave> waves{{"sine", Wave::Sine},   {"triangle", Wave::Triangle},
                                                       {"saw", Wave::Saw},     {"square", Wave::Square},
                                                       {"noise", Wave::Noise}, {"string", Wave::String}};
        std::istringstream line(text);
        std::string first;
        if (!(line >> first)) return;
        Words words(line);
        if (first == "voice") {
            // A voice named again goes on growing. The map never moves its vectors, so the pointer
            // holds while other voices are added.
            _voice = &_voices[words.TakeName()];
        } else if (first == "clip") {
            BeginClip(words);
        } else if (first == "tune") {
            std::vector<std::string>& tune = _tunes[words.TakeName()];
            // The steps are written out before the tune grows, so a tune may even name itself,
            // which doubles it.
            std::ranges::copy(WriteOut(words.Plain), std::back_inserter(tune));
        } else if (first == "chords") {
            std::ranges::copy(WriteOut(words.Plain), std::back_inserter(_chords));
        } else if (first == "play") {
            Play(words);
        } else if (waves.contains(first)) {
            AddTones(waves.at(first), words);
        } else {
            throw std::runtime_error("no line begins with " + first);
        }
        words.ExpectNoMore();
    }

    void BeginClip(Words& words) {
        Clip& clip = Clips.emplace_back(Clip{words.TakeName()});
        clip.Channels = static_cast<int>(words.Number("channels", 1));
        clip.Room = words.Number("room");
        const float tempo = words.Number("tempo");
        // At a tempo of 120 a bar lasts 2 seconds, and loop=4 then makes a loop of 8 seconds.
        // Without a tempo the loop is given in seconds.
        _bar = tempo > 0 ? 240 / tempo : 0;
        _swing = words.Number("swing");
        clip.Loop = words.Number("loop") * (_bar > 0 ? _bar : 1);
        _voice = nullptr;
        _chords.clear();
        // Each clip draws from the same start, so a change to one clip leaves the draws of the
        // next as they were.
        _chance.seed();
    }

    Clip& CurrentClip() {
        if (Clips.empty() || _voice) throw std::runtime_error("this line belongs into a clip");
        return Clips.back();
    }

    void AddTones(Wave wave, Words& words) {
        Tone tone{wave};
        for (const auto& [name, number] : {std::pair{"at", &tone.At},
                                           {"for", &tone.For},
                                           {"gain", &tone.Gain},
                                           {"pan", &tone.Pan},
                                           {"glide", &tone.Glide},
                                           {"attack", &tone.Attack},
                                           {"decay", &tone.Decay},
                                           {"release", &tone.Release},
                                           {"q", &tone.Q}}) {
            *number = words.Number(name, *number);
        }
        for (const auto& [name, sweep] : {std::pair{"hz", &tone.Hz},
                                          {"ratio", &tone.Ratio},
                                          {"low", &tone.Low},
                                          {"high", &tone.High},
                                          {"band", &tone.Band}}) {
            *sweep = words.Two(name, '>', *sweep);
        }
        tone.Vibrato = words.Two<Wobble>("vibrato", ':');
        tone.Tremolo = words.Two<Wobble>("tremolo", ':');
        tone.Fm = words.Two<Wobble>("fm", ':');
        // A decay of 0.5 gives 3 seconds, unless damped is set. A length still 0 after this is
        // filled in by Strike with that of the note. With a length given, damped is never asked
        // for, so a line with both is refused.
        if (tone.For == 0 && words.Number("damped") == 0) tone.For = ringsForDecays * tone.Decay;
        if (!_voice && (tone.For == 0 || (wave != Wave::Noise && !tone.Hz)))
            throw std::runtime_error("a tone outside a voice needs hz, and for or decay");

        const float times = words.Number("times", 1), every = words.Number("every"), scatter = words.Number("scatter");
        const float rise = words.Number("rise"), spread = words.Number("spread"), fade = words.Number("fade", 1);
        for (float i = 0; i < times; ++i) {
            Tone& copy = (_voice ? *_voice : CurrentClip().Tones).emplace_back(tone);
            // The pitch goes into the ratio, as a voice may have no hertz before it is struck, and
            // into the band, as noise has no other pitch. With rise=12 the third copy sounds 2^(24
            // / 12) = 4 times as high. Both draws are made even where spread and scatter are 0, so
            // setting one leaves later draws alone.
            const float pitch = std::exp2((i * rise + spread * Draw(-1, 1)) / 12);
            copy.At += i * every + scatter * Draw(0, 1);
            copy.Gain *= std::pow(fade, i);
            copy.Ratio = {copy.Ratio.From * pitch, copy.Ratio.To * pitch};
            copy.Band = {copy.Band.From * pitch, copy.Band.To * pitch};
        }
    }

    std::vector<std::string> WriteOut(const std::vector<std::string>& words) const {
        std::vector<std::string> all;
        for (const std::string& word : words) {
            if (!word.starts_with('@')) {
                all.push_back(word);
            } else if (const auto tune = _tunes.find(word.substr(1)); tune != _tunes.end()) {
                // Tunes are stored written out, so one look-up is enough however deep they nest.
                all.insert(all.end(), tune->second.begin(), tune->second.end());
            } else {
                throw std::runtime_error("there is no tune " + word);
            }
        }
        return all;
    }

    // A bar has one chord, or two with a comma between them.
    std::string ChordAt(float seconds) const {
        if (_chords.empty()) return {};
        // The little extra keeps a step on a bar line from falling into the bar before when its
        // time is rounded down. With bars of 2 seconds and the chords "Am F,G", second 3 gives
        // 1.501, the later half of "F,G", and so G.
        const float bars = seconds / _bar + 0.001f;
        const std::string& chord = _chords[static_cast<size_t>(bars) % _chords.size()];
        const size_t comma = chord.find(',');
        return comma == chord.npos || bars - std::floor(bars) < 0.5f ? chord.substr(0, comma) : chord.substr(comma + 1);
    }

    void Play(Words& words) {
        const std::string name = words.TakeName();
        if (!_voices.contains(name)) throw std::runtime_error("there is no voice " + name);
        const std::vector<std::string> steps = WriteOut(words.Plain);
        const int perBar = static_cast<int>(words.Number("per", 8));
        const float step = words.Number("step", _bar > 0 ? _bar / perBar : 0.1f);
        const Sweep bars = words.Two<Sweep>("bars", '-');
        const float start = words.Number("at") + (bars ? (bars.From - 1) * _bar : 0);
        // Bars count from 1 and include the last: bars=2-3 with 8 steps each starts one bar in and
        // has 16 steps. A pattern of 8 then goes round twice, and one of 5 throws.
        const size_t count = bars ? static_cast<size_t>(bars.To - bars.From + 1) * perBar : steps.size();
        if (steps.empty() || count % steps.size() != 0) throw std::runtime_error("its steps don't fill its bars");
        const float gain = words.Number("gain", 1), pan = words.Number("pan"), shift = words.Number("shift");
        const float strum = words.Number("strum");
        const int octave = static_cast<int>(words.Number("octave", 4));

        for (size_t i = 0; i < count; ++i) {
            const std::string& word = steps[i % steps.size()];
            if (word == "." || word == "-") continue;
            // A "-" lengthens the note before it, so "1 - - ." holds for 3 steps. The pattern
            // wraps here too: its last note can reach into the next round, but not beyond the
            // count.
            size_t held = 1;
            while (i + held < count && steps[(i + held) % steps.size()] == "-") ++held;
            const float due = start + i * step;
            // Swing delays every second step, and only with 8 to the bar. The chord is looked up
            // by the due time, so a late note can't slip into the next one.
            float at = due + (perBar == 8 && i % 2 == 1 ? _swing * step : 0);
            // No player strikes twice alike.
            const float force = gain * (word == "o" ? 0.45f : 1) * (_bar > 0 ? Draw(0.85f, 1) : 1);
            for (const int key : KeysOf(word, ChordAt(due), octave)) {
                Strike(_voices[name], HertzOf(key + shift), at, held * step * 0.92f, force, pan);
                at += strum;
            }
        }
    }

    void Strike(const std::vector<Tone>& voice, float hertz, float at, float length, float gain, float pan) {
        // Works on a copy, as the voice is struck again with other keys. A pitch or length that
        // the voice sets itself goes before that of the step.
        for (Tone tone : voice) {
            if (!tone.Hz) tone.Hz = {hertz, hertz};
            if (tone.For == 0) tone.For = length;
            tone.At += at;
            tone.Gain *= gain;
            tone.Pan += pan;
            CurrentClip().Tones.push_back(tone);
        }
    }

    float Draw(float lowest, float highest) {
        // The numbers of mt19937 are laid down by the standard, but those of its ready-made
        // distributions aren't, so this way the draws don't depend on the library.
        return std::lerp(lowest, highest, static_cast<float>(_chance()) * 0x1p-32f);
    }

    std::map<std::string, std::vector<Tone>> _voices;
    std::map<std::string, std::vector<std::string>> _tunes;
    std::vector<Tone>* _voice = nullptr;  // that is being described; null within a clip
    std::vector<std::string> _chords;
    float _bar = 0;  // seconds; 0 in a clip without a tempo
    float _swing = 0;
    std::mt19937 _chance;
};

}  // namespace

std::vector<Clip> ReadRecipes(std::string_view shared, std::string_view text) {
    // One reader takes both texts, which lets the second use the voices and tunes of the first.
    // Line numbers start again at 1.
    Reader reader;
    reader.Read(shared);
    reader.Read(text);
    return std::move(reader.Clips);
}

}  // namespace Vantrell::Synth
