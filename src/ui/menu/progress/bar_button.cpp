/*
 * Works out a button's look and bar from the model, through virtual questions that subclasses
 * answer. ShowAsBefore picks the look and then sets the bar. PlayRewardParticleAnimation starts
 * PlayJuice, which goes back to the state before a gain, lets particles fly, moves the bar by a
 * BarGain as they arrive and hands over to BeginNextBar once it is full. OnFrame runs apart from
 * this and keeps shine, particles and idle sequence in step.
 */
#include "ui/menu/progress/bar_button.h"

#include <algorithm>
#include <cmath>

#include "app/audio/ui_sounds.h"
#include "foundation/log.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "widgets/currency/currency_juice.h"

namespace Vantrell::Game {

// With 20 in the model after a gain of 50, valueBefore is -30. For a bar of 100 the start is then
// 70, and 70 + 50 passes its end. A start more than one bar back is held at 0, and a negative gain
// counts as none.
BarGain BarGain::Of(int valueBefore, int maxBefore, int gain) {
    const int start = valueBefore < 0 ? std::max(0, valueBefore + maxBefore) : valueBefore;
    return {start, ShareOfRange(start, 0, maxBefore), ShareOfRange(start + std::max(gain, 0), 0, maxBefore)};
}

float BarGain::FillAt(float arrivedShare) const { return std::lerp(StartFill, EndFill, arrivedShare); }

int BarGain::CountAt(float arrivedShare, int max) const {
    // The count comes from the fill, so that text and bar agree: from 20 of 100 with a gain of 40,
    // half the arrivals give a fill of 0.4 and the count 40.
    return static_cast<int>(std::llrint(static_cast<double>(FillAt(arrivedShare)) * max));
}

const ObjectType<BarButton> BarButton::Type{
    "BarButton",
    Field<&BarButton::_bar>(),
    Field<&BarButton::_rewardIcon>(),
    Field<&BarButton::_buttonImage>(),
    Field<&BarButton::_woodButton>(),
    Field<&BarButton::_orangeButton>(),
    Field<&BarButton::_visibleWhileInProgress>(),
    Field<&BarButton::_visibleWhileClaimable>(),
    Field<&BarButton::_visibleWhileComplete>(),
    Field<&BarButton::_particlesFrom>(),
    Field<&BarButton::_shine>(),
    Field<&BarButton::_idleSequencer>(),
    Field<&BarButton::_waitBeforePlaySequencer>(),
    Field<&BarButton::_blinkParticles>(),
    Field<&BarButton::_flashDelay>(),
    Field<&BarButton::_flashDurationIn>(),
    Field<&BarButton::_flashDurationOut>(),
    Field<&BarButton::_onClaimable>(),
};

void BarButton::OnCreate() {
    _onboardingHideElement = GetComponent<OnboardingHideElement>();
    for (BarFlash* flash : GetObject()->GetComponentsInChildren<BarFlash>()) _flashes.emplace_back(flash);
}

int BarButton::GetBarCurrent(int delta) const { return Storage::Inventory->GetItemCount(GetCurrency()) - delta; }

float BarButton::GetShare(int delta) const {
    return ShareOfRange(GetBarCurrent(delta), GetBarMin(delta), GetBarMax(delta));
}

void BarButton::RefreshHard(bool inTransition) { ShowAsBefore(0, inTransition); }

void BarButton::ShowAsBefore(int delta, bool inTransition) {
    // Returns before SetBar, so the bar keeps its last values under the completed look.
    if (IsCompleted(delta)) return SetCompleted();
    IsClaimable(delta) ? SetClaimable(inTransition) : SetInProgress(inTransition);
    SetBar(delta);
}

void BarButton::SetBar(int delta) {
    if (!_bar) return;
    _bar->Initialize(GetBarMin(delta), GetBarMax(delta), GetBarCurrent(delta), GetBarProgressionPrefill(),
                     GetShare(delta));
}

void BarButton::SetInProgress(bool) {
    if (Core::Sequencer* reset = PlayTagged("Reset")) reset->CompleteCurrentSequence();
    SetRewardIcon(true, GetRewardSprite());
    ShowLook(_woodButton, _visibleWhileInProgress);
}

void BarButton::SetClaimable(bool inTransition) {
    OnClaimable(inTransition);
    SetRewardIcon(true, GetRewardSprite());
    ShowLook(_orangeButton, _visibleWhileClaimable);
}

void BarButton::SetCompleted() { ShowLook(_woodButton, _visibleWhileComplete); }

void BarButton::OnClaimable(bool inTransition) {
    Core::Sequencer* cheer = PlayTagged("OnClaimable");
    if (!inTransition) {
        if (cheer) cheer->CompleteCurrentSequence();
        return;
    }
    if (_onClaimable) PlayUiSound("ButtonClaimReady");
    for (const Ref<BarFlash>& flash : _flashes) {
        // Captured by value, since the callback runs after the loop has moved on. It sets the look
        // at the peak of the flash and only then lets the flash fade.
        flash->Flash(1, _flashDurationIn, _flashDelay, [this, flash] {
            ShowLook(_orangeButton, _visibleWhileClaimable);
            flash->Flash(0, _flashDurationOut, 0.1f);
        });
    }
}

void BarButton::SetRewardIcon(bool isEnabled, Sprite* icon) {
    if (!_rewardIcon) return;
    if (isEnabled && !icon) Core::Log::Loggers::Scene.Warn("Trying to set null reward icon for {0}", GetObject()->Name);
    // A null icon turns the image off. GetRewardSprite returns null by default, so a subclass
    // whose button has a _rewardIcon must override it, or refreshing logs the warning above.
    _rewardIcon->SetEnabled(isEnabled && icon);
    _rewardIcon->SetSprite(icon);
}

// What stays in the new look is left alone, so that its animations go on.
void BarButton::ShowLook(Sprite* plate, const Elements& elements) {
    Utils::Extensions::SetSpriteSafe(_buttonImage, plate);
    for (const Elements* look : {&_visibleWhileInProgress, &_visibleWhileClaimable, &_visibleWhileComplete}) {
        for (const Ref<SceneObject>& element : *look)
            Utils::Extensions::SafeSetActive(element, std::ranges::count(elements, element) > 0);
    }
}

Core::Sequencer* BarButton::PlayTagged(std::string_view tag) {
    if (!_onClaimable) return nullptr;
    for (Core::Sequencer* sequencer : _onClaimable->GetComponents<Core::Sequencer>()) {
        if (sequencer->SequenceTag != tag) continue;
        sequencer->Play();
        return sequencer;
    }
    return nullptr;
}

void BarButton::OnFrame() {
    const bool wantsAttention = EnableSequencersAndParticles();
    Utils::Extensions::SafeSetActive(_shine, wantsAttention);
    // False without a _shine object, and then neither the blinking particles nor the idle sequence
    // start.
    const bool shines = _shine && _shine->IsActive();

    if (_blinkParticles && _blinkParticles->IsPlaying() != shines) {
        _blinkParticles->IsEmitting = shines;
        shines ? _blinkParticles->Play() : _blinkParticles->Stop();
    }
    if (!_idleSequencer) return;
    if (!wantsAttention) return _idleSequencer->CompleteCurrentSequence();
    if (!shines) return;
    // The wait runs down only while the button shines and is not refilled, so it delays just the
    // first play. After that the sequence starts again whenever it has ended.
    if (_waitBeforePlaySequencer > 0) {
        _waitBeforePlaySequencer -= FrameTime::Now().Step;
    } else if (!_idleSequencer->IsPlaying()) {
        _idleSequencer->Play();
    }
}

void BarButton::PlayRewardParticleAnimation(float delay, int delta, OnParticles onInit) {
    if (_onboardingHideElement && !_onboardingHideElement->IsVisible()) return;
    // The former flight must end first, or two routines would set the same bar.
    _juiceRoutine.Stop();
    if (!_bar || !_particlesFrom || !GetObject()->IsActive()) return RefreshHard(false);
    _juiceRoutine = StartRoutine(PlayJuice(delay, delta, std::move(onInit)));
}

Routine BarButton::PlayJuice(float delay, int delta, OnParticles onInit) {
    ShowAsBefore(delta, true);
    const int max = GetBarMax(delta);
    const BarGain gain = BarGain::Of(GetBarCurrent(delta), max, delta);
    _bar->Initialize(0, max, gain.StartValue, gain.EndFill, gain.StartFill);
    co_await Seconds(delay);

    // The particles may outlive the button, hence the Ref and its check. Once the bar is full,
    // isCounting stays false: later arrivals only tick, and BeginNextBar runs once. std::lerp
    // returns EndFill exactly at a share of 1, so the comparison with 1 holds there.
    const auto onArrival = [=, button = Ref(this), isCounting = true](float share) mutable {
        if (!button) return;
        PlayUiSound(button->GetTickSoundTag());
        if (!isCounting) return;
        button->_bar->SetFillAmount(gain.FillAt(share));
        button->_bar->SetText(gain.CountAt(share, max));
        isCounting = gain.FillAt(share) < 1;
        if (!isCounting) button->BeginNextBar();
    };
    const Ref<CurrencyJuice> juice =
        CurrencyJuice::Spawn(*_particlesFrom, GetJuiceTarget(), delta, GetCurrency(), onArrival, {}, onInit);
    while (juice) co_await NextFrame();
    const BarFlash* flash = _bar->GetComponent<BarFlash>();
    if (gain.EndFill < 1 || !flash || !flash->IsFlashing()) RefreshHard(false);  // else the flash does
}

Transform* BarButton::JuiceParticlesTargetClaimable() const {
    return _rewardIcon ? &_rewardIcon->GetTransform() : nullptr;
}

Transform& BarButton::GetJuiceTarget() const {
    // The bar may be hidden in the current look, so another target is asked for. If there is none,
    // the particles still fly to the bar, which must not be null here.
    Transform* instead = _bar->GetObject()->IsActive() ? nullptr : JuiceParticlesTargetClaimable();
    if (instead) return *instead;
    return _bar->Text() ? _bar->Text()->GetTransform() : _bar->GetTransform();
}

void BarButton::BeginNextBar() {
    const Ref<BarFlash> flash = _bar->GetComponent<BarFlash>();
    if (!flash) return RefreshHard(false);
    flash->Flash(1, 0.5f, 0, [this, flash] {
        // RefreshHard puts the bar at its present value, so the return to 0 has to come after it.
        // The fill then runs from 0 to what was left over.
        RefreshHard(false);
        OnJuiceTransitionFull();
        _bar->SetText(0);
        _bar->SetImmediate(GetShare(0), 0);
        _bar->QueueFill(GetShare(0), GetBarCurrent(0)).Begin();
        flash->Flash(0, 0.5f, 0.5f);
    });
}

}  // namespace Vantrell::Game
