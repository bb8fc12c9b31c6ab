// Two ways to shake an object for a while.
#pragma once

#include "race/camera/shake_offset.h"

namespace Vantrell::Game {

// Moves its object around its parent by the ShakeOffset2D beside it, as strongly as the square of a trauma that wears
// off.
class Shaker2D final : public Component {
public:
    static const ObjectType<Shaker2D> Type;

    void AddTrauma(float addedTrauma);  // up to 1
    // One that goes beyond the bound only brings the trauma up to it, and doesn't make it last longer.
    void AddTrauma(float addedTrauma, float upperBound);
    float GetShake() const { return _trauma * _trauma; }

private:
    void OnFrame() override;
    void OnDisable() override { _trauma = 0; }

    float _traumaFalloff = 1;       // in a second
    float _traumaFalloffDelay = 0;  // seconds after the last one was added

    float _trauma = 0;
    float _traumaFalloffDelayTimer = 0;
};

// Jitters its object, on top of whatever else moves it.
class Shake final : public Component {
public:
    static const ObjectType<Shake> Type;

    void DoShake(float duration, float amount, float decreaseFactor);

private:
    void OnLateFrame() override;

    float _shakeDuration = 0;  // seconds left
    float _shakeAmount = 0.7f;
    float _decreaseFactor = 1;
    Vector3 _jitter;
};

}  // namespace Vantrell::Game
