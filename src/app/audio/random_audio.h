// A set of clips that stand for one sound, and how they are played. Clips are named, and read when they first sound, so
// that music costs nothing until it is heard.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/json/fields.h"
#include "platform/objects/checked_name.h"
#include "platform/sound/audio_source.h"

namespace Vantrell::Game {

// Which of the player's two switches governs a set.
enum class AudioType : int { Sfx, Music };
constexpr auto DeclaredNames(AudioType) {
    return std::array{std::pair{AudioType::Sfx, "Sfx"}, std::pair{AudioType::Music, "Music"}};
}

void CheckClipName(const std::string& name);
using ClipName = CheckedName<CheckClipName>;

struct RandomAudio {
    struct Manner {
        bool Spatial = false;
        float VolumeScale = 1;
        bool Loop = false;
        float FromSeconds = 0;  // beyond the clip's end: from its beginning
    };

    // The first of the queue, or else any. Nothing when the draw, from 0 to 1, is above LikelihoodToPlay.
    void PlayRandomClip(AudioSource& source, float random, const Manner& manner);
    void PlayClip(AudioSource& source, const std::string& clip, const Manner& manner);
    AudioClip* GetRandomClip() const;  // null without clips, or where its file is missing or damaged
    void PrepareClips() const;         // so that they sound at once

    std::vector<ClipName> Clips;
    std::string Tag;
    Game::AudioType AudioType = Game::AudioType::Sfx;
    bool DontReplaySameRandomClip = false;
    int MaxConcurrentPlays = 4;
    float LikelihoodToPlay = 1;
    float Volume = 1;
    float MinPitch = 1, MaxPitch = 1;
    float MinDistance = 5, MaxDistance = 25;
    bool Delay = false;
    float DelaySeconds = 0;
    bool RandomDelay = false;  // with Delay: anything up to RandomDelaySeconds instead
    float RandomDelaySeconds = 0;
    bool FadeIn = false;
    float FadeInTime = 0;
    bool FadeOut = false;  // at the clip's end, and when it is stopped softly
    float FadeOutTime = 0;
    std::deque<std::string> Queue;

    static constexpr auto Fields() {
        using R = RandomAudio;
        return FieldList(Field<&R::Tag>(), Field<&R::Clips>(), Field<&R::AudioType>(),
                         Field<&R::DontReplaySameRandomClip>(), Field<&R::MaxConcurrentPlays>(),
                         Field<&R::LikelihoodToPlay>(), Field<&R::Volume>(), Field<&R::MinPitch>(),
                         Field<&R::MaxPitch>(), Field<&R::MinDistance>(), Field<&R::MaxDistance>(), Field<&R::Delay>(),
                         Field<&R::DelaySeconds>(), Field<&R::RandomDelay>(), Field<&R::RandomDelaySeconds>(),
                         Field<&R::FadeIn>(), Field<&R::FadeInTime>(), Field<&R::FadeOut>(), Field<&R::FadeOutTime>());
    }

private:
    std::string TakeNextClip();

    std::string _lastPlayedClip;
};

// Sets by number, for a component that has a source of its own.
struct SoundDictionary {
    struct SoundPair {
        int Key = 0;
        RandomAudio Clips;
        static constexpr auto Fields() { return FieldList(Field<&SoundPair::Key>(), Field<&SoundPair::Clips>()); }
    };

    bool HasSoundPair(int key) { return GetRandomAudio(key) != nullptr; }
    RandomAudio* GetRandomAudio(int key);  // null for an unknown key
    // An unknown key plays the default, always from its place.
    void PlayRandomSoundForKey(int key, AudioSource& source, float random, bool spatial);

    std::vector<SoundPair> SoundPairs;
    std::optional<RandomAudio> Default;

    static constexpr auto Fields() {
        return FieldList(Field<&SoundDictionary::SoundPairs>(), Field<&SoundDictionary::Default>());
    }
};

}  // namespace Vantrell::Game
