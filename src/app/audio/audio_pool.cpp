/*
 * Hands out reusable audio sources and decides whether a request may sound at all. A tag is first
 * turned into a set; then come the player's switches, the limit on copies and the check for a twin
 * that has just begun, and only then is a source moved from _free to _busy and started. A source
 * returns through Recycle, which it calls itself once it is silent, or which Cleanup calls for it.
 */
#include "app/audio/audio_pool.h"

#include <algorithm>

#include "foundation/log.h"
#include "model/account/device_settings.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Reached through InWorld, so that the static functions here and the sources' Follow share one
// pool and one view.
struct PoolOfWorld {
    Ref<QelmAudioPooler> pooler;
    Ref<Transform> localPlayerView;
};

bool IsSwitchedOn(AudioType type) {
    // Every type other than Music obeys the Sound switch.
    return type == AudioType::Music ? Storage::DeviceSettings->Music : Storage::DeviceSettings->Sound;
}

}  // namespace

// MakeSource and FindSet use both without a null check, so they rely on being Required.
const ObjectType<QelmAudioPooler> QelmAudioPooler::Type{
    "QelmAudioPooler",
    Required<&QelmAudioPooler::_prefab>(),
    Required<&QelmAudioPooler::_mapper>(),
};

QelmAudioPooler* QelmAudioPooler::GetAudioSourcePooler(SceneObject* pattern) {
    Ref<QelmAudioPooler>& pooler = InWorld<PoolOfWorld>().pooler;
    if (pooler) return pooler;
    if (!pattern) pattern = FindTemplate("Prefabs/Audio/AudioSourcePooler");
    if (!pattern) return nullptr;

    SceneObject* object = pattern->Clone();
    object->Name = "Audio Source Pooler Interface";
    object->SurviveSceneLoads();
    pooler = object->GetComponent<QelmAudioPooler>();
    for (int i = 0; i < NumPreLoad; ++i) pooler->_free.push_back(pooler->MakeSource());
    return pooler;
}

bool QelmAudioPooler::HasInitAudioPooler() { return InWorld<PoolOfWorld>().pooler != nullptr; }

RandomAudio* QelmAudioPooler::FindSet(std::string_view tag) {
    // Asked before the next call, which makes the pool and would turn the answer into true. The
    // early return below also covers a pool that couldn't be made.
    const bool existed = HasInitAudioPooler();
    const QelmAudioPooler* pooler = GetAudioSourcePooler();
    if (!existed) return nullptr;
    RandomAudio* set = pooler->_mapper->GetByTag(tag);
    // A powerup tag without a set is normal and isn't worth a warning.
    if (!set && !QelmAudioMapper::IsPowerupTag(tag))
        Core::Log::Loggers::Sound.Warn("There is no sound with the tag {0}", tag);
    return set;
}

PlayingSound QelmAudioPooler::PlaySound(Transform* toFollow, std::string_view tag, AudioSpatialMode spatialMode,
                                        bool forcePlay, bool loop) {
    return PlaySound(toFollow, FindSet(tag), spatialMode, forcePlay, loop);
}

PlayingSound QelmAudioPooler::PlaySound(Transform* toFollow, RandomAudio* randomAudio, AudioSpatialMode spatialMode,
                                        bool forcePlay, bool loop, float fromSeconds) {
    // Tested before the pool is fetched, so a request that is switched off doesn't create it.
    // Unlike a request by tag, one by set can create the pool and play at once.
    if (!randomAudio || !IsSwitchedOn(randomAudio->AudioType)) return {};
    QelmAudioPooler* pooler = GetAudioSourcePooler();
    if (!pooler || !(forcePlay || pooler->CanPlay(*randomAudio))) return {};
    // A loop belongs to something that would stay silent for as long as it lives.
    if (!loop && pooler->HasJustBegun(*randomAudio, forcePlay)) return {};
    return pooler->TakeSource().SetupAndPlay(*randomAudio, toFollow, spatialMode, forcePlay, loop, fromSeconds);
}

PlayingSound QelmAudioPooler::PlayUiSound(std::string_view tag, bool forcePlay, bool loop) {
    return PlayUiSound(FindSet(tag), forcePlay, loop);
}

PlayingSound QelmAudioPooler::PlayUiSound(RandomAudio* randomAudio, bool forcePlay, bool loop, float fromSeconds) {
    return PlaySound(nullptr, randomAudio, AudioSpatialMode::FollowMono, forcePlay, loop, fromSeconds);
}

void QelmAudioPooler::PlayUiCurrencySound(int productId) {
    if (productId == Items::Coins) PlayUiSound("CoinsTick");
    if (productId == Items::Gems || productId == Items::Sparks) PlayUiSound("GemsTick");
}

void QelmAudioPooler::SetLocalPlayerView(Transform* view) { InWorld<PoolOfWorld>().localPlayerView = view; }
Transform* QelmAudioPooler::GetLocalPlayerView() { return InWorld<PoolOfWorld>().localPlayerView; }

bool QelmAudioPooler::CanActorPlaySound(int actor, std::string_view soundTag) const {
    const auto tags = _actorSoundLimiter.find(actor);
    if (tags == _actorSoundLimiter.end()) return true;
    const auto last = tags->second.find(soundTag);
    // A sound noted at 12.0 is still refused at 12.5 and allowed at 12.6. An actor or tag that was
    // never noted is allowed.
    return last == tags->second.end() || FrameTime::Now().SinceLaunch - last->second > SoundLimiterMinTime;
}

void QelmAudioPooler::UpdateFrameTriggeredSound(int actor, std::string_view soundTag) {
    _actorSoundLimiter[actor][std::string(soundTag)] = FrameTime::Now().SinceLaunch;
}

bool QelmAudioPooler::CanPlay(const RandomAudio& randomAudio) const {
    const auto playing = std::ranges::count(_busy, &randomAudio, &QelmAudioSource::GetAudio);
    // A set may always sound once, even with a limit of 0. With a limit of 3, two busy copies
    // admit a third and three refuse a fourth; copies still waiting out their delay count as well.
    return playing == 0 || playing < randomAudio.MaxConcurrentPlays;
}

// A faint one doesn't stand for one that is near. What is forced, such as the player's own steps, gives way to its like
// only.
bool QelmAudioPooler::HasJustBegun(const RandomAudio& randomAudio, bool forcePlay) const {
    // At 10.00 a copy begun at 9.95 stands for the new one, but one begun at 9.90 doesn't.
    const double longAgo = FrameTime::Now().UnscaledSinceLaunch - ShortestGap;
    return std::ranges::any_of(_busy, [&](const QelmAudioSource* source) {
        return source->GetAudio() == &randomAudio && source->GetBeginning() > longAgo && source->IsInUse() &&
               (source->IsForced() || !forcePlay) && source->GetSource().GetSettings().Volume > randomAudio.Volume / 2;
    });
}

QelmAudioSource& QelmAudioPooler::TakeSource() {
    // There is no upper limit: the pool grows when all are busy, and the extra sources stay in it
    // for reuse.
    if (_free.empty()) _free.push_back(MakeSource());
    QelmAudioSource& source = *_busy.emplace_back(_free.back());
    _free.pop_back();
    source.GetObject()->SetActive(true);
    return source;
}

void QelmAudioPooler::Recycle(QelmAudioSource& source) {
    // A source that isn't busy is left alone; otherwise it could enter _free twice and be given to
    // two sounds.
    if (std::erase(_busy, &source) == 0) return;
    source.Stop(false);
    source.GetObject()->SetActive(false);
    _free.push_back(&source);
}

void QelmAudioPooler::Cleanup() {
    // Goes through a copy, because Recycle erases from _busy. Those that fade out stay busy and
    // recycle themselves later.
    for (QelmAudioSource* source : std::vector(_busy)) {
        // The click that ended the race has yet to be heard.
        if (source->GetBeginning() == FrameTime::Now().UnscaledSinceLaunch) continue;
        source->Stop(/*allowFadeOut=*/true);
        if (!source->IsInUse()) Recycle(*source);
    }
    _actorSoundLimiter.clear();
}

}  // namespace Vantrell::Game
