// The glow of a bar that has just filled. The looks below it that have the flash material get a copy of their own, so
// that bars flash independently; its "_FlashAmount" runs from 0, no glow, to 1.
#pragma once

#include <functional>
#include <memory>

#include "platform/canvas/graphic.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class BarFlash final : public Component {
public:
    static const ObjectType<BarFlash> Type;
    static constexpr float DefaultDuration = 0.25f;
    static constexpr const char* FlashAmount = "_FlashAmount";
    using Action = std::function<void()>;

    // From the glow that it has. It takes the place of a running flash, whose `onComplete` is never called.
    // A hidden bar is there at once.
    void Flash(float target, float duration, float delay = 0, Action onComplete = {});
    void FlashIn(Action onComplete = {}) { Flash(1, DefaultDuration, 0, std::move(onComplete)); }
    void FlashOut(Action onComplete = {}) { Flash(0, DefaultDuration, 0, std::move(onComplete)); }
    void QuickFlash();                              // in and out again
    void ForceComplete() { _skip = IsFlashing(); }  // in its next frame, after its delay
    bool IsFlashing() const { return _routine.IsRunning(); }

    void InstanceMaterials();

private:
    void OnStart() override { InstanceMaterials(); }
    Routine Fade(float target, float duration, float delay, Action onComplete);
    void Arrive(float target, const Action& onComplete);

    Ref<Material> _flashMaterial;
    std::unique_ptr<Material> _materialInstance;
    RoutineHandle _routine;
    bool _skip = false;
};

// The look is as opaque as its material glows.
class BarFlashSetAlpha final : public Component {
public:
    static const ObjectType<BarFlashSetAlpha> Type;

private:
    void OnFrame() override;

    Ref<Graphic> _image;
};

}  // namespace Vantrell::Game
