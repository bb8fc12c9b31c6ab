/*
 * Fades the glow of a bar by writing one number into a material copy that the bar's looks share.
 * Flash starts a routine that moves the number frame by frame; the routine, like a flash on a
 * hidden bar, ends in Arrive, which sets the exact target and calls back. BarFlashSetAlpha reads
 * the number from its look's material each frame.
 */
#include "widgets/bars/bar_flash.h"

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<BarFlash> BarFlash::Type{
    "BarFlash",
    Required<&BarFlash::_flashMaterial>(),
    Operation<&BarFlash::QuickFlash>(),
};

const ObjectType<BarFlashSetAlpha> BarFlashSetAlpha::Type{"BarFlashSetAlpha", Required<&BarFlashSetAlpha::_image>()};

void BarFlash::InstanceMaterials() {
    if (!_materialInstance) _materialInstance = _flashMaterial->Copy();
    // Looks that already have the copy are passed over, so another call picks up only those that
    // still have the shared material.
    for (Graphic* look : GetObject()->GetComponentsInChildren<Graphic>(Inactive::Include)) {
        if (look->GetMaterial() == _flashMaterial) look->SetMaterial(_materialInstance.get());
    }
}

void BarFlash::Flash(float target, float duration, float delay, Action onComplete) {
    if (!_materialInstance) InstanceMaterials();
    _routine.Stop();
    if (!GetObject()->IsActive()) return Arrive(target, onComplete);
    _routine = StartRoutine(Fade(target, duration, delay, std::move(onComplete)));
}

void BarFlash::QuickFlash() {
    FlashIn([this] { FlashOut(); });
}

Routine BarFlash::Fade(float target, float duration, float delay, Action onComplete) {
    co_await Seconds(delay);
    const float from = _materialInstance->GetFloat(FlashAmount);
    // With 0.25 s and frames of 0.1 s, a glow from 0 to 1 goes to 0.4, then 0.8, and the third
    // frame arrives. A duration of 0 skips the loop and its division.
    for (float time = FrameTime::Now().Step; time < duration && !_skip; time += FrameTime::Now().Step) {
        _materialInstance->SetFloat(FlashAmount, std::lerp(from, target, time / duration));
        co_await NextFrame();
    }
    Arrive(target, onComplete);
}

void BarFlash::Arrive(float target, const Action& onComplete) {
    _skip = false;
    _materialInstance->SetFloat(FlashAmount, target);
    // Emptied before the callback, which may start the next flash, as in QuickFlash, whose handle
    // must stay.
    _routine = {};
    if (onComplete) onComplete();
}

void BarFlashSetAlpha::OnFrame() {
    if (const Material* material = _image->GetMaterial()) _image->SetAlpha(material->GetFloat(BarFlash::FlashAmount));
}

}  // namespace Vantrell::Game
