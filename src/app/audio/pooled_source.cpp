/*
 * Runs one source through the life of a sound: SetupAndPlay places it and starts it at once or
 * after a delay, OnLateFrame then fades it and moves it along, and when it is neither playing nor
 * waiting it returns to the pool. PlayingSound guards callers against this reuse by comparing use
 * numbers.
 */
#include "app/audio/pooled_source.h"

#include <algorithm>
#include <cmath>

#include "app/audio/audio_pool.h"
#include "foundation/services/chance.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<QelmAudioSource> QelmAudioSource::Type{"QelmAudioSource",
                                                        Field<&QelmAudioSource::_masterScaleVolume>()};

QelmAudioSource* PlayingSound::Get() const {
    // A handle from use 4 turns empty once the source begins use 5, so it can't stop a stranger's
    // sound. All empty handles are equal.
    return _source && _source->_use == _use && _source->IsInUse() ? _source.Get() : nullptr;
}

void PlayingSound::Stop(bool allowFadeOut) const {
    if (QelmAudioSource* source = Get()) source->Stop(allowFadeOut);
}

void PlayingSound::AddToList(std::vector<PlayingSound>& list) const {
    if (*this) list.push_back(*this);
}

void QelmAudioSource::OnCreate() {
    _audioSource = GetComponent<AudioSource>();
    if (!_audioSource) _audioSource = GetObject()->AddComponent<AudioSource>();
}

PlayingSound QelmAudioSource::SetupAndPlay(RandomAudio& randomAudio, Transform* toFollow, AudioSpatialMode spatialMode,
                                           bool isForced, bool loop, float fromSeconds) {
    _randomAudio = &randomAudio;
    _toFollow = toFollow;
    _isSpatial = spatialMode == AudioSpatialMode::FollowStereo || spatialMode == AudioSpatialMode::StayStereo;
    _isForced = isForced;
    _beginning = FrameTime::Now().UnscaledSinceLaunch;
    _fades.reset();
    Follow();

    const RandomAudio::Manner manner{_isSpatial, _masterScaleVolume, loop, fromSeconds};
    if (randomAudio.Delay) {
        const float seconds = randomAudio.RandomDelay ? Current<Chance>().Between(0.0f, randomAudio.RandomDelaySeconds)
                                                      : randomAudio.DelaySeconds;
        _delayRoutine = StartRoutine(PlayAfter(seconds, manner));
    } else {
        Play(manner);
    }
    PlayingSound sound;
    sound._source = this;
    // Counted up for each sound, even if the set declined to play; the handle is then empty at
    // once and the source is recycled in its next late frame.
    sound._use = ++_use;
    return sound;
}

// The manner is taken by value because the routine outlives the call that started it.
Routine QelmAudioSource::PlayAfter(float seconds, RandomAudio::Manner manner) {
    co_await Seconds(seconds);
    Play(manner);
}

void QelmAudioSource::Play(const RandomAudio::Manner& manner) {
    RandomAudio& set = *_randomAudio;
    set.PlayRandomClip(*_audioSource, Current<Chance>().Between(0.0f, 1.0f), manner);
    // A start at 30 seconds counts as 30 played, so a fade-in of 2 seconds is already over.
    _position = _played = _audioSource->GetTime();
    if (!_audioSource->IsPlaying() || !(set.FadeIn || set.FadeOut)) return;

    _fades = Fades{.InLength = set.FadeInTime, .OutLength = set.FadeOutTime};
    // A clip of 10 seconds with a fade-out of 2 starts to fade at 8. A loop keeps infinity until
    // Stop sets a start.
    if (!manner.Loop) _fades->OutStart = _audioSource->Clip->GetLength() - set.FadeOutTime;
    Fade();
}

void QelmAudioSource::Stop(bool allowFadeOut) {
    // A sound still in its delay isn't playing, so it takes this branch and never begins. Past it
    // _fades is set, since Play fills it for a playing set with FadeOut.
    if (!allowFadeOut || !_audioSource->IsPlaying() || !_randomAudio->FadeOut) {
        _delayRoutine.Stop();
        _fades.reset();
        return _audioSource->Stop();
    }
    if (_played >= _fades->OutStart) return;  // it is fading already
    const float left = _audioSource->Clip->GetLength() - _position;
    _fades->OutStart = _played;
    _fades->OutLength = _audioSource->Loop ? _randomAudio->FadeOutTime : std::min(_randomAudio->FadeOutTime, left);
}

void QelmAudioSource::OnLateFrame() {
    // Comes before the test of use, because Fade may stop the source, which is then recycled in
    // the same frame.
    if (_fades && _audioSource->IsPlaying()) Fade();
    if (IsInUse()) return Follow();
    GetObject()->GetComponentInParent<QelmAudioPooler>()->Recycle(*this);
}

void QelmAudioSource::Fade() {
    const float step = _audioSource->GetTime() - std::exchange(_position, _audioSource->GetTime());
    // A negative step means that the loop has wrapped: from 9.9 to 0.1 in a clip of 10 seconds is
    // 0.2 played.
    _played += step < 0 ? step + _audioSource->Clip->GetLength() : step;

    const float sinceOut = _played - _fades->OutStart;
    // Also keeps an OutLength of 0 from reaching the division below.
    if (sinceOut > _fades->OutLength) return Stop(false);
    float share = _fades->InLength > 0 ? std::min(_played / _fades->InLength, 1.0f) : 1;
    if (sinceOut > 0) share *= 1 - sinceOut / _fades->OutLength;
    // Written anew in each frame, so a volume set from outside doesn't last on a set with fades.
    _audioSource->Volume = share * _masterScaleVolume * _randomAudio->Volume;
}

void QelmAudioSource::Follow() {
    if (_toFollow) GetTransform().SetPosition(_toFollow->GetPosition());
    const Transform* player = QelmAudioPooler::GetLocalPlayerView();
    if (!_isSpatial || !player) return;

    // What happens right beside the player is heard flat, so that it doesn't jump from ear to ear.
    constexpr float flatWithin = 5, spatialBeyond = 10;
    const Vector3 away = GetTransform().GetPosition() - player->GetPosition();
    const float distance = std::hypot(away.X, away.Y);
    // Gives 0 up to a distance of 5, 0.5 at 7.5 and 1 from 10 on. Height is left out of the
    // distance.
    _audioSource->SpatialBlend = std::clamp((distance - flatWithin) / (spatialBeyond - flatWithin), 0.0f, 1.0f);
}

}  // namespace Vantrell::Game
