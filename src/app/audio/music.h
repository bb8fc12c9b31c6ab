// The main theme: it fades in, goes on clip after clip, fades out when it is asked to stop, and remembers where. The
// set's last clip is the winner's tune, which sounds only after a race; the others are the menu's songs, in turn.
// The controller lives on the audio pool's object, so there is no music before there is a pool.
#pragma once

#include <optional>

#include "app/audio/pooled_source.h"

namespace Vantrell::Game {

class QelmMusicController final : public Component {
public:
    static const ObjectType<QelmMusicController> Type;
    static constexpr std::string_view MainThemeTag = "music_maintheme";

    enum class MainThemeStartContext : int { MainMenu, PostGame };  // begins with the first clip, or the last

    static QelmMusicController* Get();  // may be null
    static void PlayMainTheme(MainThemeStartContext context, bool playAtPreviousStoppedTime);
    static void StopMainTheme(bool forceStop);  // without force it fades out
    static bool IsPlayingMusic();               // false once it is asked to stop

    void ReduceVolumeWhileInItemRewardScene();

private:
    void OnCreate() override;
    void OnFrame() override;
    Routine PlayMusic(MainThemeStartContext context, float fromSeconds);
    void StopNow();
    void ApplyVolume();

    float _fadeInMainThemeSongTime = 2;  // seconds
    float _fadeOutMainThemeSongTime = 2;
    float _itemRewardMusicVolume = 0.05f;

    RoutineHandle _musicRoutine;
    PlayingSound _musicSource;
    bool _stopping = false;
    float _stoppedAtTime = 0;
    float _fullVolume = 0;
    float _faded = 0;    // from 0, silent, to 1
    float _lowered = 0;  // from 0, not at all, to 1
    bool _isLowering = false;
};

}  // namespace Vantrell::Game
