/*
 * Plays the main theme as one routine that starts clips, fades them in and out and sets the volume
 * once per frame. The static functions steer it: PlayMainTheme replaces the running routine, while
 * StopMainTheme raises _stopping, which the routine notices in its next round. OnFrame separately
 * moves _lowered, and ApplyVolume combines both into the source's volume.
 */
#include "app/audio/music.h"

#include <algorithm>
#include <cmath>

#include "app/audio/audio_pool.h"
#include "app/screens/scene_manager.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<QelmMusicController> QelmMusicController::Type{
    "QelmMusicController",
    Field<&QelmMusicController::_fadeInMainThemeSongTime>(),
    Field<&QelmMusicController::_fadeOutMainThemeSongTime>(),
    Field<&QelmMusicController::_itemRewardMusicVolume>(),
};

QelmMusicController* QelmMusicController::Get() { return InWorld<Ref<QelmMusicController>>(); }

void QelmMusicController::OnCreate() { InWorld<Ref<QelmMusicController>>() = this; }

void QelmMusicController::PlayMainTheme(MainThemeStartContext context, bool playAtPreviousStoppedTime) {
    QelmMusicController* music = Get();
    if (!music || !Storage::DeviceSettings->Music) return;
    // Must come before _stoppedAtTime is read: if the theme is still sounding, this stores its
    // position, so that it can go on from there.
    music->StopNow();
    music->_stopping = false;
    // The exchange uses up the stored position, so a second start doesn't jump there again.
    const float from = playAtPreviousStoppedTime ? std::exchange(music->_stoppedAtTime, 0.0f) : 0;
    music->_musicRoutine = music->StartRoutine(music->PlayMusic(context, from));
}

void QelmMusicController::StopMainTheme(bool forceStop) {
    QelmMusicController* music = Get();
    if (!music) return;
    music->_stopping = true;
    if (forceStop) music->StopNow();
}

bool QelmMusicController::IsPlayingMusic() {
    const QelmMusicController* music = Get();
    return music && music->_musicRoutine.IsRunning() && !music->_stopping;
}

Routine QelmMusicController::PlayMusic(MainThemeStartContext context, float fromSeconds) {
    const QelmAudioMapper* mapper = QelmAudioMapper::Singleton();
    RandomAudio* theme = mapper ? mapper->GetByTag(MainThemeTag) : nullptr;
    if (!theme || theme->Clips.empty()) co_return;
    const bool isAfterRace = context == MainThemeStartContext::PostGame;
    // A queued clip goes before a random choice, and this is how the order of the songs is kept.
    theme->Queue = {isAfterRace ? theme->Clips.back() : theme->Clips.front()};
    // With four clips the menu plays 0, 1, 2, 0 and so on, and after a race it is 3, 0, 1, 2, 0. A
    // single clip repeats.
    size_t next = isAfterRace ? 0 : 1;  // in the menu's songs: all but the last clip
    const size_t songs = std::max<size_t>(theme->Clips.size() - 1, 1);
    _musicSource = QelmAudioPooler::PlayUiSound(theme, true, false, fromSeconds);
    if (!_musicSource) co_return;
    // Read before ApplyVolume first changes it, and kept for the later clips of the set.
    _fullVolume = _musicSource.Get()->GetSource().Volume;

    for (_faded = 0; !_stopping; _faded = std::min(_faded + FrameTime::Now().Step / _fadeInMainThemeSongTime, 1.0f)) {
        if (!_musicSource) {
            theme->Queue = {theme->Clips[next++ % songs]};
            _musicSource = QelmAudioPooler::PlayUiSound(theme, true);
        }
        // Ends the routine if no further clip could start, for instance because music was switched
        // off meanwhile.
        if (!_musicSource) co_return;
        ApplyVolume();
        co_await NextFrame();
    }
    // Scaled by the level reached, so that a fade from 0.5 takes as long as one from 1.
    for (const float reached = _faded; _faded > 0;
         _faded -= reached * FrameTime::Now().Step / _fadeOutMainThemeSongTime) {
        ApplyVolume();
        co_await NextFrame();
    }
    StopNow();
}

void QelmMusicController::StopNow() {
    if (const QelmAudioSource* source = _musicSource.Get()) _stoppedAtTime = source->GetSource().GetTime();
    _musicSource.Stop();
    _musicRoutine.Stop();
}

void QelmMusicController::ReduceVolumeWhileInItemRewardScene() { _isLowering = true; }

void QelmMusicController::OnFrame() {
    constexpr float seconds = 0.5f;
    // Ends by itself when the scene is gone. A request made before the scene is loaded is dropped
    // here as well.
    _isLowering = _isLowering && SceneManager::IsSceneLoaded(Scene::ItemReward);
    _lowered = std::clamp(_lowered + (_isLowering ? 1 : -1) * FrameTime::Now().Step / seconds, 0.0f, 1.0f);
}

void QelmMusicController::ApplyVolume() {
    // The lowered volume is absolute, not a share: with a full volume of 0.4, a lowered one of
    // 0.05 and _lowered at 0.5 the lerp gives 0.225.
    if (const QelmAudioSource* source = _musicSource.Get())
        source->GetSource().Volume = _faded * std::lerp(_fullVolume, _itemRewardMusicVolume, _lowered);
}

}  // namespace Vantrell::Game
