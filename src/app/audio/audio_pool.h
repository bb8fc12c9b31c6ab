// Everything that is heard goes through this pool, by tag (data/sounds/README.md lists them):
//   QelmAudioPooler::PlayUiSound("Confetti", /*forcePlay=*/true);
//   _hum = QelmAudioPooler::PlaySound(&GetTransform(), "7001_loop", AudioSpatialMode::FollowStereo, false, true);
// The player's switches for sound and music decide whether a set plays, and unless it is forced also the number of its
// copies that sound already. Copies that begin at once would only be louder, so the first one stands for all. The pool
// outlasts all scenes. The first request by tag only makes it, and plays nothing.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/audio/audio_mapper.h"
#include "app/audio/pooled_source.h"

namespace Vantrell::Game {

class QelmAudioPooler final : public Component {
public:
    static const ObjectType<QelmAudioPooler> Type;
    static constexpr float SoundLimiterMinTime = 0.5f;  // seconds
    static constexpr double ShortestGap = 0.06;         // seconds between two beginnings of a set
    static constexpr int NumPreLoad = 15;

    // Makes it on the first call, from that template or else from its own. Null without any.
    static QelmAudioPooler* GetAudioSourcePooler(SceneObject* pattern = nullptr);
    static bool HasInitAudioPooler();

    static PlayingSound PlaySound(Transform* toFollow, std::string_view tag, AudioSpatialMode spatialMode,
                                  bool forcePlay = false, bool loop = false);
    static PlayingSound PlaySound(Transform* toFollow, RandomAudio* randomAudio, AudioSpatialMode spatialMode,
                                  bool forcePlay = false, bool loop = false, float fromSeconds = 0);
    // Flat, and to its end even if its screen closes.
    static PlayingSound PlayUiSound(std::string_view tag, bool forcePlay = false, bool loop = false);
    static PlayingSound PlayUiSound(RandomAudio* randomAudio, bool forcePlay = false, bool loop = false,
                                    float fromSeconds = 0);
    static void PlayUiCurrencySound(int productId);  // a tick, for the currencies that have one

    // A race tells where its player is: the nearer a sound, the flatter. It is forgotten with its object.
    static void SetLocalPlayerView(Transform* view);
    static Transform* GetLocalPlayerView();

    // Keep one runner, named by its entity's id, from repeating a sound: ask, play, and if it plays, tell.
    bool CanActorPlaySound(int actor, std::string_view soundTag) const;
    void UpdateFrameTriggeredSound(int actor, std::string_view soundTag);

    bool CanPlay(const RandomAudio& randomAudio) const;
    void Recycle(QelmAudioSource& source);
    void Cleanup();  // at the end of a race: what can fade does, and all else is silent at once

private:
    static RandomAudio* FindSet(std::string_view tag);
    bool HasJustBegun(const RandomAudio& randomAudio, bool forcePlay) const;
    QelmAudioSource& TakeSource();
    QelmAudioSource* MakeSource() { return _prefab->Clone(GetObject())->GetComponent<QelmAudioSource>(); }

    Ref<SceneObject> _prefab;  // inactive
    Ref<QelmAudioMapper> _mapper;

    std::vector<QelmAudioSource*> _free, _busy;  // children of this object, and so as old as it gets
    std::map<int, std::map<std::string, double, std::less<>>> _actorSoundLimiter;
};

}  // namespace Vantrell::Game
