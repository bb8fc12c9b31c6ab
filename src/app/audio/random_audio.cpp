/*
 * Chooses a clip from a set and starts it on a source that the caller provides. PlayRandomClip
 * rolls against the likelihood, TakeNextClip prefers the queue to chance, and PlayClip sets up the
 * source and remembers the clip for the next choice. A SoundDictionary leads from a number to such
 * a set, with a default for unknown keys.
 */
#include "app/audio/random_audio.h"

#include <algorithm>

#include "foundation/log.h"
#include "foundation/services/chance.h"

namespace Vantrell::Game {

namespace {

// The list must not be empty; both callers see to that.
const ClipName& AnyClipOf(const std::vector<ClipName>& clips) {
    return clips[Current<Chance>().Next(static_cast<int>(clips.size()))];
}

}  // namespace

void CheckClipName(const std::string& name) {
    if (!AudioClip::Exists(name)) throw std::runtime_error("there is no clip named " + name);
}

void RandomAudio::PlayRandomClip(AudioSource& source, float random, const Manner& manner) {
    // With a likelihood of 0.3 a roll of 0.3 still plays and 0.4 doesn't. A queued clip then stays
    // in the queue.
    if (Clips.empty() || random > LikelihoodToPlay) return;
    if (source.IsPlaying()) {
        Core::Log::Loggers::Game.Warn("Source already playing, stopping first..");
        source.Stop();
    }
    PlayClip(source, TakeNextClip(), manner);
}

std::string RandomAudio::TakeNextClip() {
    if (!Queue.empty()) {
        std::string clip = std::move(Queue.front());
        Queue.pop_front();
        return clip;
    }
    std::vector<ClipName> others = Clips;
    if (DontReplaySameRandomClip) std::erase(others, _lastPlayedClip);
    // Of A, B and C with B played last, the choice is between A and C. If nothing is left, as with
    // a single clip, it may repeat.
    return AnyClipOf(others.empty() ? Clips : others);
}

void RandomAudio::PlayClip(AudioSource& source, const std::string& clip, const Manner& manner) {
    source.Clip = FindAsset<AudioClip>(clip);
    // All settings are written each time, since a reused source still carries those of its last
    // set.
    source.Volume = Volume * manner.VolumeScale;
    source.Pitch = Current<Chance>().Between(MinPitch, MaxPitch);
    source.Loop = manner.Loop;
    source.SpatialBlend = manner.Spatial ? 1 : 0;
    source.MinDistance = MinDistance;
    source.MaxDistance = MaxDistance;
    source.Play();
    // A position beyond the end is ignored, and the clip plays from its beginning.
    if (source.IsPlaying() && manner.FromSeconds < source.Clip->GetLength()) source.SetTime(manner.FromSeconds);
    _lastPlayedClip = clip;
}

// Leaves the queue and the last played clip out of account and changes neither.
AudioClip* RandomAudio::GetRandomClip() const {
    return Clips.empty() ? nullptr : FindAsset<AudioClip>(AnyClipOf(Clips));
}

void RandomAudio::PrepareClips() const {
    for (const ClipName& name : Clips) {
        if (const auto* clip = FindAsset<AudioClip>(name)) Current<Speaker>().Prepare(clip->GetRecording());
    }
}

RandomAudio* SoundDictionary::GetRandomAudio(int key) {
    const auto pair = std::ranges::find(SoundPairs, key, &SoundPair::Key);
    return pair == SoundPairs.end() ? nullptr : &pair->Clips;
}

void SoundDictionary::PlayRandomSoundForKey(int key, AudioSource& source, float random, bool spatial) {
    if (RandomAudio* set = GetRandomAudio(key)) {
        set->PlayRandomClip(source, random, {.Spatial = spatial});
    } else if (Default) {
        Default->PlayRandomClip(source, random, {.Spatial = true});
    }
}

}  // namespace Vantrell::Game
