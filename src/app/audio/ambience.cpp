#include "app/audio/ambience.h"

#include <algorithm>

#include "app/audio/audio_pool.h"
#include "app/audio/music.h"
#include "foundation/format.h"
#include "foundation/services/chance.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<QelmAmbientController> QelmAmbientController::Type{
    "QelmAmbientController",
    Field<&QelmAmbientController::_initialDelay>(),
    Field<&QelmAmbientController::_randomDelay>(),
};

void QelmAmbientController::Begin(Qelm::QelmTheme theme, std::function<bool()> isCountdownDone) {
    if (theme == Qelm::QelmTheme::None || !QelmAudioPooler::GetAudioSourcePooler()) return;
    StartRoutine(Run(ToText(theme), std::move(isCountdownDone)));
}

Routine QelmAmbientController::Run(std::string theme, std::function<bool()> isCountdownDone) {
    const QelmAudioMapper& mapper = *QelmAudioMapper::Singleton();
    RandomAudio* music = mapper.GetByTag(theme + "Music");
    RandomAudio* single = mapper.GetByTag(theme + "Ambient");
    for (const RandomAudio* set : {music, single}) {
        if (set) set->PrepareClips();  // not while the race runs
    }
    QelmAudioPooler::PlayUiSound(mapper.GetByTag(theme + "AmbientLooped"), false, true);

    co_await Until(std::move(isCountdownDone));
    // A race is over long before its music. So that all of it is heard, it begins with either half.
    const AudioClip* track = music ? music->GetRandomClip() : nullptr;
    const float half = track ? track->GetLength() / 2 : 0;
    _music = QelmAudioPooler::PlayUiSound(music, false, true, half * static_cast<float>(Current<Chance>().Next(2)));

    constexpr float fadeSeconds = 2;
    if (!single) co_return;
    for (Vector2 delay = _initialDelay;; delay = _randomDelay) {
        co_await Seconds(Current<Chance>().Between(delay.X, delay.Y));
        const PlayingSound sound = QelmAudioPooler::PlayUiSound(single);
        while (sound) {
            AudioSource& source = sound.Get()->GetSource();
            const float fromAnEnd =
                source.IsPlaying() ? std::min(source.GetTime(), source.Clip->GetLength() - source.GetTime()) : 0;
            source.Volume = std::min(fromAnEnd / fadeSeconds, 1.0f) * single->Volume;
            co_await NextFrame();
        }
    }
}

void QelmAmbientController::OnFrame() {
    if (QelmMusicController::IsPlayingMusic()) StopMusic();
}

}  // namespace Vantrell::Game
